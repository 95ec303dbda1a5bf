#include "world/places/ways_up.h"

#include <cassert>
#include <cmath>
#include <limits>

#include "world/layout/sites.h"
#include "world/places/walkable.h"
#include "world/surface/surface.h"

namespace {

struct Row {
    int site;
    const char *name, *floor;
    double footX, footZ, topX, topZ;  // from the site's position
};
// clang-format off
constexpr Row Rows[] = {
    {RainHouse, "steps", nullptr,       -19.7,   0,    -24,     0   },
    {RainHouse, "steps", nullptr,       -37,   -10.1,  -37,    -7.2 },
    {RainHouse, "steps", nullptr,       -18.3,   6.8,  -18.3,   4.6 },
    {RainHouse, "steps", nullptr,       -18.3,   1.9,  -18.3,   4.1 },
    {RainHouse, "ramp",  "Shaded hall", -14.1,   4.35, -25.5,   4.35},
    {WindSteps, "ramp",  "Gallery",     -12.2,  -2.6,  -26.5,  -2.6 },
    {WindSteps, "steps", "Gallery",     -17.8, -17.8,  -26.5, -16   },
    {FoldCamp,  "ramp",  "Bridge",        0,    16.5,    0,    24.5 },
    {FoldCamp,  "steps", "Lodge",        -1,    70.3,   -1,    66.5 },
};
// clang-format on

constexpr double Pace = 0.4;  // shorter than a tread
constexpr double Nowhere = std::numeric_limits<double>::infinity();

template <class Length>
WayUp shortestWay(int site, const Length& length) {
    assert(RainHouse <= site && site <= FoldCamp);  // Reed Bend has none
    const Vec3 origin = SiteAnchorTable[site].position;
    WayUp best{};
    double shortest = Nowhere;
    for (const Row& row : Rows) {
        if (row.site != site) continue;
        const WayUp way{row.name, row.floor, origin + Vec3{row.footX, 0, row.footZ},
                        origin + Vec3{row.topX, 0, row.topZ}};
        const double wayLength = length(way);
        if (wayLength >= shortest) continue;
        shortest = wayLength;
        best = way;
    }
    return best;
}

}  // namespace

WayUp nearestWayUp(int site, Vec3 from) {
    return shortestWay(site, [&](const WayUp& way) { return horizontalLength(way.foot - from); });
}

WayUp wayBeingClimbed(int site, Vec3 from) {
    return shortestWay(site, [&](const WayUp& way) {
        const Vec3 run = way.top - way.foot, past = from - way.foot;
        const double length = horizontalLength(run), along = dot(past, run) / length;
        const bool onWay =
            along > -1.7 && along < length - 1.8 && horizontalLength(past - along / length * run) < 2.5;
        return way.floor && onWay && groundLeadsTo(from, way.top) ? 0 : Nowhere;
    });
}

WayUp shortestWayDown(int site, Vec3 from, Vec3 to) {
    WayUp way = shortestWay(site, [&](const WayUp& way) {
        const bool alreadyDown =
            horizontalLength(way.foot - from) < 2 && from.y < walkableHeightAt(way.foot) + 0.1;
        if (alreadyDown || !groundLeadsTo(from, way.top)) return Nowhere;
        const double roundWalls = groundLeadsTo(from, way.top, true) ? 0 : 100;  // only without another way
        return horizontalLength(way.top - from) + horizontalLength(way.foot - way.top) +
               horizontalLength(to - way.foot) + roundWalls;
    });
    if (!groundLeadsTo(from, way.foot, true)) way.foot = way.top;
    return way;
}

bool groundLeadsTo(Vec3 from, Vec3 to, bool pastWalls) {
    const double distance = horizontalLength(to - from);
    const int paces = static_cast<int>(std::ceil(distance / Pace));
    Vec3 before = from;
    for (int i = 1; i <= paces; ++i) {
        Vec3 point = from + static_cast<double>(i) / paces * (to - from);
        point.y = walkableHeightAt(point);
        if (!stepAllowed(before, point) || inWater(point) || (pastWalls && !isWalkable(point))) return false;
        before = point;
    }
    return true;
}
