// What grows and lies on a tile of ground: added when ground and water are finished, and sorted into runs
// that the renderer can cull.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/mesh.h"
#include "world/layout/grid.h"

// A tile belongs to the points on its lower edges, not to those on its upper ones.
constexpr bool onTile(Vec3 tileOrigin, Vec3 point) {
    return tileOrigin.x <= point.x && point.x < tileOrigin.x + TileSize && tileOrigin.z <= point.z &&
           point.z < tileOrigin.z + TileSize;
}

// What the planting of a tile writes to. All builders of one tile share it, so that limits hold for the tile.
struct TileDetailTarget {
    MeshBuilder& builder;
    Vec3 origin;  // of the tile, in the world; the mesh is relative to it
    std::int32_t tuftCount = 0, shrubCount = 0;
};

// The finished surface of the tile under construction, so that things stand on the triangles that are drawn.
struct TileHeightSampler {
    const MeshBuilder& mesh;
    Vec3 origin;                              // of the tile, in the world
    int segments;                             // along each side of the tile
    bool rockForm;                            // the ground is a rock form's lattice: ask the world instead
    std::vector<std::int32_t> cellIndexEnds;  // below 48 segments: where each cell's indices end
};
TileHeightSampler initTileHeightSampler(const MeshBuilder& mesh, Vec3 origin, int segments);
double tileTriangleHeightAt(const TileHeightSampler& sampler, Vec3 point);  // a point of the world

// Adds everything that stands on the tile, relative to its origin. Called by addTileDetailGroups.
void buildTileDetail(MeshBuilder& mesh, Vec3 origin, int segments);

// ... and sorts the new triangles: the rest, then leaves, then near leaves. The last two get
// bounded ranges of their own.
void addTileDetailGroups(MeshBuilder& mesh, Vec3 origin, int segments);
