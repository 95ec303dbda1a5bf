// Display presets: how large the scene is drawn and shown, and the pictures that this takes.
#include <algorithm>
#include <ostream>
#include <stdexcept>

#include "diagnostics/guard/resource_guard.h"
#include "foundation/run_log.h"
#include "platform/window.h"
#include "render/renderer.h"
#include "render/scene.h"

namespace {

// The scene of a window where a processor or a slow card draws; the window enlarges it.
constexpr int SmallWidth = 640, SmallHeight = 360;

// Width and height travel together, so a comparison covers both and the log prints them as
// "1920x1080".
struct Size {
    int width, height;

    friend bool operator==(const Size&, const Size&) = default;
};
std::ostream& operator<<(std::ostream& stream, Size size) {
    return stream << size.width << "x" << size.height;
}

Size sizeOf(const GpuTexture& texture) {
    const TextureShape shape = shapeOf(texture);
    return {shape.width, shape.height};
}

void demand(bool condition, const char* sentence) {
    if (!condition) throw std::runtime_error(sentence);
}

// Reads backWidth and backHeight, so chooseSceneSize must have run. The old buffers are dropped
// before new ones are made, and the ring starts again at 0.
void createBackBuffers(Renderer& renderer, int count) {
    Scene& scene = *renderer.scene;
    scene.backBuffers.clear();
    scene.current = 0;
    for (int i = 0; i < count; ++i) {
        scene.backBuffers.push_back(
            renderer.gpu->createTarget(renderer.backWidth, renderer.backHeight, GpuFormat::BGRA8));
    }
}

void createSceneTargets(Renderer& renderer) {
    Gpu& gpu = *renderer.gpu;
    SceneTargets& targets = renderer.scene->targets;
    // Lets go of the old set before the new one is made. It also leaves ownStone and output empty
    // where the conditions below do not create them.
    targets = {};
    const Size scene{renderer.sceneWidth, renderer.sceneHeight};
    const Size mist{renderer.mistWidth, renderer.mistHeight};
    const bool full = anyRendererVariantFlag(renderer);
    targets.shading = gpu.createTarget(scene.width, scene.height, shadingFormat(renderer));
    targets.mist = gpu.createTarget(mist.width, mist.height, GpuFormat::RGBA16Float);
    gpu.setTargets({&targets.mist}, nullptr);
    gpu.clearColour(0, 0, 0, 0);  // the first river reads it before anything was drawn there
    targets.valleyMist = gpu.createTarget(mist.width / 2, mist.height / 2, GpuFormat::RGBA16Float);
    if (renderer.materialGridEnabled) {
        // In the variants the stone shares a target, and only the slopes are extra. The logged
        // auxiliary_bytes follows this with 8 bytes a pixel, or 16 when the stone has its own
        // target.
        targets.sharedStone = full;
        if (!full) targets.ownStone = gpu.createTarget(scene.width, scene.height, GpuFormat::RGBA16Float);
        const GpuFormat slopes = slopeFormat(gpu);
        targets.slopes = gpu.createTarget(scene.width, scene.height, slopes);
        runLog() << "material_grid=" << scene << " slopes=" << scene
                 << " snorm=" << (slopes == GpuFormat::RGBA16Signed)
                 << " auxiliary_bytes=" << scene.width * scene.height * (full ? 8 : 16) << std::endl;
    }
    targets.depth = gpu.createTarget(scene.width, scene.height, GpuFormat::Depth32);
    // Needed only when the scene is drawn at another size than the back buffers; otherwise output
    // stays empty.
    if (scene != Size{renderer.backWidth, renderer.backHeight}) {
        targets.output = gpu.createTarget(scene.width, scene.height, GpuFormat::BGRA8);
    }
    // Rounded up, so that a strip narrower than a block at the right or bottom edge still gets a
    // texel.
    targets.blockDepth =
        gpu.createStorageTexture((scene.width + DepthBlock - 1) / DepthBlock,
                                 (scene.height + DepthBlock - 1) / DepthBlock, GpuFormat::R32Float);
    renderer.scene->rasterLogged = false;
    runLog() << "shading=" << scene
             << (shapeOf(targets.shading).format == GpuFormat::RGBA16Float ? " RGBA16F" : " R11G11B10F")
             << " depth=" << scene << " D32F cloud_integration=" << mist << (full ? " per_pixel" : " RGBA16F")
             << " composite=" << scene << " depth_aware=1 temporal=off" << std::endl;
}

void resizeReadout(Renderer& renderer) {
    Scene& scene = *renderer.scene;
    // The surface comes first, because the texture takes its width and height from it.
    resizeReadoutSurface(scene.readout, renderer.backWidth);
    scene.readoutTexture =
        renderer.gpu->createTexture({scene.readout.width, scene.readout.height, GpuFormat::BGRA8});
    runLog() << "hud native=" << Size{scene.readout.width, scene.readout.height}
             << " glyph_scale=" << renderer.backWidth / 1920.0 << std::endl;
}

void chooseSceneSize(Renderer& renderer) {
    const bool enlarged = renderer.picture.enlarged, full = anyRendererVariantFlag(renderer);
    renderer.backWidth = renderer.width;
    renderer.backHeight = renderer.height;
    // A window of 1280 x 1024 gives min(1280, 1820) = 1280 and a height of 720. The width stays
    // between SmallWidth and the preset's own width, which must therefore not be below 640. This
    // branch reads the window, so an enlarged picture without one must be filming.
    if (enlarged && !renderer.filming) {  // what fits into the window, in the picture's shape
        const int width = std::min(renderer.window->width(), renderer.window->height() * 16 / 9);
        renderer.backWidth = std::clamp(width, SmallWidth, renderer.width);
        renderer.backHeight = renderer.backWidth * 9 / 16;
    }
    // An enlarged picture is always drawn at the small size, whatever the window or preset; only
    // the back buffers grow.
    renderer.sceneWidth = enlarged ? SmallWidth : renderer.width;
    renderer.sceneHeight = enlarged ? SmallHeight : renderer.height;
    // The variants ignore cloudScale and compute the mist at full scene size. The scale is a
    // divisor and must not be 0.
    const int clouds = full ? 1 : renderer.picture.cloudScale;
    renderer.mistWidth = renderer.sceneWidth / clouds;
    renderer.mistHeight = renderer.sceneHeight / clouds;
}

}  // namespace

// The order matters: hidden hides every other name, and native goes before high when both are set.
const char* displayPresetName(const Renderer& renderer) {
    if (renderer.hidden) return "Offscreen study";
    if (renderer.native) return renderer.width == 3840 && renderer.height == 2160 ? "Native 4K" : "Native";
    if (renderer.high) return "High 1080p";
    return renderer.width == 1920 ? "Balanced" : "QHD";
}

// Rebuilds everything that depends on size, so initRenderer must have opened the card first. A
// failed demand throws after the new settings are stored, and the later ones after buffers have
// been replaced.
void applyDisplayPreset(Renderer& renderer, int width, int height, bool native, bool high) {
    renderer.width = width;
    // A height of 0 asks for a 16:9 picture: a width of 2560 gives 1440.
    renderer.height = height > 0 ? height : width * 9 / 16;
    renderer.native = native;
    renderer.high = high;
    renderer.guard->thermalPressure = native || width > 1920 || high;
    renderer.guard->sparesSlowCard = renderer.guard->played && !renderer.picture.enlarged;
    renderer.guard->slowFrames = 0;
    // A small picture may take as long as the journey keeps its pace.
    renderer.guard->slowFrame = renderer.picture.enlarged ? 0.335 : 0.12;
    const Size size{renderer.width, renderer.height};
    if (native) {
        const Screen screen = primaryScreen();
        // Native means the desktop's own pixels, so a desktop of another size than the one asked
        // for stops here, before any buffer is touched.
        demand(size == Size{screen.width, screen.height},
               "The active desktop changed during the Native trial.");
    }
    // Without a window the picture stands in for it, which makes the logged display scale 1.
    Size window = size;
    if (renderer.window) window = {renderer.window->width(), renderer.window->height()};

    chooseSceneSize(renderer);
    const Size scene{renderer.sceneWidth, renderer.sceneHeight};
    // Three back buffers only for a window at width 1920; wider presets and hidden runs have two.
    const int count = renderer.window && width == 1920 ? 3 : 2;
    createBackBuffers(renderer, count);
    // Measured from the texture that was made, so the demand below tests the real size and not the
    // request.
    const Size drawn = sizeOf(backBuffer(renderer));
    runLog() << "preset=" << displayPresetName(renderer) << (renderer.hidden ? " hidden=" : " fullscreen=")
             << window << " stretch=1 displayScale=" << static_cast<double>(window.width) / size.width << "x"
             << static_cast<double>(window.height) / size.height << std::endl;
    runLog() << "drawable " << window << " swap " << drawn << " direct scene " << scene
             << " samples 1 dynamic=off" << std::endl;
    demand(drawn == Size{renderer.backWidth, renderer.backHeight}, "Display size mismatch.");
    runLog() << "swap_images=" << count << " synchronized=1" << std::endl;

    createSceneTargets(renderer);
    resizeReadout(renderer);
    const SceneTargets& targets = renderer.scene->targets;
    // True when back buffer, shading target and window agree pixel for pixel. A native preset
    // insists on this, except for an enlarged picture, which differs by design.
    const bool identity = drawn == window && sizeOf(targets.shading) == window;
    demand(!native || identity || renderer.picture.enlarged, "Native scene and presentation differ.");
    runLog() << "output source=" << drawn << " scene=" << scene << " client=" << window
             << " identity=" << identity
             << " render_scale=" << static_cast<double>(scene.width) / window.width
             << " scene_upscale=" << !identity
             << " reconstruction=0 dynamic=0 cloud_integral=" << sizeOf(targets.mist)
             << " bank_lookup=" << sizeOf(targets.mist) << " presentation=flip_discard" << std::endl;
    // Beside native, the last comparison lets in high on its own, so only the plain 1920 preset
    // skips the query.
    if (renderer.window && (width > 1920 || native || native != high)) {
        // The query stands first so that it is logged for these presets in any case; only a native
        // one fails on its answer.
        demand(queryDisplayTarget() || !native, "Active display no longer matches the Native scene.");
    }
}

// Computes all sizes and targets again from the stored settings, so that a change in
// renderer.picture or in the window takes effect.
void reapplyDisplayPreset(Renderer& renderer) {
    applyDisplayPreset(renderer, renderer.width, renderer.height, renderer.native, renderer.high);
}

bool queryDisplayTarget() {
    const Screen screen = primaryScreen();
    if (!screen.found) {
        runLog() << "display_target unavailable=window" << std::endl;
        return false;
    }
    const Size monitor{screen.width, screen.height}, signal{screen.signalWidth, screen.signalHeight};
    runLog() << "display_target name=\"" << (screen.name.empty() ? "unknown" : screen.name)
             << "\" monitor=" << monitor << " signal=" << signal << " refresh_hz=" << screen.refreshHz
             << std::endl;
    // True when the desktop's size is also the size of the signal sent to the display, so nothing
    // scales the picture in between.
    return monitor == signal;
}

// Tells whether a native preset of this size can be tried. Besides answering it may make the
// window fill the screen, and leaves it so even if the memory test then fails.
bool checkNativeHeadroom(Renderer& renderer, int width, int height) {
    if (!queryDisplayTarget() || width < 1 || height < 1) return false;
    // Asks the Gpu afresh at each call, because fillScreen may have changed the answer between the
    // two uses.
    const auto small = [&] { return renderer.window && !renderer.gpu->windowHas(width, height); };
    if (small() && (!renderer.window->fillScreen(true) || small())) return false;
    const VideoMemory memory = renderer.gpu->videoMemory();
    // Estimates 40 bytes for each pixel and for 1048576 more: 3840 x 2160 gives 9342976 * 40 =
    // 373719040 bytes. The cast comes before the product, so large sizes cannot overflow an int.
    const std::uint64_t reserved = (static_cast<std::uint64_t>(width) * height + 1048576) * 40;
    const std::uint64_t total = memory.localUsage + reserved;
    // The sum with the memory in use must stay below the fixed limit and below a share of the
    // budget. A budget of 0 skips the second test, which could otherwise never pass.
    const bool fits = total < MaxVideo &&
                      (memory.localBudget == 0 ||
                       static_cast<double>(total) < MaxVideoShare * static_cast<double>(memory.localBudget));
    runLog() << "native_headroom w=" << width << " h=" << height << " reserved=" << reserved
             << " usage=" << memory.localUsage << " fits=" << fits << std::endl;
    return fits;
}
