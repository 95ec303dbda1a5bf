// The mesh kit in finishes, for all who build with wood, stone and brass.
#pragma once

#include <span>

#include "foundation/mesh.h"
#include "world/places/palette.h"

namespace places {

void addQuad(MeshBuilder& mesh, Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3, Finish finish);
void addBeam(MeshBuilder& mesh, Vec3 from, Vec3 to, double halfWidth, Finish finish);
// ... closed where its ends show, for what is seen close by.
enum class Ends { Open, Far, Both };
void addTimber(MeshBuilder& mesh, Vec3 from, Vec3 to, double halfWidth, Finish finish, Ends closed);
void addBox(MeshBuilder& mesh, Vec3 centre, Vec3 half, Finish finish, double yaw = 0);
void addFlatStrip(MeshBuilder& mesh, Vec3 from, Vec3 to, double width, Finish finish);
void addFrustum(MeshBuilder& mesh, Vec3 base, double bottomRadius, double topRadius, double height, int count,
                Finish finish);
void addFlatRing(MeshBuilder& mesh, Vec3 centre, double innerRadius, double width, int count, Finish finish);

// An upright octagonal block that stands on `base`.
struct Block {
    Vec3 base;
    double halfX, halfZ, corner, height, flare;
    Finish finish;
};
enum class Caps { None, Top, Both };
void addBlock(MeshBuilder& mesh, const Block& block, Caps caps = Caps::Top);

// A turned piece whose first side looks along +z.
void addTurned(MeshBuilder& mesh, Vec3 base, std::span<const LatheRing> rings, int count, Vec3 axis = WorldUp,
               Vec3 radial = {0, 0, 1});

// ... whose heights and radii grow with `size`.
void addTurnedToSize(MeshBuilder& mesh, Vec3 base, std::span<const LatheRing> rings, double size, int count);

// The middle of a plan at a height, and half its sides.
constexpr Vec3 middleOf(Rect plan, double height) {
    return {(plan.x0 + plan.x1) / 2, height, (plan.z0 + plan.z1) / 2};
}
constexpr Vec3 halfOf(Rect plan, double height = 0) {
    return {(plan.x1 - plan.x0) / 2, height, (plan.z1 - plan.z0) / 2};
}

}  // namespace places
