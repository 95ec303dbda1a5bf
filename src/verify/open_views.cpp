// Neither the ghat nor the trees stand before what a newcomer should see from the landing.
#include <ostream>

#include "foundation/run_log.h"
#include "journey/start_planning.h"
#include "verify/sight_probes.h"
#include "verify/suites.h"
#include "world/layout/reed_bend.h"
#include "world/places/site_meshes.h"

// Casts a fan of sight rays from the eye at the start, once against the mesh of the ghat and once
// over the terrain, and requires that none is blocked. The number of rays is checked as well,
// since an empty fan would also report nothing blocked.
static constexpr std::size_t Rays = 115;

void verifyGhatView(VerifyContext& context) {
    SightRayFan fan = buildSightRayFan(startEye());
    MeshBuilder ghat;
    buildReedBendMesh(ghat, true);
    for (MeshVertex& v : ghat.vertices) {
        // The ship's position is taken off in double precision before the narrowing to float,
        // which keeps fine detail far from the world's origin. The cast gets the same position as
        // its origin.
        const Vec3 p = ghatLocalToWorld({v.x, v.y, v.z}) - startRecord.ship;
        v.x = static_cast<float>(p.x);
        v.y = static_cast<float>(p.y);
        v.z = static_cast<float>(p.z);
    }
    castRayFanAgainstMesh(fan, ghat, startRecord.ship);
    runLog() << "ghat triangles=" << ghat.indices.size() / 3 << " rays=" << fan.rays.size()
             << " blocked=" << fan.blocked() << std::endl;
    reportCheck(context, fan.rays.size() == Rays && fan.blocked() == 0,
                "ghat preserves both falls, crowns and split");
}

void verifyOpenViews(VerifyContext& context) {
    SightRayFan fan = buildSightRayFan(startEye());
    const int blocked = castRayFanOverTerrain(fan, runLog());
    reportCheck(context, blocked == 0 && fan.rays.size() == Rays,
                "trees leave the falls, both peaks and V open");
}
