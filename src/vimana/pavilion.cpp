// The pavilion over the helm: a platform on the house's roof, columns, cusped arches and a two-tier roof.
#include <algorithm>
#include <cmath>

#include "foundation/shaping.h"
#include "vimana/hall_builders.h"
#include "vimana/hull.h"
#include "vimana/parts.h"
#include "vimana/roof.h"

namespace hall {
namespace {

// A level rectangle with cut corners about the pavilion's middle; its finish belongs to the band above it.
struct LoftSection {
    double halfWidth, halfDepth, height, chamfer;
    Finish finish;
};
// The roof's crown lies 1.096 forward of its middle, which is the shift that sweepRoofPoint adds
// at the top: 4.067 + 1.096 = 5.163. Change the two together.
constexpr double MiddleZ = 4.067, CrownZ = 5.163;

// Read in order, the sections climb the outside to 4.546, go inwards at that height and drop to
// 4.365 inside, which leaves the middle open.
constexpr LoftSection PavilionPlatformSections[] = {
    {1.822, 2.966, 4.201, 0.177, RussetWood}, {1.941, 3.069, 4.398, 0.214, Midnight},
    {2.145, 3.212, 4.409, 0.275, Copper},     {2.172, 3.23, 4.463, 0.28, Midnight},
    {2.153, 3.22, 4.513, 0.263, Gold},        {2.153, 3.22, 4.546, 0.263, Wood},
    {1.377, 2.746, 4.546, 0.04, Wood},        {1.377, 2.746, 4.365, 0.04, RussetWood},
};
// From the underside of the eaves to the crown. buildPavilionRoof names rows 5, 11 and 17 by
// number for the slats, and addSlattedBand treats 17 apart, so a row added or removed before them
// shifts those numbers.
constexpr LoftSection PavilionRoofSections[] = {
    {1.955, 3.04, 6.592, 0.224, RussetWood},
    {2.637, 3.592, 6.496, 0.537, DarkWood},
    {2.987, 3.936, 6.537, 0.81, Bronze},
    {2.997, 3.953, 6.604, 0.81, Midnight},
    {2.958, 3.913, 6.686, 0.81, BrightGold},
    {2.966, 3.916, 6.719, 0.81, {0x27625D, Cloth}},
    {2.036, 3.046, 7.063, 0.66, {0x216578, Paint}},
    {1.916, 2.938, 7.213, 0.655, RussetWood},
    {1.966, 3.007, 7.272, 0.625, Bronze},
    {2.238, 3.323, 7.313, 0.663, Midnight},
    {2.238, 3.323, 7.39, 0.663, Copper},
    {2.184, 3.248, 7.428, 0.644, {0x1E5566, Cloth}},
    {1.633, 2.443, 7.724, 0.604, {0xB06032, Metal}},
    {1.477, 2.103, 7.933, 0.543, Copper},
    {1.324, 1.826, 7.989, 0.513, RussetWood},
    {1.281, 1.624, 8.073, 0.574, Midnight},
    {1.377, 1.674, 8.112, 0.677, Gold},
    {1.378, 1.678, 8.152, 0.677, Jade},
    {0.881, 1.006, 8.322, 0.414, Copper},
    {0.413, 0.432, 8.416, 0.184, Brass},
};

// Roofs lean and narrow towards the bow, and their eaves turn up there and at the corners.
Vec3 sweepRoofPoint(Vec3 p) {
    // `low` is 1 at the eaves, up to y 6.71, and fades to 0 at 8.15. `bow` grows from 0 at z 3.067
    // to 1 at 7.747.
    const double low = smoothStep(8.15, 6.71, p.y), bow = smoothStep(3.067, 7.747, p.z);
    // At the eaves, the roof narrows to 1 - 0.059 - 0.174 = 0.767 of its width by the bow.
    const double x = p.x * (1 - 0.059 * low - 0.174 * low * bow);
    const double centre = smoothStep(2.0, 0.614, std::abs(x));
    // `crown` grows from 0 at 6.746 to 1 at 8.399, so the topmost section gets the full shift
    // forward while the lowest eaves get none of it.
    const double crown = smoothStep(6.746, 8.399, p.y), slope = smoothStep(6.673, 7.345, p.y);
    // In y, the first term lifts the eaves with the distance from the middle, by 0.104 at x 3, and
    // the second by up to 0.524 towards the bow. The last two add a lift to the middle of the bow
    // and to the slope above it.
    return {x * (1 - (0.178 + 0.059 * bow) * crown),
            p.y + low * (std::abs(p.x) * 0.104 / 3 + 0.524 * bow) + 0.206 * low * bow * centre +
                0.207 * low * bow * slope,
            p.z + low * (0.088 + 0.256 * bow) + 1.096 * crown};
}

// Eight points, from the stern's starboard end around the starboard side.
Vec3 loftRingPoint(const LoftSection& section, int i) {
    const auto& [w, d, h, c, finish] = section;
    // Points 1, 2, 5 and 6 lie on the long sides, the others on the ends. An edge from an even
    // point to the next is therefore a cut corner, from 1 or 5 a side, and from 3 or 7 an end;
    // addSlattedBand counts on this.
    const bool onSide = i % 4 == 1 || i % 4 == 2;
    const double x = (i >= 4 ? -1 : 1) * (onSide ? w : w - c);
    const double z = (i >= 2 && i <= 5 ? 1 : -1) * (onSide ? d - c : d) + MiddleZ;
    // Separates roof from platform by height: the platform's sections stay below 4.6 and are not
    // swept, the roof's start at 6.496.
    return h > 6 ? sweepRoofPoint({x, h, z}) : Vec3{x, h, z};
}

// Joins two rings by eight quads in the finish of the lower one. `lower` means the earlier section
// in the list; it can lie higher, as in the platform's last band.
void loftSections(MeshBuilder& mesh, const LoftSection& lower, const LoftSection& upper) {
    for (int i = 0; i < 8; ++i) {
        const int j = (i + 1) % 8;
        const Vec3 a = loftRingPoint(lower, i), b = loftRingPoint(lower, j);
        const Vec3 c = loftRingPoint(upper, j), d = loftRingPoint(upper, i);
        // On a flat band the two products point opposite ways, and a, d, c, b is used. On the
        // starboard side this goes up and then forward, so it faces outwards. Where the sections
        // turn inwards at one height the band faces up, and where they descend inside it faces the
        // opening. Reversing a list of sections would turn these faces round.
        if (dot(cross(b - a, c - a), cross(d - a, b - a)) < 0)
            addQuad(mesh, a, d, c, b, lower.finish);
        else
            addQuad(mesh, a, b, c, d, lower.finish);
    }
}

void capLoftSection(MeshBuilder& mesh, const LoftSection& section, bool top) {
    // The hub of the fan has to follow its ring: the top ring has been swept forward to CrownZ,
    // while the underside's hub stays at MiddleZ.
    const Vec3 centre{0, section.height, top ? CrownZ : MiddleZ};
    for (int i = 0; i < 8; ++i)
        addOrientedTriangle(mesh, centre, loftRingPoint(section, i), loftRingPoint(section, (i + 1) % 8),
                            top ? WorldUp : -WorldUp, section.finish);
}

// Struts from the house's roof up to the platform's edge.
void addPlatformBracket(MeshBuilder& mesh, double side, double z) {
    // Of the four bracket stations, only 1.241 is affected: on the starboard side its strut starts
    // at z 2.62 and leans back to the platform's edge.
    const double footZ = side > 0 ? std::max(z, 2.62) : z;  // the roof is open over the upper stair
    const Vec3 roof = roofPoint(footZ, side, 1), edge{1.948 * side, 4.346, z};
    addBeam(mesh, roof, edge, 0.097, Wood);
    addBeam(mesh, edge, {2.421 * side, roof.y - 0.341, footZ}, 0.078, Wood);
    addBeam(mesh, roof, {1.39 * side, 4.409, z}, 0.067, PaleWood);
    addOrientedBox(mesh, {1.39 * side, 4.297, z}, {0.084, 0.038, 0.086}, Brass);
}

// Seven bands between the eight sections, then, for each side, a bearer along the opening and four
// brackets.
void buildPavilionPlatform(MeshBuilder& mesh) {
    for (std::size_t i = 1; i < std::size(PavilionPlatformSections); ++i)
        loftSections(mesh, PavilionPlatformSections[i - 1], PavilionPlatformSections[i]);
    for (const double side : Sides) {
        addOrientedBox(mesh, {1.433 * side, 4.363, 4.644}, {0.078, 0.167, 2.142}, DarkWood);
        for (const double z : {1.241, 3.27, 5.26, 6.879}) addPlatformBracket(mesh, side, z);
    }
}

// Brass strips at the corners of a sloping band and thin slats between them.
void addSlattedBand(MeshBuilder& mesh, int row) {
    const LoftSection &lower = PavilionRoofSections[row], &upper = PavilionRoofSections[row + 1];
    for (int i = 0; i < 8; ++i) {
        const int j = (i + 1) % 8;
        // The number of parts an edge is divided into, one more than its slats: a side gets eight,
        // an end six and a cut corner one. Row 17, the small band below the crown, gets one on
        // every edge.
        const int pieces = row == 17 || i % 2 == 0 ? 2 : i % 4 == 1 ? 9 : 7;
        const Vec3 a = loftRingPoint(lower, i), b = loftRingPoint(lower, j);
        const Vec3 c = loftRingPoint(upper, j), d = loftRingPoint(upper, i);
        addBeam(mesh, a, d, 0.031, Copper);
        for (int k = 1; k < pieces; ++k) {
            const double t = k / double(pieces);
            // The same fraction along the lower and the upper edge, so the slats draw together as
            // the band narrows. The offsets lift them just clear of the surface.
            const Vec3 foot = a + t * (b - a) + 0.006 * WorldUp, head = d + t * (c - d) + 0.009 * WorldUp;
            const Vec3 half = 0.011 * normalize3(b - a);
            // Slats 1, 4 and 7 are dark, the rest bronze.
            addFacingQuad(mesh, foot - half, foot + half, head + half, head - half, WorldUp,
                          k % 3 == 1 ? Finish{0x192F49, Timber} : Bronze);
        }
    }
}

// Each petal is two triangles that share the line from root to tip. At the waist that line is
// about 0.109 high and the outer corners 0.078, so the petal has a ridge along its middle. The
// roots lie inside the finial, and the tips come out of it.
void addCrownPetals(MeshBuilder& mesh) {
    const Vec3 foot{0, 8.442, CrownZ};
    for (int i = 0; i < 16; ++i) {
        const Vec3 out = ringDirection(i, 16), across = rightOf(out);
        const Vec3 root = foot + 0.142 * out, tip = foot + 0.406 * out + 0.186 * WorldUp;
        const Vec3 waist = foot + 0.297 * out + 0.078 * WorldUp;
        addOrientedTriangle(mesh, root, tip, waist - 0.061 * across, out, BrightCopper);
        addOrientedTriangle(mesh, root, waist + 0.061 * across, tip, out, Gold);
    }
}

// The bands leave the loft open at both ends, so the first section is closed from below and the
// last from above.
void buildPavilionRoof(MeshBuilder& mesh) {
    constexpr LatheRing PavilionFinialProfile[] = {{0, 0.368, Midnight},         {0.038, 0.409, Brass},
                                                   {0.094, 0.413, Copper},       {0.143, 0.279, Jade},
                                                   {0.161, 0.144, BrightBrass},  {0.212, 0.198, Brass},
                                                   {0.298, 0.245, BrightCopper}, {0.411, 0.224, Brass},
                                                   {0.49, 0.126, BrightGold},    {0.504, 0.062, Copper},
                                                   {0.542, 0.114, Brass},        {0.567, 0.115, BrightBrass},
                                                   {0.602, 0.041, BrightGold},   {0.72, 0, Brass}};
    for (std::size_t i = 1; i < std::size(PavilionRoofSections); ++i)
        loftSections(mesh, PavilionRoofSections[i - 1], PavilionRoofSections[i]);
    capLoftSection(mesh, PavilionRoofSections[0], false);
    capLoftSection(mesh, std::end(PavilionRoofSections)[-1], true);
    for (const int row : {5, 11, 17}) addSlattedBand(mesh, row);
    // The finial starts at 8.398, slightly below the top section at 8.416, so no gap shows between
    // them.
    buildLathe(mesh, {0, 8.398, CrownZ}, PavilionFinialProfile, 18);
    addCrownPetals(mesh);
}

// The columns start 0.026 below the platform's top at 4.546, so their feet are sunk into it.
constexpr double ColumnX = 1.913, Floor = 4.52;

void addPavilionColumn(MeshBuilder& mesh, Vec3 base) {
    constexpr LatheRing PavilionColumnProfile[] = {
        {0, 0.177, RussetWood},     {0.082, 0.177, Copper},
        {0.115, 0.194, Copper},     {0.191, 0.129, {0x216578, Paint}},
        {0.232, 0.165, Brass},      {0.27, 0.152, Wood},
        {0.346, 0.103, RussetWood}, {0.386, 0.111, Gold},
        {0.436, 0.11, Wood},        {1.542, 0.081, Wood},
        {1.57, 0.101, Brass},       {1.631, 0.101, Jade},
        {1.692, 0.131, Jade},       {1.719, 0.112, BrightCopper},
        {1.758, 0.144, Brass},      {1.875, 0.211, RussetWood},
        {1.908, 0.218, Copper},     {1.958, 0.225, RedWood}};
    buildLathe(mesh, base, PavilionColumnProfile, 8);
    // The block reaches from 1.917 to 2.083 above the foot and covers the open end of the turned
    // column at 1.958.
    addOrientedBox(mesh, base + 2 * WorldUp, {0.195, 0.083, 0.191}, Wood);
}

// Half of a cusped arch from the column to the crown: fraction of the span, height over the columns' feet.
constexpr struct {
    double along, height;
} PavilionArchProfile[] = {{0, 1.295},     {0.081, 1.328}, {0.165, 1.521}, {0.241, 1.698},
                           {0.277, 1.762}, {0.295, 1.706}, {0.371, 1.782}, {0.5, 1.875}};

// `span` is the whole way to the other column, but the profile stops at half of it. A second call
// from the other end, with the span reversed, meets this one at the crown.
void addArchHalf(MeshBuilder& mesh, Vec3 base, Vec3 span, Vec3 outward) {
    // The wall is 0.056 thick to either side of the line between the columns. The brass edge
    // stands at 0.064, so it lies 0.008 in front of the outer face.
    const Vec3 out = 0.056 * outward, proud = 0.064 * outward, edge = 0.041 * WorldUp;
    // Seven pieces between the eight points of the profile; a change in its length has to be made
    // here too.
    for (int k = 0; k < 7; ++k) {
        const Vec3 foot0 = base + PavilionArchProfile[k].along * span,
                   foot1 = base + PavilionArchProfile[k + 1].along * span;
        const Vec3 arch0 = foot0 + PavilionArchProfile[k].height * WorldUp,
                   arch1 = foot1 + PavilionArchProfile[k + 1].height * WorldUp;
        const Vec3 top0 = foot0 + 2.01 * WorldUp, top1 = foot1 + 2.01 * WorldUp;
        // Piece 4 is the cusp, the one place where the profile falls on its way to the crown, from
        // 1.762 to 1.706. It gets a colour of its own.
        addFacingQuad(mesh, arch0 + out, arch1 + out, top1 + out, top0 + out, outward,
                      {k == 4 ? 0x216578u : 0x912F1Du, Timber});
        addFacingQuad(mesh, arch0 - out, arch1 - out, top1 - out, top0 - out, -outward, DarkWood);
        // The underside, which joins the outer and inner faces along the curve.
        addFacingQuad(mesh, arch0 - out, arch1 - out, arch1 + out, arch0 + out, -WorldUp, PaleWood);
        addFacingQuad(mesh, arch0 + proud, arch1 + proud, arch1 + proud + edge, arch0 + proud + edge, outward,
                      Brass);
    }
}

// The ends are the feet of the columns. The lintel runs at 2.037 above them and covers the upper
// edge of the arch at 2.01.
void addPavilionArch(MeshBuilder& mesh, Vec3 from, Vec3 to, Vec3 outward) {
    const Vec3 lintel = 2.037 * WorldUp, face = lintel + 0.095 * outward;
    addBeam(mesh, from + lintel, to + lintel, 0.103, DarkWood);
    addBeam(mesh, from + face, to + face, 0.027, Brass);
    addArchHalf(mesh, from, to - from, outward);
    addArchHalf(mesh, to, from - to, outward);
    // Spans of up to 1 stop here; wider ones also get a low rail and a pendant on a rod below the
    // crown.
    if (vectorLength(to - from) <= 1) return;

    constexpr LatheRing ArchPendantProfile[] = {
        {-0.13, 0, Gold}, {-0.041, 0.081, BrightCopper}, {0.01, 0.052, Brass}, {0.077, 0, BrightBrass}};
    const Vec3 middle = (from + to) * 0.5;
    addBeam(mesh, from + 0.25 * WorldUp, to + 0.25 * WorldUp, 0.049, Wood);
    addBeam(mesh, middle + 1.85 * WorldUp, middle + 1.671 * WorldUp, 0.021, Copper);
    buildLathe(mesh, middle + 1.675 * WorldUp, ArchPendantProfile, 8);
}

// What carries the roof over one side column.
void addColumnHead(MeshBuilder& mesh, double side, double z) {
    // The roof rises towards the bow, so the posts grow with z: at 1.241 they end at 6.639, at
    // 3.27 at 6.791 and at 6.879 at 7.139.
    const double x = ColumnX * side, height = z > 6 ? 0.594 : z > 3 ? 0.246 : 0.094;
    addBeam(mesh, {x, 6.141, z}, {2.589 * side, 6.517, z}, 0.049, RussetWood);
    addBeam(mesh, {x, 6.545, z}, {x, 6.545 + height, z}, 0.123, Wood);
    addBeam(mesh, {x, 6.48 + height, z}, {x + 0.446 * side, 6.545 + height, z}, 0.061, Copper);
    // What follows belongs to the two bow columns: two beams that meet in a gilded end at z 7.872,
    // out beyond the column. The upper one starts at 7.139, the top of the post.
    if (z <= 6) return;
    const double tip = x + 0.067 * side;
    addBeam(mesh, {x, 6.034, z}, {tip, 7.187, 7.872}, 0.073, {0x192F49, Timber});
    addBeam(mesh, {x, 7.139, z}, {tip, 7.187, 7.872}, 0.077, RussetWood);
    addBeam(mesh, {tip, 7.187, 7.738}, {tip, 7.187, 7.894}, 0.08, BrightGold);
}

void addPavilionSide(MeshBuilder& mesh, double side) {
    constexpr double Stations[] = {1.241, 3.27, 6.879};
    const double x = ColumnX * side;
    const Vec3 sternColumn{0, Floor, Stations[0]};
    for (int j = 0; j < 3; ++j) {
        const double z = Stations[j];
        addPavilionColumn(mesh, {x, Floor, z});
        // Three stations make two arches along the side; the last column has no further one to
        // reach.
        if (j < 2) addPavilionArch(mesh, {x, Floor, z}, {x, Floor, Stations[j + 1]}, {side, 0, 0});
        addColumnHead(mesh, side, z);
    }
    // The column in the middle of the stern belongs to both sides, so only the port call adds it.
    // Each call then adds the stern arch from it to its own corner.
    if (side < 0) addPavilionColumn(mesh, sternColumn);
    addPavilionArch(mesh, sternColumn, {x, Floor, Stations[0]}, {0, 0, -1});
    addBeam(mesh, {x, 6.676, 3.27}, {x, 7.004, 6.879}, 0.064, {0x375A60, Timber});
    addBeam(mesh, {x, 6.557, 3.27}, {x, 6.981, 6.879}, 0.026, Brass);
}

}  // namespace

// Drawn for the house before the lift, so every height in the pavilion is HouseLift below its
// final place; buildVimanaMesh raises it afterwards.
void buildRooftopPavilion(MeshBuilder& mesh) {
    buildPavilionPlatform(mesh);
    buildPavilionRoof(mesh);
    for (const double side : Sides) addPavilionSide(mesh, side);
    // The bow end is one wide arch of 3.826 without a middle column, so it is built once here and
    // not by addPavilionSide.
    addPavilionArch(mesh, {-ColumnX, Floor, 6.879}, {ColumnX, Floor, 6.879}, {0, 0, 1});
    for (const double side : Sides) {
        addBeam(mesh, {ColumnX * side, 6.89, 6.879}, {0, 7.048, 6.879}, 0.079, Wood);
        addBeam(mesh, {ColumnX * side, 6.792, 6.879}, {0, 6.95, 6.879}, 0.021, Brass);
    }
}

}  // namespace hall
