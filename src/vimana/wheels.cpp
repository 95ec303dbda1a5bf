// The three ornamental wheels, and the fans of curved blades beside the stern one.
#include <algorithm>
#include <array>

#include "foundation/maths.h"
#include "vimana/hall_builders.h"
#include "vimana/hull.h"
#include "vimana/parts.h"
#include "vimana/roof.h"

namespace hall {
namespace {

// Builds wheels and curved blades from lathed rings and single facets, all appended to one mesh.
// addSpokedWheel packs the shared measures into a Wheel, lathes rim and hub, then goes round the
// circle adding a spoke, a knob and a stud at each step. addSideWheels uses it for the swept pair,
// addSternWheel for the straight-spoked one. The stern also gets five blades a side, each made by
// joining successive cross sections along a curve, and braces to the roof.
constexpr std::uint32_t Ink = 0x142D42, Sea = 0x133C4A, Rust = 0x743520, Amber = 0xCB8738, Straw = 0xEEB869;
constexpr std::uint32_t Ember = 0xA3371C;

struct Wheel {
    MeshBuilder& mesh;
    Vec3 centre, axis;
    double radius;
    bool swept;

    // Worked out from swept, so these have to stay below it.
    double metal = swept ? WheelMetal : Metal, accent = swept ? WheelAccent : Polished;
    int spokes = swept ? 12 : 16;

    void triangle(Vec3 p0, Vec3 p1, Vec3 p2, Vec3 facing, Finish finish) const {
        addOrientedTriangle(mesh, p0, p1, p2, facing, finish);
    }
};

void addRimAndHub(const Wheel& wheel) {
    const double r = wheel.radius, m = wheel.metal, accent = wheel.accent;
    // The last ring repeats the first, which closes the rim into a loop. The radii scale with r,
    // but the offsets along the axis are plain distances.
    const LatheRing rim[] = {
        {-0.072, 0.918 * r, {Ink, m}},  {-0.066, r, {Bronze.colour, m}},   {0.035, r, {Brass.colour, m}},
        {0.093, 0.958 * r, {Straw, m}}, {0.094, 0.928 * r, {Sea, accent}}, {0.079, 0.887 * r, {Amber, m}},
        {0.038, 0.859 * r, {Rust, m}},  {-0.072, 0.918 * r, {Ink, m}},
    };
    const LatheRing hub[] = {
        {-0.089, 0, {Rust, m}},
        {-0.052, 0.281 * r, {Bronze.colour, m}},
        {0.048, 0.299 * r, {Amber, m}},
        {0.090, 0.227 * r, {Sea, accent}},
        {0.114, 0.143 * r, {Straw, m}},
        {0.128, 0.131 * r, {Ink, m}},
        {0.133, 0.112 * r, {Brass.colour, m}},
        {0.161, 0.097 * r, {Amber, m}},
        {0.173, 0.076 * r, {Sea, accent}},
        {0.179, 0, {Ink, accent}},
    };
    buildLathe(wheel.mesh, wheel.centre, rim, 40, wheel.axis, WorldUp);
    buildLathe(wheel.mesh, wheel.centre, hub, 24, wheel.axis, WorldUp);
}

// A double-sided rhombic blade with a ridge, an inlay on each front facet.
void addSpoke(const Wheel& wheel, Vec3 radial, Vec3 tangent) {
    const double r = wheel.radius, m = wheel.metal;
    const Vec3 axis = wheel.axis;
    // The blade starts within the hub, whose radius reaches 0.299 r, and ends within the rim,
    // which begins at 0.859 r, so neither end shows a gap.
    const Vec3 inner = wheel.centre + 0.266 * r * radial, outer = wheel.centre + 0.899 * r * radial;
    // Swept blades bend here: the middle shifts by 0.094 r along the tangent, so their side
    // corners lie at -0.022 r and 0.21 r, where a straight spoke has 0.084 r either way.
    const Vec3 middle = inner + 0.588 * (outer - inner) + (wheel.swept ? 0.094 * r : 0) * tangent;
    const Vec3 front = middle + 0.089 * axis, back = middle - 0.04 * axis;
    for (const double s : {-1.0, 1.0}) {
        const Vec3 wide = middle + s * r * (wheel.swept ? 0.116 : 0.084) * tangent;
        const std::uint32_t dark = wheel.swept ? 0xB76829 : Ember;
        wheel.triangle(inner, front, wide, axis, {s > 0 ? Amber : dark, m});
        wheel.triangle(outer, front, wide, axis, {s > 0 ? Straw : Brass.colour, m});
        wheel.triangle(inner, back, wide, -axis, {Rust, m});
        wheel.triangle(outer, back, wide, -axis, {Brass.colour, m});

        // The inlay corners are mixed from the facets' own corners, so they lie in the same planes
        // until lift raises them clear. aside keeps a band of metal showing along the ridge.
        const Vec3 lift = 0.0026 * axis, aside = 0.076 * (wide - front);
        const Vec3 inlayInner = front + 0.477 * (inner - front) + aside + lift;
        const Vec3 inlayWide = front + 0.523 * (wide - front) + lift;
        const Vec3 inlayOuter = front + 0.637 * (outer - front) + aside + lift;
        const Vec3 inlayRidge = front + aside + lift;
        wheel.triangle(inlayInner, inlayRidge, inlayWide, axis, {Sea, wheel.accent});
        wheel.triangle(inlayOuter, inlayRidge, inlayWide, axis, {Sea, wheel.accent});
    }
}

void addRimKnob(const Wheel& wheel, Vec3 radial) {
    const double m = wheel.metal;
    const LatheRing knob[] = {
        {-0.006, 0.043, {Rust, m}}, {0.011, 0.039, {Brass.colour, m}}, {0.024, 0, {Straw, m}}};
    buildLathe(wheel.mesh, wheel.centre + 0.943 * wheel.radius * radial + 0.091 * wheel.axis, knob, 7,
               wheel.axis, WorldUp);
}

void addHubStud(const Wheel& wheel, Vec3 radial, Vec3 tangent) {
    const double r = wheel.radius;
    const Vec3 axis = wheel.axis;
    // A low pyramid without a base, as it sits on the hub. Its outer corner is set lower, 0.076
    // against 0.123, because the hub falls away there.
    const Vec3 middle = wheel.centre + 0.188 * r * radial + 0.117 * axis, half = 0.036 * r * tangent;
    const Vec3 apex = middle + 0.021 * axis;
    const Vec3 inner = wheel.centre + 0.132 * r * radial + 0.123 * axis;
    const Vec3 outer = wheel.centre + 0.262 * r * radial + 0.076 * axis;
    wheel.triangle(middle - half, inner, apex, axis, {Brass.colour, wheel.metal});
    wheel.triangle(middle + half, inner, apex, axis, {Amber, wheel.metal});
    wheel.triangle(middle - half, outer, apex, axis, {Brass.colour, wheel.metal});
    wheel.triangle(middle + half, outer, apex, axis, {Straw, wheel.metal});
}

// The front faces +axis; swept spokes are 12, straight ones 16.
void addSpokedWheel(MeshBuilder& mesh, Vec3 centre, Vec3 axis, double radius, bool swept) {
    const Wheel wheel{mesh, centre, axis, radius, swept};
    addRimAndHub(wheel);
    for (int j = 0; j < wheel.spokes; ++j) {
        const double angle = j * (2 * Pi) / wheel.spokes;
        // Needs axis to be a unit vector at right angles to WorldUp, as both callers pass. radial
        // then has unit length, and the first spoke points straight up.
        const Vec3 radial = cosExact(angle) * WorldUp + sinExact(angle) * cross(axis, WorldUp);
        const Vec3 tangent = cross(axis, radial);
        addSpoke(wheel, radial, tangent);
        addRimKnob(wheel, radial);
        addHubStud(wheel, radial, tangent);
    }
}

}  // namespace

void addSideWheels(MeshBuilder& mesh) {
    // Negative offsets run against the outward axis, so the boss reaches 0.65 inboard, and its
    // outer end at 0.017 is hidden in the hub.
    constexpr LatheRing AxleBoss[] = {{-0.65, 0.234, Wood},     {-0.493, 0.431, Bronze},
                                      {-0.396, 0.478, RedWood}, {-0.34, 0.481, Brass},
                                      {-0.273, 0.324, Wood},    {-0.162, 0.287, {Ink, Paint}},
                                      {-0.152, 0.364, Brass},   {-0.087, 0.373, Brass},
                                      {-0.067, 0.228, Bronze},  {0.017, 0.196, Bronze}};
    for (const double side : Sides) {
        const Vec3 centre{side * SideWheelAxle.x, SideWheelAxle.y, SideWheelAxle.z}, axis{side, 0, 0};
        buildLathe(mesh, centre, AxleBoss, 16, axis, WorldUp);
        addSpokedWheel(mesh, centre, axis, SideWheelRadius, true);
    }
}

namespace {

constexpr Vec3 Aft{0, 0, -1};

struct Blade {
    Vec3 root, control, tip;
    double halfWidth, side;
};

// Seven points across the blade; it arches aft.
std::array<Vec3, 7> bladeSection(const Blade& blade, double t) {
    const auto& [root, control, tip, halfWidth, side] = blade;
    // A quadratic curve from root to tip, pulled towards control. The direction below is half its
    // derivative, as normalising drops the factor.
    const Vec3 middle = (1 - t) * (1 - t) * root + 2 * t * (1 - t) * control + t * t * tip;
    const Vec3 along = normalize3((control - root) * (1 - t) + (tip - control) * t);
    // The share of full width and arch: 0.063 at both ends, so the blade never shrinks to a point,
    // and 1 near t = 0.6. The clamp stops rounding at t = 1 from giving the power a negative base.
    const double p = powExact(std::max(sinExact(Pi * powExact(t, 1.35)), 0.0), 0.672) * 0.937 + 0.063;
    const Vec3 across = side * p * halfWidth * normalize3(cross(Aft, along));
    return {middle - across,
            middle - 0.795 * across + 0.047 * p * Aft,
            middle - 0.187 * across + 0.108 * p * Aft,
            middle + 0.148 * p * Aft,
            middle + 0.187 * across + 0.108 * p * Aft,
            middle + 0.796 * across + 0.047 * p * Aft,
            middle + across};
}

void addCurvedBlade(MeshBuilder& mesh, const Blade& blade, int index) {
    const Finish stripe{index % 2 ? Sea : Ember, Paint}, back = index % 2 ? Verdigris : Bronze;
    const Finish facets[] = {{Amber, Metal}, stripe, {Straw, Metal}, Brass, stripe, {Amber, Metal}};
    auto before = bladeSection(blade, 0);
    for (int i = 1; i <= 8; ++i) {
        const auto here = bladeSection(blade, i * 0.125);
        for (int k = 0; k < 6; ++k)
            addFacingQuad(mesh, before[k], before[k + 1], here[k + 1], here[k], Aft, facets[k]);
        // One flat piece from edge to edge closes the arch behind the six front facets.
        addFacingQuad(mesh, before[0], before[6], here[6], here[0], -Aft, back);
        before = here;
    }
}

// j from 0 to 4 gives o from 0 to 1. Over that range the tip moves inwards from 3.803 to 1.942 and
// up from 4.271 to 6.499, and the half width falls from 0.293 to 0.23.
Blade sternBlade(int j, double side) {
    const double o = 0.25 * j, q = powExact(o, 1.56);
    return {{(0.302 * o + 0.898) * side, 0.667 * o + 4.603, -6.402 - 0.009 * j},
            {(2.916 - 0.784 * o) * side, 2.357 * o + 3.419, -6.636 - 0.083 * j},
            {(3.803 - 1.861 * q) * side, 2.228 * o + 4.271, 0.879 * o - 7.845},
            0.293 - 0.063 * o,
            side};
}

}  // namespace

void addSternWheel(MeshBuilder& mesh) {
    addSpokedWheel(mesh, {0, 5.449, -6.36}, Aft, 1.337, false);
    for (const double side : Sides) {
        // Both points are fixed, and do not follow if the wheel or blades move: rim lies 1.21 from
        // the wheel's centre, within its radius of 1.337, and bladeTip is near the tip of the
        // lowest blade.
        const Vec3 rim{0.896 * side, 4.636, -6.36}, bladeTip{3.528 * side, 4.187, -7.682};
        addBeam(mesh, roofPoint(-6.64, side, 3), rim, 0.095, Wood);
        addBeam(mesh, roofPoint(-5.55, side, 1), rim, 0.073, Brass);
        addBeam(mesh, roofPoint(-7.847, side, 1), rim, 0.06, Bronze);
        for (int j = 0; j < 5; ++j) addCurvedBlade(mesh, sternBlade(j, side), j);
        addBeam(mesh, roofPoint(-7.847, side, 7), bladeTip, 0.045, Brass);
        addBeam(mesh, roofPoint(-6.64, side, 7), bladeTip, 0.037, Bronze);
    }
}

}  // namespace hall
