// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include <limits>

#include "world/rock/rock_column.h"
#include "world/terrain/height_field.h"

RockColumn rockColumnAt(Vec3 point) {
    constexpr double none = std::numeric_limits<double>::infinity();
    const double ground = terrainHeightWeathered(point.x, point.z);
    const bool below = ground <= point.y;
    return {ground, below ? none : ground, below ? ground : -none, below ? none : ground, none, 1, 1, 1};
}
