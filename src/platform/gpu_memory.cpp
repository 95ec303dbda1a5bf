// Video memory: drivers allow few allocations and make each one dear, so it is taken in blocks.
#include <atomic>

#include "platform/gpu_inside.h"

namespace {

// Hands out pieces of larger Vulkan allocations and takes them back. take() chooses a memory type,
// takeOf() cuts the piece from a block with room or has addBlock() allocate one, and giveBack()
// joins the piece with its free neighbours and releases a block that is wholly free. Each block
// lists its free ranges by offset, and no two of them touch. The pool has no lock, so its callers
// must not use it from two threads at once.
constexpr VkDeviceSize BlockSize = 16 << 20;
// The sum over all pools opened as host memory, counted in whole blocks, not in pieces handed out.
std::atomic<std::uint64_t> hostMemory = 0;

}  // namespace

std::uint64_t gpuHostMemory() { return hostMemory; }

void MemoryPool::open(VkPhysicalDevice adapter, VkDevice device, bool countAsHostMemory) {
    device_ = device;
    host_ = countAsHostMemory;
    vkGetPhysicalDeviceMemoryProperties(adapter, &types_);
}

// Pieces still handed out lose their memory and their block here, so they must not be given back
// afterwards.
void MemoryPool::close() {
    for (const auto& block : blocks_) {
        vkFreeMemory(device_, block->memory, nullptr);
        if (host_) hostMemory -= block->size;
    }
    blocks_.clear();
}

// Takes the first allowed type with all wanted properties. Failing that, it tries once more with
// only the host properties: a wish for device-local memory alone becomes 0, which any allowed type
// meets.
std::uint32_t MemoryPool::chooseType(std::uint32_t allowed, VkMemoryPropertyFlags wanted) const {
    for (std::uint32_t i = 0; i < types_.memoryTypeCount; ++i) {
        if ((allowed >> i & 1) && (types_.memoryTypes[i].propertyFlags & wanted) == wanted) return i;
    }
    // Every driver has a type with each single property the callers cannot do without.
    constexpr VkMemoryPropertyFlags needed =
        VK_MEMORY_PROPERTY_HOST_VISIBLE_BIT | VK_MEMORY_PROPERTY_HOST_COHERENT_BIT;
    if ((wanted & needed) == wanted) checkVulkan(VK_ERROR_OUT_OF_DEVICE_MEMORY);
    return chooseType(allowed, wanted & needed);
}

VkResult MemoryPool::addBlock(VkDeviceSize size, std::uint32_t type, bool forImages) {
    auto block = std::make_unique<MemoryBlock>();
    VkMemoryAllocateInfo info{VK_STRUCTURE_TYPE_MEMORY_ALLOCATE_INFO};
    info.allocationSize = size;
    info.memoryTypeIndex = type;
    const VkResult result = vkAllocateMemory(device_, &info, nullptr, &block->memory);
    if (result != VK_SUCCESS) return result;
    // Mapped once and for good, because Vulkan forbids mapping the same memory twice and many
    // pieces share the block.
    if (!forImages && types_.memoryTypes[type].propertyFlags & VK_MEMORY_PROPERTY_HOST_VISIBLE_BIT) {
        void* bytes = nullptr;
        checkVulkan(vkMapMemory(device_, block->memory, 0, VK_WHOLE_SIZE, 0, &bytes));
        block->mapped = static_cast<std::byte*>(bytes);
    }
    block->type = type;
    block->forImages = forImages;
    block->size = size;
    block->free = {{0, size}};
    if (host_) hostMemory += size;
    blocks_.push_back(std::move(block));
    return VK_SUCCESS;
}

VkResult MemoryPool::takeOf(std::uint32_t type, const VkMemoryRequirements& needs, bool forImages,
                            MemoryPiece& piece) {
    const auto cut = [&](MemoryBlock& block) -> MemoryPiece {
        for (const auto& [offset, size] : block.free) {
            // Rounds up to the alignment. In a free range of 1000 at offset 100, a piece of 200
            // aligned to 64 starts at 128 and ends at 328; 28 bytes before it and 772 after it
            // stay free.
            const VkDeviceSize start = (offset + needs.alignment - 1) / needs.alignment * needs.alignment;
            if (start + needs.size > offset + size) continue;
            // These are copies: `offset` and `size` refer into the entry erased next. The loop
            // must not go on after that either, hence the return.
            const VkDeviceSize end = start + needs.size, gapBefore = start - offset,
                               gapAfter = offset + size - end, gap = offset;
            block.free.erase(gap);
            if (gapBefore) block.free[gap] = gapBefore;
            if (gapAfter) block.free[end] = gapAfter;
            return {&block, start, needs.size};
        }
        return {};
    };
    // Up to 8 MiB, pieces share blocks; anything larger gets a block of exactly its own size.
    if (needs.size <= BlockSize / 2) {
        for (const auto& block : blocks_) {
            if (block->type != type || block->forImages != forImages) continue;
            if (piece = cut(*block); piece.block) return VK_SUCCESS;
        }
    }
    const VkResult result = addBlock(needs.size <= BlockSize / 2 ? BlockSize : needs.size, type, forImages);
    // Cannot fail: the new block is free from offset 0, which suits every alignment, and is large
    // enough.
    if (result == VK_SUCCESS) piece = cut(*blocks_.back());
    return result;
}

// When the card's own memory is full, main memory serves, more slowly.
MemoryPiece MemoryPool::take(const VkMemoryRequirements& needs, VkMemoryPropertyFlags wanted,
                             bool forImages) {
    MemoryPiece piece;
    const std::uint32_t best = chooseType(needs.memoryTypeBits, wanted);
    VkResult result = takeOf(best, needs, forImages, piece);
    const VkMemoryPropertyFlags needed = wanted & ~VK_MEMORY_PROPERTY_DEVICE_LOCAL_BIT;
    for (std::uint32_t i = 0; result == VK_ERROR_OUT_OF_DEVICE_MEMORY && i < types_.memoryTypeCount; ++i) {
        const VkMemoryType& type = types_.memoryTypes[i];
        const bool serves = (needs.memoryTypeBits >> i & 1) && (type.propertyFlags & needed) == needed;
        // Another type on the same heap would be just as full.
        if (serves && type.heapIndex != types_.memoryTypes[best].heapIndex)
            result = takeOf(i, needs, forImages, piece);
    }
    checkVulkan(result);
    return piece;
}

// Empty pieces are ignored. With 0 to 100 and 300 to 350 free, giving back 100 to 300 joins the
// later range first, then the earlier one, and leaves a single range of 350.
void MemoryPool::giveBack(const MemoryPiece& piece) {
    if (!piece.block) return;
    MemoryBlock& block = *piece.block;
    auto here = block.free.emplace(piece.offset, piece.size).first;
    if (auto next = std::next(here); next != block.free.end() && here->first + here->second == next->first) {
        here->second += next->second;
        block.free.erase(next);
    }
    if (here != block.free.begin()) {
        if (auto before = std::prev(here); before->first + before->second == here->first) {
            before->second += here->second;
            block.free.erase(here);
            here = before;
        }
    }
    // A single range as large as the block means that no piece is out. Gaps left by alignment
    // stayed in the list, so the sizes add up.
    if (here->second != block.size) return;
    vkFreeMemory(device_, block.memory, nullptr);
    if (host_) hostMemory -= block.size;
    // Last, because this destroys the block that `block` refers to.
    std::erase_if(blocks_, [&](const auto& owned) { return owned.get() == &block; });
}
