/*
 * Checks that a baked light volume is accepted only with its exact size and with the hash of the
 * hall's mesh at its start. Cases go through refusal, which turns the exception into its text, or
 * an empty string on success. The altered halls are copies, so hall itself keeps matching.
 */
#include "vimana/house_light.h"

#include <gtest/gtest.h>

#include <cstring>

namespace {

std::string refusal(std::span<const std::byte> resource, const MeshBuilder& hall) {
    try {
        readHouseLightVolume(resource, hall);
        return "";
    } catch (const std::runtime_error& error) {
        return error.what();
    }
}

TEST(HouseLight, FitsOnlyTheHallItWasBakedFor) {
    MeshBuilder hall;
    addBeam(hall, {0, 0, 0}, {0, 0, 1}, 0.1, {0x714032, Timber});
    // The spare byte makes the full buffer the oversized case, while whole is the right length.
    std::vector<std::byte> resource(HouseLightVolume::ResourceBytes + 1);
    const std::uint64_t hash = hallMeshHash(hall);
    std::memcpy(resource.data(), &hash, sizeof hash);
    const auto whole = std::span(resource).first(HouseLightVolume::ResourceBytes);

    EXPECT_EQ(refusal(whole, hall), "");
    EXPECT_EQ(refusal(whole.first(whole.size() - 1), hall), "House light volume is missing");
    EXPECT_EQ(refusal(resource, hall), "House light volume is missing");
    EXPECT_EQ(refusal({}, hall), "House light volume is missing");

    MeshBuilder repainted = hall, moved = hall, turned = hall;
    repainted.vertices[3].colour = 0xC1984D;
    moved.vertices[3].y -= 0.001f;
    std::swap(turned.indices[1], turned.indices[2]);
    EXPECT_EQ(refusal(whole, repainted), "");
    EXPECT_EQ(refusal(whole, moved), "House light geometry mismatch");
    EXPECT_EQ(refusal(whole, turned), "House light geometry mismatch");
}

}  // namespace
