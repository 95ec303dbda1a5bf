// The graphics card as the game uses it: set programs, textures, constants, targets and states, then draw.
//
// What is set stays set until it is changed, and everything happens in the order of the calls. A texture
// that becomes a target leaves its slot by itself. Put back there, a depth target is both read and tested:
// then only with a ReadOnly mode. Owned objects (GpuTexture, GpuBuffer, ...) free themselves once the card
// has finished with them; they must not outlive their Gpu. One thread only.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <span>
#include <string>
#include <vector>

struct GpuAdapter {
    std::string name;
    std::string driver;                // name and version
    std::string pciAddress;            // "0000:01:00.0", empty when the driver does not tell
    std::uint32_t vulkanVersion = 0;   // major * 100 + minor
    std::uint64_t dedicatedBytes = 0;  // of its own memory
    bool software = false;             // a processor draws
    std::uint64_t sharedBytes = 0;     // main memory that it may use
    std::uint32_t vendor = 0;          // PCI numbers
    std::uint32_t device = 0;
};

struct VideoMemory {  // bytes; 0 where the driver does not tell, and always 0 in software
    std::uint64_t localUsage = 0, localBudget = 0;
    std::uint64_t sharedUsage = 0, sharedBudget = 0;
};

// What all GPU objects of the process hold in main memory. Process limits leave it out.
std::uint64_t gpuHostMemory();

enum class GpuFormat : std::uint8_t {
    R8,
    RG8,
    RGBA8,
    RGBA8Signed,
    BGRA8,
    R11G11B10Float,
    RGBA16Float,
    RGBA16Signed,
    R32Float,
    RGBA32Float,
    Depth16,
    Depth32,
};
std::size_t bytesPerTexel(GpuFormat format);

enum class TextureKind : std::uint8_t { Flat, Array, Volume, Depth };

struct TextureShape {
    int width = 1, height = 1;
    GpuFormat format = GpuFormat::RGBA8;
    int mips = 1;
    int layers = 1;  // of an array
    int depth = 1;   // of a volume
    TextureKind kind = TextureKind::Flat;
};

enum class BufferUse : std::uint8_t { Vertices, Indices, DrawArguments };
enum class ProgramStage : std::uint8_t { Vertex, Pixel, Compute };
enum class CullMode : std::uint8_t { None, Back };  // clockwise triangles face the viewer
enum class BlendMode : std::uint8_t { None, Alpha };
enum class DepthMode : std::uint8_t {
    Off,
    LessEqual,
    GreaterEqual,
    GreaterEqualReadOnly,
    EqualReadOnly,
    LessReadOnly,
};

struct GpuTextureBody;
struct GpuBufferBody;
struct GpuProgramBody;
struct GpuQueryBody;
struct GpuCopyBody;
struct GpuRelease {
    void operator()(GpuTextureBody*) const;
    void operator()(GpuBufferBody*) const;
    void operator()(GpuProgramBody*) const;
    void operator()(GpuQueryBody*) const;
    void operator()(GpuCopyBody*) const;
};
using GpuTexture = std::unique_ptr<GpuTextureBody, GpuRelease>;
using GpuBuffer = std::unique_ptr<GpuBufferBody, GpuRelease>;
using GpuProgram = std::unique_ptr<GpuProgramBody, GpuRelease>;
using GpuQuery = std::unique_ptr<GpuQueryBody, GpuRelease>;
using GpuCopy = std::unique_ptr<GpuCopyBody, GpuRelease>;  // a picture on its way to main memory

TextureShape shapeOf(const GpuTexture& texture);

struct PipelineStatistics {
    std::uint64_t vertices, primitives, vertexRuns, clipInput, clipOutput, pixelRuns;
};

inline constexpr int TextureSlots = 24, ConstantSlots = 3, MaxColourTargets = 2;

struct GpuOptions {
    // The SDL window to present in, made with SDL_WINDOW_VULKAN; none needs no screen at all.
    void* window = nullptr;
    bool validate = false;  // run under the validation layer: its first error ends the run
    std::string cachePath;  // where compiled pipelines are kept between runs; empty: nowhere
    // What each texture slot holds. Unset slots read black; a depth slot reads as far away, so that
    // nothing is in shadow.
    std::array<TextureKind, TextureSlots> slotKinds{};
};

// A combination of programs and targets that will be drawn with; see preparePipelines.
struct PipelineRecipe {
    const GpuProgram* vertex;
    const GpuProgram* pixel;  // or null: depth only
    std::array<GpuFormat, MaxColourTargets> colours;
    int colourCount;
    bool depth;  // has a depth target ...
    GpuFormat depthFormat = GpuFormat::Depth32;
    BlendMode blend = BlendMode::None;
};

enum class PresentResult { Shown, NotShown };  // not shown: minimised, hidden or just resized

class Gpu {
  public:
    // Adapters that can run the game, the fastest kind first; one that draws in software comes last.
    explicit Gpu(const GpuOptions& options);
    ~Gpu();
    const std::vector<GpuAdapter>& adapters() const;
    int open(std::size_t adapter);  // negative when this one cannot be opened: try the next
    const GpuAdapter& adapter() const;
    VideoMemory videoMemory() const;
    int lostStatus() const;  // negative once the device has stopped answering

    // Objects. Texture data: layer by layer, each with all its mips, rows without gaps.
    GpuTexture createTexture(const TextureShape& shape, const void* data = nullptr);
    GpuTexture createTarget(int width, int height, GpuFormat format);  // can be drawn to and read
    GpuTexture createStorageTexture(int width, int height, GpuFormat format);
    bool supportsTarget(GpuFormat format) const;
    GpuBuffer createBuffer(BufferUse use, std::size_t size, const void* data = nullptr);
    // A vertex program that reads meshes takes MeshVertex records: position, normal, colour, material.
    GpuProgram createProgram(ProgramStage stage, std::span<const std::uint8_t> code, const char* entry,
                             bool readsMesh = false);
    // Compiles on several threads. Drawing with a combination that was not prepared compiles it then and
    // there, which a frame cannot afford: latePipelines counts them.
    void preparePipelines(std::span<const PipelineRecipe> recipes);
    std::uint32_t latePipelines() const;

    void updateTexture(const GpuTexture& texture, const void* data);  // the whole first mip
    void updateBuffer(const GpuBuffer& buffer, std::size_t offset, const void* data, std::size_t size);

    // State
    void setTargets(std::initializer_list<const GpuTexture*> colours, const GpuTexture* depth = nullptr);
    void clearColour(float r, float g, float b, float a, int target = 0);
    void clearDepth(float value);
    void setViewport(float x, float y, float width, float height);
    void setPrograms(const GpuProgram& vertex, const GpuProgram* pixel);
    void setPixelProgram(const GpuProgram* pixel);
    void setCull(CullMode mode);
    void setDepth(DepthMode mode);
    void setBlend(BlendMode mode);
    void setTexture(int slot, const GpuTexture& texture);
    void unsetTexture(int slot);
    void setConstants(int slot, const void* data, std::size_t size);
    void setVertices(const GpuBuffer& buffer);
    void setIndices(const GpuBuffer& buffer, bool wide);  // 32 bits each, else 16

    // Work
    void draw(std::uint32_t vertices);
    // Only into a part of the target: 0 is its left or upper edge, 1 the other one.
    void drawWithin(double left, double top, double right, double bottom, std::uint32_t vertices);
    void drawIndexed(std::uint32_t first, std::uint32_t count);
    void drawIndirect(const GpuBuffer& arguments, std::size_t offset);
    // Compute programs see the texture slots and constants, and what they write: u0 and u1.
    void dispatch(const GpuProgram& program, const GpuTexture* writtenTexture, const GpuBuffer* writtenBuffer,
                  std::uint32_t x, std::uint32_t y = 1, std::uint32_t z = 1);
    void copyScaled(const GpuTexture& from, const GpuTexture& to);  // smoothly, whole picture

    // Measuring: results arrive some frames later; the readers answer false until then and never wait.
    GpuQuery createTimestamp();
    GpuQuery createStatistics();
    void writeTimestamp(const GpuQuery& query);
    void beginStatistics(const GpuQuery& query);
    void endStatistics(const GpuQuery& query);
    bool readTimestamp(const GpuQuery& query, double& milliseconds);
    bool readStatistics(const GpuQuery& query, PipelineStatistics& statistics);
    // How many pixels of what is drawn in between pass the depth test: where countsPixels, exactly.
    bool countsPixels() const;
    GpuQuery createCoverage();
    void beginCoverage(const GpuQuery& query);
    void endCoverage(const GpuQuery& query);
    bool readCoverage(const GpuQuery& query, std::uint64_t& pixels);

    // Pictures back to main memory, rows without gaps. A copy that is no longer needed lends its memory.
    GpuCopy startCopy(const GpuTexture& texture, GpuCopy old = {});
    bool copyFinished(const GpuCopy& copy);
    std::span<const std::uint8_t> pixels(const GpuCopy& copy);  // waits

    // Frames. submit sends all work so far to the card and returns its number.
    std::uint64_t submit();
    bool finished(std::uint64_t work);
    bool waitFor(std::uint64_t work, double seconds);  // false when the time ran out
    bool waitForQueue(double seconds);                 // until at most one submission is unfinished
    // Shows the picture, scaled to the window, `interval` screen refreshes after the last one.
    PresentResult present(const GpuTexture& picture, int interval, int refreshHz);
    bool windowHas(int width, int height) const;  // SDL may only know the size that it asked for

    struct Inside;

  private:
    std::unique_ptr<Inside> in;
};
