// The authored places: where they lie and the small questions asked about them.
#pragma once

#include <array>
#include <cstdint>

#include "foundation/mesh.h"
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

// clang-format off
inline constexpr std::array<SiteAnchor, 3> SiteAnchorTable{{
    {"Rain House", {-1450.6666666666667, 1316, -288},  1.5707963267948966, {-28, 0.75, -1.17},    0xF0B65E},
    {"Wind Steps", {-4992, 719, -1152},                0,                  {-28.26, 0.912, 8.12}, 0x43CDC2},
    {"Fold Camp",  {-2688, 106.6, -3968},             -1.5707963267948966, {1.19, 0.732, 61.33},  0xE77742},
}};
// clang-format on
int siteCount();  // all three in the default world, elsewhere the Rain House alone

// The frame of the ghat at Reed Bend.
inline constexpr Vec3 GhatOrigin{2377.526903, 122.57, -1403.112775};
inline constexpr double GhatYaw = -1.216;
Vec3 ghatLocalToWorld(Vec3 local);
Vec3 worldToGhatLocal(Vec3 point);
bool isNearGhat(Vec3 point);  // in the default world, within 55 m along x and z

// Two landing stages, and the spots beside them where the ferry's story plays.
inline constexpr std::array<Vec3, 2> StageAnchors{{
    {-1468.9266666666667, 1316.041, -268.82},  // beside Rain House
    {-4973, 719.08, -1170},                    // beside Wind Steps
}};
inline constexpr Vec3 stageSpotA1 = StageAnchors[0] + Vec3{0, 0, -3.24};
inline constexpr Vec3 stageSpotA2{-1468.9266666666667, 1316.01, -297.19};
inline constexpr Vec3 stageSpotB1 = StageAnchors[1] + Vec3{-5.41, 0, 3.82};
inline constexpr Vec3 stageSpotB2 = StageAnchors[1] + Vec3{-6.29, 0, 0.02};
inline constexpr Vec3 stageSpotB3 = StageAnchors[1] + Vec3{0.51, 0, 3.54};
inline constexpr Vec3 stageSpotB4 = StageAnchors[1] + Vec3{4, 0.04, 3.36};
inline constexpr Vec3 stageSpotB5 = StageAnchors[1] + Vec3{47, 34, -53};

// Kites that mark the way past the seam in the sky.
inline constexpr Vec3 LampKite{-502, 1610, -1291}, NorthShelf{614, 1580, -377};

Vec3 mooringPoint(int place);  // the berth of the scheduled vessels

// An upright box: a reference point, half extents and the height of its top above the point.
struct AuthoredObstacleBox {
    Vec3 point;
    double halfX, halfZ, top;
};
const std::array<AuthoredObstacleBox, 12>& authoredColliderBoxes();

struct ColliderBox {  // upright, in the frame of its place
    double x0, x1, z0, z1, y0, y1;
};
constexpr Rect planOf(const ColliderBox& box) { return {box.x0, box.x1, box.z0, box.z1}; }

// The lodge at Reed Bend, in the ghat's frame.
// clang-format off
inline constexpr std::array<ColliderBox, 10> LodgeBoxTable{{
    {  2.708,  4.012, -20.47,  -19.17,   0,      1.023},  // fountain basin
    {  3.72,   4.35,  -20.11,  -19.53,   0,      2.36},   // fountain post
    { -2.792, -2.14,  -25.25,  -24.598,  0,      1.544},  // five lamp stands
    { -6.59,  -5.96,  -28.269, -27.65,  -0.091,  1.22},
    { -6.59,  -5.96,  -25.191, -24.57,  -0.091,  1.22},
    {  3.526,  4.164, -30.99,  -30.342,  0,      1.86},
    { -2.737, -2.098, -30.99,  -30.342,  0,      1.86},
    {-13.618, -7.54,  -29.308, -28.564, -2.97,   0.217},
    {-10.81,  -8.816, -22.482, -20.89,  -1.336,  5.2},    // trunk and crown of the start tree
    {-12.53,  -9.514, -22.422, -20.36,   5.2,   10.115},
}};
// clang-format on

// The hall's berths; that of Reed Bend is where the journey starts.
Vec3 mooringPlacePosition(int place);
double mooringPlaceHeading(int place);
// The first place within horizontal distance `radius`, or -1; always -1 outside the default world.
int mooringPlaceWithin(Vec3 point, double radius);

bool isNearAuthoredSite(Vec3 point, double radius);
bool insideLodgeRoom(Vec3 point);
bool insideLodgeFootprint(Vec3 point);

// The grounds of a site, in which floors and colliders are looked for.
bool insideRainHouseRectangle(Vec3 point);
int siteRectangleAt(Vec3 point, double margin);  // Wind Steps or Fold Camp, or -1

// The trees of the start area, 0 to 6.
Vec3 startTreeAnchor(int tree);
