// What every frame needs: samplers, the slot table, queries, and the textures of empty slots.
#include "platform/gpu_inside.h"

// Needs an open device. The empty textures come last because filling and clearing them records
// commands, which takes the command slots and the timeline made just before. destroyFixedObjects
// is the counterpart.
void Gpu::Inside::createFixedObjects() {
    createSlotTable();
    createQueries();
    createCommandSlots();
    createEmptyTextures();
}

void Gpu::Inside::createSlotTable() {
    VkSamplerCreateInfo sampler{VK_STRUCTURE_TYPE_SAMPLER_CREATE_INFO};
    sampler.magFilter = sampler.minFilter = VK_FILTER_LINEAR;
    sampler.mipmapMode = VK_SAMPLER_MIPMAP_MODE_LINEAR;
    // Higher than the number of mip levels an image can have, so the sampler never cuts off the
    // smaller ones. Left at zero, it would hold every texture to its largest level.
    sampler.maxLod = 64;
    checkVulkan(vkCreateSampler(device, &sampler, nullptr, &linearWrap));
    // The same description is changed and used again, so the second sampler keeps linear filtering
    // and the repeating address mode that zero stands for. With comparison on, it can blend the
    // results of neighbouring tests, which softens shadow edges.
    sampler.mipmapMode = VK_SAMPLER_MIPMAP_MODE_NEAREST;
    sampler.compareEnable = VK_TRUE;
    // The test passes when the reference is not greater than the stored depth: 0.4 against a
    // stored 0.7 gives 1, and 0.9 gives 0.
    sampler.compareOp = VK_COMPARE_OP_LESS_OR_EQUAL;
    checkVulkan(vkCreateSampler(device, &sampler, nullptr, &shadowCompare));

    std::vector<VkDescriptorSetLayoutBinding> bindings;
    const auto add = [&](std::uint32_t binding, VkDescriptorType type, VkShaderStageFlags stages) {
        bindings.push_back({binding, type, 1, stages, nullptr});
    };
    constexpr VkShaderStageFlags everywhere =
        VK_SHADER_STAGE_VERTEX_BIT | VK_SHADER_STAGE_FRAGMENT_BIT | VK_SHADER_STAGE_COMPUTE_BIT;
    // Each slot has its own binding number, counted up from the base of its kind. The ranges must
    // not overlap, and shaders have to use the same numbers.
    for (std::uint32_t i = 0; i < ConstantSlots; ++i) {
        add(ConstantBinding + i, VK_DESCRIPTOR_TYPE_UNIFORM_BUFFER, everywhere);
    }
    for (std::uint32_t i = 0; i < 2; ++i) {
        add(SamplerBinding + i, VK_DESCRIPTOR_TYPE_SAMPLER, everywhere);
    }
    for (std::uint32_t i = 0; i < TextureSlots; ++i) {
        add(TextureBinding + i, VK_DESCRIPTOR_TYPE_SAMPLED_IMAGE, everywhere);
    }
    add(WrittenBinding, VK_DESCRIPTOR_TYPE_STORAGE_IMAGE, VK_SHADER_STAGE_COMPUTE_BIT);
    add(WrittenBinding + 1, VK_DESCRIPTOR_TYPE_STORAGE_BUFFER, VK_SHADER_STAGE_COMPUTE_BIT);
    VkDescriptorSetLayoutCreateInfo table{VK_STRUCTURE_TYPE_DESCRIPTOR_SET_LAYOUT_CREATE_INFO};
    // Push descriptors are written straight into the command buffer, so no descriptor pool or sets
    // need to be kept alive per frame.
    table.flags = VK_DESCRIPTOR_SET_LAYOUT_CREATE_PUSH_DESCRIPTOR_BIT_KHR;
    table.bindingCount = static_cast<std::uint32_t>(bindings.size());
    table.pBindings = bindings.data();
    checkVulkan(vkCreateDescriptorSetLayout(device, &table, nullptr, &slots));
    VkPipelineLayoutCreateInfo pipeline{VK_STRUCTURE_TYPE_PIPELINE_LAYOUT_CREATE_INFO};
    pipeline.setLayoutCount = 1;
    pipeline.pSetLayouts = &slots;
    checkVulkan(vkCreatePipelineLayout(device, &pipeline, nullptr, &layout));
}

void Gpu::Inside::createQueries() {
    VkPhysicalDeviceFeatures features;
    vkGetPhysicalDeviceFeatures(devices[chosen], &features);
    VkQueryPoolCreateInfo queries{VK_STRUCTURE_TYPE_QUERY_POOL_CREATE_INFO};
    const auto create = [&](QueryPool& set, VkQueryType type, std::uint32_t count, bool supported) {
        // Every query number starts out free: a count of 3 gives 0, 1, 2. The list is filled even
        // when the pool is not supported, so a free number alone does not prove that there is a
        // pool.
        for (std::uint32_t i = 0; i < count; ++i) set.free.push_back(i);
        queries.queryType = type;
        queries.queryCount = count;
        if (supported) checkVulkan(vkCreateQueryPool(device, &queries, nullptr, &set.pool));
    };
    // Always supported, because drawingFamily accepts only families with timestamps.
    create(timestamps, VK_QUERY_TYPE_TIMESTAMP, TimestampCount, true);
    create(coverages, VK_QUERY_TYPE_OCCLUSION, CoverageCount, features.occlusionQueryPrecise);
    // Set only now, as it matters to this last kind alone. Results come back one value per flag,
    // from the lowest bit up, which is the order written here; adding a flag shifts the values of
    // those above it.
    queries.pipelineStatistics = VK_QUERY_PIPELINE_STATISTIC_INPUT_ASSEMBLY_VERTICES_BIT |
                                 VK_QUERY_PIPELINE_STATISTIC_INPUT_ASSEMBLY_PRIMITIVES_BIT |
                                 VK_QUERY_PIPELINE_STATISTIC_VERTEX_SHADER_INVOCATIONS_BIT |
                                 VK_QUERY_PIPELINE_STATISTIC_CLIPPING_INVOCATIONS_BIT |
                                 VK_QUERY_PIPELINE_STATISTIC_CLIPPING_PRIMITIVES_BIT |
                                 VK_QUERY_PIPELINE_STATISTIC_FRAGMENT_SHADER_INVOCATIONS_BIT;
    create(statistics, VK_QUERY_TYPE_PIPELINE_STATISTICS, StatisticsCount, features.pipelineStatisticsQuery);
}

void Gpu::Inside::createCommandSlots() {
    VkSemaphoreTypeCreateInfo counts{VK_STRUCTURE_TYPE_SEMAPHORE_TYPE_CREATE_INFO};
    // A timeline semaphore holds a growing number instead of on and off; with no initial value
    // given it starts at 0.
    counts.semaphoreType = VK_SEMAPHORE_TYPE_TIMELINE;
    VkSemaphoreCreateInfo semaphore{VK_STRUCTURE_TYPE_SEMAPHORE_CREATE_INFO, &counts};
    checkVulkan(vkCreateSemaphore(device, &semaphore, nullptr, &timeline));
    // Each slot has its own pool, so its commands can be reset as a whole while those of other
    // slots are still running.
    for (CommandSlot& slot : commandSlots) {
        VkCommandPoolCreateInfo pool{VK_STRUCTURE_TYPE_COMMAND_POOL_CREATE_INFO};
        pool.queueFamilyIndex = family;
        checkVulkan(vkCreateCommandPool(device, &pool, nullptr, &slot.pool));
        VkCommandBufferAllocateInfo buffer{VK_STRUCTURE_TYPE_COMMAND_BUFFER_ALLOCATE_INFO};
        buffer.commandPool = slot.pool;
        buffer.commandBufferCount = 1;
        checkVulkan(vkAllocateCommandBuffers(device, &buffer, &slot.commands));
    }
}

// Black everywhere; a depth texture reads as far away.
void Gpu::Inside::createEmptyTextures() {
    const std::uint32_t black = 0;
    for (const TextureKind kind : {TextureKind::Flat, TextureKind::Array, TextureKind::Volume}) {
        TextureShape shape;
        shape.kind = kind;
        // The kind itself is the index, so nothing needs one place for each TextureKind.
        GpuTexture& texture = nothing[static_cast<int>(kind)];
        texture = createTexture(shape, VK_IMAGE_USAGE_TRANSFER_DST_BIT);
        fillTexture(*texture, &black, 1);
        useTexture(*texture, Use::Read);
    }
    TextureShape far{1, 1, GpuFormat::Depth32};
    far.kind = TextureKind::Depth;
    GpuTexture& texture = nothing[static_cast<int>(TextureKind::Depth)];
    texture = createTexture(far, VK_IMAGE_USAGE_TRANSFER_DST_BIT);
    useTexture(*texture, Use::CopyTo, false);
    // Depth 1 is the far end. With the comparing sampler any reference up to 1 passes, so an empty
    // shadow slot leaves everything lit.
    const VkClearDepthStencilValue one{1, 0};
    const VkImageSubresourceRange whole{VK_IMAGE_ASPECT_DEPTH_BIT, 0, 1, 0, 1};
    // This only records the clear. The image has to be in the transfer layout by then, hence the
    // change of use before it and the one to reading after it.
    vkCmdClearDepthStencilImage(record(), texture->image, VK_IMAGE_LAYOUT_TRANSFER_DST_OPTIMAL, &one, 1,
                                &whole);
    useTexture(*texture, Use::Read);
}

// The card must be idle, which ~Gpu sees to, and memory must still be open to take the blocks
// back.
void Gpu::Inside::destroyFixedObjects() {
    for (GpuTexture& texture : nothing) texture.reset();
    // All bits set is the largest 64-bit number, so no timeline value is beyond it and nothing is
    // held back. It follows the reset of the textures so that whatever they leave in the waste
    // goes too.
    emptyWaste(~std::uint64_t{0});
    for (const auto& block : staging) {
        vkDestroyBuffer(device, block->buffer, nullptr);
        memory.giveBack(block->memory);
    }
    staging.clear();
    for (const auto& [key, pipeline] : pipelines) vkDestroyPipeline(device, pipeline, nullptr);
    vkDestroyPipelineCache(device, cache, nullptr);
    // Destroying a pool also frees the command buffer allocated from it.
    for (const CommandSlot& slot : commandSlots) vkDestroyCommandPool(device, slot.pool, nullptr);
    vkDestroySemaphore(device, timeline, nullptr);
    // Vulkan ignores a null handle here, so a kind of query the card lacks needs no test of its
    // own.
    for (const QueryPool* queries : {&timestamps, &statistics, &coverages})
        vkDestroyQueryPool(device, queries->pool, nullptr);
    vkDestroyPipelineLayout(device, layout, nullptr);
    vkDestroyDescriptorSetLayout(device, slots, nullptr);
    vkDestroySampler(device, linearWrap, nullptr);
    vkDestroySampler(device, shadowCompare, nullptr);
}
