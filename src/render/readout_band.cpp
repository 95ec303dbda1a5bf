// Texts over the picture, and the card that is shown while the world is being prepared.
#include <algorithm>

#include "render/frame/frame_constants.h"
#include "render/renderer.h"
#include "render/scene.h"

namespace {

// Replaces the state that the scene's passes leave behind. Depth and culling are off because a
// triangle over the screen must neither be hidden nor dropped for its winding.
void bindScreen(Renderer& renderer, const GpuProgram& pixels) {
    Gpu& gpu = *renderer.gpu;
    gpu.setTargets({&backBuffer(renderer)});
    gpu.setDepth(DepthMode::Off);
    gpu.setCull(CullMode::None);
    gpu.setPrograms(renderer.scene->programs.screen, &pixels);
}

}  // namespace

void drawReadout(Renderer& renderer, const ReadoutLines& lines) {
    Gpu& gpu = *renderer.gpu;
    Scene& scene = *renderer.scene;
    ReadoutSurface& surface = scene.readout;
    // The texture is sent only when redrawReadout reports a change; otherwise the card still has
    // the right pixels.
    if (redrawReadout(surface, lines)) gpu.updateTexture(scene.readoutTexture, surface.pixels.data());
    // The surface keeps its own totals, so they are copied here and not added up.
    renderer.counters.readoutUpdates = surface.updates;
    renderer.counters.readoutClipped = surface.clipped;

    bindScreen(renderer, scene.programs.lettering);
    // Puts the texts at the lower left in their own size: a surface 200 high on a back buffer of
    // 1080 starts at 880.
    gpu.setViewport(0, static_cast<float>(renderer.backHeight - surface.height),
                    static_cast<float>(surface.width), static_cast<float>(surface.height));
    gpu.setBlend(BlendMode::Alpha);
    // Borrows the slot of the world's field texture, which setUpCard binds again for each scene
    // frame.
    gpu.setTexture(Slot::field, scene.readoutTexture);
    gpu.draw(3);
    gpu.setBlend(BlendMode::None);
}

void drawTitleCard(Renderer& renderer, const char* status, double progress) {
    Gpu& gpu = *renderer.gpu;
    FrameConstants constants;
    constants.phase.w = static_cast<float>(std::clamp(progress, 0.0, 1.0));
    constants.rasterInfo = {static_cast<float>(renderer.backWidth), static_cast<float>(renderer.backHeight)};
    // Takes the place of the scene's constants in slot 0; the next setUpCard sends its own again.
    gpu.setConstants(0, &constants, sizeof constants);
    bindScreen(renderer, renderer.scene->programs.arrival);
    gpu.setViewport(0, 0, static_cast<float>(renderer.backWidth), static_cast<float>(renderer.backHeight));
    gpu.setBlend(BlendMode::None);
    gpu.draw(3);

    ReadoutLines lines;
    lines.line = {"Kelva", "Tirun", status, renderer.hidden ? "Preview" : displayPresetName(renderer),
                  std::to_string(renderer.backWidth) + " x " + std::to_string(renderer.backHeight)};
    // Must follow the card, because the texts are blended over what is already there.
    drawReadout(renderer, lines);
}
