// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include <limits>

#include "world/rock/fold_shape.h"
#include "world/rock/rock_column.h"
#include "world/terrain/height_field.h"

Vec3 foldSectionPoint(double, int) { return {}; }

Vec3 foldRimPoint(double, double, double, const FoldSection&) { return {}; }

void shapeFoldFaceBand(Vec3&, double, double) {}

void addFoldFaceRelief(Vec3&, double, double) {}

double weatheringWeight(Vec3) { return 0; }

Vec3 weatheringNoiseOffset(Vec3) { return {}; }

RockColumn rockColumnAt(Vec3 point) {
    constexpr double none = std::numeric_limits<double>::infinity();
    const double ground = terrainHeightWeathered(point.x, point.z);
    const bool below = ground <= point.y;
    return {ground, below ? none : ground, below ? ground : -none, below ? none : ground, none, 1, 1, 1};
}
