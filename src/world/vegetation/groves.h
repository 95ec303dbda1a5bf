// The slender trees that stand in groves on the middle heights.
#pragma once

#include <cstdint>
#include <span>

#include "foundation/mesh.h"
#include "foundation/noise.h"
#include "foundation/vector.h"

struct GroveTree {
    double x, y, z;  // foot of the trunk
    double height;
    double altitude;  // 0..1, higher for trees on higher ground
    std::uint64_t seed;
    bool plainForm;
};

Vec3 treeLeanOffset(const GroveTree& tree);  // of the top

// The trunk's middle at the height fraction s, and its radius near the ground.
inline Vec3 groveTrunkPoint(const GroveTree& tree, double s) {
    return Vec3{tree.x, tree.y, tree.z} + s * s * treeLeanOffset(tree) + s * tree.height * WorldUp;
}
inline double groveTrunkRadius(const GroveTree& tree) {
    return (0.018 + 0.014 * hashToUnit(tree.seed + 4)) * tree.height;
}

inline constexpr Vec3 WindStepsTile{-5120, 0, -1280};  // its origin
bool isWindStepsTile(Vec3 tileOrigin);                 // default world

// The trees round the Wind Steps, which are solid.
std::span<const GroveTree> windStepsTreeList();

// Adds the tree to the mesh of its tile, as finely as its place and the tile's segments deserve.
void emitGroveTree(MeshBuilder& mesh, Vec3 tileOrigin, int segments, const GroveTree& tree);

// Those on the surface of the Fold, as far as they stand on the tile.
void plantFoldTrees(MeshBuilder& mesh, Vec3 tileOrigin);

enum class GroveTreeForm { Plain, Ordinary, Full };
void addGroveTree(MeshBuilder& mesh, Vec3 tileOrigin, const GroveTree& tree, GroveTreeForm form);
