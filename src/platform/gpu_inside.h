// The inside of the graphics header, shared by the gpu_*.cpp files only.
#pragma once

#include <vulkan/vulkan.h>

#include <bitset>
#include <cstddef>
#include <deque>
#include <functional>
#include <map>
#include <unordered_map>

#include "platform/gpu.h"
#include "platform/gpu_bindings.h"
#include "platform/screen_pace.h"
#include "platform/system.h"

inline void checkVulkan(VkResult result) { checkGraphics(result); }

VkFormat vulkanFormat(GpuFormat format);
inline bool isDepthFormat(GpuFormat format) {
    return format == GpuFormat::Depth16 || format == GpuFormat::Depth32;
}

// Memory is taken from the driver in blocks and handed out in pieces.
struct MemoryBlock {
    VkDeviceMemory memory = VK_NULL_HANDLE;
    std::uint32_t type = 0;
    bool forImages = false;  // pictures and buffers never share a block
    VkDeviceSize size = 0;
    std::byte* mapped = nullptr;
    std::map<VkDeviceSize, VkDeviceSize> free;  // offset, size
};
struct MemoryPiece {
    MemoryBlock* block = nullptr;
    VkDeviceSize offset = 0, size = 0;
};

class MemoryPool {
  public:
    void open(VkPhysicalDevice adapter, VkDevice device, bool countAsHostMemory);
    void close();
    MemoryPiece take(const VkMemoryRequirements& needs, VkMemoryPropertyFlags wanted, bool forImages);
    void giveBack(const MemoryPiece& piece);

  private:
    std::uint32_t chooseType(std::uint32_t allowed, VkMemoryPropertyFlags wanted) const;
    VkResult takeOf(std::uint32_t type, const VkMemoryRequirements& needs, bool forImages,
                    MemoryPiece& piece);
    VkResult addBlock(VkDeviceSize size, std::uint32_t type, bool forImages);

    VkDevice device_ = VK_NULL_HANDLE;
    VkPhysicalDeviceMemoryProperties types_{};
    bool host_ = false;
    std::vector<std::unique_ptr<MemoryBlock>> blocks_;
};

// How the card last used a texture; a change of use is a barrier.
enum class Use : std::uint8_t { Nothing, Read, Colour, Depth, Written, CopyFrom, CopyTo };

struct GpuTextureBody {
    Gpu::Inside* gpu;
    TextureShape shape;
    VkImage image = VK_NULL_HANDLE;
    VkImageView view = VK_NULL_HANDLE;
    MemoryPiece memory;
    Use use = Use::Nothing;
};

struct GpuBufferBody {
    Gpu::Inside* gpu;
    BufferUse kind;
    VkDeviceSize size = 0;
    VkBuffer buffer = VK_NULL_HANDLE;
    MemoryPiece memory;
};

struct GpuProgramBody {
    Gpu::Inside* gpu;
    ProgramStage stage;
    std::string entry;
    bool readsMesh = false;
    std::uint32_t id = 0;
    VkShaderModule module = VK_NULL_HANDLE;
    VkPipeline compute = VK_NULL_HANDLE;
};

// Queries of one kind; no pool where the card can't answer them.
struct QueryPool {
    VkQueryPool pool = VK_NULL_HANDLE;
    std::vector<std::uint32_t> free;
};

struct GpuQueryBody {
    Gpu::Inside* gpu;
    QueryPool* from;
    std::uint32_t index = 0;
    std::uint64_t work = 0;  // the submission that writes it, 0: none yet
};

struct GpuCopyBody {
    Gpu::Inside* gpu;
    VkBuffer buffer = VK_NULL_HANDLE;
    MemoryPiece memory;
    std::size_t size = 0;
    std::uint64_t work = 0;
};

// Data on its way to the card: written here by the processor, read once by the card.
struct StagingBlock {
    VkBuffer buffer = VK_NULL_HANDLE;
    MemoryPiece memory;
    VkDeviceSize used = 0;
    std::uint64_t work = 0;  // the submission that reads it
};
struct StagedData {
    VkBuffer buffer;
    VkDeviceSize offset;
    std::byte* bytes;
};

struct PipelineKey {
    std::uint32_t vertex = 0, pixel = 0;
    std::array<std::uint8_t, MaxColourTargets> colours{};
    std::uint8_t colourCount = 0, depth = 0, blend = 0;  // depth: 0 none, else the format + 1

    friend bool operator==(const PipelineKey&, const PipelineKey&) = default;
};
struct PipelineKeyHash {
    std::size_t operator()(const PipelineKey& key) const {
        std::uint64_t bits = key.vertex | std::uint64_t{key.pixel} << 16;
        bits |= std::uint64_t{key.colours[0]} << 32 | std::uint64_t{key.colours[1]} << 40;
        return std::hash<std::uint64_t>()(bits | std::uint64_t{key.colourCount} << 48 |
                                          std::uint64_t{key.depth} << 52 | std::uint64_t{key.blend} << 60);
    }
};

// Buffers: what `after` does waits for what `before` did. Access 0: nothing was written.
struct Step {
    VkPipelineStageFlags2 stages;
    VkAccessFlags2 access = 0;
};
void orderMemory(VkCommandBuffer commands, Step before, Step after);

// Two submissions are on their way at most; the third waits for the first.
struct CommandSlot {
    VkCommandPool pool = VK_NULL_HANDLE;
    VkCommandBuffer commands = VK_NULL_HANDLE;
    std::uint64_t work = 0;
};

inline constexpr int CommandSlots = 2, AcquireSlots = 3;
inline constexpr std::uint32_t TimestampCount = 1024, StatisticsCount = 512, CoverageCount = 64;

struct Presentation {
    explicit Presentation(void* sdlWindow) : pace(sdlWindow) {}

    ScreenPace pace;
    VkSurfaceKHR surface = VK_NULL_HANDLE;
    VkSwapchainKHR chain = VK_NULL_HANDLE;
    VkExtent2D size{};
    VkFormat format = VK_FORMAT_UNDEFINED;
    VkExtent2D madeFor{};  // the window's size at that time
    std::vector<VkImage> images;
    std::vector<VkSemaphore> drawn;                // one an image
    std::array<VkSemaphore, AcquireSlots> free{};  // used in turn
    std::uint32_t nextFree = 0;
    double lastShown = 0;  // seconds
};

struct Gpu::Inside {
    GpuOptions options;
    VkInstance instance = VK_NULL_HANDLE;
    VkDebugUtilsMessengerEXT messenger = VK_NULL_HANDLE;
    std::string validationError;  // the first one
    std::vector<VkPhysicalDevice> devices;
    std::vector<GpuAdapter> adapters;
    std::size_t chosen = 0;
    bool knowsBudget = false;

    VkDevice device = VK_NULL_HANDLE;
    std::uint32_t family = 0;
    VkQueue queue = VK_NULL_HANDLE;
    VkSemaphore timeline = VK_NULL_HANDLE;  // counts finished submissions
    VkResult lost = VK_SUCCESS;
    double timestampPeriod = 1;  // nanoseconds
    PFN_vkCmdPushDescriptorSetKHR pushDescriptors = nullptr;
    MemoryPool memory;

    // Objects
    std::array<GpuTexture, 4> nothing;  // what unset slots read, by kind
    VkSampler linearWrap = VK_NULL_HANDLE, shadowCompare = VK_NULL_HANDLE;
    VkDescriptorSetLayout slots = VK_NULL_HANDLE;
    VkPipelineLayout layout = VK_NULL_HANDLE;
    QueryPool timestamps, statistics, coverages;
    std::vector<std::unique_ptr<StagingBlock>> staging;
    StagingBlock* currentStaging = nullptr;
    VkDeviceSize stagedBytes = 0;  // by the submission being recorded
    struct Waste {
        std::uint64_t work;
        std::function<void()> destroy;
    };
    std::deque<Waste> waste;  // destroyed once the card no longer reads it

    // Pipelines
    VkPipelineCache cache = VK_NULL_HANDLE;
    std::uint32_t programCount = 0;
    std::unordered_map<PipelineKey, VkPipeline, PipelineKeyHash> pipelines;
    std::uint32_t late = 0;

    // The submission being recorded
    std::array<CommandSlot, CommandSlots> commandSlots;
    std::uint64_t work = 1;  // its number
    VkCommandBuffer commands = VK_NULL_HANDLE;
    bool passOpen = false;

    // What the caller has set
    std::array<GpuTextureBody*, MaxColourTargets> colours{};
    int colourCount = 0;
    GpuTextureBody* depth = nullptr;
    std::array<std::array<float, 4>, MaxColourTargets> colourClear{};
    float depthClear = 0;
    std::uint32_t clears = 0;  // bits of the colours, then the depth, to clear when the pass opens
    VkViewport viewport{};
    GpuProgramBody *vertexProgram = nullptr, *pixelProgram = nullptr;
    CullMode cull = CullMode::None;
    DepthMode depthMode = DepthMode::Off;
    BlendMode blend = BlendMode::None;
    std::array<GpuTextureBody*, TextureSlots> textures{};
    std::array<std::vector<std::byte>, ConstantSlots> constants;
    GpuBufferBody *vertices = nullptr, *indices = nullptr;
    bool wideIndices = false;
    // ... and what of it the card does not know yet
    std::bitset<TextureSlots> newTextures;
    std::bitset<ConstantSlots> newConstants;
    bool newStates = true, newPipeline = true, newVertices = true, newIndices = true, newViewport = true;

    std::unique_ptr<Presentation> window;

    // gpu_device.cpp
    void createInstance();
    bool canShow(VkPhysicalDevice adapter) const;
    void listAdapters();
    VkResult createDevice();
    // gpu_fixed_objects.cpp
    void createFixedObjects();  // ... which are these four:
    void createSlotTable();
    void createQueries();
    void createCommandSlots();
    void createEmptyTextures();
    void destroyFixedObjects();
    // gpu_objects.cpp
    GpuTexture createTexture(const TextureShape& shape, VkImageUsageFlags usage);
    StagedData stage(VkDeviceSize size);
    void fillTexture(GpuTextureBody& texture, const void* data, int mips);
    void discard(std::function<void()> destroy) { waste.push_back({work, std::move(destroy)}); }
    void emptyWaste(std::uint64_t finished);
    // gpu_pipelines.cpp
    void openCache();
    void saveCache();
    VkPipeline compile(const PipelineKey& key, const GpuProgramBody& vertex, const GpuProgramBody* pixel);
    VkPipeline currentPipeline();
    // gpu_commands.cpp
    void useTexture(GpuTextureBody& texture, Use use, bool keepContent = true);
    void openPass();
    void closePass();
    void finishPass();
    void bindSlots(VkPipelineBindPoint point, const GpuTextureBody* written, const GpuBufferBody* buffer);
    void prepareDraw();
    void forget(const GpuTextureBody* texture);
    bool readsOwnDepth() const;
    void forgetEverythingSet();  // the next command buffer starts blank
    // gpu_frames.cpp
    VkCommandBuffer record();
    std::uint64_t finishedWork();
    void check(VkResult result);  // as checkVulkan, and remembers that the device was lost
    std::uint64_t submit(VkSemaphore free, VkSemaphore drawn);  // waits for the first, signals the second
    bool waitFor(std::uint64_t number, double seconds);
    void openSurface();
    void renewWindow(VkResult reason);  // its images changed size, or its surface was taken away
    void openWindow();
    void drawIntoWindow(GpuTextureBody& picture, std::uint32_t image);
    VkExtent2D windowSize() const;
    void createChain();
    void closeWindow();
};
