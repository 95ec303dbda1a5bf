// Textures, buffers, and the way of data to the card and back.
#include <algorithm>
#include <cstring>

#include "platform/gpu_inside.h"

namespace {

struct FormatRow {
    VkFormat format;
    std::size_t bytes;
};
// Indexed directly by the numeric value of GpuFormat, so the rows must stand in the order of that
// enum, and a new format needs its row at the matching place. The second column is bytes per
// texel: four channels of 16 bits make 8.
constexpr FormatRow Formats[] = {
    {VK_FORMAT_R8_UNORM, 1},
    {VK_FORMAT_R8G8_UNORM, 2},
    {VK_FORMAT_R8G8B8A8_UNORM, 4},
    {VK_FORMAT_R8G8B8A8_SNORM, 4},
    {VK_FORMAT_B8G8R8A8_UNORM, 4},
    {VK_FORMAT_B10G11R11_UFLOAT_PACK32, 4},
    {VK_FORMAT_R16G16B16A16_SFLOAT, 8},
    {VK_FORMAT_R16G16B16A16_SNORM, 8},
    {VK_FORMAT_R32_SFLOAT, 4},
    {VK_FORMAT_R32G32B32A32_SFLOAT, 16},
    {VK_FORMAT_D16_UNORM, 2},
    {VK_FORMAT_D32_SFLOAT, 4},
};

// 4 MiB is the least size of a new staging block. Once an upload would bring the staged bytes
// above 48 MiB, the uploading methods submit the recorded work first.
constexpr VkDeviceSize StagingBlockSize = 4 << 20, StagingLimit = 48 << 20;
// Coherent memory needs no flush after the processor writes it and no invalidate before it reads.
constexpr VkMemoryPropertyFlags HostMemory =
    VK_MEMORY_PROPERTY_HOST_VISIBLE_BIT | VK_MEMORY_PROPERTY_HOST_COHERENT_BIT;

// The caller owns both results, the returned buffer and the memory in piece, and must give back
// both. The GpuRelease operators and stage() do so.
VkBuffer makeBuffer(Gpu::Inside& gpu, VkDeviceSize size, VkBufferUsageFlags usage,
                    VkMemoryPropertyFlags memory, MemoryPiece& piece) {
    VkBufferCreateInfo info{VK_STRUCTURE_TYPE_BUFFER_CREATE_INFO};
    info.size = size;
    info.usage = usage;
    VkBuffer buffer = VK_NULL_HANDLE;
    checkVulkan(vkCreateBuffer(gpu.device, &info, nullptr, &buffer));
    VkMemoryRequirements needs;
    vkGetBufferMemoryRequirements(gpu.device, buffer, &needs);
    piece = gpu.memory.take(needs, memory, false);
    // A piece is a range inside a larger block of memory, so binding needs the block's handle and
    // the piece's offset in it.
    checkVulkan(vkBindBufferMemory(gpu.device, buffer, piece.block->memory, piece.offset));
    return buffer;
}

// A width of 5 gives 5, 2, 1 and then stays 1: the shift alone would reach 0, which is no valid
// extent for a copy.
int mipSize(int size, int mip) { return std::max(size >> mip, 1); }

}  // namespace

VkFormat vulkanFormat(GpuFormat format) { return Formats[static_cast<int>(format)].format; }
std::size_t bytesPerTexel(GpuFormat format) { return Formats[static_cast<int>(format)].bytes; }
TextureShape shapeOf(const GpuTexture& texture) { return texture->shape; }

// Textures

GpuTexture Gpu::Inside::createTexture(const TextureShape& shape, VkImageUsageFlags usage) {
    GpuTexture texture(new GpuTextureBody{this, shape});
    // Fields left at zero have a meaning here: optimal tiling and an undefined first layout. So
    // the contents are undefined until something is copied or drawn into the image.
    VkImageCreateInfo info{VK_STRUCTURE_TYPE_IMAGE_CREATE_INFO};
    // Array textures are 2D images with several layers. A volume is one 3D image whose third
    // dimension is in extent.depth.
    info.imageType = shape.kind == TextureKind::Volume ? VK_IMAGE_TYPE_3D : VK_IMAGE_TYPE_2D;
    info.format = vulkanFormat(shape.format);
    info.extent = {static_cast<std::uint32_t>(shape.width), static_cast<std::uint32_t>(shape.height),
                   static_cast<std::uint32_t>(shape.depth)};
    info.mipLevels = static_cast<std::uint32_t>(shape.mips);
    info.arrayLayers = static_cast<std::uint32_t>(shape.layers);
    info.samples = VK_SAMPLE_COUNT_1_BIT;
    info.usage = usage | VK_IMAGE_USAGE_SAMPLED_BIT;
    checkVulkan(vkCreateImage(device, &info, nullptr, &texture->image));
    // The order is fixed by Vulkan: memory needs can be asked of an existing image only, and the
    // view further down may be made only after the memory is bound.
    VkMemoryRequirements needs;
    vkGetImageMemoryRequirements(device, texture->image, &needs);
    texture->memory = memory.take(needs, VK_MEMORY_PROPERTY_DEVICE_LOCAL_BIT, true);
    checkVulkan(
        vkBindImageMemory(device, texture->image, texture->memory.block->memory, texture->memory.offset));

    VkImageViewCreateInfo view{VK_STRUCTURE_TYPE_IMAGE_VIEW_CREATE_INFO};
    view.image = texture->image;
    // An array with a single layer still gets an array view, because the view type must match what
    // the shader declares, not the number of layers.
    view.viewType = shape.kind == TextureKind::Volume  ? VK_IMAGE_VIEW_TYPE_3D
                    : shape.kind == TextureKind::Array ? VK_IMAGE_VIEW_TYPE_2D_ARRAY
                                                       : VK_IMAGE_VIEW_TYPE_2D;
    view.format = info.format;
    view.subresourceRange = {
        static_cast<VkImageAspectFlags>(isDepthFormat(shape.format) ? VK_IMAGE_ASPECT_DEPTH_BIT
                                                                    : VK_IMAGE_ASPECT_COLOR_BIT),
        0, info.mipLevels, 0, info.arrayLayers};
    checkVulkan(vkCreateImageView(device, &view, nullptr, &texture->view));
    return texture;
}

// The data must hold the mips of layer 0 from large to small, then those of layer 1, and so on,
// without gaps. With null the texture is made but its contents stay undefined.
GpuTexture Gpu::createTexture(const TextureShape& shape, const void* data) {
    GpuTexture texture = in->createTexture(shape, VK_IMAGE_USAGE_TRANSFER_DST_BIT);
    if (data) in->fillTexture(*texture, data, shape.mips);
    return texture;
}

// The format decides between a depth and a colour attachment. The transfer bits are there so that
// startCopy can read the target and copies can write it.
GpuTexture Gpu::createTarget(int width, int height, GpuFormat format) {
    TextureShape shape{width, height, format};
    const bool depth = isDepthFormat(format);
    if (depth) shape.kind = TextureKind::Depth;
    return in->createTexture(shape, VK_IMAGE_USAGE_TRANSFER_SRC_BIT | VK_IMAGE_USAGE_TRANSFER_DST_BIT |
                                        (depth ? VK_IMAGE_USAGE_DEPTH_STENCIL_ATTACHMENT_BIT
                                               : VK_IMAGE_USAGE_COLOR_ATTACHMENT_BIT));
}

// These textures get the storage and sampled bits but no transfer bits, so a compute program has
// to fill them: updateTexture and startCopy need usages that are absent here.
GpuTexture Gpu::createStorageTexture(int width, int height, GpuFormat format) {
    return in->createTexture({width, height, format}, VK_IMAGE_USAGE_STORAGE_BIT);
}

bool Gpu::supportsTarget(GpuFormat format) const {
    VkFormatProperties properties;
    vkGetPhysicalDeviceFormatProperties(in->devices[in->chosen], vulkanFormat(format), &properties);
    constexpr VkFormatFeatureFlags needed =
        VK_FORMAT_FEATURE_COLOR_ATTACHMENT_BIT | VK_FORMAT_FEATURE_SAMPLED_IMAGE_BIT;
    // Both bits must be present. A format that can be sampled but not drawn to leaves one bit
    // after the mask, which differs from needed, and the answer is false. Optimal tiling is what
    // createTexture uses.
    return (properties.optimalTilingFeatures & needed) == needed;
}

// Replaces mip 0 of each layer and leaves smaller mips as they are, so the data holds one
// full-size picture per layer.
void Gpu::updateTexture(const GpuTexture& texture, const void* data) { in->fillTexture(*texture, data, 1); }

void Gpu::Inside::fillTexture(GpuTextureBody& texture, const void* data, int mips) {
    const TextureShape& shape = texture.shape;
    // Offsets are first counted from zero, because the place in the staging buffer is known only
    // after the total size. For a 4x4 texture with 4 bytes per texel and 3 mips, the regions start
    // at 0, 64 and 80, and layer 1 starts at 84.
    std::vector<VkBufferImageCopy> regions;
    VkDeviceSize size = 0;
    for (int layer = 0; layer < shape.layers; ++layer) {
        for (int mip = 0; mip < mips; ++mip) {
            const int width = mipSize(shape.width, mip), height = mipSize(shape.height, mip);
            // Row length and image height stay zero, which tells Vulkan that the rows lie tightly
            // packed.
            VkBufferImageCopy region{};
            region.bufferOffset = size;
            region.imageSubresource = {VK_IMAGE_ASPECT_COLOR_BIT, static_cast<std::uint32_t>(mip),
                                       static_cast<std::uint32_t>(layer), 1};
            region.imageExtent = {static_cast<std::uint32_t>(width), static_cast<std::uint32_t>(height),
                                  static_cast<std::uint32_t>(shape.depth)};
            regions.push_back(region);
            size += bytesPerTexel(shape.format) * width * height * shape.depth;
        }
    }
    // This has to come before stage(), which marks its block with the current work number: the
    // copy must be recorded in that same work. An upload larger than the limit still goes through,
    // as stage() makes a block as large as needed.
    if (stagedBytes + size > StagingLimit) submit(VK_NULL_HANDLE, VK_NULL_HANDLE);
    const StagedData staged = stage(size);
    std::memcpy(staged.bytes, data, size);
    // The staged offset is a multiple of 256 and thus of every texel size in Formats, as Vulkan
    // asks of a copy's buffer offset.
    for (VkBufferImageCopy& region : regions) region.bufferOffset += staged.offset;
    // The copy below names the transfer destination layout, so the texture must be put to that use
    // first. The last argument is true when some mips are not written, as in updateTexture on a
    // texture with several mips.
    useTexture(texture, Use::CopyTo, mips < shape.mips);
    vkCmdCopyBufferToImage(record(), staged.buffer, texture.image, VK_IMAGE_LAYOUT_TRANSFER_DST_OPTIMAL,
                           static_cast<std::uint32_t>(regions.size()), regions.data());
}

// Data on its way

StagedData Gpu::Inside::stage(VkDeviceSize size) {
    constexpr VkDeviceSize alignment = 256;  // what constants need at most
    // Rounds up to whole steps: 1 becomes 256, 256 stays, 300 becomes 512. As block.used grows by
    // such sizes alone, each offset handed out is aligned too.
    size = (size + alignment - 1) / alignment * alignment;
    stagedBytes += size;
    // Data is never split over two blocks. When the rest of the current one is too small, that
    // rest stays unused until the block is taken up again.
    if (!currentStaging || currentStaging->used + size > currentStaging->memory.size) {
        const std::uint64_t done = finishedWork();
        // The current block may be among those destroyed. That leaves no dangling pointer behind,
        // because both branches below set currentStaging anew.
        std::erase_if(staging, [&](const auto& block) {  // large ones are not worth keeping
            if (block->work > done || block->memory.size <= StagingBlockSize) return false;
            vkDestroyBuffer(device, block->buffer, nullptr);
            memory.giveBack(block->memory);
            return true;
        });
        // A block may be written again only when the card has finished the last work that reads
        // it. The block that was just full can be found here as well and then starts over.
        const auto idle = std::find_if(staging.begin(), staging.end(), [&](const auto& block) {
            return block->work <= done && block->memory.size >= size;
        });
        if (idle != staging.end()) {
            currentStaging = idle->get();
        } else {
            staging.push_back(std::make_unique<StagingBlock>());
            // The list holds owning pointers, so this address stays good when the vector grows or
            // others are erased.
            currentStaging = staging.back().get();
            currentStaging->buffer =
                makeBuffer(*this, std::max(size, StagingBlockSize),
                           VK_BUFFER_USAGE_TRANSFER_SRC_BIT | VK_BUFFER_USAGE_UNIFORM_BUFFER_BIT, HostMemory,
                           currentStaging->memory);
        }
        currentStaging->used = 0;
    }
    StagingBlock& block = *currentStaging;
    // Renewed at each use, so the block counts as busy until the latest work that reads from it is
    // done.
    block.work = work;
    const VkDeviceSize offset = block.used;
    block.used += size;
    // The offset is relative to the buffer, for recording commands. The pointer also adds the
    // place of the buffer's memory within its mapped block.
    return {block.buffer, offset, block.memory.block->mapped + block.memory.offset + offset};
}

// Buffers

GpuBuffer Gpu::createBuffer(BufferUse use, std::size_t size, const void* data) {
    GpuBuffer buffer(new GpuBufferBody{in.get(), use, size});
    VkBufferUsageFlags usage = VK_BUFFER_USAGE_TRANSFER_DST_BIT;
    switch (use) {
        case BufferUse::Vertices:
            usage |= VK_BUFFER_USAGE_VERTEX_BUFFER_BIT;
            break;
        case BufferUse::Indices:
            usage |= VK_BUFFER_USAGE_INDEX_BUFFER_BIT;
            break;
        case BufferUse::DrawArguments:
            // The storage bit lets programs write the draw arguments on the card.
            usage |= VK_BUFFER_USAGE_INDIRECT_BUFFER_BIT | VK_BUFFER_USAGE_STORAGE_BUFFER_BIT;
    }
    // Vulkan allows no buffer of size zero, so an empty one still gets 4 bytes, while the body
    // keeps the size that was asked for.
    buffer->buffer = makeBuffer(*in, std::max<std::size_t>(size, 4), usage,
                                VK_MEMORY_PROPERTY_DEVICE_LOCAL_BIT, buffer->memory);
    if (data) updateBuffer(buffer, 0, data, size);
    return buffer;
}

void Gpu::updateBuffer(const GpuBuffer& buffer, std::size_t offset, const void* data, std::size_t size) {
    // Vulkan forbids a copy region of zero bytes.
    if (size == 0) return;
    if (in->stagedBytes + size > StagingLimit) submit();
    const StagedData staged = in->stage(size);
    std::memcpy(staged.bytes, data, size);
    // Buffer copies may not be recorded inside a rendering pass.
    in->closePass();
    const VkCommandBuffer commands = in->record();
    // The copy step stands on both sides of the first barrier, so two updates of the same bytes in
    // a row land in the order they were recorded.
    constexpr Step copied{VK_PIPELINE_STAGE_2_COPY_BIT, VK_ACCESS_2_TRANSFER_WRITE_BIT};
    constexpr VkPipelineStageFlags2 drawn =
        VK_PIPELINE_STAGE_2_VERTEX_INPUT_BIT | VK_PIPELINE_STAGE_2_DRAW_INDIRECT_BIT;
    // Earlier draws may still read the old content, later ones wait for the new.
    orderMemory(commands, {drawn | copied.stages, copied.access}, copied);
    const VkBufferCopy region{staged.offset, offset, size};
    vkCmdCopyBuffer(commands, staged.buffer, buffer->buffer, 1, &region);
    // Makes the copied bytes visible to the three ways a draw reads a buffer: as vertices, as
    // indices and as indirect arguments.
    orderMemory(commands, copied,
                {drawn, VK_ACCESS_2_VERTEX_ATTRIBUTE_READ_BIT | VK_ACCESS_2_INDEX_READ_BIT |
                            VK_ACCESS_2_INDIRECT_COMMAND_READ_BIT});
}

// Pictures back to main memory

GpuCopy Gpu::startCopy(const GpuTexture& texture, GpuCopy copy) {
    const TextureShape& shape = texture->shape;
    const std::size_t size = bytesPerTexel(shape.format) * shape.width * shape.height;
    // A copy of the same size is used again with its old pixels overwritten, so reading back each
    // frame needs no new buffer. Otherwise reset() releases the old one, whose buffer lives on
    // until the card is done with it.
    if (!copy || copy->size != size) {
        copy.reset(new GpuCopyBody{in.get()});
        copy->size = size;
        // Cached memory makes reading by the processor fast; uncached memory would be very slow to
        // read.
        copy->buffer = makeBuffer(*in, size, VK_BUFFER_USAGE_TRANSFER_DST_BIT,
                                  HostMemory | VK_MEMORY_PROPERTY_HOST_CACHED_BIT, copy->memory);
    }
    in->finishPass();
    in->useTexture(*texture, Use::CopyFrom);
    VkBufferImageCopy region{};
    // Takes mip 0 of layer 0 and no more, which is just what the size above counts.
    region.imageSubresource = {
        static_cast<VkImageAspectFlags>(isDepthFormat(shape.format) ? VK_IMAGE_ASPECT_DEPTH_BIT
                                                                    : VK_IMAGE_ASPECT_COLOR_BIT),
        0, 0, 1};
    region.imageExtent = {static_cast<std::uint32_t>(shape.width), static_cast<std::uint32_t>(shape.height),
                          1};
    const VkCommandBuffer commands = in->record();
    vkCmdCopyImageToBuffer(commands, texture->image, VK_IMAGE_LAYOUT_TRANSFER_SRC_OPTIMAL, copy->buffer, 1,
                           &region);
    // Waiting for the work to finish is not enough by itself: this barrier makes the written
    // pixels available to reads by the processor.
    orderMemory(commands, {VK_PIPELINE_STAGE_2_COPY_BIT, VK_ACCESS_2_TRANSFER_WRITE_BIT},
                {VK_PIPELINE_STAGE_2_HOST_BIT, VK_ACCESS_2_HOST_READ_BIT});
    copy->work = in->work;
    return copy;
}

bool Gpu::copyFinished(const GpuCopy& copy) { return finished(copy->work); }

std::span<const std::uint8_t> Gpu::pixels(const GpuCopy& copy) {
    // If the copy's commands are still being recorded, they must be sent first, or the wait would
    // be for work the card never received.
    if (copy->work == in->work) submit();
    in->waitFor(copy->work, 1e9);
    const std::byte* bytes = copy->memory.block->mapped + copy->memory.offset;
    // The span points straight into the copy's mapped memory. It is good while the GpuCopy lives
    // and until startCopy writes into it again.
    return {reinterpret_cast<const std::uint8_t*>(bytes), copy->size};
}

// The end of an object: its room in the card's memory is free once the card has finished with it.

void GpuRelease::operator()(GpuTextureBody* texture) const {
    Gpu::Inside* gpu = texture->gpu;
    gpu->forget(texture);
    // A texture that is still a target takes the whole set of targets with it, not just its own
    // place. The pass is closed first, while the targets it draws to are still set.
    if (gpu->depth == texture || std::count(gpu->colours.begin(), gpu->colours.end(), texture)) {
        gpu->closePass();
        gpu->colours = {};
        gpu->colourCount = 0;
        gpu->depth = nullptr;
        gpu->clears = 0;
    }
    // The handles are captured by value because the body is deleted right below, while the card
    // may still use the image. The view goes before the image it was made from.
    gpu->discard([gpu, image = texture->image, view = texture->view, memory = texture->memory] {
        vkDestroyImageView(gpu->device, view, nullptr);
        vkDestroyImage(gpu->device, image, nullptr);
        gpu->memory.giveBack(memory);
    });
    delete texture;
}

void GpuRelease::operator()(GpuBufferBody* buffer) const {
    Gpu::Inside* gpu = buffer->gpu;
    // Dropped from the current state, so that no later draw compares or binds a pointer to a
    // deleted body.
    if (gpu->vertices == buffer) gpu->vertices = nullptr;
    if (gpu->indices == buffer) gpu->indices = nullptr;
    gpu->discard([gpu, handle = buffer->buffer, memory = buffer->memory] {
        vkDestroyBuffer(gpu->device, handle, nullptr);
        gpu->memory.giveBack(memory);
    });
    delete buffer;
}

void GpuRelease::operator()(GpuCopyBody* copy) const {
    Gpu::Inside* gpu = copy->gpu;
    gpu->discard([gpu, handle = copy->buffer, memory = copy->memory] {
        vkDestroyBuffer(gpu->device, handle, nullptr);
        gpu->memory.giveBack(memory);
    });
    delete copy;
}

void Gpu::Inside::emptyWaste(std::uint64_t finished) {
    // Stops at the first entry whose work is unfinished, so it relies on the queue being in order
    // of work. With entries of work 3, 3 and 5 and finished at 4, the first two are destroyed.
    while (!waste.empty() && waste.front().work <= finished) {
        // The entry is out of the queue before its function runs, so the queue is whole even if
        // that function reaches it.
        const auto destroy = std::move(waste.front().destroy);
        waste.pop_front();
        destroy();
    }
}
