// The two shapes that all plants are made of: tubes of bark and bent blades that carry the leaves.
#pragma once

#include <cstdint>
#include <span>

#include "foundation/mesh.h"
#include "foundation/vector.h"

struct TrunkStation {
    Vec3 centre;
    double radius;
};

// A tube of bark through at least two stations. Its end is closed, its start is for the ground or a parent
// tube to hide. The side faces wind inwards. The A byte holds the depth of the furrows.
void sweepTrunkTube(MeshBuilder& mesh, std::span<const TrunkStation> stations, int sides, std::uint64_t seed,
                    std::uint32_t colour);

// A blade shows one of the branch maps: 0 spray, 1 dense spray, 2 frond, 3 paired leaves, 4 blade tuft,
// 5 stems with blossom, 6 stems with frond tips, 7 spray with blossoms, 8 and 9 needle sprays,
// 10 flowering spray. The A byte holds its coordinates and the position on the leaves' colour ramp.
struct FrondBlade {
    Vec3 root;
    Vec3 frond;   // from the root to the tip
    Vec3 width;   // from the left edge to the right one
    Vec3 normal;  // of any length
    std::uint32_t colour;
    int style;
    double ramp;        // 0..1 on the colour ramp, in the middle of the blade
    Vec3 bow{};         // by which the middle is displaced
    bool fine = false;  // 8 vertices in place of 4
};
void addFrondBlade(MeshBuilder& mesh, const FrondBlade& blade);

// Ends a tree whose vertices begin at `first`: the normals of its leaves now point out of the crown, and
// their length says how deep a leaf lies, from 0 in the middle to 0.88 at the skin. Plants on the ground
// keep 1. Its cards also learn how they look from afar: see leaf_balls.h.
void roundCrown(MeshBuilder& mesh, std::size_t first, bool conifer = false);
