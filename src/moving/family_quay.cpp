// The ferry family's quay at Wind Steps: a gate, and a long table that waits for their potted saplings.
#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "moving/cloth_and_rope.h"
#include "moving/outdoor_palette.h"
#include "moving/sapling.h"
#include "moving/wind_steps_props.h"
#include "world/layout/errand_spots.h"

namespace {

// Shared by the soil in the pots and one half of each fallen leaf.
constexpr std::uint32_t Earth = 0x492D21;

// The gate stands whatever the errand's state, but its flags wait until the mission is done. Both
// flags start 0.414 towards negative x of their half-post position, at x -0.96 and 0.13, so they
// are not mirror images. Adding x to the watch sets them 2.14 apart in time and keeps them from
// waving in step.
void addGate(const MovingFrameContext& context, Vec3 gate) {
    MeshBuilder& mesh = context.mesh;
    for (const double s : {-1.0, 1.0}) {
        const double x = 1.07 * s;
        addBeam(mesh, gate + Vec3{x, -0.13, 0}, gate + Vec3{x, 2.28, 0}, 0.058, {DarkWood, BoatPaint});
        addSmoothFrustum(mesh, gate + Vec3{x, 2.201, 0}, 0.093, 0.063, 0.136, 7, {Brass, BoatMetal});
        if (context.journey.ferry.mission == Errand::done)
            addWavingFlag(mesh, gate + Vec3{0.51 * x - 0.414, 2.147, 0}, {0.71, 0, 0.134}, context.watch + x,
                          0.828, 1.34, s > 0 ? Cream : Red, false);
    }
    addBeam(mesh, gate + Vec3{-1.195, 2.17, 0}, gate + Vec3{1.195, 2.17, 0}, 0.051, {Brass, BoatMetal});
}

// Everything here is measured from the table point, which lies within the boards and not on the
// ground. The post feet at 0.085, and the pots that buildFamilyQuay sets at 0.096, are matched by
// hand to the upper board, so raising or thickening it means moving both.
void addTable(MeshBuilder& mesh, Vec3 table) {
    const auto at = [&](double x, double y, double z) { return table + Vec3{x, y, z}; };
    addOrientedBox(mesh, at(0, -0.059, 0), {2.33, 0.103, 0.451}, {0x65524A, Matte});
    addOrientedBox(mesh, at(0, 0.052, 0), {2.382, 0.045, 0.49}, {0xAD8162, Matte});
    for (const double x : {-2.306, 2.306}) {
        const Vec3 foot = at(x, 0.085, -0.324);
        addBeam(mesh, foot, foot + 2.205 * WorldUp, 0.047, {DarkWood, BoatPaint});
        addSmoothFrustum(mesh, foot + 2.16 * WorldUp, 0.084, 0.061, 0.094, 6, {Brass, BoatMetal});
        // The strut leans inwards, from x 2.306 on the post to 0.845 * 2.306 = 1.949 just below
        // the height of the rope's ends.
        addBeam(mesh, foot + 1.79 * WorldUp, at(0.845 * x, 2.228, -0.324), 0.034, {DarkWood, BoatPaint});
    }
    addSaggingRope(mesh, at(-2.31, 2.248, -0.324), at(2.31, 2.248, -0.324), 0.121, 0.016, Brass, 7);
    // Each lamp is three frustums stacked without gaps: 1.938 + 0.049 = 1.987, then 1.987 + 0.126
    // = 2.113, and the cap ends at 2.184. Nothing ties these heights to the rope, so a change to
    // its ends or sag needs new numbers here.
    for (const double x : {-1.44, 1.44}) {
        addSmoothFrustum(mesh, at(x, 1.938, -0.324), 0.06, 0.09, 0.049, 6, {Brass, BoatMetal});
        addSmoothFrustum(mesh, at(x, 1.987, -0.324), 0.084, 0.073, 0.126, 6, {0xFFCA67, BoatLamp});
        addSmoothFrustum(mesh, at(x, 2.113, -0.324), 0.133, 0.016, 0.071, 6, {Brass, BoatMetal});
    }
}

// ---- Pots

constexpr std::uint32_t PotColours[] = {0x974125, 0x4D7773, 0x813229, 0xAC5E31, 0x316769};

// Rings are height, radius, colour and material, from the foot upwards. The last one drops back
// from 0.578 to 0.537 inside the rim; addSaplingPot lays the soil at that same height and radius,
// 0.307, so the two close the pot together.
void addPotBody(MeshBuilder& mesh, Vec3 base, std::uint32_t own, int sides) {
    const LatheRing profile[] = {{-0.002, 0.203, Clay, Matte},    {0.082, 0.238, own, Matte},
                                 {0.344, 0.334, Cream, Matte},    {0.365, 0.342, own, Matte},
                                 {0.438, 0.358, own, Matte},      {0.492, 0.336, Clay, Matte},
                                 {0.521, 0.37, Brass, BoatMetal}, {0.567, 0.378, Brass, BoatMetal},
                                 {0.578, 0.324, Clay, Matte},     {0.537, 0.307, own, Matte}};
    buildLathe(mesh, base, profile, sides, WorldUp, {0, 0, 1});
}

// An open cone without a base, for things that rest on or in something. The indices count on the
// rim vertices following the apex directly; the modulo joins the last one back to the first.
void addLowCone(MeshBuilder& mesh, Vec3 centre, double radius, double height, int sides, std::uint32_t colour,
                double startAngle) {
    const std::uint32_t apex = addVertex(mesh, centre + height * WorldUp, WorldUp, {colour, Matte});
    for (int k = 0; k < sides; ++k) {
        const Vec3 d = directionFromYaw(2 * Pi * k / sides + startAngle);
        // The slope from rim to apex is height * up - radius * d; its dot product with this sum is
        // zero, so the normal stands square to the side.
        addVertex(mesh, centre + radius * d, normalize3(radius * WorldUp + height * d), {colour, Matte});
    }
    for (int k = 0; k < sides; ++k) addTriangleIndices(mesh, apex, apex + 1 + k, apex + 1 + (k + 1) % sides);
}

// Spilt earth around the pot; in wet weather a dark, shining ring.
void addSpill(const MovingFrameContext& context, Vec3 base, int pot) {
    const WeatherSample& weather = context.weather;
    // Wetness is decided once and overrides the tints for a diverted ferry and for ash; it also
    // changes the material.
    const bool wet = weather.afterRain > 0.13 || weather.rain > 0.16;
    const std::uint32_t inner = wet ? 0x32606A : context.journey.ferry.diverted ? 0x563C31 : 0x765340;
    const std::uint32_t outer = wet ? 0x587475 : weather.ash > 0.3 ? 0xBDA395 : 0x927057;
    MeshBuilder& mesh = context.mesh;
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    for (int k = 0; k < 12; ++k) {
        const Vec3 d = ringDirection(k, 12), ground = base + 0.003 * WorldUp;
        // The inner edge at 0.198 starts just inside the pot's foot, whose radius is 0.203. The
        // outer edge is ragged by the hash; with 12 spokes and a stride of 17, no two pots share a
        // key.
        const double reach = 0.31 + 0.062 * hashToUnit(17 * pot + k) + 0.043 * weather.afterRain;
        addVertex(mesh, ground + 0.198 * d, WorldUp, {inner, wet ? BoatMetal : Matte});
        addVertex(mesh, ground + reach * d, WorldUp, {outer, wet ? BoatMetal : Matte});
    }
    for (int k = 0; k < 12; ++k) {
        // Inner and outer vertices alternate, hence the factor 2. Spoke 11 wraps to spoke 0 and
        // closes the ring.
        const std::uint32_t here = first + 2 * k, next = first + 2 * ((k + 1) % 12);
        addTriangleIndices(mesh, here, here + 1, next + 1);
        addTriangleIndices(mesh, here, next + 1, next);
    }
}

void addFallenLeaves(MeshBuilder& mesh, Vec3 base, int pot) {
    for (int m = 0; m < 7; ++m) {
        // The leaves land outside the pot's foot, and adding the pot number to the yaw gives each
        // pot its own scatter.
        const double away = 0.318 + 0.074 * hashToUnit(34 * pot + m);
        const Vec3 centre = base + 0.006 * WorldUp + away * directionFromYaw(2.32 * m + pot);
        const Vec3 c = 0.042 * directionFromYaw(2.3 * m), e = 0.73 * rightOf(c);
        // Only one side of the leaf is lifted, by 0.021, so the two triangles meet in a crease
        // along the edge from centre - c to this corner.
        const Vec3 raised = centre + e + 0.021 * WorldUp;
        addFlatTriangle(mesh, centre - c, raised, centre + c, {m % 2 ? 0x562F21u : 0x75452Du, Matte});
        addFlatTriangle(mesh, centre - c, centre - e, raised, {Earth, Matte});
    }
}

// Detail falls away with distance: clods end at 18, the finer pot at 19, leaves at 22, spilt earth
// at 37 and the sapling at 108. The distance is the table's and not the pot's, so all five change
// together. The pot number indexes PotColours and must stay within 0 to 4.
void addSaplingPot(const MovingFrameContext& context, Vec3 base, int pot, double growth, double distance) {
    MeshBuilder& mesh = context.mesh;
    const bool withered = context.journey.ferry.diverted;  // the high pass was too cold
    const int sides = distance < 19 ? 13 : 8;
    if (distance < 37) addSpill(context, base, pot);
    if (withered && distance < 22) addFallenLeaves(mesh, base, pot);
    addPotBody(mesh, base, PotColours[pot], sides);
    addLowCone(mesh, base + 0.537 * WorldUp, 0.307, 0.041, sides, Earth, 0);
    for (int p = 0; distance < 18 && p < 8; ++p) {
        // One key for each clod; its distance from the stem is drawn 131 further on, so it does
        // not follow the clod's size.
        const int key = 197 * pot + 2 + 79 * p;
        const double away = 0.111 + 0.131 * hashToUnit(key + 131), size = 0.026 + 0.021 * hashToUnit(key);
        // The soil cone's surface lies at 0.578 - 0.1336 * away, as 0.041 / 0.307 = 0.1336.
        // Starting from 0.573 therefore sinks each clod about 0.005 into the slope wherever it
        // falls.
        addLowCone(mesh, base + (0.573 - 0.134 * away) * WorldUp + away * directionFromYaw(2.4 * p + pot),
                   size, 0.58 * size, 5, p % 3 ? 0x674636 : 0x946B48, 0.789 * p);
    }
    // Growth arrives as 0 to 3 days and is passed on as 0 to 1.
    if (!withered && distance < 108)
        addSapling(context, base + 0.551 * WorldUp, pot, growth / 3, distance < 23);
}

// The saplings grow in the evening hour of each day.
double grownBy(double watch) {
    // Whole cycles are counted from watch 466, and each adds its one day of growth during its
    // first 77 units. At 466 the result is 0, at 504.5 it is 0.5, and from 543 it rests at 1 until
    // the next cycle. The floor keeps this right before 466 too.
    const double days = (watch - 466) / WeatherCycle, whole = std::floor(days);
    return whole + smoothstep01((days - whole) * WeatherCycle / 77);
}

}  // namespace

void buildFamilyQuay(const MovingFrameContext& context) {
    const Vec3 table = context.fromEye(stageSpotB3);
    const double distance = vectorLength(table);
    // The table alone decides, so the gate vanishes with it.
    if (distance > 118) return;
    addGate(context, context.fromEye(stageSpotB4));
    addTable(context.mesh, table);

    const FerryState& ferry = context.journey.ferry;
    if (ferry.mission != Errand::done) return;
    // A difference of two running totals counts only growth since the mooring. Moored at 504.5 and
    // seen one cycle later, the pots have grown 1.5 - 0.5 = 1 day. They are full grown at 3.
    const double growth = std::clamp(grownBy(context.watch) - grownBy(ferry.mooredAt), 0.0, 3.0);
    // The pots stand 0.934 apart, from x 1.868 down to -1.868. Their widest radius is 0.378, which
    // leaves about 0.18 between neighbours; the sine shifts them slightly out of line.
    for (int pot = 0; pot < 5; ++pot)
        addSaplingPot(context, table + Vec3{0.934 * (2 - pot), 0.096, 0.062 * sinExact(2.81 * pot + 0.172)},
                      pot, growth, distance);
}
