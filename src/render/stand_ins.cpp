// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include "platform/gpu.h"
#include "render/renderer.h"
#include "render/scene.h"
#include "render/study_checks.h"

void initRenderer(Renderer&) {}
void applyDisplayPreset(Renderer& renderer, int width, int height, bool native, bool high) {
    renderer.width = renderer.sceneWidth = width;
    renderer.height = renderer.sceneHeight = height > 0 ? height : width * 9 / 16;
    renderer.native = native;
    renderer.high = high;
}
const char* displayPresetName(const Renderer&) { return "Balanced"; }
void buildWorldFieldTextures(Renderer&) {}
void buildStaticWorldMeshes(Renderer&) {}

void waitForFrameLatency(Renderer&) {}
bool shadowRegionChanged(const Renderer&, Vec3) { return false; }
void streamTerrainTiles(Renderer&, Vec3, Vec3) {}
std::size_t pendingStreamJobs(const Renderer&) { return 0; }
bool detailedTileUnder(const Renderer&, Vec3) { return true; }
bool drawTerrainShadowPatches(Renderer&, Vec3, bool) { return true; }
void renderSceneFrame(Renderer&, const CameraPose&, const JourneyState&, double) {}
void drawReadout(Renderer&, const ReadoutLines&) {}
void drawTitleCard(Renderer&, const char*, double) {}
void waitFirstFrame(Renderer&) {}
void presentFrame(Renderer& renderer, int) { renderer.presentPosted = true; }
const GpuTexture& backBuffer(const Renderer&) {
    static const GpuTexture none;
    return none;
}
void dropTerrainShadows(Renderer&) {}

bool checkNativeHeadroom(Renderer&, int, int) { return false; }
void logShadowMapStats(const Renderer&) {}
void checkStudyCoverage(Renderer&, const std::string&, const CameraPose&) {}
