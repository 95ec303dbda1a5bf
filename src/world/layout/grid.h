// The grid of the ground: the lattice that heights stand on, and the squares in which it is drawn.
#pragma once

#include <cmath>
#include <compare>
#include <cstdint>

#include "foundation/vector.h"

// Pitch of the terrain lattice; vertex (i, j) stands at (i * LatticePitch, j * LatticePitch).
inline constexpr double LatticePitch = 2.6666666666666665;

// The ground is drawn in square tiles, counted from the world's origin.
inline constexpr double TileSize = 256;                           // metres; 96 lattice cells
inline constexpr Vec3 TileMiddle{TileSize / 2, 0, TileSize / 2};  // from a tile's origin
inline std::int64_t tileIndexAt(double metres) {
    return static_cast<std::int64_t>(std::floor(metres / TileSize));
}

// Level 1: 256 m tiles near the viewer. Level 0: the ring of coarse 256 m tiles that joins them to the
// distance. Level 8: blocks of 2048 m out to the horizon.
struct TileKey {
    std::int64_t x = 0, z = 0;  // in spans
    std::int32_t level = 1;

    friend auto operator<=>(const TileKey&, const TileKey&) = default;

    double span() const { return 256.0 * (level > 1 ? level : 1); }
    Vec3 origin() const { return {static_cast<double>(x) * span(), 0, static_cast<double>(z) * span()}; }
    Vec3 centre() const { return origin() + span() * Vec3{0.5, 0, 0.5}; }
};

// The level-1 tile under a point.
inline TileKey tileKeyAt(Vec3 point) { return {tileIndexAt(point.x), tileIndexAt(point.z), 1}; }
