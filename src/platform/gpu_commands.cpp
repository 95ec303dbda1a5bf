// Setting and drawing. Vulkan wants passes, barriers and descriptor writes; they are made here, at the
// moment when a draw needs them.
#include <algorithm>
#include <cmath>
#include <cstring>

#include "platform/gpu_inside.h"

namespace {

// What a barrier has to know about one way of using a texture: its layout, the stages that touch
// it and how they do.
struct UseRow {
    VkImageLayout layout;
    VkPipelineStageFlags2 stages;
    VkAccessFlags2 access;
};
// A use does not record which kind of program reads the texture, so barriers cover all three.
constexpr VkPipelineStageFlags2 ShaderStages = VK_PIPELINE_STAGE_2_VERTEX_SHADER_BIT |
                                               VK_PIPELINE_STAGE_2_FRAGMENT_SHADER_BIT |
                                               VK_PIPELINE_STAGE_2_COMPUTE_SHADER_BIT;
constexpr VkPipelineStageFlags2 DepthStages =
    VK_PIPELINE_STAGE_2_EARLY_FRAGMENT_TESTS_BIT | VK_PIPELINE_STAGE_2_LATE_FRAGMENT_TESTS_BIT;
// Indexed by the number of a Use, so the rows must stand in the order of that enum. The row for
// reading includes the depth test, because a depth target may be sampled and tested in one pass
// with the same layout.
constexpr UseRow Uses[] = {
    {VK_IMAGE_LAYOUT_UNDEFINED, VK_PIPELINE_STAGE_2_NONE, 0},
    {VK_IMAGE_LAYOUT_READ_ONLY_OPTIMAL, ShaderStages | DepthStages,
     VK_ACCESS_2_SHADER_SAMPLED_READ_BIT | VK_ACCESS_2_DEPTH_STENCIL_ATTACHMENT_READ_BIT},
    {VK_IMAGE_LAYOUT_COLOR_ATTACHMENT_OPTIMAL, VK_PIPELINE_STAGE_2_COLOR_ATTACHMENT_OUTPUT_BIT,
     VK_ACCESS_2_COLOR_ATTACHMENT_READ_BIT | VK_ACCESS_2_COLOR_ATTACHMENT_WRITE_BIT},
    {VK_IMAGE_LAYOUT_DEPTH_ATTACHMENT_OPTIMAL, DepthStages,
     VK_ACCESS_2_DEPTH_STENCIL_ATTACHMENT_READ_BIT | VK_ACCESS_2_DEPTH_STENCIL_ATTACHMENT_WRITE_BIT},
    {VK_IMAGE_LAYOUT_GENERAL, VK_PIPELINE_STAGE_2_COMPUTE_SHADER_BIT, VK_ACCESS_2_SHADER_STORAGE_WRITE_BIT},
    {VK_IMAGE_LAYOUT_TRANSFER_SRC_OPTIMAL, VK_PIPELINE_STAGE_2_ALL_TRANSFER_BIT,
     VK_ACCESS_2_TRANSFER_READ_BIT},
    {VK_IMAGE_LAYOUT_TRANSFER_DST_OPTIMAL, VK_PIPELINE_STAGE_2_ALL_TRANSFER_BIT,
     VK_ACCESS_2_TRANSFER_WRITE_BIT},
};

struct DepthRow {
    VkCompareOp passes;
    bool writes;
};
// Indexed by DepthMode and in its order. The ReadOnly modes differ from the others in not writing:
// GreaterEqual and GreaterEqualReadOnly share one comparison.
constexpr DepthRow DepthModes[] = {
    {VK_COMPARE_OP_ALWAYS, false},          {VK_COMPARE_OP_LESS_OR_EQUAL, true},
    {VK_COMPARE_OP_GREATER_OR_EQUAL, true}, {VK_COMPARE_OP_GREATER_OR_EQUAL, false},
    {VK_COMPARE_OP_EQUAL, false},           {VK_COMPARE_OP_LESS, false},
};

// Uses that change nothing in the texture. Two equal ones in a row need no barrier, and there are
// no writes to make visible after them.
constexpr bool isReading(Use use) { return use == Use::Read || use == Use::CopyFrom; }

// The bit in `clears` above those of the colour targets: with two of these, bits 0 and 1 are
// colours and depth is 4.
constexpr std::uint32_t DepthClear = 1u << MaxColourTargets;

}  // namespace

// Makes the work of `before` finish, and its writes visible, ahead of that of `after`. It names no
// image, so it changes no layout; useTexture does that. The calls here come after finishPass,
// outside any pass.
void orderMemory(VkCommandBuffer commands, Step before, Step after) {
    VkMemoryBarrier2 barrier{VK_STRUCTURE_TYPE_MEMORY_BARRIER_2};
    barrier.srcStageMask = before.stages;
    barrier.srcAccessMask = before.access;
    barrier.dstStageMask = after.stages;
    barrier.dstAccessMask = after.access;
    VkDependencyInfo dependency{VK_STRUCTURE_TYPE_DEPENDENCY_INFO};
    dependency.memoryBarrierCount = 1;
    dependency.pMemoryBarriers = &barrier;
    vkCmdPipelineBarrier2(commands, &dependency);
}

// Moves a texture to a new use and remembers it in `texture.use`, from which the next barrier
// starts. A change of layout may not happen within a pass, so an open one is closed; whoever wants
// to draw must therefore do this before openPass.
void Gpu::Inside::useTexture(GpuTextureBody& texture, Use use, bool keepContent) {
    // Only repeated reading can be skipped. Repeated writing still needs the barrier, so that the
    // second write waits for the first.
    if (texture.use == use && isReading(use)) return;
    closePass();
    const UseRow &before = Uses[static_cast<int>(texture.use)], &after = Uses[static_cast<int>(use)];
    VkImageMemoryBarrier2 barrier{VK_STRUCTURE_TYPE_IMAGE_MEMORY_BARRIER_2};
    barrier.srcStageMask = before.stages;
    // After reading there is nothing to make visible; waiting for the stages is enough.
    barrier.srcAccessMask = isReading(texture.use) ? 0 : before.access;
    barrier.dstStageMask = after.stages;
    barrier.dstAccessMask = after.access;
    // An undefined old layout allows the driver to drop what the texture held. Callers pass false
    // only where the content is cleared, replaced or not there yet.
    barrier.oldLayout = keepContent ? before.layout : VK_IMAGE_LAYOUT_UNDEFINED;
    barrier.newLayout = after.layout;
    barrier.srcQueueFamilyIndex = barrier.dstQueueFamilyIndex = VK_QUEUE_FAMILY_IGNORED;
    barrier.image = texture.image;
    barrier.subresourceRange = {
        static_cast<VkImageAspectFlags>(isDepthFormat(texture.shape.format) ? VK_IMAGE_ASPECT_DEPTH_BIT
                                                                            : VK_IMAGE_ASPECT_COLOR_BIT),
        0, VK_REMAINING_MIP_LEVELS, 0, VK_REMAINING_ARRAY_LAYERS};
    VkDependencyInfo dependency{VK_STRUCTURE_TYPE_DEPENDENCY_INFO};
    dependency.imageMemoryBarrierCount = 1;
    dependency.pImageMemoryBarriers = &barrier;
    vkCmdPipelineBarrier2(record(), &dependency);
    texture.use = use;
    if (use == Use::Read) return;
    // prepareDraw looks at the textures only when some slot is marked. Without this mark a texture
    // that was written to would be sampled in the wrong layout.
    for (int slot = 0; slot < TextureSlots; ++slot) {
        if (textures[slot] == &texture) newTextures.set(slot);  // the next draw has to turn it back
    }
}

// State

void Gpu::setTargets(std::initializer_list<const GpuTexture*> colours, const GpuTexture* depth) {
    // With both ends given, std::equal also compares the lengths, so one target does not count as
    // the same as two that begin with it.
    const bool same =
        (depth ? depth->get() : nullptr) == in->depth &&
        std::equal(colours.begin(), colours.end(), in->colours.begin(), in->colours.begin() + in->colourCount,
                   [](const GpuTexture* a, const GpuTextureBody* b) { return a->get() == b; });
    // Setting the same targets again costs nothing while their pass is open. If the depth target
    // stands in a slot, the call has to go on: it is what takes the texture out of there and makes
    // it writable again.
    if (same && in->passOpen && !in->readsOwnDepth()) return;
    // Must come before the targets change, because the remembered clears belong to the old ones.
    in->finishPass();
    in->colourCount = 0;
    for (const GpuTexture* colour : colours) in->colours[in->colourCount++] = colour->get();
    in->depth = depth ? depth->get() : nullptr;
    for (int i = 0; i < in->colourCount; ++i) in->forget(in->colours[i]);
    if (in->depth) in->forget(in->depth);
    // A pipeline is made for the formats of its targets.
    in->newPipeline = true;
}

// True when the depth target has been put back into a texture slot after setTargets. openPass then
// attaches it for testing only.
bool Gpu::Inside::readsOwnDepth() const {
    return depth && std::find(textures.begin(), textures.end(), depth) != textures.end();
}

// A target is no longer read.
void Gpu::Inside::forget(const GpuTextureBody* texture) {
    for (int slot = 0; slot < TextureSlots; ++slot) {
        if (textures[slot] != texture) continue;
        textures[slot] = nullptr;
        newTextures.set(slot);
    }
}

void Gpu::clearColour(float r, float g, float b, float a, int target) {
    in->colourClear[target] = {r, g, b, a};
    // Before a pass the clear is only remembered and becomes the load operation in openPass.
    // Within a pass it has to be a command, which covers the whole target and takes its place
    // among the draws.
    if (!in->passOpen) {
        in->clears |= 1u << target;
        return;
    }
    VkClearAttachment clear{};
    clear.aspectMask = VK_IMAGE_ASPECT_COLOR_BIT;
    clear.colorAttachment = static_cast<std::uint32_t>(target);
    clear.clearValue.color = {{r, g, b, a}};
    const TextureShape& shape = in->colours[target]->shape;
    const VkClearRect all{
        {{0, 0}, {static_cast<std::uint32_t>(shape.width), static_cast<std::uint32_t>(shape.height)}}, 0, 1};
    vkCmdClearAttachments(in->record(), 1, &clear, 1, &all);
}

void Gpu::clearDepth(float value) {
    // Unlike a colour, depth is always cleared by opening a pass. Closing the current one loses
    // nothing: its colours are stored and loaded again.
    in->closePass();
    in->depthClear = value;
    in->clears |= DepthClear;
}

// Vulkan counts y downwards. A viewport that starts at its lower edge with a negative height turns
// this round: y = 0 and height = 1080 become a start at 1080 and a height of -1080.
void Gpu::setViewport(float x, float y, float width, float height) {
    // Up is up, as everywhere in the game.
    in->viewport = {x, y + height, width, -height, 0, 1};
    in->newViewport = true;
}

void Gpu::setPrograms(const GpuProgram& vertex, const GpuProgram* pixel) {
    in->vertexProgram = vertex.get();
    // This also raises newPipeline, which covers the vertex program.
    setPixelProgram(pixel);
}

void Gpu::setPixelProgram(const GpuProgram* pixel) {
    in->pixelProgram = pixel ? pixel->get() : nullptr;
    in->newPipeline = true;
}

void Gpu::setCull(CullMode mode) {
    // Culling and depth modes are set by commands in prepareDraw, so changing them needs no other
    // pipeline; blending, further down, does.
    in->cull = mode;
    in->newStates = true;
}

void Gpu::setDepth(DepthMode mode) {
    in->depthMode = mode;
    in->newStates = true;
}

void Gpu::setBlend(BlendMode mode) {
    in->blend = mode;
    in->newPipeline = true;
}

void Gpu::setTexture(int slot, const GpuTexture& texture) {
    // A texture that stayed in its slot but was used otherwise in between is marked by useTexture,
    // so returning here misses nothing.
    if (in->textures[slot] == texture.get()) return;
    in->textures[slot] = texture.get();
    in->newTextures.set(slot);
}

void Gpu::unsetTexture(int slot) {
    in->textures[slot] = nullptr;
    in->newTextures.set(slot);
}

void Gpu::setConstants(int slot, const void* data, std::size_t size) {
    const auto* bytes = static_cast<const std::byte*>(data);
    // The bytes are copied, so the caller may reuse its memory at once. They reach the card with
    // the next draw or dispatch, and only the last values set before it count.
    in->constants[slot].assign(bytes, bytes + size);
    in->newConstants.set(slot);
}

void Gpu::setVertices(const GpuBuffer& buffer) {
    // `|=` keeps an earlier mark: going to another buffer and back before a draw must not hide
    // that something is still unbound.
    in->newVertices |= in->vertices != buffer.get();
    in->vertices = buffer.get();
}

void Gpu::setIndices(const GpuBuffer& buffer, bool wide) {
    // The width of the indices is part of the binding, so the same buffer with another width is
    // bound again.
    in->newIndices |= in->indices != buffer.get() || in->wideIndices != wide;
    in->indices = buffer.get();
    in->wideIndices = wide;
}

// Makes the next draw send everything once more, as a new Vulkan command buffer knows nothing of
// the state in the last one. The values themselves stay. Marking all textures also brings the
// samplers back, see bindSlots.
void Gpu::Inside::forgetEverythingSet() {
    newTextures.set();
    newConstants.set();
    newStates = newPipeline = newVertices = newIndices = newViewport = true;
}

// Passes

void Gpu::Inside::openPass() {
    // Everything that needs a barrier comes first, then the pass begins. The calls of useTexture
    // find no open pass here and so cannot close the one being made.
    if (passOpen) return;
    std::array<VkRenderingAttachmentInfo, MaxColourTargets> attachments{};
    VkRect2D area{};
    for (int i = 0; i < colourCount; ++i) {
        const bool clear = clears >> i & 1;
        // The old content matters only if it is not cleared and the texture has been used before.
        useTexture(*colours[i], Use::Colour, !clear && colours[i]->use != Use::Nothing);
        VkRenderingAttachmentInfo& attachment = attachments[i];
        attachment.sType = VK_STRUCTURE_TYPE_RENDERING_ATTACHMENT_INFO;
        attachment.imageView = colours[i]->view;
        attachment.imageLayout = VK_IMAGE_LAYOUT_COLOR_ATTACHMENT_OPTIMAL;
        attachment.loadOp = clear ? VK_ATTACHMENT_LOAD_OP_CLEAR : VK_ATTACHMENT_LOAD_OP_LOAD;
        attachment.storeOp = VK_ATTACHMENT_STORE_OP_STORE;
        std::copy_n(colourClear[i].data(), 4, attachment.clearValue.color.float32);
        // Each target overwrites the area, and depth comes last, so all targets of a pass are
        // expected to have the same size.
        area.extent = {static_cast<std::uint32_t>(colours[i]->shape.width),
                       static_cast<std::uint32_t>(colours[i]->shape.height)};
    }
    VkRenderingAttachmentInfo depthAttachment{VK_STRUCTURE_TYPE_RENDERING_ATTACHMENT_INFO};
    if (depth) {
        const bool clear = clears & DepthClear;
        // A depth target that is also sampled stays in the reading layout, and since the pass does
        // not write it there is nothing to store.
        const bool kept = readsOwnDepth();
        useTexture(*depth, kept ? Use::Read : Use::Depth, !clear && depth->use != Use::Nothing);
        depthAttachment.imageView = depth->view;
        // Read after useTexture, which has just changed `use`: the attachment must name the layout
        // that the texture is in now.
        depthAttachment.imageLayout = Uses[static_cast<int>(depth->use)].layout;
        depthAttachment.loadOp = clear ? VK_ATTACHMENT_LOAD_OP_CLEAR : VK_ATTACHMENT_LOAD_OP_LOAD;
        depthAttachment.storeOp = kept ? VK_ATTACHMENT_STORE_OP_NONE : VK_ATTACHMENT_STORE_OP_STORE;
        depthAttachment.clearValue.depthStencil = {depthClear, 0};
        area.extent = {static_cast<std::uint32_t>(depth->shape.width),
                       static_cast<std::uint32_t>(depth->shape.height)};
    }
    // The clears are spent. A pass that is closed and opened again on the same targets loads what
    // was drawn.
    clears = 0;
    VkRenderingInfo info{VK_STRUCTURE_TYPE_RENDERING_INFO};
    info.renderArea = area;
    info.layerCount = 1;
    info.colorAttachmentCount = static_cast<std::uint32_t>(colourCount);
    info.pColorAttachments = attachments.data();
    info.pDepthAttachment = depth ? &depthAttachment : nullptr;
    const VkCommandBuffer buffer = record();
    vkCmdBeginRendering(buffer, &info);
    // Each pass starts with the whole area; drawWithin relies on this and puts it back after
    // narrowing it.
    vkCmdSetScissor(buffer, 0, 1, &area);
    passOpen = true;
}

// Does nothing when no pass is open, and leaves remembered clears waiting; finishPass is the one
// that carries them out.
void Gpu::Inside::closePass() {
    if (!passOpen) return;
    vkCmdEndRendering(record());
    passOpen = false;
}

// Clearing counts even if nothing was drawn after it.
void Gpu::Inside::finishPass() {
    if (clears) openPass();
    closePass();
}

// Draws

void Gpu::Inside::bindSlots(VkPipelineBindPoint point, const GpuTextureBody* written,
                            const GpuBufferBody* buffer) {
    // Sized for the fullest case: every constant and texture slot, two samplers and the two
    // written bindings. The entries in `writes` point into `images` and `buffers`, which therefore
    // must not move before pushDescriptors; growing vectors would break that.
    std::array<VkWriteDescriptorSet, ConstantSlots + 2 + TextureSlots + 2> writes;
    std::array<VkDescriptorImageInfo, 2 + TextureSlots + 1> images;
    std::array<VkDescriptorBufferInfo, ConstantSlots + 1> buffers;
    std::uint32_t writeCount = 0, imageCount = 0, bufferCount = 0;
    const auto write = [&](std::uint32_t binding, VkDescriptorType type) -> VkWriteDescriptorSet& {
        VkWriteDescriptorSet& entry = writes[writeCount++] = {VK_STRUCTURE_TYPE_WRITE_DESCRIPTOR_SET};
        entry.dstBinding = binding;
        entry.descriptorCount = 1;
        entry.descriptorType = type;
        return entry;
    };
    const auto writeImage = [&](std::uint32_t binding, VkDescriptorType type, VkSampler sampler,
                                VkImageView view, VkImageLayout layout) {
        images[imageCount] = {sampler, view, layout};
        write(binding, type).pImageInfo = &images[imageCount++];
    };
    // The samplers stay the same, so they are written only with a complete table, as after
    // forgetEverythingSet or around a dispatch.
    if (newTextures.all()) {
        writeImage(SamplerBinding, VK_DESCRIPTOR_TYPE_SAMPLER, linearWrap, VK_NULL_HANDLE, {});
        writeImage(SamplerBinding + 1, VK_DESCRIPTOR_TYPE_SAMPLER, shadowCompare, VK_NULL_HANDLE, {});
    }
    for (std::uint32_t slot = 0; slot < TextureSlots; ++slot) {
        if (!newTextures[slot]) continue;
        // An empty slot still needs a valid view of the kind its shaders expect, which slotKinds
        // tells. Texture slot 5 stands at binding 8 + 5 = 13.
        const GpuTextureBody* texture =
            textures[slot] ? textures[slot] : nothing[static_cast<int>(options.slotKinds[slot])].get();
        writeImage(TextureBinding + slot, VK_DESCRIPTOR_TYPE_SAMPLED_IMAGE, VK_NULL_HANDLE, texture->view,
                   VK_IMAGE_LAYOUT_READ_ONLY_OPTIMAL);
    }
    if (written) {
        writeImage(WrittenBinding, VK_DESCRIPTOR_TYPE_STORAGE_IMAGE, VK_NULL_HANDLE, written->view,
                   VK_IMAGE_LAYOUT_GENERAL);
    }
    for (std::uint32_t slot = 0; slot < ConstantSlots; ++slot) {
        // A slot that was never given constants has nothing to bind. Its mark is dropped below,
        // and setConstants raises it again.
        if (!newConstants[slot] || constants[slot].empty()) continue;
        const StagedData data = stage(constants[slot].size());
        std::memcpy(data.bytes, constants[slot].data(), constants[slot].size());
        buffers[bufferCount] = {data.buffer, data.offset, constants[slot].size()};
        write(ConstantBinding + slot, VK_DESCRIPTOR_TYPE_UNIFORM_BUFFER).pBufferInfo =
            &buffers[bufferCount++];
    }
    if (buffer) {
        buffers[bufferCount] = {buffer->buffer, 0, VK_WHOLE_SIZE};
        write(WrittenBinding + 1, VK_DESCRIPTOR_TYPE_STORAGE_BUFFER).pBufferInfo = &buffers[bufferCount++];
    }
    // Only changed bindings are pushed; the others keep what was pushed before for the same bind
    // point.
    if (writeCount) pushDescriptors(record(), point, layout, 0, writeCount, writes.data());
    newTextures.reset();
    newConstants.reset();
}

void Gpu::Inside::prepareDraw() {
    // If no slot is marked, every texture in the slots is still readable, since useTexture marks
    // those that it turns away. If one is, all are checked; those already being read return at
    // once.
    if (newTextures.any()) {
        for (GpuTextureBody* texture : textures) {
            if (texture) useTexture(*texture, Use::Read);
        }
    }
    // Has to follow the loop above, whose barriers may close the pass, and precede the draw's
    // commands.
    openPass();
    const VkCommandBuffer buffer = record();
    if (newPipeline) vkCmdBindPipeline(buffer, VK_PIPELINE_BIND_POINT_GRAPHICS, currentPipeline());
    if (newStates) {
        vkCmdSetCullMode(buffer, cull == CullMode::Back ? VK_CULL_MODE_BACK_BIT : VK_CULL_MODE_NONE);
        vkCmdSetDepthTestEnable(buffer, depthMode != DepthMode::Off);
        const DepthRow& row = DepthModes[static_cast<int>(depthMode)];
        vkCmdSetDepthWriteEnable(buffer, row.writes);
        vkCmdSetDepthCompareOp(buffer, row.passes);
    }
    if (newViewport) vkCmdSetViewport(buffer, 0, 1, &viewport);
    // Looked at only after the textures are readable, because useTexture may have marked further
    // slots on the way.
    if (newTextures.any() || newConstants.any()) {
        bindSlots(VK_PIPELINE_BIND_POINT_GRAPHICS, nullptr, nullptr);
    }
    // The mark falls only when a buffer is really bound; a draw without one leaves it for later.
    if (vertices && newVertices) {
        const VkDeviceSize offset = 0;
        vkCmdBindVertexBuffers(buffer, 0, 1, &vertices->buffer, &offset);
        newVertices = false;
    }
    if (indices && newIndices) {
        vkCmdBindIndexBuffer(buffer, indices->buffer, 0,
                             wideIndices ? VK_INDEX_TYPE_UINT32 : VK_INDEX_TYPE_UINT16);
        newIndices = false;
    }
    newPipeline = newStates = newViewport = false;
}

void Gpu::draw(std::uint32_t vertices) {
    in->prepareDraw();
    // `commands` can be used directly, because prepareDraw has called record().
    vkCmdDraw(in->commands, vertices, 1, 0, 0);
}

void Gpu::drawWithin(double left, double top, double right, double bottom, std::uint32_t vertices) {
    in->prepareDraw();
    const TextureShape& target = in->colours[0]->shape;
    const VkRect2D whole{
        {}, {static_cast<std::uint32_t>(target.width), static_cast<std::uint32_t>(target.height)}};
    // The left and upper edges are rounded down and the others up, so partly covered pixels are
    // included: from 0.25 to 0.5 of a width of 1001 gives 250 to 501. The fractions must lie
    // between 0 and 1 and in order, and a colour target must be set.
    VkRect2D part{
        {static_cast<std::int32_t>(left * target.width), static_cast<std::int32_t>(top * target.height)}, {}};
    part.extent.width = static_cast<std::uint32_t>(std::ceil(right * target.width) - part.offset.x);
    part.extent.height = static_cast<std::uint32_t>(std::ceil(bottom * target.height) - part.offset.y);
    // Set after prepareDraw, because opening a pass resets the scissor.
    vkCmdSetScissor(in->commands, 0, 1, &part);
    vkCmdDraw(in->commands, vertices, 1, 0, 0);
    // Later draws in this pass do not set a scissor themselves and would otherwise stay within the
    // part.
    vkCmdSetScissor(in->commands, 0, 1, &whole);
}

void Gpu::drawIndexed(std::uint32_t first, std::uint32_t count) {
    // Returns before prepareDraw: no pass is opened, and all marks and clears wait for the next
    // real draw.
    if (count == 0) return;
    in->prepareDraw();
    vkCmdDrawIndexed(in->commands, count, 1, first, 0, 0);
}

void Gpu::drawIndirect(const GpuBuffer& arguments, std::size_t offset) {
    in->prepareDraw();
    // The card reads one set of indexed draw arguments, `offset` bytes into the buffer. If a
    // dispatch wrote them, the barrier at its end has made them visible.
    vkCmdDrawIndexedIndirect(in->commands, arguments->buffer, offset, 1, 0);
}

void Gpu::dispatch(const GpuProgram& program, const GpuTexture* writtenTexture,
                   const GpuBuffer* writtenBuffer, std::uint32_t x, std::uint32_t y, std::uint32_t z) {
    // Compute work cannot run within a pass. Finishing, rather than just closing, carries out
    // waiting clears first, so that the program reads cleared targets.
    in->finishPass();
    if (writtenTexture) {
        // Must come before the loop over the slots, which would otherwise turn the written texture
        // back to reading. Its old content is dropped, so the program has to write every texel
        // that is read later.
        in->forget(writtenTexture->get());
        in->useTexture(**writtenTexture, Use::Written, false);
    }
    for (GpuTextureBody* texture : in->textures) {
        if (texture) in->useTexture(*texture, Use::Read);
    }
    const VkCommandBuffer commands = in->record();
    // The last frame's draws may still read the buffer.
    if (writtenBuffer)
        orderMemory(commands, {VK_PIPELINE_STAGE_2_DRAW_INDIRECT_BIT},
                    {VK_PIPELINE_STAGE_2_COMPUTE_SHADER_BIT});
    vkCmdBindPipeline(commands, VK_PIPELINE_BIND_POINT_COMPUTE, program->compute);
    // Compute has its own bind point, so nothing pushed for draws counts here and the whole table
    // is written.
    in->newTextures.set();
    in->newConstants.set();
    in->bindSlots(VK_PIPELINE_BIND_POINT_COMPUTE, writtenTexture ? writtenTexture->get() : nullptr,
                  writtenBuffer ? writtenBuffer->get() : nullptr);
    vkCmdDispatch(commands, x, y, z);
    in->newTextures.set();  // draws have a table of their own
    in->newConstants.set();
    // Covers reading as draw arguments only. Using the buffer in another way after a dispatch
    // would need further stages and accesses here.
    if (writtenBuffer)
        orderMemory(commands, {VK_PIPELINE_STAGE_2_COMPUTE_SHADER_BIT, VK_ACCESS_2_SHADER_STORAGE_WRITE_BIT},
                    {VK_PIPELINE_STAGE_2_DRAW_INDIRECT_BIT, VK_ACCESS_2_INDIRECT_COMMAND_READ_BIT});
}

void Gpu::copyScaled(const GpuTexture& from, const GpuTexture& to) {
    in->finishPass();
    in->useTexture(*from, Use::CopyFrom);
    // The copy covers the whole target, so its old content need not be kept. If either texture
    // stands in a slot, useTexture has marked it and the next draw makes it readable again.
    in->useTexture(*to, Use::CopyTo, false);
    const auto corner = [](const TextureShape& shape) { return VkOffset3D{shape.width, shape.height, 1}; };
    VkImageBlit region{};
    region.srcSubresource = region.dstSubresource = {VK_IMAGE_ASPECT_COLOR_BIT, 0, 0, 1};
    // The first corners stay at zero, so each region is the whole first mip. Where the sizes
    // differ, the linear filter does the scaling.
    region.srcOffsets[1] = corner(from->shape);
    region.dstOffsets[1] = corner(to->shape);
    vkCmdBlitImage(in->record(), from->image, VK_IMAGE_LAYOUT_TRANSFER_SRC_OPTIMAL, to->image,
                   VK_IMAGE_LAYOUT_TRANSFER_DST_OPTIMAL, 1, &region, VK_FILTER_LINEAR);
}
