// The low wall around the main deck, its handrail and its painted panels.

#include "vimana/hall_builders.h"
#include "vimana/hull.h"
#include "vimana/parts.h"

namespace hall {
namespace {

// Builds the wall round the deck in two separate passes: addRailRuns makes the wall, rails, bow
// boards and stern posts, and addBulwarkPanels lays the painted panels on its faces. Both take
// their points from railPoint, so wall and panels follow the same deck edge. The passes share no
// state and can run in either order. What ties them together is numbers: the panels' offsets
// repeat the half thicknesses of the runs, and 0.994, 1.108 and 7.21 appear in both passes or in
// neighbouring parts, so a change to one must be carried to the others.
constexpr double SternZ = -7.847, BowZ = 7.875;

Vec3 railPoint(double z, double side) { return {deckEdgeAt(z) * side, HouseFloor, z}; }

void addRailRun(MeshBuilder& mesh, Vec3 from, Vec3 to, Vec3 outward, double halfThickness) {
    // Thickness is laid off along the given outward direction, not square to the run. Neighbouring
    // runs along the side use the same direction, so their ends meet exactly even where the deck
    // edge bends. Ends and underside get no faces.
    const Vec3 out = halfThickness * outward, up = 0.406 * WorldUp;
    addFacingQuad(mesh, from + out, to + out, to + out + up, from + out + up, outward, Wood);
    addFacingQuad(mesh, from - out, to - out, to - out + up, from - out + up, -outward, DarkWood);
    addFacingQuad(mesh, from + out + up, to + out + up, to - out + up, from - out + up, WorldUp, Wood);
    addBeam(mesh, from + up, to + up, 0.036, Brass);
    addBeam(mesh, from + 0.532 * WorldUp, to + 0.532 * WorldUp, 0.047, Wood);
    addBeam(mesh, from + 0.574 * WorldUp, to + 0.574 * WorldUp, 0.011, BrightBrass);
}

// A plank whose top slopes down to the centre line, and the post at its outer end.
void addBowBoard(MeshBuilder& mesh, double side) {
    const double x = 1.108 * side;
    for (const double face : {-1.0, 1.0}) {
        // The two faces stand 0.094 apart, the one towards the stern dark like the inner face of
        // the rail runs. The beam along the slope covers the open top.
        const double z = BowZ + 0.047 * face;
        addFacingQuad(mesh, {x, HouseFloor, z}, {0, HouseFloor, z}, {0, 0.796, z}, {x, 0.991, z},
                      {0, 0, face}, face < 0 ? DarkWood : Wood);
    }
    addBeam(mesh, {x, 0.991, BowZ}, {0, 0.796, BowZ}, 0.044, Wood);
    addBeam(mesh, {x, 1.028, BowZ}, {0, 0.833, BowZ}, 0.011, BrightBrass);
    addBeam(mesh, {x, HouseFloor, BowZ}, {x, 1.182, BowZ}, 0.054, Wood);
    addBeam(mesh, {x, 1.087, BowZ}, {x, 1.183, BowZ}, 0.061, Brass);
}

void addSternPost(MeshBuilder& mesh, double x) {
    // The post has fixed heights, 0.6 to 3.22, while its bands are measured from HouseFloor;
    // moving the floor shifts only the bands.
    addOrientedBox(mesh, {x, 1.91, SternZ}, {0.078, 1.31, 0.078}, Wood);
    for (const double band : {0.092, 0.53, 2.38})
        addOrientedBox(mesh, {x, HouseFloor + band, SternZ}, {0.093, 0.046, 0.093}, Brass);
}

}  // namespace

void addRailRuns(MeshBuilder& mesh) {
    for (const double side : Sides) {
        for (std::size_t i = 1; i < std::size(ribStations); ++i)
            addRailRun(mesh, railPoint(ribStations[i - 1], side), railPoint(ribStations[i], side),
                       {side, 0, 0}, 0.063);
        // The stern run stops at 0.994 from the centre line, where the post stands, and leaves the
        // way to the stern stair open between the two sides.
        addRailRun(mesh, railPoint(SternZ, side), {0.994 * side, HouseFloor, SternZ}, {0, 0, -1}, 0.083);
        addRailRun(mesh, railPoint(7.21, side), {1.108 * side, HouseFloor, BowZ}, {side, 0, 0}, 0.048);
        addBowBoard(mesh, side);
        addSternPost(mesh, 0.994 * side);
    }
}

namespace {

// A panel's plane: its middle, the way along the wall and the way out of it.
struct WallPanelFrame {
    // Both directions must have length one, since distances on the panel are multiplied straight
    // into them.
    Vec3 centre, along, outward;

    Vec3 at(double a, double up, double out) const {
        return centre + a * along + up * WorldUp + out * outward;
    }
};

void addPanelQuad(MeshBuilder& mesh, const WallPanelFrame& frame, double halfLength, double halfHeight,
                  double out, Finish finish) {
    const double a = halfLength, b = halfHeight;
    addFacingQuad(mesh, frame.at(-a, -b, out), frame.at(a, -b, out), frame.at(a, b, out),
                  frame.at(-a, b, out), frame.outward, finish);
}

void addPanelBorder(MeshBuilder& mesh, const WallPanelFrame& frame, double halfLength) {
    // Each pass adds one upright at an end, one long edge and one inlay: first the left end with
    // the lower lines, then the right end with the upper ones.
    for (const double i : {-1.0, 1.0}) {
        const Vec3 end = frame.at(i * (halfLength - 0.011), -0.136, 0.009);
        addBeam(mesh, end, end + 0.272 * WorldUp, 0.012, Bronze);
        addBeam(mesh, frame.at(-halfLength, 0.128 * i, 0.009), frame.at(halfLength, 0.128 * i, 0.009), 0.011,
                Bronze);
        const double inlay = halfLength - 0.03;
        addStrip(mesh, frame.at(-inlay, 0.081 * i, 0.009), frame.at(inlay, 0.081 * i, 0.009), 0.007, Brass,
                 frame.outward);
    }
}

// Diamonds with a knob; in a row of three the middle one is larger and doubled.
void addMedallions(MeshBuilder& mesh, const WallPanelFrame& frame, double length) {
    constexpr LatheRing Knob[] = {{-0.012, 0.031, Bronze},
                                  {0.014, 0.032, BrightBrass},
                                  {0.031, 0.021, Verdigris},
                                  {0.038, 0, Verdigris}};
    const int count = length > 1.28 ? 3 : 1;
    for (int j = 0; j < count; ++j) {
        // The row is centred on the panel: at a length of 1.5 the three stand at -0.5, 0 and 0.5,
        // and a single one stands at 0.
        const Vec3 middle = frame.at((j + 0.5 - count / 2.0) * length / count, 0, 0.021);
        // Integer division picks index 1 of three and index 0 of one, so a lone medallion is large
        // too, though not doubled.
        const bool large = j == count / 2;
        const double size = large ? 0.087 : 0.052;
        for (const double k : {-1.0, 1.0})
            for (const double p : {-1.0, 1.0}) {
                addStrip(mesh, middle + k * size * WorldUp, middle + 1.87 * p * size * frame.along, 0.017,
                         Brass, frame.outward);
                if (large && count == 3)
                    addStrip(mesh, middle + 0.111 * k * WorldUp, middle + 2.71 * p * size * frame.along,
                             0.009, PaleWood, frame.outward);
            }
        buildLathe(mesh, middle, Knob, 6, frame.outward, WorldUp);
    }
}

void addWallPanel(MeshBuilder& mesh, Vec3 from, Vec3 to, Vec3 facing, std::uint32_t colour) {
    const Vec3 along = normalize3(to - from);
    Vec3 outward = cross(along, WorldUp);
    // Facing only chooses between the two sides of the wall, so the order of the end points
    // doesn't matter.
    if (dot(outward, facing) < 0) outward = -outward;
    const double length = vectorLength(to - from) - 0.295;
    // A panel leaves 0.1475 free at each end of its wall. The large diamond reaches 0.163 to
    // either side of the middle, and at the limit of 0.331 half the panel is 0.1655, so it just
    // fits.
    if (length < 0.331) return;

    const WallPanelFrame frame{(from + to) * 0.5 + 0.205 * WorldUp + 0.014 * outward, along, outward};
    // The layers lie at growing distances from the wall, 0.004, 0.005 and then 0.009 for the
    // border, so none shares a plane with the one it covers.
    addPanelQuad(mesh, frame, length / 2, 0.136, 0.004, PaleWood);
    addPanelQuad(mesh, frame, length / 2 - 0.019, 0.117, 0.005, {colour, Paint});
    addPanelBorder(mesh, frame, length / 2);
    addMedallions(mesh, frame, length);
}

}  // namespace

void addBulwarkPanels(MeshBuilder& mesh) {
    for (const double side : Sides) {
        const auto wallPoint = [&](double z, double out) {
            return railPoint(z, side) + Vec3{out * side, 0, 0};
        };
        // The offset equals the half thickness of the side runs and is laid off sideways as they
        // are, so the panels lie on the outer face. Every third one takes the second colour.
        for (std::size_t j = 1; j < std::size(ribStations); ++j)
            addWallPanel(mesh, wallPoint(ribStations[j - 1], 0.063), wallPoint(ribStations[j], 0.063),
                         {side, 0, 0}, j % 3 ? 0x253D4A : 0x733524);
        addWallPanel(mesh, wallPoint(5.26, -0.064), wallPoint(7.21, -0.064), {-side, 0, 0}, 0x253746);

        const double stern = SternZ - 0.083;
        addWallPanel(mesh, {railPoint(SternZ, side).x, HouseFloor, stern}, {0.994 * side, HouseFloor, stern},
                     {0, 0, -1}, 0x214558);
        for (const double face : {-1.0, 1.0}) {
            // The board's faces are 0.047 from BowZ, so the strips lie 0.003 in front of them,
            // about 0.08 below the sloping top.
            const double z = BowZ + 0.05 * face;
            addStrip(mesh, {0.972 * side, 0.885, z}, {0, 0.718, z}, 0.022, face < 0 ? Bronze : Brass,
                     {0, 0, face});
        }
    }
}

}  // namespace hall
