// Brass and paint on the hull's stern and bow faces.
#include <cmath>

#include "foundation/maths.h"
#include "vimana/hall_builders.h"
#include "vimana/hull.h"
#include "vimana/parts.h"

namespace hall {
namespace {

constexpr double InlayWidth = 0.009;
constexpr Vec3 Sternwards{0, 0, -1}, Bowwards{0, 0, 1};

// The petals of one ring; lengths are fractions of the medallion's radius, lifts are metres off the wall.
struct PetalRing {
    // The ridge's lift is added to the lift the petal already has at that point, and halfWidth is
    // a fraction of the radius like the lengths.
    int count;
    double turn;  // of the first petal, in petals
    double innerRadius, innerLift, outerRadius, outerLift, ridgeLift, halfWidth;
    Finish inner, outer;
};
// Half a petal's turn puts the 16 petals at 11.25, 33.75 degrees and so on, while the 8 stand at
// 0, 45 and on, each over a gap between two of the larger ring. The 8 also have the greater lifts,
// so they lie on top.
constexpr PetalRing PetalRings[] = {
    {16, 0.5, 0.350, 0.028, 0.851, 0.037, 0.013, 0.107, {0x21616A, Metal}, Verdigris},
    {8, 0.0, 0.211, 0.041, 0.657, 0.052, 0.019, 0.143, Bronze, BrightBrass},
};

void addPetal(MeshBuilder& mesh, Vec3 centre, Vec3 outward, double radius, const PetalRing& ring, int k) {
    const double angle = (k + ring.turn) * (2 * Pi) / ring.count;
    // Angle 0 points up, and both axes lie in the wall, so the same code serves the bow and the
    // stern.
    const Vec3 radial = cosExact(angle) * WorldUp + sinExact(angle) * cross(WorldUp, outward);
    const Vec3 root = centre + ring.innerRadius * radius * radial + ring.innerLift * outward;
    const Vec3 tip = centre + ring.outerRadius * radius * radial + ring.outerLift * outward;
    // The ridge is the petal's highest part, 0.64 of the way out, while the widest part is at
    // 0.51. In the first ring it is lifted 0.028 + 0.64 * 0.009 + 0.013, about 0.047.
    const Vec3 ridge = root + 0.64 * (tip - root) + ring.ridgeLift * outward;
    const Vec3 waist = root + 0.51 * (tip - root), across = ring.halfWidth * radius * cross(outward, radial);
    for (const double p : {-1.0, 1.0}) {
        const Vec3 edge = waist + p * across;
        // The halves mirror each other, so the same order of corners winds opposite ways; outward
        // is passed along to tell the front.
        addOrientedTriangle(mesh, root, edge, ridge, outward, ring.inner);
        addOrientedTriangle(mesh, ridge, edge, tip, outward, ring.outer);
        // The inlay is raised 2 mm so that it doesn't share a plane with the petal's edge.
        addStrip(mesh, edge + 0.002 * outward, tip + 0.002 * outward, InlayWidth, BrightBrass, outward);
    }
}

void addRoseMedallion(MeshBuilder& mesh, Vec3 centre, Vec3 outward, double radius) {
    // Radii scale with the medallion but heights don't, so a larger one is no thicker. The petals'
    // lifts rely on this: the indigo field is at 0.026 and the lowest petal root at 0.028.
    const LatheRing MedallionProfile[] = {
        {0.000, 0.820 * radius, RedWood},     {0.019, radius, Bronze},
        {0.035, 0.984 * radius, BrightBrass}, {0.038, 0.910 * radius, Brass},
        {0.026, 0.824 * radius, Indigo},      {0.026, 0.224 * radius, Bronze},
        {0.042, 0.235 * radius, BrightBrass}, {0.063, 0.179 * radius, Verdigris},
        {0.068, 0.132 * radius, BrightBrass}, {0.081, 0, BrightBrass},
    };
    buildLathe(mesh, centre, MedallionProfile, 32, outward, WorldUp);
    for (const PetalRing& ring : PetalRings)
        for (int k = 0; k < ring.count; ++k) addPetal(mesh, centre, outward, radius, ring, k);
}

// Seven petals beside the bow's plaque.
void addBowFan(MeshBuilder& mesh, double side) {
    const Vec3 foot{0.441 * side, 1.59, 8.015};
    for (int c = 0; c < 7; ++c) {
        // Petals are 0.32 radians apart and each spans about 0.315 at its widest, so neighbours
        // almost touch without overlapping.
        const double angle = (c - 3) * 0.32;
        const Vec3 along{side * cosExact(angle), sinExact(angle), 0}, across{-along.y, along.x, 0};
        // The middle petal is 0.644 long and the outermost, at 0.96 radians, about 0.528, which
        // rounds the fan's outline.
        const Vec3 tip = foot + (0.644 - 0.121 * std::abs(angle)) * along;
        const Vec3 ridge = foot + 0.341 * along + 0.047 * Bowwards;
        for (const double p : {-1.0, 1.0}) {
            const Vec3 edge = foot + 0.334 * along + 0.053 * p * across;
            addOrientedTriangle(mesh, foot, edge, ridge, Bowwards, RedWood);
            addOrientedTriangle(mesh, ridge, edge, tip, Bowwards, {c % 2 ? 0x99582Au : 0x21616Au, Metal});
            addStrip(mesh, ridge + 0.003 * Bowwards, tip + 0.003 * Bowwards, InlayWidth, BrightBrass,
                     Bowwards);
        }
    }
}

void addMouldings(MeshBuilder& mesh, double side) {
    for (const double y : {0.758, 1.079, 2.301}) {
        // The bow's mouldings start at 0.198, just inside the outer edge of the plaque's uprights
        // at 0.201, so they seem to grow out of them.
        addBeam(mesh, {0.198 * side, y, 8.002}, {1.11 * side, y, 8.006}, 0.013, Brass);
        addBeam(mesh, {0.122 * side, y, -8.004}, {2.741 * side, y, -8.004}, 0.012, Bronze);
    }
}

void addSternFrieze(MeshBuilder& mesh) {
    for (int k = 0; k < 24; ++k) {
        // The 24 diamonds are 0.206 wide and 0.219 apart. They reach from 0.799 to 1.027 in
        // height, between the two lower mouldings at 0.758 and 1.079.
        const double x = (k - 11.5) * 0.219, y = 0.913, z = -8.017;
        for (const double i : {-1.0, 1.0})
            for (const double j : {-1.0, 1.0})
                addStrip(mesh, {x + 0.103 * i, y, z}, {x, y + 0.114 * j, z}, 0.015, k % 3 ? Bronze : Brass,
                         Sternwards);
    }
}

}  // namespace

void addEndWallOrnaments(MeshBuilder& mesh) {
    for (const double side : Sides) {
        addRoseMedallion(mesh, {2.301 * side, 1.659, -7.999}, Sternwards, 0.387);
        addBowFan(mesh, side);
        addMouldings(mesh, side);
    }
    addOrientedBox(mesh, {0, 1.692, 8.019}, {0.162, 1.158, 0.041}, Indigo);
    for (const double x : {-0.179, 0.179})
        addBeam(mesh, {x, 0.588, 8.043}, {x, 2.831, 8.043}, 0.022, BrightBrass);
    addSternFrieze(mesh);
    // The plaque's face is at 8.019 + 0.041 = 8.06, so the medallion's back is sunk 1 mm into it.
    // Its radius of 0.534 also hides the feet of both fans, which start at 0.441.
    addRoseMedallion(mesh, {0, 1.601, 8.059}, Bowwards, 0.534);
}

}  // namespace hall
