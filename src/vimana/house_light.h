// The light of the hall's own lamps and the open sky, baked for exactly one hall mesh: when that
// changes, the game says how to bake anew.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

#include "foundation/mesh.h"
#include "world/layout/shared_numbers.h"

// Texels of four bytes, x fastest, then y, then z: R, G, B hold the lamps' light, A the share of open sky.
// All four are stored as square roots, which keeps the dark range: light = Brightest * (texel / 255)^2 for
// the lamps, share = (texel / 255)^2 for the sky.
struct HouseLightVolume {
    static constexpr int Width = HouseLightWidth, Height = HouseLightHeight, Depth = HouseLightDepth;
    static constexpr double Pitch = HouseLightPitch, Brightest = BrightestHouseLight;
    static constexpr Vec3 Corner = HouseLightCorner;
    static constexpr std::size_t Texels = std::size_t{Width} * Height * Depth;
    static constexpr std::size_t ResourceBytes = 8 + 4 * Texels;  // the mesh hash stands in front

    std::uint64_t meshHash = 0;
    std::span<const std::byte> texels;  // stays valid while the program runs
};

// Over positions, materials and indices; colours and normals may change without a new volume.
std::uint64_t hallMeshHash(const MeshBuilder& hall);

// Throws "House light volume is missing" or "House light geometry mismatch".
HouseLightVolume readHouseLightVolume(std::span<const std::byte> resource, const MeshBuilder& hall);

// The volume that the program carries, logged as "hull_light bytes=..."; throws as above.
HouseLightVolume loadHouseLightVolume(const MeshBuilder& hall);
