// The authored places: where they lie and the small questions asked about them.
#pragma once

#include <array>
#include <cstdint>

#include "foundation/vector.h"

// Where boats and the hall can moor. All but Reed Bend are sites, with buildings and a bell.
enum MooringPlace { RainHouse, WindSteps, FoldCamp, ReedBend };

struct SiteAnchor {
    const char* name;
    Vec3 position;    // origin of the site's meshes; their axes are the world's
    double yaw;       // heading of the berth
    Vec3 bellOffset;  // the bell spot from `position`, not turned by the yaw
    std::uint32_t colour;
};

// Floors of Wind Steps and Fold Camp above `position`: what lies level with the berths, and the raised decks.
inline constexpr double SitePaving = 0.012, WindStepsDeck = 0.912, FoldCampDeck = 0.732;

// clang-format off
inline constexpr std::array<SiteAnchor, 3> SiteAnchorTable{{
    {"Rain House", {-1450.6666666666667, 1316, -288},  1.5707963267948966, {-28, 0.75, -1.17},            0xF0B65E},
    {"Wind Steps", {-4992, 719, -1152},                0,                  {-28.26, WindStepsDeck, 8.12}, 0x43CDC2},
    {"Fold Camp",  {-2688, 106.6, -3968},             -1.5707963267948966, {1.19, FoldCampDeck, 61.33},   0xE77742},
}};
// clang-format on
// The bell hangs from a hook above its spot; its rope begins so far below the hook.
inline constexpr double BellHook = 2.662, BellRope = 0.758;
int siteCount();  // all three in the default world, elsewhere the Rain House alone

Vec3 mooringPoint(int place);  // the berth of the scheduled vessels

// The hall's berths; that of Reed Bend is where the journey starts.
Vec3 mooringPlacePosition(int place);
double mooringPlaceHeading(int place);
// The first place within horizontal distance `radius`, or -1; always -1 outside the default world.
int mooringPlaceWithin(Vec3 point, double radius);

bool isNearAuthoredSite(Vec3 point, double radius);

// The grounds of a site, in which floors and colliders are looked for.
bool insideRainHouseRectangle(Vec3 point);
int siteRectangleAt(Vec3 point, double margin);  // Wind Steps or Fold Camp, or -1
