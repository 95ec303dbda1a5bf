// Louvred shutters of the cabin's windows, ring dials and small tools.
//
// The top byte of a shutter's colours tells the shaders how it moves when the hall is closed up.
#include "foundation/maths.h"
#include "vimana/hall_builders.h"
#include "vimana/hull.h"
#include "vimana/parts.h"

namespace hall {
namespace {

// Furnishes the cabin with three louvred shutters, a mat, two ring dials and three small tools.
// One set of shutter builders serves both kinds of window: Shutter turns its flag into directions,
// widths and marks, and the frame, rail and slats are built from those alone. The mark in a
// colour's top byte separates what moves from what stays, so the frame is built without one while
// rail and slats carry theirs. Everything is appended to the mesh, and the fittings don't depend
// on each other's order.
constexpr Finish moving(std::uint32_t mark, Finish finish) {
    // The mark is joined by or, so the finish must come with an empty top byte, or the two would
    // mix.
    return {mark << 24 | finish.colour, finish.material};
}

// In a side window the width runs along z, in the stern window along x.
struct Shutter {
    Vec3 centre, half;
    bool sideWindow;

    Vec3 bottom() const { return centre - half.y * WorldUp; }
    Vec3 width() const { return sideWindow ? Vec3{0, 0, 1} : Vec3{1, 0, 0}; }
    // Inward points to the centre line from a side window and towards the bow from the stern
    // window.
    Vec3 inward() const { return sideWindow ? Vec3{centre.x < 0 ? 1.0 : -1.0, 0, 0} : Vec3{0, 0, 1}; }
    double halfWidth() const { return sideWindow ? half.z : half.x; }
    std::uint32_t railMark() const { return sideWindow ? SideRail : SternRail; }
    std::uint32_t slatMark() const { return sideWindow ? SideSlat : SternSlat; }
};

void addShutterFrame(MeshBuilder& mesh, const Shutter& shutter) {
    const double height = 2 * shutter.half.y;
    for (const double p : {-1.0, 1.0}) {
        const Vec3 foot = shutter.bottom() + p * shutter.halfWidth() * shutter.width();
        // The wooden stile sits slightly outside the shutter's plane and the brass strip inside
        // it, so the slats lie between the two.
        const Vec3 stile = foot - 0.008 * shutter.inward(), strip = foot + 0.039 * shutter.inward();
        addBeam(mesh, stile, stile + (height + 0.083) * WorldUp, 0.046, Wood);
        addBeam(mesh, strip, strip + (height + 0.024) * WorldUp, 0.018, Brass);
    }
}

void addShutterRail(MeshBuilder& mesh, const Shutter& shutter) {
    // All parts of the rail, handles and grip included, carry the same mark; a part without it
    // would stay behind when the rail moves.
    const std::uint32_t mark = shutter.railMark();
    const Vec3 width = shutter.width(), in = 0.087 * shutter.inward();
    const Vec3 rail = shutter.bottom() + 0.043 * shutter.inward() + 0.049 * WorldUp;
    addBeam(mesh, rail - shutter.halfWidth() * width, rail + shutter.halfWidth() * width, 0.028,
            moving(mark, Teal));
    for (const double p : {-1.0, 1.0}) {
        const Vec3 handle = rail + 0.128 * p * width, end = rail + p * (shutter.halfWidth() - 0.048) * width;
        addBeam(mesh, handle, handle + in, 0.024, moving(mark, Brass));
        addBeam(mesh, end - 0.028 * WorldUp, end + 0.058 * WorldUp, 0.025, moving(mark, Brass));
    }
    // The grip joins the inner ends of the handles and runs 0.009 past each.
    addBeam(mesh, rail + in - 0.137 * width, rail + in + 0.137 * width, 0.019, moving(mark, BrightBrass));
}

void addSlats(MeshBuilder& mesh, const Shutter& shutter) {
    const auto [hx, hy, hz] = shutter.half;
    // Eight slats of twice this height fill the shutter exactly. In a side window it is 0.49 / 8 =
    // 0.06125, and the lowest slat's centre lies seven times that, 0.42875, below the middle.
    const double halfHeight = hy / 8;
    // The metal edge is 0.008 thicker than the slat on both faces, along x in a side window and
    // along z in the stern one.
    const Vec3 edge = shutter.sideWindow ? Vec3{hx + 0.008, 0.006, hz} : Vec3{hx, 0.006, hz + 0.008};
    for (int j = 0; j < 8; ++j) {
        const Vec3 slat = shutter.centre + (j - 3.5) * 2 * halfHeight * WorldUp;
        const std::uint32_t wood = j % 2 ? 0x603124 : 0x733628,
                            metal = j == 0 || j == 6 ? 0xC1984D : 0x99582A;
        addBoardFaces(mesh, slat, {hx, halfHeight, hz}, shutter.sideWindow,
                      moving(shutter.slatMark(), {wood, ShutterSlat}));
        addBoardFaces(mesh, slat + (halfHeight - 0.007) * WorldUp, edge, shutter.sideWindow,
                      moving(shutter.slatMark(), {metal, SlatEdge}));
    }
}

void addLouvredShutter(MeshBuilder& mesh, const Shutter& shutter) {
    addShutterFrame(mesh, shutter);
    addShutterRail(mesh, shutter);
    addSlats(mesh, shutter);
}

// Upright dials turn about x and carry coloured bands; flat ones lie on a table.
void addRingDial(MeshBuilder& mesh, Vec3 centre, double radius, bool upright) {
    const Vec3 axis = upright ? Vec3{1, 0, 0} : WorldUp, zero = upright ? WorldUp : Vec3{1, 0, 0};
    const auto at = [&](int k) {
        // Steps of 20 degrees: 18 beams close the ring, since point 18 falls on point 0 again.
        // Every third point, 60 degrees apart, gets a stud and a spoke.
        const double angle = k * Pi / 9;
        return centre + radius * cosExact(angle) * zero + radius * sinExact(angle) * Vec3{0, 0, 1};
    };
    for (int k = 0; k < 18; ++k) {
        addBeam(mesh, at(k), at(k + 1), 0.021, BrightBrass);
        if (k % 3 == 0) {
            addBeam(mesh, at(k) - 0.023 * axis, at(k) + 0.058 * axis, 0.022, Teal);
            addBeam(mesh, at(k), centre, 0.009, Bronze);
        }
        // Only an upright dial enters this loop. Its bands lie side by side along the axis, at
        // 0.015, 0.037 and 0.059, and carry a mark of their own.
        for (int band = 0; upright && band < 3; ++band) {
            const Vec3 shift = (0.015 + 0.022 * band) * axis;
            addBeam(mesh, at(k) + shift, at(k + 1) + shift, 0.014,
                    moving(SpareCoil, {band == 1 ? 0xD74A17u : 0xFFAC34u, Polished}));
        }
    }
    if (upright) addOrientedBox(mesh, centre, {0.038, 0.037, 0.038}, {0x21485B, Metal});
}

void addMat(MeshBuilder& mesh) {
    // The layers rise and shrink, so a rim of each lower one stays in view. They follow the drum
    // in x and z, but their heights are fixed and must be changed by hand if it is raised.
    constexpr ChamferedBox Layers[] = {
        {{CoilDrum.x, 1.269, CoilDrum.z}, 0.326, 0.350, 0.058, 0.036, 0.011, Teal},
        {{CoilDrum.x, 1.305, CoilDrum.z}, 0.312, 0.336, 0.041, 0.012, 0.008, Brass},
        {{CoilDrum.x, 1.317, CoilDrum.z}, 0.294, 0.317, 0.036, 0.009, 0.013, SteelBlue},
    };
    for (const ChamferedBox& layer : Layers) addChamferedBox(mesh, layer);
}

void addTools(MeshBuilder& mesh) {
    for (int k = 0; k < 3; ++k) {
        // The middle tool gets the wide crosspiece, 0.076 against 0.028 for the other two.
        const double x = 2.401 + 0.069 * k, y = 1.302, z = -4.883 + 0.017 * k, bit = k == 1 ? 0.038 : 0.014;
        addBeam(mesh, {x, y, z}, {x, y, z + 0.149}, 0.019, Wood);
        addBeam(mesh, {x, y, z}, {x, y, z - 0.083}, 0.017, Brass);
        addBeam(mesh, {x - bit, y, z - 0.082}, {x + bit, y, z - 0.082}, 0.017, Verdigris);
    }
}

}  // namespace

void addCabinFittings(MeshBuilder& mesh) {
    for (const double side : Sides)
        addLouvredShutter(mesh, {{3.276 * side, 1.702, -5.135}, {0.017, 0.49, 0.928}, true});
    // The half sizes must agree with the flag: the thin side is x for a side window and z for the
    // stern one.
    addLouvredShutter(mesh, {{0, 1.608, -7.873}, {1.793, 0.407, 0.022}, false});
    addMat(mesh);
    addRingDial(mesh, {-2.536, 0.788, -4.544}, 0.171, true);
    addRingDial(mesh, CoilDrum, 0.241, false);
    addTools(mesh);
}

}  // namespace hall
