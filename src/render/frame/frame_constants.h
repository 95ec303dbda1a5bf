// The constants that every program of a frame reads.
#pragma once

#include "camera/view_pose.h"
#include "journey/journey_state.h"
#include "render/matrix.h"
#include "render/shaders/interface.h"

struct Renderer;

inline Float4 float4(Vec3 v, double w = 0) {
    return {static_cast<float>(v.x), static_cast<float>(v.y), static_cast<float>(v.z), static_cast<float>(w)};
}
inline Float4 float4(double x, double y, double z, double w) { return float4({x, y, z}, w); }

// The frame's view in double precision, for culling and for the shadow pass.
struct FrameView {
    Vec3 eye, forward, right, up;
    double aspect = 1, tanHalf = 0.5, sideHalf = 0.5;  // half sizes of the picture one metre away
    Matrix viewProjection{};
    // The near shadow map: it looks along `light` at `lightTarget` and is `lightWidth` metres wide.
    Vec3 light, lightTarget, lightRight, lightUp;
    double lightWidth = NearShadowWidth;
    int lightPixels = NearShadowPixels;
    bool atmosphere = true;  // off in studies of bare form
    bool fullQuality = false;
    double heightAboveGround = 0;  // of the hall
};

// Turns the near shadow map towards a place beside the eye.
void aimNearShadow(FrameConstants& frame, FrameView& view, Vec3 target, Vec3 light, double width);

void fillFrameConstants(Renderer& renderer, const CameraPose& pose, const JourneyState& journey,
                        double lightTime, FrameConstants& frame, FrameView& view);
