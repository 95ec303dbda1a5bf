// The twelve great trees of the default world. Mesh, colliders and camera follow the same stem and limbs.
#pragma once

#include <cstdint>
#include <span>

#include "foundation/mesh.h"
#include "foundation/vector.h"

struct GreatTreeRecord {
    double x, groundY, z;  // foot of the trunk
    double height;
    double leanYaw, leanFraction;  // direction; share of the height
    std::uint32_t crownColour;
    std::uint32_t place;  // 0 Rain House, 1 Wind Steps, 2 Fold Camp, 3 Reed Bend
    bool stout;
};

std::span<const GreatTreeRecord> greatTreeTable();
std::uint64_t greatTreeSeed(const GreatTreeRecord& tree);
void buildGreatTreeMesh(MeshBuilder& mesh, Vec3 tileOrigin, const GreatTreeRecord& tree, std::uint64_t seed,
                        bool full);
Vec3 greatTreeStemPoint(const GreatTreeRecord& tree, double t);            // 0 at the foot, 1 at the top
Vec3 greatTreeLimbPoint(const GreatTreeRecord& tree, int limb, double s);  // limbs 0 to 8

inline double greatTreeLimbHeading(const GreatTreeRecord& tree, int limb) {
    return tree.leanYaw + 0.72 + 2.399963 * limb;
}

// The thickness that all else scales with.
inline double greatTreeGirth(const GreatTreeRecord& tree) {
    return (tree.stout ? 0.051 : 0.044) * tree.height;
}

// How far a ball can move from a to b before it touches a trunk or root; 1 all the way.
double segmentHitsPlaceItems(Vec3 a, Vec3 b, double radius);
