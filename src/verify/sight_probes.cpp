/*
 * Casts a fan of rays from an eye point at the valley's sights and finds which nearby things stand
 * in the way. Targets are listed first, buildSightRayFan turns each into five rays, and casting
 * then shortens a ray's range to the nearest triangle hit. The fan holds this state, so several
 * meshes can be cast against it in turn, in any order that suits the caller. castRayFanOverTerrain
 * does so for the tiles around the eye and logs the outcome.
 */
#include "verify/sight_probes.h"

#include <algorithm>
#include <cmath>
#include <ostream>

#include "foundation/maths.h"
#include "world/layout/grid.h"
#include "world/layout/river.h"
#include "world/layout/start_anchor.h"
#include "world/surface/surface.h"
#include "world/tiles/tile_mesh.h"

namespace {

// Metres, for both the length of a ray and the box that sorts out triangles.
constexpr double Reach = 140;

// Adds nine targets on one arm of the falls: three distances along the 40 m past the lip, each
// with three places across.
void addFallTargets(std::vector<SightTarget>& targets, int side) {
    for (const double q : {0.079, 0.49, 0.793})
        for (const int u : {-1, 0, 1}) {
            const double x = FallsLip + 40 * q;
            const RiverSection section = riverCourseAt(x);
            const double inner = std::max(0.0, riverIslandHalfWidth(section, side)),
                         outer = riverBankHalfWidth(section, side);
            // The middle of the arm, then 0.344 of its width to either side. With inner 0, outer
            // 10 and side 1 the offsets are 1.56, 5 and 8.44, all inside the water's edges.
            const double z = section.centreZ + side * 0.5 * (inner + outer) + u * 0.344 * (outer - inner);
            targets.push_back({side < 0 ? "south" : "north", {x + 1, section.level, z}});
        }
}

// Meets the ray with the triangle's plane, then tests whether the point lies inside. Corners are
// relative to the eye, so the ray starts at zero, and t is in metres because its direction is a
// unit vector.
void castRay(SightRay& ray, Vec3 v0, Vec3 e1, Vec3 e2, Vec3 n, int kind) {
    const double e = dot(n, ray.direction);
    // Skips rays that run along the plane, and triangles without area, whose normal is zero.
    if (std::abs(e) < 1e-10) return;
    const double t = dot(n, v0) / e;
    // Only a nearer hit replaces the one already found, so the order of triangles doesn't change
    // the range.
    if (t < 0.01 || t > Reach || t >= ray.range) return;
    const Vec3 d = t * ray.direction - v0;
    const double u = dot(n, cross(d, e2)), v = dot(n, cross(e1, d));
    // n isn't normalised, so u and v come out scaled by dot(n, n). Comparing with that instead of
    // 1 saves a division: shares of 0.25 and 0.5 add up to 0.75 of it and lie inside.
    if (u < 0 || v < 0 || u + v > dot(n, n)) return;
    ray.range = t;
    ray.hit = kind;
}

// Drops a triangle only when all three corners lie beyond the same face of a box; one that crosses
// a face is kept. The box reaches from the eye towards lower x and upwards, so rays that head
// elsewhere aren't covered.
bool outOfReach(Vec3 a, Vec3 b, Vec3 c) {
    const auto all = [&](auto test) { return test(a) && test(b) && test(c); };
    return all([](Vec3 p) { return p.x > 0; }) || all([](Vec3 p) { return p.x < -Reach; }) ||
           all([](Vec3 p) { return p.y < 0; }) || all([](Vec3 p) { return p.z < -Reach; }) ||
           all([](Vec3 p) { return p.z > Reach; });
}

}  // namespace

Vec3 startEye() { return startAnchor.player + EyeHeight * WorldUp; }

std::vector<SightTarget> listSightTargets(Vec3 eye) {
    constexpr Vec3 crag{468, 0, 656}, terrace{161, 1682, 491};
    const double cragHeight = groundHeightAt(crag);
    // The lower of the two peaks as seen from the eye, as rise over horizontal distance. The notch
    // must lie beneath it to be framed by both.
    const double slope = std::min((cragHeight - eye.y) / horizontalLength(crag - eye),
                                  (terrace.y - eye.y) / horizontalLength(terrace - eye));
    // One degree below that line of sight: a slope of 0.2 is 11.31 degrees, so the notch is at
    // 10.31 degrees, a slope of about 0.182.
    const double notch = std::tan(std::atan(slope) - Pi / 180);

    // The order is part of the contract, since checkSplitDaylight picks the first five by index.
    std::vector<SightTarget> targets{{"crest", {crag.x, cragHeight + 2, crag.z}}, {"berth-sky", terrace}};
    for (const double f : {0.41, 0.5, 0.59}) {
        Vec3 sky = (1 - f) * terrace + f * crag;
        // The blend gives the place in plan only; its height is replaced so that all three points
        // appear at the same elevation from the eye.
        sky.y = eye.y + horizontalLength(sky - eye) * notch;
        targets.push_back({"V", sky});
    }
    for (const int side : {-1, 1}) addFallTargets(targets, side);
    return targets;
}

int SightRayFan::blocked() const {
    return static_cast<int>(std::ranges::count_if(rays, [](const SightRay& ray) { return ray.hit != -1; }));
}

SightRayFan buildSightRayFan(Vec3 eye) {
    constexpr double aside = 0.01745;
    SightRayFan fan{eye, listSightTargets(eye), {}};
    for (int i = 0; i < static_cast<int>(fan.targets.size()); ++i) {
        // s points sideways and u upwards, both square to d. A target straight above or below the
        // eye would leave s without a direction.
        const Vec3 d = normalize3(fan.targets[i].point - eye), s = normalize3(cross(WorldUp, d)),
                   u = cross(d, s);
        // The log derives a ray's number from i % 5, so each target needs exactly five in this
        // order: middle, above, one side, the other side, below.
        for (const Vec3 way : {d, d + aside * u, d - aside * s, d + aside * s, d - aside * u})
            fan.rays.push_back({normalize3(way), i});
    }
    return fan;
}

void castRayFanAgainstMesh(SightRayFan& fan, const MeshBuilder& mesh, Vec3 origin) {
    for (std::size_t i = 0; i < mesh.indices.size(); i += 3) {
        // The first corner's material stands for the whole triangle.
        const int kind = static_cast<int>(mesh.vertices[mesh.indices[i]].material);
        if (kind == TileGround || kind == RiverWater || kind == FlyingFoam) continue;
        const auto corner = [&](std::size_t k) {
            const MeshVertex& v = mesh.vertices[mesh.indices[i + k]];
            // Moves the corner from the tile's frame to one centred on the eye, as castRay and
            // outOfReach expect.
            return Vec3{v.x, v.y, v.z} + origin - fan.eye;
        };
        const Vec3 a = corner(0), b = corner(1), c = corner(2);
        if (outOfReach(a, b, c)) continue;
        ++fan.triangles;
        const Vec3 e1 = b - a, e2 = c - a, n = cross(e1, e2);
        for (SightRay& ray : fan.rays) castRay(ray, a, e1, e2, n, kind);
    }
}

int castRayFanOverTerrain(SightRayFan& fan, std::ostream& log) {
    const TileKey under = tileKeyAt(fan.eye);
    for (std::int64_t z = under.z - 1; z <= under.z + 1; ++z)
        for (std::int64_t x = under.x - 1; x <= under.x + 1; ++x) {
            const TileKey tile{x, z};
            // Leaves out those of the nine tiles whose centre is more than 353 m away in plan.
            if (horizontalLength(tile.centre() - fan.eye) > 353) continue;
            const int segments = isFullDetailTile(x, z) ? 96 : 48;
            castRayFanAgainstMesh(fan, buildTerrainTile({tile, segments}).mesh, tile.origin());
        }

    // At most twelve blocked rays are described, to keep the log short. The returned count still
    // covers them all.
    int told = 0;
    for (std::size_t i = 0; i < fan.rays.size() && told < 12; ++i) {
        const SightRay& ray = fan.rays[i];
        if (ray.hit < 0) continue;
        log << "occluder " << fan.targets[ray.target].name << " target=" << ray.target << " ray=" << i % 5
            << " type=" << ray.hit << " range=" << ray.range << '\n';
        ++told;
    }
    log << "screen triangles=" << fan.triangles << " rays=" << fan.rays.size() << " blocked=" << fan.blocked()
        << std::endl;
    return fan.blocked();
}
