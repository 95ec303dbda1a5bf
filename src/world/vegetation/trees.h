// The trees of the valley: where a planting pass wants one, plantTree gives it its own shape and colours.
#pragma once

#include <cstdint>

#include "foundation/mesh.h"
#include "foundation/vector.h"

inline constexpr double HighlandStart = 490;  // metres; trees on higher ground take the highland form

struct TreeCandidate {
    Vec3 foot;  // on the ground, in the world
    double height;
    std::uint64_t seed;
    bool highland;
    int detail;     // 12 or 24: the reduced model; 48: the full one; 60: a rich one
    int type = -1;  // 0 to 6: a tree of the start area, which stands in its own way
};
void plantTree(MeshBuilder& mesh, Vec3 meshOrigin, const TreeCandidate& tree);

// A tree whose every trait is decided. All lengths grow with the height, all thicknesses with trunkRadius.
struct TreeSpec {
    MeshBuilder& builder;
    Vec3 origin;  // of the mesh, in the world
    Vec3 base;    // the trunk's foot, in the mesh
    Vec3 lean;    // of the crown, horizontal
    double height, trunkRadius, yaw;
    std::uint64_t seed;
    std::uint32_t barkColour, leafColour;
    bool highland = false;      // lower and blown sideways
    bool rich = false;          // more of everything, for trees that one walks past
    bool accentFronds = false;  // every third frond carries blossoms
};
void buildTreeModel(const TreeSpec& tree, bool withRoots);
void buildTreeModelLow(const TreeSpec& tree, int detail);  // from 24 on it has limbs

// Roots that follow the ground; none where it is too steep.
void buildTreeRoots(MeshBuilder& mesh, Vec3 origin, Vec3 base, double trunkRadius, double yaw,
                    std::uint64_t seed, std::uint32_t barkColour, bool rich);

// Moves a point of the mesh to `lift` above the ground; near the ghat also out of its stonework.
Vec3 snapPlantPointToGround(bool nearGhat, Vec3 origin, Vec3 point, double lift);
