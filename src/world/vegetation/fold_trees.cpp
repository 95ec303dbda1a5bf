// The trees on the Fold itself: they keep to its flat ledges, to hollows and to where rain runs.
#include <cmath>
#include <optional>

#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/layout/grid.h"
#include "world/rock/rock_body.h"
#include "world/rock/rock_casts.h"
#include "world/rock/rock_column.h"
#include "world/vegetation/groves.h"

namespace {

constexpr int MostTrees = 61;         // on one tile
constexpr int TileCells = 96;         // lattice cells along a tile
// Faces below this get no tree; suitability also starts its flatness scale here.
constexpr double FlatEnough = 0.632;  // y of a face's normal

// Inside one face of the lattice, with the traits of its corners.
struct FoldPlace {
    Vec3 point;
    double flatness;  // y of the face's normal
    double runoff, cavity;
};

// Takes the triangle of a corner and its neighbours in the next column and row, so the caller must
// keep both inside the lattice.
std::optional<FoldPlace> foldPlace(const FoldBody& fold, int row, int column) {
    const LatticeVertex* corner = &fold.vertices[static_cast<std::size_t>(row * fold.form->columns + column)];
    const LatticeVertex &at = corner[0], &right = corner[1], &below = corner[fold.form->columns];
    if (at.position.y < 761 || at.position.y > 1379 || at.normal.y < 0.27) return {};
    // The order of the factors matters: swapped, the normal would point the other way and level
    // ground would be rejected.
    const Vec3 face = normalize3(cross(below.position - at.position, right.position - at.position));
    if (face.y < FlatEnough) return {};
    const auto mean = [](float a, float b, float c) { return (static_cast<double>(a) + b + c) / 3; };
    // The three weights add up to 1, which keeps the point on the face.
    return FoldPlace{0.37 * at.position + 0.41 * below.position + 0.22 * right.position, face.y,
                     mean(below.runoffWeight, at.runoffWeight, right.runoffWeight),
                     mean(below.cavity, at.cavity, right.cavity)};
}

// How well a tree does there, 0 to 1. `zone` is 1 on the Fold's broad shoulders.
double suitability(const FoldPlace& place, double zone) {
    const auto [x, y, z] = place.point;
    const double fine = sampleValueNoise2D(x, z + 0.46 * y, 39, 370);
    const double broad = sampleValueNoise2D(0.39 * x + z, y - 0.21 * x, 82, 369);
    const double density =
        (0.67 * broad + 0.53 * fine + 0.485 * place.runoff + 0.201 * place.cavity + 0.193 * zone + 0.165) /
        0.706;
    // The shoulders need less: a flatness of 0.7135 gives 0.5 at zone 0, but about 0.94 at zone 1.
    const double flat = (place.flatness - FlatEnough) / (0.795 - 0.076 * zone - FlatEnough);
    // A product, so one factor at zero rules the place out.
    return ramp(y, 1374, -185) * ramp(y, 785, 147) * smoothstep01(density) * smoothstep01(flat);
}

// The foot must be the top of its rock column, and a line to the leaning treetop must meet no
// rock. The line starts 0.02 up, clear of the ground it stands on.
bool hasRoomAbove(const FoldBody& fold, Vec3 foot, double height) {
    const Vec3 top = foot + height * WorldUp + 0.17 * height * directionFromYaw(0.97);
    return std::abs(queryRockColumn(fold, foot).top - foot.y) <= 0.03 &&
           !castSegment(fold, foot + 0.02 * WorldUp, top, false).found();
}

}  // namespace

void plantFoldTrees(MeshBuilder& mesh, Vec3 origin) {
    if (!insideBox(FoldForm, origin + TileMiddle)) return;
    const FoldBody& fold = getFold();
    const std::int64_t tileX = tileIndexAt(origin.x), tileZ = tileIndexAt(origin.z);
    const std::uint64_t tileKey = splitMix64(latticeKey(tileX, tileZ) + 533473);
    // Row 0 of the lattice belongs to tile z -3, column 0 to tile x -2.
    const int firstRow = static_cast<int>(tileZ + 3) * TileCells,
              firstColumn = static_cast<int>(tileX + 2) * TileCells;
    int planted = 0;
    for (std::uint64_t attempt = 0; attempt < 1024; ++attempt) {  // a cell each, in a scattered order
        // 613 is odd, so the 1024 attempts visit each cell exactly once.
        const int cell = static_cast<int>((tileKey + 613 * attempt) % 1024);
        // 32 by 32 cells, three lattice steps apart, span the tile's 96: cell 33 starts 3 rows and
        // 3 columns in.
        const int row = firstRow + 3 * (cell / 32), column = firstColumn + 3 * (cell % 32);
        const std::uint64_t key = splitMix64(latticeKey(column, row) + 449966);
        // A shift of 0 or 1 breaks up the grid, yet keeps neighbours at least two steps apart and
        // the face within the tile.
        const std::optional<FoldPlace> place = foldPlace(fold, row + (hashToUnit(key + 2) < 0.5 ? 0 : 1),
                                                         column + (hashToUnit(key + 1) < 0.5 ? 0 : 1));
        if (!place) continue;

        const auto [x, y, z] = place->point;
        const double zone = ramp(z, -558, 212) * ramp(z, 231, -258) * ramp(std::abs(x), 81, 86) *
                            ramp(std::abs(x), 426, -106);
        const double weight = suitability(*place, zone);
        // Even the best place stays empty at times away from the shoulders, where the chance is at
        // most 0.861.
        if (hashToUnit(key + 3) > (0.861 + 0.139 * zone) * weight) continue;

        const double altitude = ramp(y, 869, 460);
        // From 7.3 to 14.4 before poor places and altitude shorten it.
        const double height =
            (7.3 + 7.1 * hashToUnit(key + 4)) * (0.651 + 0.352 * weight) * (1 - 0.32 * altitude);
        if (!hasRoomAbove(fold, place->point, height)) continue;
        addGroveTree(mesh, origin, {x, y, z, height, altitude, splitMix64(key + 12), true},
                     GroveTreeForm::Plain);
        // Thanks to the scattered order, stopping here thins the whole tile instead of leaving its
        // last rows bare.
        if (++planted == MostTrees) return;
    }
}
