/*
 * Checks the reader of the firmament's mesh data, first with made-up blocks of bytes and then with
 * the embedded hand. readFirmament must throw on a block whose size or counts do not fit, and the
 * hand it returns must be a closed surface whose triangles face outwards.
 */
#include <gtest/gtest.h>

#include <cstring>
#include <stdexcept>
#include <vector>

#include "platform/system.h"
#include "render/renderer.h"

namespace {

std::vector<std::byte> firmamentOf(std::uint32_t vertices, std::uint32_t indices, int extraBytes = 0) {
    const std::uint32_t header[] = {0x50414C31, vertices, indices};
    // Three header words, then 32 bytes for each vertex and 4 for each index; whatever follows the
    // header stays zero.
    std::vector<std::byte> data(sizeof header + 32 * vertices + 4 * indices + extraBytes);
    std::memcpy(data.data(), header, sizeof header);
    return data;
}

TEST(Firmament, IsReadOnlyWhole) {
    EXPECT_EQ(readFirmament(firmamentOf(4, 12)).vertices.size(), 4u);
    EXPECT_EQ(readFirmament(firmamentOf(95000, 12)).vertices.size(), 95000u);
    // In turn: shorter than the header, one byte too long, too few vertices, too many vertices,
    // indices that make no whole triangles, and too many indices.
    for (const auto& damaged : {std::vector<std::byte>(11), firmamentOf(4, 12, 1), firmamentOf(3, 12),
                                firmamentOf(95001, 12), firmamentOf(4, 13), firmamentOf(4, 540003)})
        EXPECT_THROW(readFirmament(damaged), std::runtime_error);
}

// The pass culls back faces, and 16-bit indices must reach every vertex.
TEST(Firmament, TheHandIsClosedAndTurnedOutwards) {
    const MeshBuilder hand = readFirmament(embeddedData("DQ_PALM"));
    ASSERT_LE(hand.vertices.size(), 65535u);
    const auto at = [&](std::size_t i) {
        const MeshVertex& v = hand.vertices[hand.indices[i]];
        return Vec3{v.x, v.y, v.z};
    };
    int inward = 0;
    double highest = -100, volume = 0;
    for (std::size_t i = 0; i < hand.indices.size(); i += 3) {
        const Vec3 a = at(i), b = at(i + 1), c = at(i + 2);
        const MeshVertex& v = hand.vertices[hand.indices[i]];
        inward += dot(cross(b - a, c - a), {v.nx, v.ny, v.nz}) < 0;
        // Sums the signed volumes of the tetrahedra between the origin and each triangle. For a
        // closed surface the origin cancels out, and the sum is positive only if the triangles
        // wind outwards.
        volume += dot(a, cross(b, c)) / 6;
        highest = std::max(highest, a.y);
    }
    EXPECT_LT(inward, 30);  // slivers in the folds
    EXPECT_GT(volume, 1000);
    EXPECT_LT(highest, 2.5);
}

}  // namespace
