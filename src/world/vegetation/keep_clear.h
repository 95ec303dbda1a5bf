// Where the gardeners of the authored places leave room for floors, boats and walls.
#pragma once

#include <cstddef>

#include "world/vegetation/tile_detail.h"

// On what is built at a site, 0 to 2, or closer to it than `margin`. The point is in the site's frame.
bool authoredBedExclusion(int site, Vec3 point, double margin);

// On a boat's berth, a stage or the way to it. Default world.
bool mooringPlantExclusion(Vec3 point);

// How much a mesh held before a plant was added.
struct MeshMark {
    std::size_t vertices, indices;

    explicit MeshMark(const MeshBuilder& mesh)
        : vertices(mesh.vertices.size()), indices(mesh.indices.size()) {}
};

// A plant that reaches into the ghat's stonework shrinks until it fits, or goes when there is no room.
// `foot` is its place on the ground, in the world.
void clearGhatStructures(TileDetailTarget& tile, Vec3 foot, const MeshMark& before);
