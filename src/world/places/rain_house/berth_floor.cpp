// The paved berth of the Rain House, with its markings of slate and brass. Metres from the site.
#include "world/layout/site_beds.h"
#include "world/layout/sites.h"
#include "world/places/palette.h"
#include "world/places/site_meshes.h"

using namespace places;

namespace {

void addSlabs(MeshBuilder& mesh) {
    struct Slab {
        double thickness;
        std::uint32_t colour;
    };
    // In the order of the keep-clear rows: two walkways, the terrace at the rail, the berth.
    static constexpr Slab slabs[] = {
        {0.105, PaleStone}, {0.108, PaleStone}, {0.317, Limestone}, {0.174, 0xC4AF93}};
    // The rows are matched to the slabs by position. The upper faces lie level at 0.008 and the
    // thickness goes down from there, so the terrace ends at -0.309.
    for (std::size_t i = 0; i < std::size(slabs); ++i) {
        Rect plan = siteKeepClear(RainHouse)[i];
        // `plan` is a copy, so the cut leaves the shared layout as it is. Uncut, the walkway would
        // run on at the terrace's own height.
        if (i == 1) plan.x1 = siteKeepClear(RainHouse)[2].x0;  // ends at the terrace
        addRectSlab(mesh, plan, 0.008, slabs[i].thickness, {slabs[i].colour, Paving});
    }
}

// The dark band under one skid of the hall, with pointed ends.
void addSkidBand(MeshBuilder& mesh, double z, bool near) {
    // Markings that cross are set 1 or 2 mm apart in height: dark band 0.013, timber and its brass
    // 0.015, cross bars 0.017. At equal heights overlapping faces would flicker.
    addFlatStrip(mesh, {-8.52, 0.013, z}, {7.89, 0.013, z}, 0.976, {0x233338, RoughStone});
    addFlatStrip(mesh, {-8.43, 0.015, z}, {7.8, 0.015, z}, 0.363, {0x643B28, Timber});
    for (const double side : {-1.0, 1.0}) {
        const double from = side < 0 ? -8.53 : 7.9, to = from + 1.41 * side;
        // Multiplying the z offsets by `side` as well turns the quad by half a circle instead of
        // mirroring it, so both points face up. The width narrows from 0.98 to 0.258 over 1.41 m.
        addQuad(mesh, {from, 0.013, z - 0.49 * side}, {from, 0.013, z + 0.49 * side},
                {to, 0.013, z + 0.129 * side}, {to, 0.013, z - 0.129 * side}, {0x233338, RoughStone});
        if (!near) continue;
        for (const double edge : {-side, side})
            addFlatStrip(mesh, {from, 0.017, z + 0.49 * edge}, {to, 0.017, z + 0.129 * edge}, 0.076,
                         BrassTrim);
    }
    if (!near) return;
    for (const double edge : {-0.396, 0.396})
        addFlatStrip(mesh, {-8.52, 0.015, z + edge}, {7.89, 0.015, z + edge}, 0.044, BrassTrim);
    for (int i = 0; i < 14; ++i) {
        // The bars run from -8.32 to 13 x 1.213 - 8.32 = 7.449, inside the band's ends.
        const double x = 1.213 * i - 8.32;
        addFlatStrip(mesh, {x, 0.017, z - 0.261}, {x, 0.017, z + 0.261}, 0.058, {PaleStone, Paint});
    }
}

void addBorder(MeshBuilder& mesh, double side) {
    const double z = 6.51 * side;
    addFlatStrip(mesh, {-13.55, 0.012, z}, {13.55, 0.012, z}, 0.163, {Basalt, Paint});
    addFlatStrip(mesh, {-13.55, 0.014, 6.312 * side}, {13.55, 0.014, 6.312 * side}, 0.047, {Teal, Paint});
    // The short sides stop at 2.69 from the middle line, leaving an opening of 5.38 m at both ends
    // once the two halves are laid.
    for (const double x : {-13.48, 13.48})
        addFlatStrip(mesh, {x, 0.013, z}, {x, 0.013, 2.69 * side}, 0.155, {Basalt, Paint});
}

// Brass lines across the corners of the border.
void addCornerLines(MeshBuilder& mesh, double side) {
    // Both coordinates change by 0.78, so the line crosses the corner at 45 degrees.
    for (const double end : {-1.0, 1.0})
        addFlatStrip(mesh, {12.7 * end, 0.015, 6.51 * side}, {13.48 * end, 0.015, 5.73 * side}, 0.093,
                     BrassTrim);
}

void addWalkwayLines(MeshBuilder& mesh, double side, bool near) {
    struct Walkway {
        double x0, x1, halfWidth;
    };
    static constexpr Walkway walkways[] = {{-22.25, -14, 1.74}, {14, 30.5, 2.1}};
    for (const auto& [x0, x1, halfWidth] : walkways) {
        // The dark line runs 0.19 inside the walkway's edge, the brass one 0.123 further in: 1.55
        // and 1.427 for the narrow walkway. They share a height but do not touch.
        const double z = (halfWidth - 0.19) * side, inner = z - 0.123 * side;
        addFlatStrip(mesh, {x0, 0.013, z}, {x1, 0.013, z}, 0.136, {Basalt, Paint});
        if (near) addFlatStrip(mesh, {x0, 0.013, inner}, {x1, 0.013, inner}, 0.03, BrassTrim);
    }
}

}  // namespace

void buildMooringBerthFloor(MeshBuilder& mesh, bool near) {
    addSlabs(mesh);
    // The berth is symmetrical about z = 0, so each marking is written once and laid for both
    // signs.
    for (const double side : {-1.0, 1.0}) {
        addBorder(mesh, side);
        addSkidBand(mesh, 2.34 * side, near);
        if (near) addCornerLines(mesh, side);
        addWalkwayLines(mesh, side, near);
    }
}
