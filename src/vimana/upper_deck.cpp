// The upper deck: its floor and stair, railings, lanterns and the saddle-shaped canopy.
#include <algorithm>
#include <cmath>

#include "foundation/shaping.h"
#include "vimana/hall_builders.h"
#include "vimana/hull.h"
#include "vimana/parts.h"
#include "vimana/roof.h"
#include "world/layout/lamps.h"

namespace hall {
namespace {

// Builds the upper deck in three separate parts that share the mesh and agree through common
// coordinates. addUpperStair lays the floor around the stair's well, closes the cut roof and adds
// the flight from the main deck. buildUpperDeckRailings sets posts at the canopy rows, hangs the
// lanterns from them and leaves gaps for the stair and the port landing. buildUpperDeckCanopy
// skins sixteen wedges over a stack of ring sections, then adds the ridge and its end ornaments.
constexpr double SternEnd = -5.55, BowEnd = 0.82;
constexpr Finish NavyWood{0x15324A, Timber}, Navy{0x15324A, Paint}, Terracotta{0xA54C26, Timber};

// Planks around the stair's well, and a landing that juts out to port.
void addDeckFloor(MeshBuilder& mesh) {
    constexpr Finish Planks{0x985530, Timber};
    // The aft planks end at z = -2.54. Forward of that the floor is two pieces, whose gap from x =
    // 1.142 to 2.722 is the well; its width of 1.58 is twice the 0.79 used in addStairWell.
    addOrientedBox(mesh, {0, 5.408, -4.045}, {3.36, 0.092, 1.505}, Planks);
    addOrientedBox(mesh, {-1.109, 5.408, -0.86}, {2.251, 0.092, 1.68}, Planks);
    addOrientedBox(mesh, {3.041, 5.408, -0.86}, {0.319, 0.092, 1.68}, Planks);
    // Spans z from -4.69 to -2.94, the limits at which addDeckEdge breaks off the port strip, so
    // they change together.
    addOrientedBox(mesh, {-3.74, 5.408, -3.815}, {0.38, 0.092, 0.875}, {0x7B422A, Timber});
}

void addDeckEdgeStrip(MeshBuilder& mesh, double side, double z0, double z1) {
    if (z0 >= z1) return;
    const double inner = 3.36 * side, outer = 4.131 * side, y = 5.419;
    addFacingQuad(mesh, {inner, UpperDeck, z0}, {outer, y, z0}, {outer, y, z1}, {inner, UpperDeck, z1},
                  WorldUp, Lagoon);
    addBeam(mesh, {outer, y, z0}, {outer, y, z1}, 0.054, Brass);
    addBeam(mesh, {outer, y - 0.074, z0}, {outer, y - 0.074, z1}, 0.043, NavyWood);
    addBeam(mesh, {inner, UpperDeck, z0}, {inner, UpperDeck, z1}, 0.026, Bronze);
}

void addDeckEdge(MeshBuilder& mesh, double side) {
    for (const double z : {SternEnd, -2.54, BowEnd})
        addBeam(mesh, {3.36 * side, 5.352, z}, {3.98 * side, 5.352, z}, 0.062, Wood);
    if (side < 0) {  // the landing interrupts it
        addDeckEdgeStrip(mesh, side, SternEnd, -4.69);
        addDeckEdgeStrip(mesh, side, -2.94, BowEnd);
    } else {
        addDeckEdgeStrip(mesh, side, SternEnd, BowEnd);
    }
}

// Closes the house's roof where the upper deck cuts it off.
void addGable(MeshBuilder& mesh, double side) {
    const auto addPiece = [&](int line, double z, double facing) {
        const Vec3 lift{0, HouseLift, 0};
        const Vec3 inner = roofPoint(z, side, line) + lift, outer = roofPoint(z, side, line + 1) + lift;
        addFacingQuad(mesh, {inner.x, 5.34, z}, {outer.x, 5.34, z}, outer, inner, {0, 0, facing}, NavyWood);
    };
    constexpr double Proud = 0.003;  // of the floor's edge, which ends in the same plane
    for (int line = 0; line < 7; ++line) {
        addPiece(line, SternEnd - Proud, 1);
        if (side < 0 || line >= 4) addPiece(line, BowEnd + Proud, -1);  // the stair comes up to starboard
    }
}

void addStairWell(MeshBuilder& mesh, double v) {
    // v is -1 or 1 for the two sides. The posts' inner faces lie 0.737 from the stair's middle,
    // 0.002 clear of the flight's half width of 0.735.
    const double x = LookoutStairX + 0.79 * v;
    constexpr Finish Post{0x772F21, Timber};
    addBeam(mesh, {x, 2.774, 2.56}, {x, 5.433, -2.54}, 0.074, Wood);
    addBeam(mesh, {x, 2.774 + 0.074, 2.56}, {x, 5.433 + 0.074, -2.54}, 0.018, PaleGold);
    addOrientedBox(mesh, {x, 4.54, -2.54}, {0.053, 1.84, 0.06}, Post);
    addOrientedBox(mesh, {x, 2.779, 2.43}, {0.053, 0.079, 0.06}, Post);
    addBeam(mesh, {x, 5.571, -2.54}, {x, 5.571, 0.64}, 0.031, Wood);
    addBeam(mesh, {x, 6.326, -2.54}, {x, 6.326, 0.64}, 0.031, Brass);
    for (const double z : {-2.54, -1.5, -0.46, 0.58})
        addBeam(mesh, {x, UpperDeck, z}, {x, 6.3, z}, 0.03, Wood);
    const auto addChevron = [&](double y, double z) {
        // Each call draws one arm, from its own side to the tip on the middle line, so a chevron
        // is whole only after both calls. The tip lies towards the stern, the way the stair
        // climbs.
        addStrip(mesh, {LookoutStairX + 0.311 * v, y, z}, {LookoutStairX, y, z - 0.19}, 0.044, PaleGold,
                 WorldUp);
    };
    addChevron(5.50084, -2.784);
    addChevron(2.70084, 3.003);
}

// Sixteen two-coloured rays inside a brass ring, inlaid in the floor.
void addFloorStar(MeshBuilder& mesh) {
    const Vec3 centre{-0.887, 5.50061, -2.885};
    for (int i = 0; i < 16; ++i) {
        const Vec3 along = ringDirection(i, 16), across = rightOf(along);
        // Odd rays are short, and the even ones alternate between long and middling: eight of
        // 0.71, four of 0.98 and four of 1.272, all inside the brass ring at 1.34.
        const double length = i % 2 ? 0.71 : i % 4 ? 0.98 : 1.272;
        for (const double side : {-1.0, 1.0})
            addOrientedTriangle(mesh, centre + 0.106 * along, centre + length * along,
                                centre + 0.475 * along + 0.092 * side * across, WorldUp,
                                side < 0 ? Lagoon : PaleGold);
        addStrip(mesh, centre + 1.34 * along, centre + 1.34 * ringDirection(i + 1, 16), 0.03, Brass, WorldUp);
    }
}

void addHatchLines(MeshBuilder& mesh) {
    for (int copy = 0; copy < 2; ++copy)
        for (const double z : {-4.67, -2.974})
            addStrip(mesh, {-4.094, 5.5006, z}, {-3.044, 5.5006, z}, 0.037, {0xA54C26, Metal}, WorldUp);
}

}  // namespace

void addUpperStair(MeshBuilder& mesh) {
    addDeckFloor(mesh);
    for (const double side : Sides) addDeckEdge(mesh, side);
    for (const double side : Sides) addGable(mesh, side);
    addStairFlight(mesh, {LookoutStairX, MainDeck, InnerStairsZ},
                   {LookoutStairX, UpperDeck, LookoutStairHead}, 0.735, LookoutStairSteps, true);
    for (const double v : {-1.0, 1.0}) addStairWell(mesh, v);
    addFloorStar(mesh);
    addHatchLines(mesh);
}

namespace {

void addRailSpan(MeshBuilder& mesh, Vec3 from, Vec3 to) {
    for (const double height : {0.109, 0.205, 0.749, 0.839}) {
        // The comparison is exact because the loop hands over the very literal 0.749; changing the
        // handrail's height means changing both.
        const bool handrail = height == 0.749;
        addBeam(mesh, from + height * WorldUp, to + height * WorldUp, handrail ? 0.052 : 0.031,
                handrail ? Wood : Brass);
    }
    // Rounded down, so a span shorter than about 0.53 gets none. The aft span of 6.38 gives 12.06
    // and so 12 balusters, 6.38 / 13 = 0.491 apart, with none at the ends.
    const int balusters = static_cast<int>(1.89 * vectorLength(to - from));
    for (int i = 1; i <= balusters; ++i) {
        const Vec3 foot = from + i / (balusters + 1.0) * (to - from);
        addBeam(mesh, foot + 0.224 * WorldUp, foot + 0.728 * WorldUp, 0.024, Verdigris);
    }
}

void addLantern(MeshBuilder& mesh, Vec3 post, Vec3 lamp) {
    constexpr LatheRing DeckLanternProfile[] = {
        {0, 0.019, Bronze},    {0.116, 0.127, BrightBrass}, {0.149, 0.115, {0xFFAC43, Glow}},
        {0.391, 0.115, Brass}, {0.407, 0.179, Wood},        {0.452, 0.132, Brass},
        {0.526, 0.021, Brass}};
    // The lamp point lies midway between the profile's rings at 0.149 and 0.391. The profile's top
    // comes out at lamp + 0.256, so it meets the arm at 0.253.
    const Vec3 hook = lamp + 0.253 * WorldUp;
    addBeam(mesh, {post.x, hook.y, post.z}, hook, 0.029, Brass);
    buildLathe(mesh, lamp - 0.27 * WorldUp, DeckLanternProfile, 8);
}

constexpr double CanopyRows[] = {-5.292, -2.755, 0.52};

// Gives back an element of CanopyRows itself, not a computed value, so addCanopyPost may compare
// it with ==. A lamp midway between two rows goes to the earlier one.
double nearestCanopyRow(double z) {
    return *std::ranges::min_element(CanopyRows, {}, [z](double row) { return std::abs(row - z); });
}

void addCanopyPost(MeshBuilder& mesh, double z, double side) {
    const double x = 3.202 * side;
    addOrientedBox(mesh, {x, 6.88, z}, {0.089, 1.38, 0.089}, Wood);
    for (const double height : {0.11, 0.669, 2.049, 2.373}) {
        addOrientedBox(mesh, {x, UpperDeck + height, z}, {0.127, 0.058, 0.127}, Brass);
        addOrientedBox(mesh, {x, UpperDeck + height + 0.083, z}, {0.113, 0.029, 0.114}, Lagoon);
    }
    // A lantern hangs from one post: that of its nearest row, on its own side. A lamp at x = 0
    // would get none.
    for (const Vec3& lamp : DeckLanterns)
        if (nearestCanopyRow(lamp.z) == z && lamp.x * side > 0) addLantern(mesh, {x, 0, z}, lamp);
    if (side < 0 && z < 0)
        addOrientedBox(mesh, {x, 6.629, z}, {0.106, 0.285, 0.107}, {0xB13719, Cloth});  // the way out
    for (const double t : {-1.0, 1.0}) {
        addBeam(mesh, {x, 7.776, z}, {x, 8.231, z + 0.738 * t}, 0.072, Terracotta);
        addBeam(mesh, {x, 7.747, z}, {x, 8.198, z + 0.738 * t}, 0.026, Brass);
    }
    addBeam(mesh, {x, 7.722, z}, {4.026 * side, 5.4, z}, 0.067, Wood);
}

void addLampPost(MeshBuilder& mesh) {
    // Only x and z follow LookoutLamp; the heights below are fixed, so a change of its y does not
    // move this post.
    constexpr double X = LookoutLamp.x, Z = LookoutLamp.z;
    addOrientedBox(mesh, {X, 6.057, Z}, {0.131, 0.557, 0.133}, NavyWood);
    for (const double height : {0.19, 1.077, 1.452})
        addOrientedBox(mesh, {X, UpperDeck + height, Z}, {0.191, 0.036, 0.184}, Brass);
    for (const double t : {-1.0, 1.0})
        addBeam(mesh, {X, 6.59, Z + 0.145 * t}, {X, 6.951, Z + 0.145 * t}, 0.021, BrightBrass);
    addFacetedFrustum(mesh, {X, 6.613, Z}, 0.099, 0.087, 0.316, 7, {0xFF9C36, Glow});
}

}  // namespace

void buildUpperDeckRailings(MeshBuilder& mesh) {
    for (const double side : Sides)
        for (const double z : CanopyRows) addCanopyPost(mesh, z, side);

    addRailSpan(mesh, {-3.19, UpperDeck, -5.312}, {3.19, UpperDeck, -5.312});
    // Stops at x = 1.14, where the stair's well begins.
    addRailSpan(mesh, {-3.19, UpperDeck, 0.523}, {1.14, UpperDeck, 0.523});
    for (const double side : Sides)
        addRailSpan(mesh, {3.209 * side, UpperDeck, -2.755}, {3.209 * side, UpperDeck, 0.512});
    // Starboard alone: the port side stays open aft of -2.755, where the landing joins the deck.
    addRailSpan(mesh, {3.209, UpperDeck, -5.31}, {3.209, UpperDeck, -2.755});
    addLampPost(mesh);
}

namespace {

struct CanopySection {
    double halfWidth, halfDepth, height, cornerInset, cornerRise;
    Finish finish;  // of the band above it
};
// Neighbouring rows bound a band, so their order shapes the roof. addCanopySegment picks its
// ribbed bands by index, and these shift if a row is inserted before them.
constexpr CanopySection CanopySections[] = {
    {3.27, 2.994, 8.091, 0.31, 0.048, Wood},
    {4.116, 3.492, 8.037, 0.325, 0.29, Bronze},
    {4.139, 3.514, 8.112, 0.322, 0.317, Navy},
    {4.093, 3.504, 8.202, 0.33, 0.332, Brass},
    {4.106, 3.504, 8.242, 0.342, 0.336, Lagoon},
    {3.01, 2.462, 8.446, 0.43, 0.141, {0x532B26, Paint}},
    {2.692, 2.087, 8.587, 0.36, 0.058, Terracotta},
    {2.75, 2.157, 8.629, 0.335, 0.067, Bronze},
    {2.761, 2.166, 8.684, 0.334, 0.082, {0xCA7037, Paint}},
    {2.682, 2.074, 8.702, 0.33, 0.089, {0x903D28, Paint}},
    {1.922, 1.072, 8.917, 0.311, 0.041, {0xBE622E, Paint}},
    {1.544, 0.273, 9.183, 0.152, 0.035, Terracotta},
    {1.575, 0.222, 9.217, 0.118, 0.019, Brass},
    {1.554, 0.185, 9.247, 0.081, 0.014, Navy},
};

// Sixteen directions around the canopy's middle; its sides rise and its top leans towards the stern.
Vec3 canopyRingPoint(const CanopySection& section, int i) {
    const Vec3 direction = ringDirection(i, 16);
    // Dividing by the larger component moves the point from a circle to a square, where one
    // coordinate is 1 or -1. A direction of (0.38, 0.92) becomes (0.41, 1) with corner 0.41;
    // corner is 0 in the middle of a side and 1 on the diagonal.
    const double reach = std::max(std::abs(direction.x), std::abs(direction.z));
    const double x = direction.x / reach, z = direction.z / reach;
    const double corner = std::min(std::abs(x), std::abs(z));
    // saddle lifts a point with the square of x, while lean moves a whole ring down and aft. Both
    // depend on the section's height alone.
    const double saddle = ramp(section.height, 8.09, 0.8100000000000005);
    const double lean = ramp(section.height, 8.252, 0.9550000000000001);
    return {(section.halfWidth - section.cornerInset * corner) * x,
            section.cornerRise * corner * corner + section.height + 0.178 * saddle * x * x - 0.381 * lean,
            (section.halfDepth - section.cornerInset * corner) * z - 2.78 - 0.043 * saddle * x * x -
                0.319 * lean};
}

void addCanopySegment(MeshBuilder& mesh, int i) {
    const CanopySection &eave = CanopySections[0], &crown = std::end(CanopySections)[-1];
    for (int j = 1; j < static_cast<int>(std::size(CanopySections)); ++j) {
        const CanopySection &lower = CanopySections[j - 1], &upper = CanopySections[j];
        const Vec3 a = canopyRingPoint(lower, i), b = canopyRingPoint(lower, i + 1);
        const Vec3 c = canopyRingPoint(upper, i), d = canopyRingPoint(upper, i + 1);
        addQuad(mesh, a, b, d, c, lower.finish);
        // These are the bands that narrow most on the way up; even i gives each of them eight
        // ribs.
        const bool ribbed = j == 5 || j == 6 || j == 10 || j == 11;
        if (ribbed && i % 2 == 0) addBeam(mesh, a, c, 0.027, Brass);
    }
    addOrientedTriangle(mesh, {0, 8.091, -2.78}, canopyRingPoint(eave, i), canopyRingPoint(eave, i + 1),
                        -WorldUp, NavyWood);
    // The crown's middle has to match the last section after its lean: 9.247 - 0.381 = 8.866 in
    // height and -2.78 - 0.319 = -3.099 in z.
    addOrientedTriangle(mesh, {0, 8.866, -3.099}, canopyRingPoint(crown, i), canopyRingPoint(crown, i + 1),
                        WorldUp, PaleGold);
}

void addRidge(MeshBuilder& mesh) {
    const auto at = [](int k) {
        // t goes from -1 to 1 as k goes from 0 to 6. sag is 0 at the ends and 1 in the middle, so
        // the ridge dips from 9.022 to 8.868, as the saddle does.
        const double t = k / 3.0 - 1, sag = 1 - t * t;
        return Vec3{1.528 * t, 9.022 - 0.154 * sag, -3.139 + 0.043 * sag};
    };
    for (int k = 0; k < 6; ++k) {
        addBeam(mesh, at(k), at(k + 1), 0.082, Terracotta);
        addBeam(mesh, at(k) + 0.074 * WorldUp, at(k + 1) + 0.074 * WorldUp, 0.019, BrightBrass);
    }
}

}  // namespace

void buildUpperDeckCanopy(MeshBuilder& mesh) {
    constexpr LatheRing CanopyOrnamentProfile[] = {
        {0, 0.123, Bronze},     {0.057, 0.138, Brass},       {0.139, 0.129, Navy},
        {0.212, 0.092, Bronze}, {0.244, 0.042, BrightBrass}, {0.271, 0, {0xF1C573, Polished}}};
    for (int i = 0; i < 16; ++i) addCanopySegment(mesh, i);
    addRidge(mesh);
    // The axis points outwards, so the ornaments lie on their sides near the ridge's ends, at the
    // same height and z.
    for (const double side : Sides)
        buildLathe(mesh, {1.44 * side, 9.022, -3.139}, CanopyOrnamentProfile, 9, {side, 0, 0}, WorldUp);
}

}  // namespace hall
