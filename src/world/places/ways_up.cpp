/*
 * Chooses among a fixed table of stairs, ramps and bridges the one that serves somebody best.
 * shortestWay goes through the rows of one site and use, and the public functions differ in the
 * length they give each row, where infinity rules a row out. Whether ground can be walked is found
 * by pathOverGround, which samples the straight line and is the costly part. If no row has a
 * finite length, the result is an empty WayUp with a null name.
 */
#include "world/places/ways_up.h"

#include <algorithm>
#include <cassert>
#include <cmath>
#include <limits>
#include <ranges>
#include <vector>

#include "world/layout/sites.h"
#include "world/places/walkable.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"

namespace {

// Bits, so that a row marked Both answers to either question.
enum Use { Up = 1, Down = 2, Both = Up | Down };

struct Row {
    int site;
    Use use;  // some ways down only lead along a floor, past posts and walls
    const char *name, *floor;
    // On a way down one enters at the top and leaves at the foot, even where both lie level: the
    // bridge is listed once for each direction.
    double footX, footZ, topX, topZ;  // from the site's position
};
// clang-format off
constexpr Row Rows[] = {
    {RainHouse, Both, "steps",  nullptr,       -19.7,   0,    -24,     0   },
    {RainHouse, Up,   "steps",  nullptr,       -37,   -10.1,  -37,    -7.2 },
    {RainHouse, Down, "steps",  nullptr,       -23.8,  -1,    -23.8,  -7.5 },
    {RainHouse, Down, "ramp",   nullptr,       -23.8,   4.35, -23.8,   7.5 },
    {RainHouse, Both, "steps",  nullptr,       -18.3,   6.8,  -18.3,   4.6 },
    {RainHouse, Both, "steps",  nullptr,       -18.3,   1.9,  -18.3,   4.1 },
    {RainHouse, Both, "ramp",   "Shaded hall", -14.1,   4.35, -25.5,   4.35},
    {WindSteps, Up,   "ramp",   "Gallery",     -12.2,  -2.6,  -26.5,  -2.6 },
    {WindSteps, Down, "ramp",   nullptr,       -12.2,  -2.6,  -24.8,  -2.6 },
    {WindSteps, Both, "steps",  "Gallery",     -17.8, -17.8,  -26.5, -16   },
    {FoldCamp,  Both, "ramp",   "Bridge",        0,    16.5,    0,    24.5 },
    {FoldCamp,  Down, "bridge", nullptr,         0,    16.5,    0,    54.5 },
    {FoldCamp,  Down, "bridge", nullptr,         0,    54.5,    0,    16.5 },
    {FoldCamp,  Down, "steps",  nullptr,        -1,    66.5,   -1,    70.3 },
    {FoldCamp,  Down, "steps",  nullptr,        10,    70.5,   -1,    70.3 },
    {FoldCamp,  Down, "steps",  nullptr,        -8.5,  70.5,   -1,    70.3 },
    {FoldCamp,  Both, "steps",  "Lodge",        -1,    70.3,   -1,    66.5 },
    {FoldCamp,  Down, "steps",  nullptr,        -1,    70.3,   10,    70.5 },
    {FoldCamp,  Down, "steps",  nullptr,        -1,    70.3,   -8.5,  70.5 },
};
// clang-format on

constexpr double Pace = 0.4;  // shorter than a tread
constexpr double Nowhere = std::numeric_limits<double>::infinity();

// `length` of a way may stop counting at the shortest one so far.
template <class Length>
WayUp shortestWay(int site, Use use, const Length& length) {
    assert(RainHouse <= site && site <= FoldCamp);  // Reed Bend has none
    const Vec3 origin = SiteAnchorTable[site].position;
    WayUp best{};
    double shortest = Nowhere;
    for (const Row& row : Rows) {
        if (row.site != site || !(row.use & use)) continue;
        const WayUp way{row.name, row.floor, origin + Vec3{row.footX, 0, row.footZ},
                        origin + Vec3{row.topX, 0, row.topZ}};
        const double wayLength = length(way, shortest);
        // A tie keeps the earlier row, and a length of Nowhere can never win because `shortest`
        // starts there.
        if (wayLength >= shortest) continue;
        shortest = wayLength;
        best = way;
    }
    return best;
}

// Straight on, pace by pace; empty where a step is too high or leads into water.
std::vector<Vec3> pathOverGround(Vec3 from, Vec3 to) {
    // Rounded up, so no pace exceeds Pace: 1 m gives three of 0.33. With `from` equal to `to`
    // there are none, and the path holds just the start, which counts as reachable.
    const int paces = static_cast<int>(std::ceil(horizontalLength(to - from) / Pace));
    std::vector<Vec3> path{from};
    double dry = 0;  // metres in which no water can lie
    for (int i = 1; i <= paces; ++i) {
        Vec3 point = from + static_cast<double>(i) / paces * (to - from);
        point.y = walkableHeightAt(point);
        if (!stepAllowed(path.back(), point)) return {};
        // Half the distance to water is credit for paces without another lookup: 4 m gives 2 m,
        // about five paces. Over water the value is negative, so each pace asks inWater, which
        // lets stairs and bridges pass.
        if ((dry -= Pace) < 0) dry = 0.5 * waterSignedDistance(point);
        if (dry < 0 && inWater(point)) return {};
        path.push_back(point);
    }
    return path;
}

bool clearOfWalls(const std::vector<Vec3>& path) {
    // The start is left out, so somebody already touching a wall can still set out. An empty path
    // passes too; callers test for that themselves.
    return std::ranges::all_of(path | std::views::drop(1), [](Vec3 point) { return isWalkable(point); });
}

}  // namespace

WayUp nearestWayUp(int site, Vec3 from) {
    return shortestWay(site, Up, [&](const WayUp& way, double) { return horizontalLength(way.foot - from); });
}

WayUp wayBeingClimbed(int site, Vec3 from) {
    return shortestWay(site, Up, [&](const WayUp& way, double) {
        const Vec3 run = way.top - way.foot, past = from - way.foot;
        // `along` is in metres from the foot. The Fold Camp ramp runs from z 16.5 to 24.5, so it
        // counts as being climbed between 14.8 and 22.7.
        const double length = horizontalLength(run), along = dot(past, run) / length;
        const bool onWay =
            along > -1.7 && along < length - 1.8 && horizontalLength(past - along / length * run) < 2.5;
        return way.floor && onWay && groundLeadsTo(from, way.top) ? 0 : Nowhere;
    });
}

WayUp shortestWayDown(int site, Vec3 from, Vec3 to) {
    Vec3 top;  // several ways lead on from there
    double toTop = Nowhere;
    WayUp way = shortestWay(site, Down, [&](const WayUp& way, double shortest) {
        const bool alreadyDown =
            horizontalLength(way.foot - from) < 2 && from.y < walkableHeightAt(way.foot) + 0.1;
        const double length = horizontalLength(way.foot - way.top) + horizontalLength(to - way.foot);
        // The straight distance is the least the way can cost, so a row that loses already is
        // dropped before any path is walked.
        if (alreadyDown || horizontalLength(way.top - from) + length >= shortest) return Nowhere;
        // Neighbouring rows with the same top share one walk over the ground.
        if (way.top != top) {
            top = way.top;
            const std::vector<Vec3> path = pathOverGround(from, top);
            const double roundWalls = clearOfWalls(path) ? 0 : 100;  // only without another way
            toTop = path.empty() ? Nowhere : horizontalLength(top - from) + roundWalls;
        }
        if (toTop + length >= shortest) return Nowhere;
        // The 40 is a handicap, not a ban: a 20 m way that ends short of the goal counts 60 and
        // loses to a 55 m way that gets there.
        return toTop + length + (groundLeadsTo(to, way.foot) ? 0 : 40);  // one more has to follow
    });
    // Until the foot can be reached straight on, walls included, the caller is sent to the top
    // first and has to ask again from there.
    if (way.name && !groundLeadsTo(from, way.foot, true)) way.foot = way.top;
    return way;
}

bool groundLeadsTo(Vec3 from, Vec3 to, bool pastWalls) {
    const std::vector<Vec3> path = pathOverGround(from, to);
    return !path.empty() && (!pastWalls || clearOfWalls(path));
}
