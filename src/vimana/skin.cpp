// The shell of the lower hull: painted sides, floors, lining, openings and their frames.
#include <algorithm>
#include <cmath>

#include "vimana/hall_builders.h"
#include "vimana/hull.h"
#include "vimana/parts.h"
#include "world/layout/shared_numbers.h"

namespace hall {
namespace {

// The cabin window (-6.06 to -4.21) and the stair well (-2.02 to 2.56) begin and end on stations,
// so a band lies wholly inside or outside them. Moving such an opening means moving its stations
// too.
constexpr double SkinStations[] = {-8,    -7.72, -6.64, -6.06, -4.35, -4.21, -3.37, -2.02, -1.81,
                                   -1.38, 0.82,  2.56,  3.27,  5.26,  6.76,  7.64,  8};

// Cabin windows, stern window and the well of the inner stair.
constexpr double WindowStern = -6.06, WindowBow = -4.21, WindowSill = 1.201, WindowHead = 2.203;
constexpr double SternWindowHalfWidth = 1.78;
constexpr double WellPort = -2.68, WellStarboard = -1.12;

// The painted bands of the hull's side, from the keel up; a row's finish belongs to the band above it.
struct SideRow {
    double y, offset;  // metres outwards from the outline
    Finish finish;
};
// Row numbers matter: the constants below and the literal limits 9, 13 and 14 in addSideBands and
// addEndWall pick rows by index, so inserting a row means shifting them. Rows 9 and 14 lie at the
// cabin window's sill and head, 1.201 and 2.203. The last row closes the band below it and needs
// no finish.
constexpr SideRow SideRows[] = {
    {0, -0.562, {0x33232A, Timber}},  // the keel's edge, see rowPoint
    {0.417, -0.270, Bronze},
    {0.460, -0.140, {0x26324B, Paint}},
    {0.542, -0.124, Bronze},
    {0.591, -0.122, Wood},
    {0.703, -0.096, Bronze},
    {0.737, -0.085, {0x2C3349, Paint}},
    {1.119, -0.051, Brass},
    {1.146, -0.043, RedWood},
    {1.201, -0.057, Wood},
    {1.393, -0.075, {0x6E3C28, Timber}},
    {1.610, -0.071, {0x834524, Timber}},
    {1.817, -0.064, {0x6A3727, Timber}},
    {2.014, -0.054, {0x76432A, Timber}},
    {2.203, -0.045, Brass},
    {2.240, -0.019, RedWood},
    {2.286, -0.028, Indigo},
    {2.416, -0.018, Bronze},
    {2.483, -0.010, DarkWood},
    {2.540, 0.000, Brass},
    {2.593, 0.000, Wood},
    {2.670, -0.018, Bronze},
    {2.700, -0.045, {}},
};
constexpr int HoldFloorRow = 2, OrnamentRow = 6, CeilingRow = 19, DeckRow = 22;

// The starboard side's point.
Vec3 rowPoint(int row, double z) {
    const double width = hullHalfWidthAt(z);
    // The cap holds the keel at 2.227 where the hull is wide and lets it narrow once the half
    // width drops below 2.689. The height never goes below 0.39 and follows the hull's bottom
    // where that is higher.
    if (row == 0) return {std::min(2.227, width - 0.462), std::max(0.39, hullBottomAt(z)), z};
    if (row == 1) return {std::min(2.918, width - 0.27), SideRows[1].y, z};
    return {width + SideRows[row].offset, SideRows[row].y, z};
}

Vec3 mirrored(Vec3 p, double side) { return {side * p.x, p.y, p.z}; }

struct Band {
    int number;  // 1 to 16, from the stern
    double stern, bow;

    // The tests below use the middle because neighbouring bands share their edges. Band 4, from
    // -6.06 to -4.35, has its middle at -5.205 and is at the window; band 3 has -6.35 and is not.
    double middle() const { return (stern + bow) / 2; }
    bool atDoor() const { return std::abs(middle() - DoorZ) < DoorHalfWidth; }
    bool atWindow() const { return WindowStern < middle() && middle() < WindowBow; }
    bool atStairWell() const { return -2.02 < middle() && middle() < 2.56; }
};

void addFloor(MeshBuilder& mesh, const Band& band, int row, Vec3 facing, Finish finish) {
    const Vec3 a = rowPoint(row, band.stern), b = rowPoint(row, band.bow);
    const auto addPiece = [&](double sternLeft, double sternRight, double bowLeft, double bowRight) {
        addFacingQuad(mesh, {sternLeft, a.y, a.z}, {sternRight, a.y, a.z}, {bowRight, b.y, b.z},
                      {bowLeft, b.y, b.z}, facing, finish);
    };
    // The well cuts the ceiling and the deck but not the hold floor. A piece on either side leaves
    // x from -2.68 to -1.12 open.
    if (band.atStairWell() && row != HoldFloorRow) {
        addPiece(-a.x, WellPort, -b.x, WellPort);
        addPiece(WellStarboard, a.x, WellStarboard, b.x);
    } else {
        addPiece(-a.x, a.x, -b.x, b.x);
    }
}

void addKeelAndFloors(MeshBuilder& mesh, const Band& band) {
    const Vec3 a = rowPoint(0, band.stern), b = rowPoint(0, band.bow);
    // addQuad gets no facing, so the corner order itself has to turn the keel downwards.
    addQuad(mesh, mirrored(a, -1), a, b, mirrored(b, -1), {0x303440, Timber});
    addFloor(mesh, band, HoldFloorRow, WorldUp, {0x996036, Timber});
    addFloor(mesh, band, CeilingRow, -WorldUp, {0x65412C, Timber});
    const std::uint32_t deck = DeckTones[band.number % 2 ? 0 : 1];
    addFloor(mesh, band, DeckRow, WorldUp, {deck, Timber});
}

void addSideBands(MeshBuilder& mesh, const Band& band, double side) {
    for (int k = 0; k < DeckRow; ++k) {
        // The door leaves out rows 2 to 18, from y = 0.460 to 2.540; the bands under and over it
        // go on unbroken.
        if (band.atDoor() && k >= HoldFloorRow && k < CeilingRow) continue;
        if (band.atWindow() && k >= 9 && k < 14) continue;
        const auto at = [&](int row, double z) { return mirrored(rowPoint(row, z), side); };
        addFacingQuad(mesh, at(k, band.stern), at(k, band.bow), at(k + 1, band.bow), at(k + 1, band.stern),
                      {side, 0, 0}, SideRows[k].finish);
    }
}

void addLiningQuad(MeshBuilder& mesh, double side, double z0, double z1, double y0, double y1) {
    const double x0 = side * (hullHalfWidthAt(z0) - 0.277), x1 = side * (hullHalfWidthAt(z1) - 0.277);
    addFacingQuad(mesh, {x0, y0, z0}, {x1, y0, z1}, {x1, y1, z1}, {x0, y1, z0}, {-side, 0, 0},
                  {0x874727, Timber});
}

void addWindowBoard(MeshBuilder& mesh, const Band& band, double side, double y, Vec3 facing) {
    // The board bridges the wall's thickness, from the lining's inset of 0.277 to 0.045 near the
    // outer face. The same code serves the sill and, facing down, the head.
    const auto at = [&](double inset, double z) { return Vec3{side * (hullHalfWidthAt(z) - inset), y, z}; };
    addFacingQuad(mesh, at(0.277, band.stern), at(0.045, band.stern), at(0.045, band.bow),
                  at(0.277, band.bow), facing, PaleWood);
    addBeam(mesh, at(0.221, band.stern), at(0.221, band.bow), 0.078, Wood);
    addBeam(mesh, at(0.045, band.stern), at(0.045, band.bow), 0.04, Bronze);
}

// Brass lines with lozenges between them.
void addOrnamentBand(MeshBuilder& mesh, const Band& band, double side) {
    const auto baseAt = [&](double z) {
        const Vec3 p = rowPoint(OrnamentRow, z);
        return Vec3{side * (p.x + 0.016), p.y, z};
    };
    const Vec3 a = baseAt(band.stern), b = baseAt(band.bow), out{side, 0, 0};
    for (const double height : {0.031, 0.311}) {
        // Leans the line outwards with height, roughly as the wall does from row 6 to row 7 (0.034
        // over 0.382).
        const Vec3 shift = height * WorldUp + 0.094 * height * out;
        addBeam(mesh, a + shift, b + shift, 0.01, Brass);
    }

    const double length = band.bow - band.stern;
    // Adding 0.12 before truncating lets a band that is almost long enough take one more lozenge.
    // A length of 2.20 gives 6.94 + 0.12, so 7 at a spacing of 0.314. A length of 1.5 gives 4 at
    // 0.375, where the 0.364 cap below limits their width.
    const int count = std::max(1, static_cast<int>(length / 0.317 + 0.12));
    const Vec3 halfWidth = 0.361 * std::min(0.364, length / count) * normalize3(b - a);
    const Vec3 halfHeight = 0.098 * WorldUp;
    for (int j = 0; j < count; ++j) {
        const Vec3 centre = a + (j + 0.5) / count * (b - a) + 0.023 * out + 0.168 * WorldUp;
        for (const Vec3 tip : {centre - halfHeight, centre + halfHeight})
            for (const Vec3 end : {centre - halfWidth, centre + halfWidth})
                addStrip(mesh, end, tip, 0.016, j % 3 ? Bronze : Brass, out);
    }
}

void addSide(MeshBuilder& mesh, const Band& band, double side) {
    addSideBands(mesh, band, side);
    if (band.atDoor()) {
        // The sill plate lies 0.82 mm above the floor row at 0.460, so the two don't flicker in
        // one plane. The early return then keeps lining and ornaments out of the doorway.
        const double inner = side * (DoorX - 0.0305), outer = side * (DoorX + 0.0305), y = 0.46082;
        addFacingQuad(mesh, {inner, y, band.stern}, {outer, y, band.stern}, {outer, y, band.bow},
                      {inner, y, band.bow}, WorldUp, Brass);
        return;
    }
    if (band.atWindow()) {
        addLiningQuad(mesh, side, band.stern, band.bow, HoldFloor, WindowSill);
        addLiningQuad(mesh, side, band.stern, band.bow, WindowHead, DoorTop);
        addWindowBoard(mesh, band, side, WindowSill, WorldUp);
        addWindowBoard(mesh, band, side, WindowHead, -WorldUp);
    } else if (band.stern < 2.56) {
        addLiningQuad(mesh, side, band.stern, band.bow, HoldFloor, DoorTop);
    }
    // Leaves out short bands such as -4.35 to -4.21; the first band, 0.28 long, just passes and
    // gets one lozenge.
    if (band.bow - band.stern > 0.27) addOrnamentBand(mesh, band, side);
}

// `end`: -1 for the stern wall, 1 for the bow wall.
void addEndWall(MeshBuilder& mesh, double end) {
    for (int k = 0; k < DeckRow; ++k) {
        // Takes the same rows as the sides, so the corners at z = -8 and 8 meet them point for
        // point.
        const Vec3 a = rowPoint(k, 8 * end), b = rowPoint(k + 1, 8 * end);
        const auto addPiece = [&](double lowerLeft, double lowerRight, double upperLeft, double upperRight) {
            addFacingQuad(mesh, {lowerLeft, a.y, a.z}, {lowerRight, a.y, a.z}, {upperRight, b.y, b.z},
                          {upperLeft, b.y, b.z}, {0, 0, end}, SideRows[k].finish);
        };
        // For the stern window, rows 9 to 12 stay open between x = -1.78 and 1.78, which is y from
        // 1.201 to 2.014.
        if (end < 0 && k >= 9 && k < 13) {
            addPiece(-a.x, -SternWindowHalfWidth, -b.x, -SternWindowHalfWidth);
            addPiece(SternWindowHalfWidth, a.x, SternWindowHalfWidth, b.x);
        } else {
            addPiece(-a.x, a.x, -b.x, b.x);
        }
    }
}

// One upright edge of a window or door.
void addOpeningPost(MeshBuilder& mesh, double side, double z, double bottom, double top) {
    const double width = hullHalfWidthAt(z), x = side * (width - 0.138);
    // Sizes are halves: the post reaches from 0.318 inside the outline to 0.042 outside it and so
    // covers the cut edges of lining and skin. A window post from 1.201 to 2.203 is centred on
    // 1.702 with a half height of 0.501.
    addOrientedBox(mesh, {x, (bottom + top) / 2, z}, {0.18, (top - bottom) / 2, 0.057}, Wood);
    for (const double y : {bottom + 0.033, top - 0.033})
        addOrientedBox(mesh, {x, y, z}, {0.203, 0.033, 0.064}, Brass);
    addBeam(mesh, {side * (width + 0.049), bottom, z}, {side * (width + 0.049), top, z}, 0.017, Bronze);
}

void addDoorCanopy(MeshBuilder& mesh, double side) {
    // These are fixed positions, not taken from the hull's outline. The panel falls 0.115 from
    // wall to edge and its z values centre on -2.59, while posts and struts hang on DoorZ; shift
    // both when the door moves.
    const double wall = 3.582 * side, edge = 4.022 * side;
    addFacingQuad(mesh, {wall, 2.634, -3.721}, {edge, 2.519, -3.618}, {edge, 2.519, -1.562},
                  {wall, 2.634, -1.459}, WorldUp, {0x375A60, Paint});
    addBeam(mesh, {edge, 2.519, -3.637}, {edge, 2.519, -1.543}, 0.035, BrightBrass);
    addBeam(mesh, {edge, 2.447, -3.403}, {edge, 2.447, -1.777}, 0.042, Indigo);
    for (const double d : {-1.0, 1.0}) {
        const double post = DoorZ + 0.877 * d;
        addBeam(mesh, {3.642 * side, 0.557, post}, {3.642 * side, 2.48, post}, 0.071, Indigo);
        addBeam(mesh, {3.711 * side, 0.557, post}, {3.711 * side, 2.484, post}, 0.022, {0xF7C877, Polished});
        addBeam(mesh, {edge, 2.519, post + 0.012 * d}, {3.642 * side, 1.987, post}, 0.052, PaleWood);
        addBeam(mesh, {wall, 2.634, DoorZ + 1.103 * d}, {edge, 2.519, DoorZ + 1.03 * d}, 0.033, Brass);
        addBeam(mesh, {edge, 2.519, DoorZ + 0.794 * d}, {edge, 2.379, DoorZ + 0.531 * d}, 0.022, Bronze);
    }
}

// Two inlaid lines that lead along the deck to the helm.
void addDeckLines(MeshBuilder& mesh, double side) {
    const auto addLine = [&](double inner, double outer, double y, Finish finish) {
        addFacingQuad(mesh, {inner * side, y, -8}, {outer * side, y, -8}, {outer * side, y, 2},
                      {inner * side, y, 2}, WorldUp, finish);
    };
    // The lines float 0.82 and 0.53 mm above the deck at 2.700 to avoid flicker, and on the port
    // side they stay clear of the stair well, whose near edge is at x = -1.12.
    addLine(0.852, 0.88, 2.70082, BrightBrass);
    addLine(0.8885, 0.9295, 2.70053, DarkWood);
}

}  // namespace

void addHullSkin(MeshBuilder& mesh) {
    for (int i = 1; i < static_cast<int>(std::size(SkinStations)); ++i) {
        const Band band{i, SkinStations[i - 1], SkinStations[i]};
        addKeelAndFloors(mesh, band);
        for (const double side : Sides) addSide(mesh, band, side);
    }
    for (const double side : Sides) {
        // Here side doubles as the end to build: -1 gives the stern wall and 1 the bow wall.
        addEndWall(mesh, side);
        for (const double z : {WindowStern, WindowBow}) addOpeningPost(mesh, side, z, WindowSill, WindowHead);
        for (const double z : {DoorZ - DoorHalfWidth, DoorZ + DoorHalfWidth})
            addOpeningPost(mesh, side, z, HoldFloor, DoorTop);
        addDoorCanopy(mesh, side);
        addDeckLines(mesh, side);
    }
}

}  // namespace hall
