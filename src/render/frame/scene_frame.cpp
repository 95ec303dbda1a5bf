// One frame of the world, from the camera's pose to the finished picture.

#include "diagnostics/reports.h"
#include "platform/system.h"
#include "render/frame/passes.h"
#include "render/renderer.h"
#include "render/scene.h"
#include "world/layout/great_hand.h"
#include "world/weather/sky_light.h"

namespace {

// Needs the view and constants that fillFrameConstants has written, so it must run after it.
void setUpFrame(Frame& frame) {
    Scene& scene = frame.scene;
    const SceneTargets& targets = scene.targets;
    // With an output target in the scene the frame ends there and renderSceneFrame enlarges it at
    // the end; otherwise the passes reach the back buffer directly.
    frame.output = targets.output ? &targets.output : &backBuffer(frame.renderer);
    // Without atmosphere this is the output itself, so that drawSky can end the frame with nothing
    // left to carry over.
    frame.colour = frame.view.atmosphere ? &targets.shading : frame.output;
    const FrameView& view = frame.view;
    frame.camera = {view.right, view.up, view.forward, view.sideHalf, view.tanHalf, 0, {}};
    frame.aimLightSlab();
    frame.firmament = scene.meshes.firmament.indexCount > 0 && frame.renderer.materialGridEnabled &&
                      view.eye.y > HandShowsFrom && frame.constants.upperSky.y > 0 &&
                      frame.renderer.studyLight == AsInPlay;
}

void setUpCard(Frame& frame) {
    Gpu& gpu = frame.gpu;
    const FieldTextures& fields = frame.scene.fields;
    gpu.setConstants(0, &frame.constants, sizeof frame.constants);
    gpu.setConstants(2, &frame.colours, sizeof frame.colours);
    setModel(gpu, IdentityMatrix);
    gpu.setTargets({}, &frame.scene.targets.depth);
    // Depth is kept by greater-or-equal, so 0 is the farthest value and whatever is drawn first
    // passes against it.
    gpu.clearDepth(0);
    const std::pair<int, const GpuTexture&> bound[] = {
        {Slot::field, fields.field},           {Slot::vapour, fields.vapour},
        {Slot::joints, fields.joints},         {Slot::conditions, fields.conditions},
        {Slot::riverChart, fields.riverChart}, {Slot::leafMap, fields.leafMap},
        {Slot::garden, fields.garden},         {Slot::waveSlopes, fields.waveSlopes},
        {Slot::houseLamp, fields.houseLamp},   {Slot::watershed, fields.watershed},
        {Slot::crowns, fields.crowns},         {Slot::woods, fields.woods},
        {Slot::meadow, fields.meadow},
    };
    for (const auto& [slot, texture] : bound) gpu.setTexture(slot, texture);
    gpu.unsetTexture(Slot::shadowMap);
}

// Ends a stage.
void markGpuTime(Renderer& renderer, int mark) {
    FrameStageTimes& times = renderer.stageTimes;
    const double now = nowSeconds();
    // A mark of 0 means that no clock is running: nothing is measured then, but a profile still
    // gets its stage below.
    if (times.renderMark != 0) {
        const auto gap = static_cast<float>((now - times.renderMark) * 1000);
        // Only a longer gap replaces the peak, so among equal ones the earlier stage stays on
        // record. Gaps are in milliseconds: 0.004 s counts as 4.
        if (gap > times.scenePeak) {
            times.scenePeak = gap;
            times.scenePeakStage = static_cast<std::uint32_t>(mark);
        }
        times.renderMark = now;
    }
    if (renderer.profile) markProfileStage(*renderer.profile, *renderer.gpu, mark);
}

}  // namespace

void renderSceneFrame(Renderer& renderer, const CameraPose& pose, const JourneyState& journey,
                      double lightTime) {
    // The clock starts at the last mark before this call, so the first stage's time also holds the
    // cell mask, the constants and the set-up.
    renderer.stageTimes.renderMark = renderer.stageTimes.lastMark;
    Frame frame{renderer, *renderer.gpu, *renderer.scene, pose, journey, lightTime};
    rebuildCellMask(renderer, pose.eye);
    // Fills both constants and view. The colours and the two set-up steps below read them, and
    // setUpCard sends them to the card, so this order must stay.
    fillFrameConstants(renderer, pose, journey, lightTime, frame.constants, frame.view);
    frame.colours = coloursOfDay(sampleWeatherSchedule(lightTime), frame.constants);
    setUpFrame(frame);
    setUpCard(frame);
    int mark = 0;
    for (const auto drawPass : ScenePasses) {
        drawPass(frame);
        // A finished study of the hall alone leaves before its last stage is marked; other
        // finished frames mark theirs first and then leave.
        if (frame.finished && renderer.studyLight == HallAlone) break;
        markGpuTime(renderer, ++mark);
        if (frame.finished) break;
    }
    // Where a processor draws, the small picture is enlarged; the texts come at full size.
    if (renderer.scene->targets.output) renderer.gpu->copyScaled(*frame.output, backBuffer(renderer));
}
