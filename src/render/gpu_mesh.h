// A mesh on the graphics card, with what the passes need to cull it and to draw parts of it.
#pragma once

#include <vector>

#include "foundation/mesh.h"
#include "platform/gpu.h"
#include "render/simple_meshes.h"
#include "world/tiles/tile_plan.h"

struct Renderer;

// The indices of a world mesh stand in this order: ground, water, blended water, trunks, leaves.
struct GpuMesh {
    GpuBuffer vertices, indices;
    bool wideIndices = false;  // 32 bits each
    std::uint32_t indexCount = 0, bytes = 0;
    int segments = 0;  // of a tile; 1 for a mooring site, 0 for meshes without sections

    std::uint32_t ground = 0, water = 0, blended = 0, leaves = 0;  // indices of each section
    std::uint32_t nearLeaves = 0;                                  // the last ones, drawn only from near by
    Vec3 nearLeafCentre;
    double nearLeafRadius = 0;
    std::vector<DetailRange> ranges;  // the leaves in bounded runs
    int thickestLeaves = 0;           // the least thinness of its runs
    bool thinned = false;             // they have runs for each distance
    std::vector<SizedRun> solids;     // for simple pictures only: all that is neither ground, water nor leaf

    Vec3 centre, halfExtents;  // of the box around the mesh, and around a tile's 256 m square
    double radius = 0;

    // The largest error when the ground is drawn with a shared reduced table, metres
    float errorBy2 = 1e9f, errorBy4 = 1e9f, errorBy8 = 1e9f;

    TileDrawState draw{.drawn = true};
    // While a tile fades: how it was drawn before, and the share of its pixels that it has already taken, or
    // given up.
    TileDrawState before;
    double share = 1;

    std::uint32_t trunkStart() const { return ground + water + blended; }
    std::uint32_t trunks() const { return indexCount - leaves - trunkStart(); }
};

// With `later` the buffers are made empty, to be filled in pieces from mesh.vertices and these indices, or
// from the mesh's own where they are wide.
GpuMesh transferMesh(Renderer& renderer, const MeshBuilder& mesh, int segments,
                     std::vector<std::uint16_t>* later = nullptr);

// Of one section only, as the hall has it. Sorts the triangles where pictures are small.
GpuMesh transferWhole(Renderer& renderer, MeshBuilder& mesh);

// The same bytes that a transfer takes on the card.
std::uint32_t gpuBytes(const MeshBuilder& mesh);
