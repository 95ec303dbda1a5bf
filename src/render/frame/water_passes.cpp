// Stages 8 to 11: the sky behind everything, the hall and what moves, and the water that mirrors it all.
#include <algorithm>

#include "render/frame/passes.h"
#include "render/renderer.h"
#include "render/scene.h"

namespace {

// Water doesn't fade: it belongs to the new mesh alone.
bool showsWater(const VisibleTile& tile) { return tile.key.level == 1 && tile.share > 0; }

void findWater(Frame& frame) {
    for (const VisibleTile& tile : frame.visible) {
        const GpuMesh& mesh = *tile.mesh;
        // A tile counts with either kind of water, so drawWaterSections has to test again for the
        // kind that it draws.
        if (!showsWater(tile) || (mesh.water == 0 && mesh.blended == 0)) continue;
        frame.water = true;
        frame.blendedWater |= mesh.blended > 0;
    }
    // Without visible water there is nothing to mirror in, so the banks aren't measured and the
    // counters stay as they are.
    if (!frame.water) return;
    // All water counts, seen or not: else a turn of the head would change what the rest mirrors.
    for (const auto* tile : frame.scene.stream.listed) {
        const auto& [key, mesh] = *tile;
        if (key.level != 1 || !mesh.draw.drawn || (mesh.water == 0 && mesh.blended == 0)) continue;
        // The distance to the near side of the mesh's bounding sphere, negative inside it. The
        // share is 1 up to 260 m, 0.5 at 325 m and 0 from 390 m on; the nearest water decides,
        // since the maximum is kept.
        const double away = vectorLength(frame.offsetOf(key) + mesh.centre) - mesh.radius;
        frame.mirroredBanks = std::max(frame.mirroredBanks, std::clamp((390 - away) / 130, 0.0, 1.0));
    }
    ++frame.renderer.counters.waterFrames;
    frame.renderer.counters.bankFrames += frame.mirroredBanks > 0;
}

void drawWaterSections(Frame& frame, MeshPart part) {
    for (const VisibleTile& tile : frame.visible) {
        const std::uint32_t count = part == MeshPart::Water ? tile.mesh->water : tile.mesh->blended;
        if (!showsWater(tile) || count == 0) continue;
        drawMesh(frame.renderer, *tile.mesh, sharedMatrix(frame.offsetOf(tile.key), frame.mirroredBanks), 1,
                 part);
    }
}

// Both gatherBanks and drawVehicle call this. The flag lets whichever comes first draw, so nothing
// is drawn twice in a frame.
void showMoving(Frame& frame) {
    if (frame.movingDrawn) return;
    frame.gpu.setPrograms(frame.scene.programs.terrain, &frame.scene.programs.shade);
    drawMovingThings(frame);
    frame.movingDrawn = true;
}

}  // namespace

void drawSky(Frame& frame) {
    beginScene(frame);
    drawScreen(frame, frame.scene.programs.clouds);
    // Without atmosphere the colours already stand in the output, so the loop in renderSceneFrame
    // ends here.
    frame.finished = !frame.view.atmosphere;
}

// Must run before drawRiver even where no banks are mirrored, because findWater sets the flags
// that drawRiver goes by.
void gatherBanks(Frame& frame) {
    findWater(frame);
    if (frame.mirroredBanks <= 0) return;
    beginScene(frame);
    // What moves must be in the depth and the shading before they are read below, or the water
    // would mirror a scene without it.
    showMoving(frame);
    Gpu& gpu = frame.gpu;
    const SceneTargets& targets = frame.scene.targets;
    const Programs& programs = frame.scene.programs;
    // Depth and shading are inputs from here on, so the pass writes to the mist target alone and
    // has no depth buffer.
    beginPass(gpu, {&targets.mist}, nullptr, DepthMode::Off);
    gpu.setTexture(Slot::frontZ, targets.depth);
    gpu.setTexture(Slot::sceneLight, targets.shading);
    drawScreen(frame, frame.view.fullQuality ? programs.gatherExact : programs.gatherBanks);
}

void drawVehicle(Frame& frame) {
    // gatherBanks may have left the mist as the target, so the scene is begun again before
    // anything is drawn into it.
    beginScene(frame);
    if (!frame.hallDrawn) drawHall(frame, Variant::Colour);
    showMoving(frame);
}

void drawRiver(Frame& frame) {
    if (!frame.water) return;
    Gpu& gpu = frame.gpu;
    const Programs& programs = frame.scene.programs;
    beginScene(frame);
    gpu.setTexture(Slot::volumeLight, frame.scene.targets.mist);  // also where no bank is in it
    gpu.setPrograms(programs.terrain, &programs.riverSurface);
    drawWaterSections(frame, MeshPart::Water);
    // Blended water comes after the opaque water that it may cover. It is tested against the depth
    // but doesn't write it, so its own triangles don't cut each other out.
    if (frame.blendedWater) {
        gpu.setDepth(DepthMode::GreaterEqualReadOnly);
        gpu.setBlend(BlendMode::Alpha);
        drawWaterSections(frame, MeshPart::Blended);
    }
    // gatherBanks draws into this texture, and a texture can't be read and drawn into at once, so
    // it must not stay bound.
    gpu.unsetTexture(Slot::volumeLight);
}
