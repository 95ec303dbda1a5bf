/*
 * Turns points between the world and the ghat's own frame, and tells in plan, with heights
 * ignored, whether a point lies on its shapes. worldToGhatLocal undoes ghatLocalToWorld: it takes
 * off the origin first, then turns back by the same sine and cosine. Both inside tests also ask
 * isNearGhat, so they fail outside the authored world.
 */
#include "world/layout/reed_bend.h"

#include <cmath>

#include "foundation/maths.h"
#include "foundation/seed.h"
#include "world/layout/colliders.h"

namespace {

const double GhatSine = sinExact(GhatYaw), GhatCosine = cosExact(GhatYaw);

}  // namespace

Vec3 ghatLocalToWorld(Vec3 local) {
    return {GhatOrigin.x + local.x * GhatCosine + local.z * GhatSine, GhatOrigin.y + local.y,
            GhatOrigin.z - local.x * GhatSine + local.z * GhatCosine};
}

Vec3 worldToGhatLocal(Vec3 point) {
    const Vec3 d = point - GhatOrigin;
    return {GhatCosine * d.x - GhatSine * d.z, d.y, GhatSine * d.x + GhatCosine * d.z};
}

bool isNearGhat(Vec3 point) {
    return isAuthoredWorld() && std::abs(point.x - GhatOrigin.x) < 55 &&
           std::abs(point.z - GhatOrigin.z) < 55;
}

bool insideLodgeRoom(Vec3 point) {
    const Vec3 local = worldToGhatLocal(point);
    return isNearGhat(point) && contains(GhatStair, local.x, local.z, 0.251);
}

bool insideLodgeFootprint(Vec3 point) {
    struct Part {
        Rect plan;
        double margin;
    };
    static constexpr Part parts[] = {{Boardwalk, 0.025}, {GhatStair, 0.07},  {GhatPaving, 0.06},
                                     {PavingKerb, 0.04}, {StairKerb, 0.041}, {RunnelKerb, 0.035}};
    // No corner of the shapes below lies more than 33 m from GhatOrigin, so this cheap square test
    // cuts none of them off at any yaw.
    if (!isNearGhat(point)) return false;
    const Vec3 local = worldToGhatLocal(point);
    for (const Part& part : parts)
        if (contains(part.plan, local.x, local.z, part.margin)) return true;
    for (const ColliderBox& box : LodgeBoxTable)
        if (contains(planOf(box), local.x, local.z, 0.147)) return true;
    return false;
}
