// The bent central valley: how it turns, and the walls that rise from it to the summit.
#include "foundation/curve.h"
#include "world/terrain/height_field.h"
#include "world/terrain/landforms.h"

namespace {

constexpr double BendPivotZ = -171;

}  // namespace

double bendAngleAt(double x, double z) {
    if (z >= -145) return 0;
    const double dz = z - BendPivotZ;
    return 0.315 * ramp(std::sqrt(x * x + dz * dz), 210, 710) * ramp(z, -145, -162);
}

Vec3 rotateAboutBendPivot(Vec3 p) {
    const double angle = bendAngleAt(p.x, p.z), s = sinExact(angle), c = cosExact(angle);
    const double dz = p.z - BendPivotZ;
    return {dz * s + p.x * c, p.y, dz * c + BendPivotZ - p.x * s};
}
