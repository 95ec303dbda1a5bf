/*
 * Places the start area's trees relative to startAnchor, which must be final before the call, and
 * shapes the wavering of the clear strip.
 */
#include "world/layout/start_anchor.h"

#include "foundation/maths.h"
#include "foundation/seed.h"
#include "foundation/shaping.h"
#include "world/layout/reed_bend.h"
#include "world/layout/road.h"

double stripWobble(double ahead) {
    // The sines add up to at most 0.139 + 0.338 = 0.477 m before the ramps scale them.
    return ramp(ahead, 0, 6) * ramp(ahead, 28, -7) *
           (0.139 * sinExact(0.729 * ahead) + 0.338 * sinExact(0.341 * ahead));
}

Vec3 startTreeAnchor(int tree) {
    struct Offset {
        double side, ahead;
    };
    static constexpr Offset offsets[7] = {{-8.46, 7.99}, {14.88, 8.9}, {20.7, 16.6}, {-11, 14.7},
                                          {35, 32},      {-42, 57},    {-34, 47}};
    constexpr double RoomForTree = 5.28;

    if (tree == 0 && isAuthoredWorld()) return ghatLocalToWorld({-9.57, 0, -21.77});
    const Vec3 ahead = directionFromYaw(startAnchor.heading), side = rightOf(ahead);
    const Vec3 place = startAnchor.player + offsets[tree].side * side + offsets[tree].ahead * ahead;
    if ((tree == 1 || tree == 2) && placementClearance(place) < RoomForTree) {
        const Vec3 away = tree == 1 ? -(side + 0.569 * ahead) : side;
        // The first candidate with room wins, so the tree moves no further than it must; if none
        // of the six has room, it stays at its first place.
        for (const double distance : {1.36, 2.72, 4.08, 5.44, 6.8, 8.16}) {
            const Vec3 candidate = place + distance * away;
            if (placementClearance(candidate) > RoomForTree) return candidate;
        }
    }
    return place;
}
