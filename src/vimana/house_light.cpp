/*
 * Hands out the baked light only if it belongs to the given hall mesh. The resource is fetched,
 * its size is checked, and the hash in its first eight bytes is compared with one computed from
 * the mesh. The texels returned are a view into the resource, not a copy, so its bytes must
 * outlive the volume.
 */
#include "vimana/house_light.h"

#include <cmath>
#include <cstring>
#include <ostream>
#include <stdexcept>

#include "foundation/run_log.h"
#include "platform/system.h"

std::uint64_t hallMeshHash(const MeshBuilder& hall) {
    // The start value and the factor are those of 64-bit FNV-1a, but whole 32-bit words are mixed
    // in, not single bytes, so the result differs from the usual bytewise hash.
    std::uint64_t hash = 0xcbf29ce484222325;
    const auto add = [&](std::uint32_t word) { hash = (hash ^ word) * 0x100000001b3; };
    const auto addThousandths = [&](float value) {
        const double rounded = std::round(double{value} * 1000);
        // Converting a double that does not fit would be undefined, so such values count as 0.
        // Going through the signed type keeps negatives distinct: -1 becomes 0xFFFFFFFF.
        const bool fits = rounded >= INT32_MIN && rounded <= INT32_MAX;  // false for NaN, too
        add(fits ? static_cast<std::uint32_t>(static_cast<std::int32_t>(rounded)) : 0);
    };
    for (const MeshVertex& vertex : hall.vertices)
        for (const float value : {vertex.x, vertex.y, vertex.z, vertex.material}) addThousandths(value);
    for (const std::uint32_t index : hall.indices) add(index);
    return hash;
}

HouseLightVolume readHouseLightVolume(std::span<const std::byte> resource, const MeshBuilder& hall) {
    // Has to come first: the copy of the hash and the subspan below rely on this length.
    if (resource.size() != HouseLightVolume::ResourceBytes)
        throw std::runtime_error("House light volume is missing");
    HouseLightVolume volume;
    std::memcpy(&volume.meshHash, resource.data(), sizeof volume.meshHash);
    if (hallMeshHash(hall) != volume.meshHash) throw std::runtime_error("House light geometry mismatch");
    volume.texels = resource.subspan(sizeof volume.meshHash);
    return volume;
}

HouseLightVolume loadHouseLightVolume(const MeshBuilder& hall) {
    const auto resource = embeddedData("DQ_HULL");
    const HouseLightVolume volume = readHouseLightVolume(resource, hall);
    runLog() << "hull_light bytes=" << resource.size() << " pitch_m=" << HouseLightVolume::Pitch
             << " mesh=" << volume.meshHash << std::endl;
    return volume;
}
