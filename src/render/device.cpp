// The renderer's life: choosing the card, waiting for it, presenting, and the end.
#include <algorithm>
#include <iostream>
#include <stdexcept>

#include "diagnostics/guard/resource_guard.h"
#include "foundation/noise.h"
#include "foundation/run_log.h"
#include "platform/window.h"
#include "render/renderer.h"
#include "render/scene.h"
#include "render/terrain_shadows.h"

namespace {

// One byte less than 3 GiB, so with the strict comparison in initRenderer a card of exactly 3 GiB
// counts too.
constexpr std::uint64_t MuchVideoMemory = 0xBFFFFFFF;  // bytes; a card with more may start in High 1080p

GpuOptions gpuOptions(const Renderer& renderer) {
    GpuOptions options;
    options.window = renderer.window ? renderer.window->nativeHandle() : nullptr;
    options.validate = renderer.hidden;
    options.cachePath = "pipelines.cache";
    options.slotKinds = slotKinds();
    return options;
}

// The fastest card first; a processor draws only where there is no card at all.
void openAdapter(Gpu& gpu) {
    const std::vector<GpuAdapter>& adapters = gpu.adapters();
    const auto cards = std::count_if(adapters.begin(), adapters.end(),
                                     [](const GpuAdapter& adapter) { return !adapter.software; });
    runLog() << "adapter_selection policy=high_performance eligible=" << cards << std::endl;
    // A card that fails to open is logged and the next one tried; only when the whole list has
    // failed does the start end with an exception. std::dec sets the shared log stream back,
    // because std::hex would otherwise stay in force for later numbers.
    for (std::size_t i = 0; i < adapters.size(); ++i) {
        const int status = gpu.open(i);
        if (status == 0) return;
        runLog() << "adapter_create_error code=0x" << std::hex << static_cast<unsigned>(status) << std::dec
                 << " dedicated_bytes=" << adapters[i].dedicatedBytes << std::endl;
    }
    throw std::runtime_error("A Vulkan 1.3 graphics device is required.");
}

// Keeps the name to one short line of plain ASCII for the log: control characters and bytes beyond
// 126 become spaces, and a name with nothing left gets a general word.
std::string printableName(const std::string& name) {
    std::string text = name.substr(0, 128);
    std::replace_if(
        text.begin(), text.end(), [](char c) { return c < 32 || c > 126; }, ' ');
    return text.find_first_not_of(' ') == std::string::npos ? "Graphics device" : text;
}

void logAdapter(const Renderer& renderer) {
    const GpuAdapter& adapter = renderer.gpu->adapter();
    std::ostream& log = runLog();
    // The version is held as major * 100 + minor, so 103 prints as "1.3".
    log << renderer.adapterText << " Vulkan " << adapter.vulkanVersion / 100 << "."
        << adapter.vulkanVersion % 100 << " driver " << adapter.driver << " GCC " << __VERSION__;
    if (renderer.window) {
        const Screen screen = primaryScreen();
        log << " desktop " << screen.width << "x" << screen.height << " " << renderer.refreshHz << "Hz scale "
            << screen.scalePercent << "%";
    }
    log << std::endl;
}

// White noise, the same in every run.
GpuTexture paintNoise(Gpu& gpu) {
    std::vector<std::uint8_t> texels(256 * 256);
    for (std::size_t i = 0; i < texels.size(); ++i) texels[i] = static_cast<std::uint8_t>(splitMix64(i));
    return gpu.createTexture({256, 256, GpuFormat::R8}, texels.data());
}

}  // namespace

Renderer::Renderer() = default;
// Goes through destroySceneRenderer so that its order of release also holds when initRenderer
// threw halfway; that function copes with a missing card or guard.
Renderer::~Renderer() { destroySceneRenderer(*this); }

// Must come before initRenderer, which uses both the guard and the scene. The guard is only
// pointed to, so it has to outlive the renderer.
void createSceneRenderer(Renderer& renderer, ResourceGuard& guard, bool hidden) {
    renderer.guard = &guard;
    renderer.hidden = hidden;
    renderer.scene = std::make_unique<Scene>();
}

// The window, if there is to be one, must be set before this call: its handle goes into the
// options of the Gpu, and later steps branch on it.
void initRenderer(Renderer& renderer) {
    renderer.gpu = std::make_unique<Gpu>(gpuOptions(renderer));
    Gpu& gpu = *renderer.gpu;
    openAdapter(gpu);
    const GpuAdapter& adapter = gpu.adapter();
    renderer.adapterText = printableName(adapter.name);
    renderer.dedicatedAdapter = adapter.dedicatedBytes > MuchVideoMemory;
    renderer.softwareAdapter = adapter.software;
    // Has to be settled before loadPrograms below, which chooses by picture.simplified.
    if (adapter.software && renderer.window) renderer.picture = SimplePicture;
    if (adapter.software) {
        const char* notice = "No graphics card with Vulkan 1.3: the processor draws, slowly.";
        std::cerr << notice << std::endl;
        runLog() << notice << std::endl;
    }
    openGpuSensor(*renderer.guard, gpu);
    if (renderer.window) {
        // Nothing has been presented yet, but without this flag waitForFrameLatency would return
        // at once. Setting it makes the first frame wait for the queue like those after it.
        renderer.presentPosted = true;
        waitForFrameLatency(renderer);
        runLog() << "present_queue waitable=1 maximum=2" << std::endl;
        // A screen that reports no rate leaves the earlier value of refreshHz in place.
        if (const Screen screen = primaryScreen(); screen.refreshHz > 0)
            renderer.refreshHz = screen.refreshHz;
    }
    logAdapter(renderer);
    if (renderer.window) queryDisplayTarget();

    Scene& scene = *renderer.scene;
    const double start = nowSeconds();
    const int programs = loadPrograms(gpu, scene.programs, renderer.picture.simplified);
    runLog() << "programs_embedded=" << programs << " shader_init_ms=" << (nowSeconds() - start) * 1000
             << std::endl;
    runLog() << "camera depth=D32_FLOAT reversed near_m=" << NearPlane
             << " far_m=max(24576,1.65*eye_height_m) shadow=orthographic forward" << std::endl;
    runLog() << "span_m=" << TileKey{0, 0, 8}.span() << " horizon_m=" << BlockReach
             << " upload_budget_bytes=" << MostUploadBytes << std::endl;
    scene.drawArguments = gpu.createBuffer(BufferUse::DrawArguments, MostTestedTiles * TileDrawBytes);
    scene.fields.field = paintNoise(gpu);
    scene.nearShadow = gpu.createTarget(NearShadowPixels, NearShadowPixels, GpuFormat::Depth16);
    createTerrainShadowMaps(renderer);
}

// Waits at most once for each frame shown: the flag is cleared before the wait and set again only
// by presentFrame, or by initRenderer for the first frame. Without a window it does nothing.
void waitForFrameLatency(Renderer& renderer) {
    if (!renderer.window || !renderer.presentPosted) return;
    renderer.presentPosted = false;
    const double start = nowSeconds();
    // An expired wait is counted and the frame goes on, unless the status shows that the card was
    // lost. It still counts as a wait and can set the peak.
    if (!renderer.gpu->waitForQueue(gpuDeadline(*renderer.guard, 0.09))) {
        ++renderer.displayWaitsExpired;
        checkGraphics(renderer.gpu->lostStatus());
    }
    ++renderer.displayWaits;
    renderer.displayWaitPeak = std::max(renderer.displayWaitPeak, nowSeconds() - start);
}

void presentFrame(Renderer& renderer, int syncInterval) {
    Scene& scene = *renderer.scene;
    const PresentResult result =
        renderer.gpu->present(scene.backBuffers[scene.current], syncInterval, renderer.refreshHz);
    // A frame that was not shown leaves the flag down, so the next waitForFrameLatency does not
    // wait for it.
    renderer.presentPosted = result == PresentResult::Shown;
    // The back buffers are used in a ring, with three of them 0, 1, 2, 0. From here on backBuffer
    // names the next one to draw into, not the one just presented.
    scene.current = (scene.current + 1) % scene.backBuffers.size();
}

const GpuTexture& backBuffer(const Renderer& renderer) {
    return renderer.scene->backBuffers[renderer.scene->current];
}

void waitFirstFrame(Renderer& renderer) {
    const double start = nowSeconds();
    const std::uint64_t work = renderer.gpu->submit();
    // Polls with short pauses instead of one long wait, so that the resource guard is still
    // checked while the first frame is being drawn.
    while (!renderer.gpu->finished(work)) {
        if (nowSeconds() - start > 5.2) {
            // A processor may take as long as it needs.
            if (!renderer.softwareAdapter) stopForGuard(*renderer.guard, "First frame stalled.");
            // For a processor the polling ends here, and with it the guard checks; one long wait
            // takes over.
            renderer.gpu->waitFor(work, 60);
            break;
        }
        checkResourceGuard(*renderer.guard, false);
        pauseSeconds(0.001);
    }
    runLog() << "first_draw_wait_ms=" << (nowSeconds() - start) * 1000 << std::endl;
}

// With any of these flags, display.cpp computes clouds for each scene pixel and gives the stone no
// target of its own.
bool anyRendererVariantFlag(const Renderer& renderer) {
    return renderer.native || renderer.high || renderer.gridPreview;
}

void destroySceneRenderer(Renderer& renderer) {
    if (renderer.gpu && renderer.window) {
        runLog() << "display_wait count=" << renderer.displayWaits
                 << " expired=" << renderer.displayWaitsExpired
                 << " peak_ms=" << renderer.displayWaitPeak * 1000 << std::endl;
    }
    // The guard lets go of the card while it still exists, since its sensor was opened from it.
    if (renderer.guard) releaseGpu(*renderer.guard);
    renderer.scene.reset();  // the meshes before the card that holds them
    renderer.gpu.reset();
}
