// The renderer: everything the game draws with. Start-up makes one; the main loop calls it in the order of
// this page.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "diagnostics/frame_stages.h"
#include "foundation/mesh.h"
#include "foundation/vector.h"
#include "platform/gpu.h"
#include "render/picture_limits.h"
#include "world/layout/grid.h"
#include "world/weather/light_kinds.h"

struct CameraPose;     // camera/
struct JourneyState;   // journey/journey_state.h
struct ProfileRecord;  // diagnostics/reports.h
struct ReadoutLines;   // readout/
struct ResourceGuard;  // diagnostics/guard/
struct Scene;          // render/scene.h: targets, programs, textures and meshes
class Window;          // platform/window.h

// Totals of a run, written to the run log at its end.
struct RenderCounters {
    std::uint32_t readoutUpdates = 0;
    bool readoutClipped = false;
    // Frames by the way in which their land was lit
    std::uint32_t landDirect = 0, landDeferred = 0, landHigh = 0;
    // Ground of the 256 m tiles: triangles, those saved by reduced tables, tiles drawn whole and reduced
    std::uint64_t groundTriangles = 0, groundSaved = 0;
    std::uint32_t fullTiles = 0, reducedTiles = 0, tilesUnderFirmament = 0;
    std::uint64_t trunksSkipped = 0;  // triangles
    // Distant tiles tested against the depth of the near ones
    std::uint32_t depthDispatches = 0, depthTests = 0;
    // Leaf triangles, shadow passes included
    std::uint64_t leavesDrawn = 0, leavesCulled = 0, nearLeavesDrawn = 0, nearLeavesSkipped = 0;
    std::uint32_t waterFrames = 0, bankFrames = 0;
    // Meshes with 16- and with 32-bit indices
    std::uint32_t narrowMeshes = 0, wideMeshes = 0;
    std::uint64_t indexBytesSaved = 0;
    // Tile streaming
    std::uint32_t plans = 0, stagedTiles = 0, evictions = 0, peakPending = 0;
    std::uint32_t peakUploadBytes = 0, maxStagedBytes = 0;
};

struct Renderer {
    Renderer();
    ~Renderer();  // as destroySceneRenderer
    Renderer(const Renderer&) = delete;
    Renderer& operator=(const Renderer&) = delete;

    ResourceGuard* guard = nullptr;
    bool hidden = false;  // makes pictures only; needs no window

    // Set before initRenderer.
    Window* window = nullptr;         // none when hidden
    bool materialGridEnabled = true;  // light rock in a pass of its own
    bool gridPreview = false;         // full-size clouds and river in a hidden picture

    // The display
    int width = 0, height = 0;            // of the preset, pixels
    int backWidth = 0, backHeight = 0;    // likewise, but the window's where picture.enlarged
    int sceneWidth = 0, sceneHeight = 0;  // smaller only where picture.enlarged
    int mistWidth = 0, mistHeight = 0;    // of the cloud and river targets
    bool native = false, high = false;    // the preset
    int refreshHz = 60;
    std::string adapterText;
    bool dedicatedAdapter = false;  // 3 GiB of its own memory or more
    bool softwareAdapter = false;   // no graphics card: slow frames are logged and do not end the run
    PictureLimits picture;
    bool filming = false;        // a film takes the preset's size, whatever the window's
    bool presentPosted = false;  // the last present reached the display
    std::uint32_t displayWaits = 0, displayWaitsExpired = 0;
    double displayWaitPeak = 0;  // seconds

    bool wholeFold = false;  // draw the Fold with all its triangles at any distance, to measure it

    // The light of the frame, set before the terrain shadows are drawn.
    Vec3 sunStepped{0, 1, 0}, sunSmooth{0, 1, 0};
    int studyLight = AsInPlay;  // kind of light of the study being shown
    bool atmosphereOff() const { return isBareForm(studyLight); }

    // Tile streaming, as the last streamTerrainTiles left it
    double lastPlanCheck = -1;       // seconds; set it to -1 to plan anew
    std::uint32_t missingTiles = 0;  // planned but not there yet
    std::uint32_t plannedTiles = 0, residentTiles = 0;
    // In this frame; at most MostInstalls and MostUploadBytes
    std::uint32_t installedTiles = 0, uploadedBytes = 0;
    double tileBuildSeconds = 0;        // that the workers took for what they handed over
    std::uint32_t lastUploadBytes = 0;  // of the last tile, or of the last piece of a large one
    std::uint64_t meshBytes = 0;        // of all meshes in GPU buffers

    FrameStageTimes stageTimes;
    ProfileRecord* profile = nullptr;  // "profile" runs: takes the times of each stage
    RenderCounters counters;

    std::unique_ptr<Gpu> gpu;
    std::unique_ptr<Scene> scene;
};

// Start-up
void createSceneRenderer(Renderer& renderer, ResourceGuard& guard, bool hidden);
void initRenderer(Renderer& renderer);  // adapter, device, programs; opens the guard's sensor
// Height 0 gives nine sixteenths of the width.
void applyDisplayPreset(Renderer& renderer, int width, int height, bool native, bool high);
void reapplyDisplayPreset(Renderer& renderer);  // after a change of picture or filming
const char* displayPresetName(const Renderer& renderer);
// These two may run while the start is planned.
void prepareScenePipelines(Renderer& renderer);  // all that a frame can need: none is compiled inside one
void buildWorldFieldTextures(Renderer& renderer);
void buildStaticWorldMeshes(Renderer& renderer);  // needs the planned start; starts the tile workers
void buildWorldMaps(Renderer& renderer);          // called by it, as are the next two
void loadFirmamentMesh(Renderer& renderer);
MeshBuilder readFirmament(std::span<const std::byte> data);  // throws when it is damaged
void startTileWorkers(Renderer& renderer);

// The middle of the land that the shadow maps of the home valley cover.
inline constexpr Vec3 HomeValleyCentre{512, 862, -768};

// Each frame, in this order
void waitForFrameLatency(Renderer& renderer);
bool shadowRegionChanged(const Renderer& renderer, Vec3 eye);
// Tiles fade over as `dt` goes by; AtOnce is for a picture that waits for them.
inline constexpr double AtOnce = 1e9;
void streamTerrainTiles(Renderer& renderer, Vec3 position, Vec3 velocity, double dt);
std::size_t pendingStreamJobs(const Renderer& renderer);
// Segments of a 256 m tile of ground: 0 while it is not drawn, -1 when it is not on the graphics card.
int groundDetail(const Renderer& renderer, const TileKey& key);
// False while a map that the frame needs is not complete.
bool drawTerrainShadowPatches(Renderer& renderer, Vec3 eye, bool staticView, double dt);
void renderSceneFrame(Renderer& renderer, const CameraPose& pose, const JourneyState& journey,
                      double lightTime);
void drawReadout(Renderer& renderer, const ReadoutLines& lines);
void drawTitleCard(Renderer& renderer, const char* status, double progress);
void waitFirstFrame(Renderer& renderer);
void presentFrame(Renderer& renderer, int syncInterval);
const GpuTexture& backBuffer(const Renderer& renderer);  // the finished picture, for photographs

// After a jump of the player: forget the terrain shadow maps and plan the tiles anew.
void dropTerrainShadows(Renderer& renderer);

// Display modes
bool anyRendererVariantFlag(const Renderer& renderer);
// Whether the screen shows as many pixels as the desktop has.
bool queryDisplayTarget();
// Fills the screen first, where the desktop has made the window smaller.
bool checkNativeHeadroom(Renderer& renderer, int screenWidth, int screenHeight);

// Shut-down
void logShadowMapStats(const Renderer& renderer);
void destroySceneRenderer(Renderer& renderer);
