// What the builders of banks share: the edge of a piece of water, and a tile with a limit.
#pragma once

#include "world/vegetation/tile_detail.h"

// A point on a bank with its own directions, and what is drawn there.
struct BankFrame {
    Vec3 point, along, inland;
};

inline BankFrame bankFrame(Vec3 point, Vec3 direction, int side) {
    const Vec3 along = normalize3(direction);
    return {point, along, side * cross(along, WorldUp)};
}

struct BankTile {
    MeshBuilder& mesh;
    const TileHeightSampler& heights;
    Vec3 origin;
    std::size_t limit;  // bytes

    bool hasRoom(std::size_t bytes) const { return builtBytes(mesh) + bytes <= limit; }
    double groundAt(Vec3 point) const { return tileTriangleHeightAt(heights, point); }
};
