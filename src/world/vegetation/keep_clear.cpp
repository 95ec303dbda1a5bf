/*
 * Keeps plants off what is built. Two tests tell whether a point is taken before anything grows
 * there: one in a site's own frame, one in the world's. clearGhatStructures works afterwards
 * instead, on a plant already in the mesh: it compares the plant's reach with the free room from
 * ghatGap, then leaves, shrinks or removes it.
 */
#include "world/vegetation/keep_clear.h"

#include <algorithm>
#include <cmath>

#include "foundation/seed.h"
#include "world/layout/colliders.h"
#include "world/layout/errand_spots.h"
#include "world/layout/rain_house.h"
#include "world/layout/reed_bend.h"
#include "world/layout/site_beds.h"
#include "world/layout/sites.h"

bool authoredBedExclusion(int site, Vec3 point, double margin) {
    if (site == RainHouse && insideDeckPolygon(point.x, point.z)) return true;
    // The margin widens the path to its sides and not at its ends: with 0.2, z runs from -19.35 to
    // -16.25, while x stays within -0.5 and 14.
    if (site == WindSteps && std::abs(point.z + 17.8) < margin + 1.35 && -0.5 < point.x && point.x < 14)
        return true;  // the flagstone path
    return std::ranges::any_of(siteKeepClear(site),
                               [&](const Rect& rect) { return contains(rect, point.x, point.z, margin); });
}

bool mooringPlantExclusion(Vec3 point) {
    if (!isAuthoredWorld()) return false;
    const auto within = [](Vec3 offset, double x0, double x1, double z0, double z1) {
        return x0 < offset.x && offset.x < x1 && z0 < offset.z && offset.z < z1;
    };
    const Vec3 steps = point - SiteAnchorTable[WindSteps].position;
    if (1.71 < steps.x && steps.x < 13.85 && std::abs(steps.z + 17.81) < 1.77) return true;
    if (within(steps, 9.48, 13.33, -16.41, -13.16)) return true;

    // Moorings and stages are tested only for points near a site; the two Wind Steps areas above
    // are tested for every point.
    if (!isNearAuthoredSite(point, 10)) return false;
    for (int place = 0; place < 4; ++place)
        if (within(point - mooringPoint(place), -6.2, 6.2, -6.2, 6.2)) return true;
    const Vec3 fromA = point - StageAnchors[0], fromB = point - StageAnchors[1];
    return within(fromA, -1.63, 1.63, -30, 0) || within(fromA, -6.57, 6.57, -3.93, 3.93) ||
           within(fromB, -7.78, 7.78, -3.81, 4.56);
}

namespace {

constexpr double LeafRoom = 0.163;  // metres that a plant keeps from stone

constexpr Rect GhatWalls[] = {Boardwalk,
                              GhatStair,
                              GhatPaving,
                              PavingKerb,
                              StairKerb,
                              RunnelKerb,
                              planOf(LodgeBoxTable[0]),
                              planOf(LodgeBoxTable[1])};

// From a place in the ghat's frame to the nearest stone, less the room for leaves; negative within.
double ghatGap(Vec3 local) {
    // Absolute values mirror the boxes across both axes. Each max is the distance to a box along
    // the axis where it is greatest, negative inside: a point 3 and 4 metres off a corner counts
    // as 4, not 5. The plant's reach is measured in the same way.
    const double x = std::abs(local.x), z = std::abs(local.z);
    // The stairs of the moored hall: to either side, and from the stern.
    const double posts = std::max({x - 4.75, 3.46 - x, std::abs(z - 2.59) - 0.78});
    const double strip = std::max({x - 0.971, 8 - z, z - 15.2});
    double gap = std::min(posts, strip);
    if (local.z <= -12)
        for (const Rect& wall : GhatWalls)
            gap = std::min(
                gap, std::max({wall.x0 - local.x, local.x - wall.x1, wall.z0 - local.z, local.z - wall.z1}));
    return gap - LeafRoom;
}

}  // namespace

void clearGhatStructures(TileDetailTarget& tile, Vec3 foot, const MeshMark& before) {
    constexpr Rect ghat{-17, 8, -36, 19};
    std::vector<MeshVertex>& vertices = tile.builder.vertices;
    if (!isNearGhat(foot) || vertices.size() == before.vertices) return;
    const Vec3 local = worldToGhatLocal(foot);
    if (!contains(ghat, local.x, local.z)) return;
    const double gap = ghatGap(local);
    if (gap >= 3) return;

    // Everything added since the mark counts as the plant, so the mark must be taken just before
    // it. The span holds only until the vertices are resized.
    const std::span plant(vertices.begin() + static_cast<std::ptrdiff_t>(before.vertices), vertices.end());
    const Vec3 root = foot - tile.origin;
    double reach = 0;  // along the ghat's axes
    for (const MeshVertex& vertex : plant) {
        const Vec3 offset = worldToGhatLocal(GhatOrigin + Vec3{vertex.x - root.x, 0, vertex.z - root.z});
        reach = std::max({reach, std::abs(offset.x), std::abs(offset.z)});
    }
    if (gap >= reach) return;
    // Too little room, or none: the plant goes, and its indices with it, as they would point at
    // vertices that are gone. Past this, reach is above 0 and can divide.
    if (gap < 0.044 || gap < 0.14 * reach) {
        vertices.resize(before.vertices);
        tile.builder.indices.resize(before.indices);
        return;
    }
    // The farthest leaf ends exactly at the gap, while height shrinks less: half the width leaves
    // 0.66 of the height.
    const double width = gap / reach, height = 0.683 * width + 0.317;
    for (MeshVertex& vertex : plant) {
        vertex.x = static_cast<float>(root.x + width * (vertex.x - root.x));
        vertex.y = static_cast<float>(root.y + height * (vertex.y - root.y));
        vertex.z = static_cast<float>(root.z + width * (vertex.z - root.z));
    }
}
