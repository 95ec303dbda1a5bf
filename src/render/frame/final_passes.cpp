// Stages 12 to 15: the great hand around the valley, clouds and mist, and the picture that is shown.
#include <ostream>
#include <stdexcept>

#include "foundation/run_log.h"
#include "render/frame/passes.h"
#include "render/renderer.h"
#include "render/scene.h"

void prepareHighSky(Frame& frame) {
    // Sets the targets and depth test that drawFirmament relies on, since that function begins no
    // pass itself.
    if (frame.firmament) beginScene(frame);
}

// Into the picture of the land: haze, clouds and smooth edges then come over both alike.
void drawFirmament(Frame& frame) {
    if (!frame.firmament) return;
    Gpu& gpu = frame.gpu;
    gpu.setPrograms(frame.scene.programs.finger, &frame.scene.programs.palmLight);
    // Culling stays on after this draw; the next beginPass switches it off.
    gpu.setCull(CullMode::Back);
    drawMesh(frame.renderer, frame.scene.meshes.firmament, IdentityMatrix, 1, MeshPart::Whole);
}

namespace {

void drawAir(Frame& frame, const GpuTexture& target, const GpuProgram& program) {
    // The pass has no depth target, so the scene's depth can be read as a texture meanwhile.
    beginPass(frame.gpu, {&target}, nullptr, DepthMode::Off);
    drawScreen(frame, program);
}

}  // namespace

void integrateClouds(Frame& frame) {
    Gpu& gpu = frame.gpu;
    const SceneTargets& targets = frame.scene.targets;
    gpu.setTexture(Slot::valleyFloor, frame.scene.fields.valleyFloor);
    gpu.setTexture(Slot::frontZ, targets.depth);
    drawAir(frame, targets.valleyMist, frame.scene.programs.settleMist);
    // The second step reads what the first has just written, so the two cannot change places. Its
    // result, `mist`, is what composeScene lays over the picture.
    gpu.setTexture(Slot::volumeLight, targets.valleyMist);
    drawAir(frame, targets.mist, frame.scene.programs.integrateMist);
}

namespace {

// Once: what is composed has exactly the size of what it is made from.
void checkResolve(Frame& frame) {
    if (frame.scene.resolveChecked) return;
    // Set before the comparison, so the check and its log line come once for a scene even when it
    // throws.
    frame.scene.resolveChecked = true;
    const TextureShape colour = shapeOf(frame.scene.targets.shading),
                       depth = shapeOf(frame.scene.targets.depth), output = shapeOf(*frame.output);
    const int w = frame.renderer.sceneWidth, h = frame.renderer.sceneHeight;
    // Pixels are composed one to one, without scaling; a target of another size would shift depth
    // and mist against the colours.
    for (const TextureShape& shape : {colour, depth, output}) {
        if (shape.width != w || shape.height != h) throw std::runtime_error("Resolve grid mismatch.");
    }
    runLog() << "resolve_source colour=" << colour.width << "x" << colour.height << " depth=" << depth.width
             << "x" << depth.height << " output=" << output.width << "x" << output.height << " viewport=" << w
             << "x" << h << " direct_load=1 scale=1 dynamic=0 exact_effects=" << frame.view.fullQuality
             << " frame_native=" << frame.renderer.native << std::endl;
}

}  // namespace

void composeScene(Frame& frame) {
    Gpu& gpu = frame.gpu;
    const SceneTargets& targets = frame.scene.targets;
    const Programs& programs = frame.scene.programs;
    checkResolve(frame);
    beginPass(gpu, {frame.output}, nullptr, DepthMode::Off);
    gpu.setTexture(Slot::frontZ, targets.depth);
    gpu.setTexture(Slot::sceneLight, targets.shading);
    gpu.setTexture(Slot::volumeLight, targets.mist);
    // The seam's cost is paid in its part of the picture only, unless that is large.
    const auto [left, top, right, bottom] = frame.constants.seamWindow;
    // The window is given in fractions of the picture, so this is the share of its area. From 0.3
    // to 0.7 across and 0.2 to 0.8 down it is 0.24: the plain program fills the screen and the
    // costly one redraws the window. At 0.45 the costly one fills the screen at once. An empty
    // window gives 0.
    const float part = (right - left) * (bottom - top);
    gpu.setPrograms(programs.sunlitScreen, frame.view.fullQuality ? &programs.composeExact
                                           : part > 0.4f          ? &programs.highView
                                                                  : &programs.compose);
    gpu.draw(3);
    if (part > 0 && part <= 0.4f && !frame.view.fullQuality) {
        gpu.setPixelProgram(&programs.highView);
        gpu.drawWithin(left, top, right, bottom, 3);
    }
    // Comes after the composing draws, or they would cover the particles; it also replaces the
    // programs bound above.
    drawWeatherParticles(frame);
    // A texture cannot be read and drawn into at the same time, and later passes write to some of
    // these targets again.
    for (const int slot :
         {Slot::frontZ, Slot::volumeLight, Slot::sceneLight, Slot::stoneMap, Slot::valleyFloor}) {
        gpu.unsetTexture(slot);
    }
}
