// What the parts of a frame's moving meshes share, worked out once a frame: where the player's figure stands,
// how the wind blows on it, and what its hand reaches for.
#pragma once

#include "camera/view_pose.h"
#include "foundation/mesh.h"
#include "journey/journey_state.h"
#include "world/layout/errand_spots.h"
#include "world/weather/weather.h"

struct ReachTarget {
    Vec3 point;         // from the eye
    double weight = 0;  // 0..1, how far the reach has come; 0: the hands rest
    double hold = 0;    // 0..1, how firmly the hand closes
    bool bothHands = false;
};

struct MovingFrameContext {
    const JourneyState& journey;
    const CameraPose& camera;
    MeshBuilder& mesh;  // positions are metres from the eye
    double watch;
    WeatherSample weather;  // at the watch
    VimanaPoseFrame hall;

    Vec3 right, facing;                  // of the player
    Vec3 hallFeet;                       // the player's feet in the hall's frame
    Vec3 figure;                         // where they are drawn, from the eye
    Vec3 windDirection;                  // as long as the wind is strong
    double windStrength = 0;             // 0..1, as all that follow
    double cue = 0;                      // of a gesture
    double moored = 0, mooredPulse = 0;  // the ferry is home: cloth lifts for joy
    double drop = 0;                     // sliding down a drop
    double lean = 0;                     // towards the window below deck
    int pictureRows = 1080;              // of pixels
    ReachTarget reach;

    Vec3 fromEye(Vec3 world) const { return world - camera.eye; }
    Vec3 hallPoint(Vec3 local) const { return fromEye(hallToWorld(journey, hall, local)); }
};

MovingFrameContext buildMovingFrameContext(MeshBuilder& mesh, const JourneyState& journey,
                                           const CameraPose& camera);

// Where Oyla's lamp hangs until the player takes it.
inline constexpr Vec3 LampAtPost = stageSpotB2 + Vec3{-0.301, 0.871, 0.449};

// Where the hand holds on when the player leans out of the lookout, and where the lamp hangs from then on.
Vec3 braceAnchorPoint(const JourneyState& journey);
double ferryMooringTurn(const FerryState& ferry);  // of the capstan while it hauls, radians
Vec3 capstanGrip(const FerryState& ferry);         // of its crank
