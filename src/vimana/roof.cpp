/*
 * Builds the roof covering as strips of tiles between fixed stations along z, each tile a cloth
 * quad above and a timber quad below. Corners come from the width and height functions, so
 * neighbouring tiles meet at the same points. addRoofCovering walks the stations, addRoofStrip
 * leaves out tiles for the deck, stair head and pavilion opening, and addRoofTile adds edges and
 * ribs.
 */
#include "vimana/roof.h"

#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "vimana/hall_builders.h"
#include "vimana/hull.h"
#include "vimana/parts.h"

namespace hall {

double roofHalfWidthAt(double z) {
    // The reversed smoothStep edges make the stern term grow as z falls from -6.64 to -8.33. The
    // half width is 4.128 amidships and 3.795 at the stern end.
    const double stern = smoothStep(-6.64, -8.33, z), bow = clamp01((z - 2.6) / 5.8);
    return 4.128 - 0.333 * stern * stern - 1.36 * bow * bow;
}

double bowRiseAt(double z) { return 0.403 * smoothStep(4.42, 8.31, z); }

double roofHeightAt(double z, double x) {
    // Capping the ratio at 1 keeps the base of the fractional power from going negative beyond the
    // eave. At z = 0 the ridge is 1.12 + 3.323 = 4.443 high and the eave 3.323.
    const double slope = powExact(1 - std::min(std::abs(x) / roofHalfWidthAt(z), 1.0), 1.32);
    const double ends = clamp01((std::abs(z) - 5.1) / 3.3);
    return slope * (1.12 - 0.184 * ramp(z, 3.41, 4.92)) + bowRiseAt(z) + 0.121 * ends * ends + 3.323;
}

Vec3 roofPoint(double z, double side, int line) {
    const double x = line == 0 ? 0 : 1.39 + (line - 1) * (roofHalfWidthAt(z) - 1.39) / 6;
    return {side * x, roofHeightAt(z, x), z};
}

namespace {

// The tile and strip code compares these exactly with literals, so change both together.
constexpr double tileStations[] = {-8.33, -7.847, -6.64, -5.55, -4.35, -3.381, -1.38, 0.82,
                                   2.56,  3.27,   5.26,  6.74,  7.21,  7.847,  8.33};
constexpr Vec3 Thickness{0, 0.122, 0};

// The closed edge of the roof: a board between two brass lines.
void addRoofEdge(MeshBuilder& mesh, Vec3 from, Vec3 to, Vec3 facing) {
    const Vec3 drop = 0.894 * Thickness;
    addFacingQuad(mesh, from, to, to - Thickness, from - Thickness, facing, DarkWood);
    addBeam(mesh, from, to, 0.021, Bronze);
    addBeam(mesh, from - drop, to - drop, 0.019, Brass);
}

void addRoofTile(MeshBuilder& mesh, double z0, double z1, int strip, double side, int k) {
    const Vec3 inner0 = roofPoint(z0, side, k), outer0 = roofPoint(z0, side, k + 1);
    const Vec3 inner1 = roofPoint(z1, side, k), outer1 = roofPoint(z1, side, k + 1);
    addFacingQuad(mesh, inner0, outer0, outer1, inner1, WorldUp,
                  {(k + strip) % 2 ? 0x174259u : 0x133E54u, RoofCloth});
    addFacingQuad(mesh, inner0 - Thickness, outer0 - Thickness, outer1 - Thickness, inner1 - Thickness,
                  -WorldUp, {0x67402D, Timber});

    if (k == 6) addRoofEdge(mesh, outer0, outer1, {side, 0, 0});
    if (z0 == -8.33) addRoofEdge(mesh, inner0, outer0, {0, 0, -1});
    if (z1 == 8.33) addRoofEdge(mesh, inner1, outer1, {0, 0, 1});
    if (k == 1 && z0 >= 2.56) {  // along the opening under the pavilion
        addRoofEdge(mesh, inner0, inner1, {-side, 0, 0});
        addBeam(mesh, {inner1.x, 4.493, z1}, {inner0.x, 4.493, z0}, 0.048, Wood);
        addBeam(mesh, inner0, inner1, 0.039, Wood);
    } else if (k == 0) {
        if (z1 == 2.56) addRoofEdge(mesh, inner1, outer1, {0, 0, 1});
        // Both sides share the ridge, so one side adds its beam.
        if (side > 0) addBeam(mesh, inner0, inner1, 0.034, DarkWood);
    }
    if (z0 != -8.33) {
        addBeam(mesh, inner0, outer0, 0.019, strip % 3 ? Finish{0x4D4046, Timber} : Bronze);
        addBeam(mesh, inner0 - Thickness, outer0 - Thickness, 0.046, Wood);
    }
}

void addRoofStrip(MeshBuilder& mesh, double z0, double z1, int strip) {
    if (z0 >= -5.55 && z1 <= 0.82) return;  // the upper deck lies here
    for (const double side : {1.0, -1.0})
        for (int k = z0 >= 2.56 ? 1 : 0; k < 7; ++k) {
            const bool stairHead = side > 0 && z0 == 0.82 && k < 4;
            if (!stairHead) addRoofTile(mesh, z0, z1, strip, side, k);
        }
}

}  // namespace

void addRoofCovering(MeshBuilder& mesh) {
    for (int i = 1; i < static_cast<int>(std::size(tileStations)); ++i)
        addRoofStrip(mesh, tileStations[i - 1], tileStations[i], i);
}

}  // namespace hall
