// Programs and pipelines. A pipeline joins two programs with the formats they draw to; everything else that
// a draw may change is set while drawing.
#include <atomic>
#include <cstdio>
#include <mutex>
#include <thread>

#include "platform/gpu_inside.h"

namespace {

// Indexed by the value of ProgramStage, so the order must match that enum.
constexpr VkShaderStageFlagBits Stages[] = {VK_SHADER_STAGE_VERTEX_BIT, VK_SHADER_STAGE_FRAGMENT_BIT,
                                            VK_SHADER_STAGE_COMPUTE_BIT};

VkPipelineShaderStageCreateInfo stageInfo(const GpuProgramBody& program) {
    VkPipelineShaderStageCreateInfo info{VK_STRUCTURE_TYPE_PIPELINE_SHADER_STAGE_CREATE_INFO};
    info.stage = Stages[static_cast<int>(program.stage)];
    info.module = program.module;
    // Points into the program's own string, so the program must outlive the call that uses this
    // info.
    info.pName = program.entry.c_str();
    return info;
}

// Must build the same key as currentPipeline does for the same state. If the two differ, a
// prepared pipeline is not found and is compiled again while drawing.
PipelineKey keyOf(const PipelineRecipe& recipe) {
    PipelineKey key;
    key.vertex = (*recipe.vertex)->id;
    // 0 stands for no pixel program. Ids come from a counter raised before use, and unlike
    // addresses they do not come back after a program is deleted.
    key.pixel = recipe.pixel ? (*recipe.pixel)->id : 0;
    key.colourCount = static_cast<std::uint8_t>(recipe.colourCount);
    for (int i = 0; i < recipe.colourCount; ++i)
        key.colours[i] = static_cast<std::uint8_t>(recipe.colours[i]);
    // Stored one higher, so that 0 can mean no depth target while the format with value 0 stays
    // distinct. compile() takes the one off again.
    key.depth = recipe.depth ? static_cast<std::uint8_t>(recipe.depthFormat) + 1 : 0;
    key.blend = static_cast<std::uint8_t>(recipe.blend);
    return key;
}

// Programs that read meshes take MeshVertex records: position, normal, colour, material.
VkPipelineVertexInputStateCreateInfo vertexInput(bool readsMesh) {
    // Static, because the returned struct keeps pointers to these tables. The record is 32 bytes:
    // 12 for position, 12 for normal, 4 for colour and 4 for material, hence the offsets 0, 12, 24
    // and 28.
    static constexpr VkVertexInputBindingDescription record{0, 32, VK_VERTEX_INPUT_RATE_VERTEX};
    static constexpr VkVertexInputAttributeDescription fields[] = {{0, 0, VK_FORMAT_R32G32B32_SFLOAT, 0},
                                                                   {1, 0, VK_FORMAT_R32G32B32_SFLOAT, 12},
                                                                   {2, 0, VK_FORMAT_R32_UINT, 24},
                                                                   {3, 0, VK_FORMAT_R32_SFLOAT, 28}};
    VkPipelineVertexInputStateCreateInfo input{VK_STRUCTURE_TYPE_PIPELINE_VERTEX_INPUT_STATE_CREATE_INFO};
    // With no bindings, the program gets no vertex data and has to work out its vertices itself.
    if (!readsMesh) return input;
    input.vertexBindingDescriptionCount = 1;
    input.pVertexBindingDescriptions = &record;
    input.vertexAttributeDescriptionCount = static_cast<std::uint32_t>(std::size(fields));
    input.pVertexAttributeDescriptions = fields;
    return input;
}

// The target's own alpha stays.
VkPipelineColorBlendAttachmentState colourMix(bool blend, bool writes) {
    VkPipelineColorBlendAttachmentState mix{};
    mix.blendEnable = blend;
    // With a source alpha of 0.25, the result is a quarter of the new colour and three quarters of
    // the old. The alpha factors of zero and one keep the old alpha. With blending off, the
    // factors have no effect.
    mix.srcColorBlendFactor = VK_BLEND_FACTOR_SRC_ALPHA;
    mix.dstColorBlendFactor = VK_BLEND_FACTOR_ONE_MINUS_SRC_ALPHA;
    mix.srcAlphaBlendFactor = VK_BLEND_FACTOR_ZERO;
    mix.dstAlphaBlendFactor = VK_BLEND_FACTOR_ONE;
    // 0xF writes red, green, blue and alpha. Without a pixel program there is no defined colour to
    // write, so the mask shuts out all four.
    mix.colorWriteMask = writes ? 0xF : 0;
    return mix;
}

}  // namespace

GpuProgram Gpu::createProgram(ProgramStage stage, std::span<const std::uint8_t> code, const char* entry,
                              bool readsMesh) {
    GpuProgram program(new GpuProgramBody{in.get(), stage, entry, readsMesh, ++in->programCount});
    VkShaderModuleCreateInfo info{VK_STRUCTURE_TYPE_SHADER_MODULE_CREATE_INFO};
    info.codeSize = code.size();
    // Vulkan reads the code as 32-bit words, so the bytes must be aligned to 4 and their count a
    // multiple of 4.
    info.pCode = reinterpret_cast<const std::uint32_t*>(code.data());
    checkVulkan(vkCreateShaderModule(in->device, &info, nullptr, &program->module));
    // A compute pipeline depends on no target formats, so it can be made at once. Vertex and pixel
    // programs wait for compile(), which knows what they are joined with.
    if (stage == ProgramStage::Compute) {
        VkComputePipelineCreateInfo pipeline{VK_STRUCTURE_TYPE_COMPUTE_PIPELINE_CREATE_INFO};
        pipeline.stage = stageInfo(*program);
        pipeline.layout = in->layout;
        checkVulkan(
            vkCreateComputePipelines(in->device, in->cache, 1, &pipeline, nullptr, &program->compute));
    }
    return program;
}

void GpuRelease::operator()(GpuProgramBody* program) const {
    Gpu::Inside* gpu = program->gpu;
    // The current state must not keep a pointer to the deleted body, since currentPipeline reads
    // the programs' ids through it.
    if (gpu->vertexProgram == program) gpu->vertexProgram = nullptr;
    if (gpu->pixelProgram == program) gpu->pixelProgram = nullptr;
    gpu->discard([gpu, module = program->module, compute = program->compute] {
        // For vertex and pixel programs this handle is null, which Vulkan ignores.
        vkDestroyPipeline(gpu->device, compute, nullptr);
        vkDestroyShaderModule(gpu->device, module, nullptr);
    });
    delete program;
}

// Works from its arguments and reads just the device, cache and layout, which is why
// preparePipelines may run it on several threads at once. Vulkan itself guards the shared cache.
VkPipeline Gpu::Inside::compile(const PipelineKey& key, const GpuProgramBody& vertex,
                                const GpuProgramBody* pixel) {
    std::array<VkPipelineShaderStageCreateInfo, 2> stages{stageInfo(vertex)};
    if (pixel) stages[1] = stageInfo(*pixel);
    const VkPipelineVertexInputStateCreateInfo input = vertexInput(vertex.readsMesh);
    VkPipelineInputAssemblyStateCreateInfo triangles{
        VK_STRUCTURE_TYPE_PIPELINE_INPUT_ASSEMBLY_STATE_CREATE_INFO};
    triangles.topology = VK_PRIMITIVE_TOPOLOGY_TRIANGLE_LIST;
    VkPipelineViewportStateCreateInfo viewport{VK_STRUCTURE_TYPE_PIPELINE_VIEWPORT_STATE_CREATE_INFO};
    // The counts are fixed here, but the rectangles have no pointers, as both are dynamic and come
    // with the draw.
    viewport.viewportCount = viewport.scissorCount = 1;
    VkPipelineRasterizationStateCreateInfo raster{VK_STRUCTURE_TYPE_PIPELINE_RASTERIZATION_STATE_CREATE_INFO};
    raster.frontFace = VK_FRONT_FACE_CLOCKWISE;
    raster.lineWidth = 1;
    VkPipelineMultisampleStateCreateInfo samples{VK_STRUCTURE_TYPE_PIPELINE_MULTISAMPLE_STATE_CREATE_INFO};
    samples.rasterizationSamples = VK_SAMPLE_COUNT_1_BIT;
    // Left at zero, since depth test, write and comparison are dynamic. That also keeps the
    // stencil test off.
    VkPipelineDepthStencilStateCreateInfo depthState{
        VK_STRUCTURE_TYPE_PIPELINE_DEPTH_STENCIL_STATE_CREATE_INFO};

    const auto mix = colourMix(key.blend == static_cast<std::uint8_t>(BlendMode::Alpha), pixel != nullptr);
    // The targets share one blend state, so a single blend value in the key is enough.
    const std::array<VkPipelineColorBlendAttachmentState, MaxColourTargets> mixes{mix, mix};
    VkPipelineColorBlendStateCreateInfo blending{VK_STRUCTURE_TYPE_PIPELINE_COLOR_BLEND_STATE_CREATE_INFO};
    blending.attachmentCount = key.colourCount;
    blending.pAttachments = mixes.data();

    // What stands in this list is not part of PipelineKey, and a draw must set each of these
    // states before it uses the pipeline. To fix one here instead, it would have to join the key.
    constexpr std::array changing{VK_DYNAMIC_STATE_VIEWPORT,           VK_DYNAMIC_STATE_SCISSOR,
                                  VK_DYNAMIC_STATE_CULL_MODE,          VK_DYNAMIC_STATE_DEPTH_TEST_ENABLE,
                                  VK_DYNAMIC_STATE_DEPTH_WRITE_ENABLE, VK_DYNAMIC_STATE_DEPTH_COMPARE_OP};
    VkPipelineDynamicStateCreateInfo dynamic{VK_STRUCTURE_TYPE_PIPELINE_DYNAMIC_STATE_CREATE_INFO};
    dynamic.dynamicStateCount = static_cast<std::uint32_t>(changing.size());
    dynamic.pDynamicStates = changing.data();

    std::array<VkFormat, MaxColourTargets> formats{};
    for (int i = 0; i < key.colourCount; ++i) {
        formats[i] = vulkanFormat(static_cast<GpuFormat>(key.colours[i]));
    }
    // Dynamic rendering: the formats chained to the info take the place of a render pass object,
    // and must match the targets of the pass in which the pipeline draws.
    VkPipelineRenderingCreateInfo targets{VK_STRUCTURE_TYPE_PIPELINE_RENDERING_CREATE_INFO};
    targets.colorAttachmentCount = key.colourCount;
    targets.pColorAttachmentFormats = formats.data();
    // Without a depth target the format stays at zero, VK_FORMAT_UNDEFINED, which means none.
    if (key.depth) targets.depthAttachmentFormat = vulkanFormat(static_cast<GpuFormat>(key.depth - 1));

    VkGraphicsPipelineCreateInfo info{VK_STRUCTURE_TYPE_GRAPHICS_PIPELINE_CREATE_INFO, &targets};
    info.stageCount = pixel ? 2 : 1;
    info.pStages = stages.data();
    info.pVertexInputState = &input;
    info.pInputAssemblyState = &triangles;
    info.pViewportState = &viewport;
    info.pRasterizationState = &raster;
    info.pMultisampleState = &samples;
    info.pDepthStencilState = &depthState;
    info.pColorBlendState = &blending;
    info.pDynamicState = &dynamic;
    info.layout = layout;
    VkPipeline pipeline = VK_NULL_HANDLE;
    checkVulkan(vkCreateGraphicsPipelines(device, cache, 1, &info, nullptr, &pipeline));
    return pipeline;
}

// First adds an empty entry for each new key on this thread, then fills the entries on several.
// The map does not change its structure during the second step, so the threads can search it
// without a lock.
void Gpu::preparePipelines(std::span<const PipelineRecipe> recipes) {
    std::vector<const PipelineRecipe*> missing;
    for (const PipelineRecipe& recipe : recipes) {
        // The second value is true only for a key that was not there yet, so known recipes and
        // repeats in the list are skipped.
        if (in->pipelines.try_emplace(keyOf(recipe)).second) missing.push_back(&recipe);
    }
    std::atomic<std::size_t> next = 0;
    std::exception_ptr failure;
    std::mutex mutex;
    const auto work = [&] {
        // The atomic counter gives each index to one thread. A thread stops when it draws a number
        // past the end.
        for (std::size_t i; (i = next++) < missing.size();) {
            const PipelineRecipe& recipe = *missing[i];
            // An exception that left a thread's function would end the program, so it is carried
            // over to the caller. If several fail, the last one stored is kept. A failed entry
            // stays null, and currentPipeline tries it again at a draw.
            try {
                const PipelineKey key = keyOf(recipe);
                // The entry exists already: no two threads write the same one, and none moves.
                in->pipelines.find(key)->second =
                    in->compile(key, **recipe.vertex, recipe.pixel ? recipe.pixel->get() : nullptr);
            } catch (...) {
                const std::lock_guard lock(mutex);
                failure = std::current_exception();
            }
        }
    };
    std::vector<std::jthread> helpers;
    // The calling thread works too: 10 pipelines on 8 hardware threads start 7 helpers. If the
    // number of hardware threads is unknown it is 0, no helper starts, and the caller does
    // everything.
    const std::size_t threads = std::min<std::size_t>(missing.size(), std::thread::hardware_concurrency());
    for (std::size_t i = 1; i < threads; ++i) helpers.emplace_back(work);
    work();
    // Destroying a jthread joins it. This must come before failure is read, as a helper could
    // still be writing it.
    helpers.clear();
    if (failure) std::rethrow_exception(failure);
}

std::uint32_t Gpu::latePipelines() const { return in->late; }

VkPipeline Gpu::Inside::currentPipeline() {
    PipelineKey key;
    // A vertex program must be set by now; a pixel program may be missing.
    key.vertex = vertexProgram->id;
    key.pixel = pixelProgram ? pixelProgram->id : 0;
    key.colourCount = static_cast<std::uint8_t>(colourCount);
    for (int i = 0; i < colourCount; ++i)
        key.colours[i] = static_cast<std::uint8_t>(colours[i]->shape.format);
    key.depth = depth ? static_cast<std::uint8_t>(depth->shape.format) + 1 : 0;
    key.blend = static_cast<std::uint8_t>(blend);
    // The index operator adds a null entry for an unknown key, and the reference lets the result
    // be stored in place. If compile() throws, the null stays and the next draw tries again.
    VkPipeline& pipeline = pipelines[key];
    if (!pipeline) {
        pipeline = compile(key, *vertexProgram, pixelProgram);
        // Counts pipelines that had to be built during drawing because preparePipelines had not
        // made them.
        ++late;
    }
    return pipeline;
}

// The driver checks that the kept data fits it, and starts empty when it does not.
void Gpu::Inside::openCache() {
    std::vector<char> data;
    // With no path or no readable file, data stays empty and the cache simply starts with nothing
    // in it.
    if (std::FILE* file = options.cachePath.empty() ? nullptr : std::fopen(options.cachePath.c_str(), "rb")) {
        char part[65536];
        while (const std::size_t size = std::fread(part, 1, sizeof part, file)) {
            data.insert(data.end(), part, part + size);
        }
        std::fclose(file);
    }
    VkPipelineCacheCreateInfo info{VK_STRUCTURE_TYPE_PIPELINE_CACHE_CREATE_INFO};
    info.initialDataSize = data.size();
    info.pInitialData = data.data();
    checkVulkan(vkCreatePipelineCache(device, &info, nullptr, &cache));
}

void Gpu::Inside::saveCache() {
    // After an error recorded in lost, the device is not asked for its data any more.
    if (!cache || options.cachePath.empty() || lost != VK_SUCCESS) return;
    std::size_t size = 0;
    // The first call asks for the size alone, the second fetches the data. If the cache grew in
    // between, the second does not return success and nothing is written.
    if (vkGetPipelineCacheData(device, cache, &size, nullptr) != VK_SUCCESS || size == 0) return;
    std::string data(size, '\0');
    if (vkGetPipelineCacheData(device, cache, &size, data.data()) != VK_SUCCESS) return;
    // Takes size and not the string's length, because the second call sets it to the bytes really
    // written.
    replaceFile(options.cachePath, {data.data(), size});  // a failure only costs time at the next start
}
