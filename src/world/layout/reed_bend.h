// Reed Bend: the frame of its ghat, and the shapes that its meshes, floors, plants and colliders share.
// Metres in that frame; the boardwalk runs along z, the stair goes down to the river towards -x.
#pragma once

#include <array>

#include "foundation/mesh.h"
#include "foundation/vector.h"
#include "world/layout/colliders.h"

inline constexpr Vec3 GhatOrigin{2377.526903, 122.57, -1403.112775};
inline constexpr double GhatYaw = -1.216;
Vec3 ghatLocalToWorld(Vec3 local);
Vec3 worldToGhatLocal(Vec3 point);
// The line along its front, in the world.
constexpr double ghatFrontZ(double x) { return -1409 - 0.3704 * (x - 2400); }
bool isNearGhat(Vec3 point);  // in the default world, within 55 m along x and z

inline constexpr Rect Boardwalk{-1.29, 1.29, -32.17, -15.847};
struct BoardwalkRun {
    double from, to, top;
};
// Up to the crest over the runnel and down again.
inline constexpr std::array<BoardwalkRun, 5> BoardwalkRuns{{{-32.17, -30.379, 0.053},
                                                            {-30.379, -29.488, 0.122},
                                                            {-29.488, -28.434, 0.194},
                                                            {-28.434, -27.543, 0.122},
                                                            {-27.543, -15.847, 0.053}}};

// The paving between boardwalk and stair, and the stair, whose first tread lies one rise below it.
inline constexpr Rect GhatPaving{-7.54, -1.29, -28.339, -24.542}, GhatStair{-13.588, -7.54, -28.339, -24.542};
inline constexpr double GhatPavingTop = 0.073, GhatPavingWidth = 3.797;
inline constexpr int GhatTreads = 16;
inline constexpr double GhatTreadDepth = 0.378, GhatTreadRise = 0.1534;
constexpr double ghatTreadTop(int tread) { return GhatPavingTop - GhatTreadRise * (tread + 1); }

// Kerbs of the running water: beside the paving, beside the stair, and from the fountain.
inline constexpr Rect PavingKerb{-7.54, 2.458, -29.271, -28.651}, StairKerb{-13.588, -7.54, -29.29, -28.58},
    RunnelKerb{1.874, 2.494, -28.651, -19.54};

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

bool insideLodgeRoom(Vec3 point);  // on the stair or a step beside it
bool insideLodgeFootprint(Vec3 point);
