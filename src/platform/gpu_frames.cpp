// Sending work to the card, waiting for it, and showing pictures in the window.
#include <SDL2/SDL_vulkan.h>

#include <algorithm>
#include <stdexcept>

#include "platform/gpu_inside.h"

// Records work, hands it to the card under rising numbers and brings pictures into an SDL window
// through a Vulkan swapchain. `work` is the number of the submission being recorded; submit() has
// the card signal it on the timeline semaphore, and waiting or polling compares against that
// counter. The first record() after a submission waits for the work that last used the slot,
// empties the waste and starts the buffer afresh; later calls return the same buffer. present()
// renews the chain if needed, acquires an image, draws the picture into it, submits and queues it.
VkCommandBuffer Gpu::Inside::record() {
    if (commands) return commands;
    CommandSlot& slot = commandSlots[work % CommandSlots];
    waitFor(slot.work, 1e9);
    emptyWaste(finishedWork());
    checkVulkan(vkResetCommandPool(device, slot.pool, 0));
    VkCommandBufferBeginInfo info{VK_STRUCTURE_TYPE_COMMAND_BUFFER_BEGIN_INFO};
    info.flags = VK_COMMAND_BUFFER_USAGE_ONE_TIME_SUBMIT_BIT;
    checkVulkan(vkBeginCommandBuffer(slot.commands, &info));
    slot.work = work;
    commands = slot.commands;
    forgetEverythingSet();
    return commands;
}

// Notes a lost device before passing the result on, so that `lost` is set even if checkVulkan
// leaves by an exception.
void Gpu::Inside::check(VkResult result) {
    if (result == VK_ERROR_DEVICE_LOST) lost = result;
    checkVulkan(result);
}

// The timeline holds the number of the latest submission the card has completed, so everything up
// to it is done too.
std::uint64_t Gpu::Inside::finishedWork() {
    std::uint64_t number = 0;
    check(vkGetSemaphoreCounterValue(device, timeline, &number));
    return number;
}

// Closes the buffer, queues it and returns its number; `work` then names the next one. Both
// semaphores may be null, as for work that does not touch the window.
std::uint64_t Gpu::Inside::submit(VkSemaphore free, VkSemaphore drawn) {
    finishPass();
    // record() rather than `commands`, so that a submission with nothing in it still has a buffer
    // to end and still gets a number.
    checkVulkan(vkEndCommandBuffer(record()));

    VkCommandBufferSubmitInfo buffer{VK_STRUCTURE_TYPE_COMMAND_BUFFER_SUBMIT_INFO};
    buffer.commandBuffer = commands;
    VkSemaphoreSubmitInfo wait{VK_STRUCTURE_TYPE_SEMAPHORE_SUBMIT_INFO};
    wait.semaphore = free;
    // Only copies touch the window's image, so earlier stages may run before it is free. The first
    // changeLayout() on the image starts from this same stage and thereby waits for the semaphore
    // too.
    wait.stageMask = VK_PIPELINE_STAGE_2_ALL_TRANSFER_BIT;
    std::array<VkSemaphoreSubmitInfo, 2> signals{};
    signals[0] = {VK_STRUCTURE_TYPE_SEMAPHORE_SUBMIT_INFO, nullptr, timeline, work,
                  VK_PIPELINE_STAGE_2_ALL_COMMANDS_BIT,    0};
    signals[1] = {VK_STRUCTURE_TYPE_SEMAPHORE_SUBMIT_INFO, nullptr, drawn, 0,
                  VK_PIPELINE_STAGE_2_ALL_COMMANDS_BIT,    0};
    VkSubmitInfo2 info{VK_STRUCTURE_TYPE_SUBMIT_INFO_2};
    info.commandBufferInfoCount = 1;
    info.pCommandBufferInfos = &buffer;
    // The counts keep null handles from Vulkan: without `free` the wait entry is ignored, and
    // without `drawn` only the timeline is signalled.
    info.waitSemaphoreInfoCount = free ? 1 : 0;
    info.pWaitSemaphoreInfos = &wait;
    info.signalSemaphoreInfoCount = drawn ? 2 : 1;
    info.pSignalSemaphoreInfos = signals.data();
    check(vkQueueSubmit2(queue, 1, &info, VK_NULL_HANDLE));
    // Makes the next record() take the other slot and begin a new buffer.
    commands = VK_NULL_HANDLE;
    stagedBytes = 0;
    if (!validationError.empty()) throw std::runtime_error("Graphics call refused: " + validationError);
    return work++;
}

// Returns false when the time runs out first. Numbers start at 1, so 0 stands for no work and is
// done at once. The 1e9 seconds record() passes become 1e18 nanoseconds, which still fits in 64
// bits.
bool Gpu::Inside::waitFor(std::uint64_t number, double seconds) {
    if (number == 0) return true;
    VkSemaphoreWaitInfo info{VK_STRUCTURE_TYPE_SEMAPHORE_WAIT_INFO};
    info.semaphoreCount = 1;
    info.pSemaphores = &timeline;
    info.pValues = &number;
    const VkResult result = vkWaitSemaphores(device, &info, static_cast<std::uint64_t>(seconds * 1e9));
    check(result);
    return result == VK_SUCCESS;
}

std::uint64_t Gpu::submit() { return in->submit(VK_NULL_HANDLE, VK_NULL_HANDLE); }
bool Gpu::finished(std::uint64_t work) { return in->finishedWork() >= work; }
bool Gpu::waitFor(std::uint64_t work, double seconds) { return in->waitFor(work, seconds); }
// Leaves at most one submission unfinished: with 5 being recorded it waits for 3, so only 4 may
// still run. Before the second submission there is nothing to wait for, and it returns true at
// once.
bool Gpu::waitForQueue(double seconds) { return in->waitFor(in->work < 2 ? 0 : in->work - 2, seconds); }

// The window

void Gpu::Inside::openSurface() {
    if (!SDL_Vulkan_CreateSurface(static_cast<SDL_Window*>(options.window), instance, &window->surface)) {
        throw std::runtime_error(SDL_GetError());
    }
}

static bool isGone(VkResult result) {
    return result == VK_ERROR_OUT_OF_DATE_KHR || result == VK_ERROR_SURFACE_LOST_KHR;
}

// A changed size needs only a new chain on the same surface. A lost surface takes its chain with
// it, and both are replaced; this branch does not call createChain(), so the two methods cannot
// call each other endlessly.
void Gpu::Inside::renewWindow(VkResult reason) {
    if (reason != VK_ERROR_SURFACE_LOST_KHR) return createChain();
    // The next picture makes the chain.
    vkDeviceWaitIdle(device);
    // The chain goes before its surface, as Vulkan demands, and its handle is cleared so that
    // present() sees there is none.
    vkDestroySwapchainKHR(device, window->chain, nullptr);
    window->chain = VK_NULL_HANDLE;
    vkDestroySurfaceKHR(instance, window->surface, nullptr);
    openSurface();
}

// Needs the surface to be open already. The `drawn` semaphores are left to createChain(), which
// learns how many images there are.
void Gpu::Inside::openWindow() {
    VkSemaphoreCreateInfo info{VK_STRUCTURE_TYPE_SEMAPHORE_CREATE_INFO};
    for (VkSemaphore& free : window->free) checkVulkan(vkCreateSemaphore(device, &info, nullptr, &free));
    createChain();
}

VkExtent2D Gpu::Inside::windowSize() const {
    int width = 0, height = 0;
    SDL_Vulkan_GetDrawableSize(static_cast<SDL_Window*>(options.window), &width, &height);
    return {static_cast<std::uint32_t>(width), static_cast<std::uint32_t>(height)};
}

// Eight bits a colour, or ten where the desktop has nothing else.
static VkSurfaceFormatKHR plainFormat(VkPhysicalDevice card, VkSurfaceKHR surface) {
    std::uint32_t count = 0;
    vkGetPhysicalDeviceSurfaceFormatsKHR(card, surface, &count, nullptr);
    std::vector<VkSurfaceFormatKHR> formats(count);
    vkGetPhysicalDeviceSurfaceFormatsKHR(card, surface, &count, formats.data());
    // The order of this list decides, not the order in which the driver names its formats: eight
    // bits win over ten even when the driver lists ten first.
    for (const VkFormat wanted : {VK_FORMAT_B8G8R8A8_UNORM, VK_FORMAT_R8G8B8A8_UNORM,
                                  VK_FORMAT_A2R10G10B10_UNORM_PACK32, VK_FORMAT_A2B10G10R10_UNORM_PACK32}) {
        const auto plain =
            std::find_if(formats.begin(), formats.end(), [&](const VkSurfaceFormatKHR& format) {
                return format.format == wanted && format.colorSpace == VK_COLOR_SPACE_SRGB_NONLINEAR_KHR;
            });
        if (plain != formats.end()) return *plain;
    }
    throw std::runtime_error(formats.empty() ? "The screen is gone." : "Display queue unavailable.");
}

// Some desktops leave the size to the picture: then it is that of the window.
static VkExtent2D shownSize(const VkSurfaceCapabilitiesKHR& limits, VkExtent2D window) {
    return limits.currentExtent.width == ~0u ? window : limits.currentExtent;
}

// Leaves the chain empty while the window has no size.
void Gpu::Inside::createChain() {
    Presentation& shown = *window;
    shown.pace.forgetPicture();
    VkSurfaceCapabilitiesKHR limits;
    const VkResult known = vkGetPhysicalDeviceSurfaceCapabilitiesKHR(devices[chosen], shown.surface, &limits);
    if (known == VK_ERROR_SURFACE_LOST_KHR) return renewWindow(known);
    checkVulkan(known);
    // Kept apart from `size`, which may come from the driver. present() compares like with like
    // and does not rebuild the chain for each picture when the two differ.
    shown.madeFor = windowSize();
    const VkExtent2D size = shownSize(limits, shown.madeFor);
    const VkSurfaceFormatKHR plain = plainFormat(devices[chosen], shown.surface);

    // The card may still be copying into the old images, which are destroyed below.
    vkDeviceWaitIdle(device);
    const VkSwapchainKHR old = shown.chain;
    shown.chain = VK_NULL_HANDLE;
    if (size.width > 0 && size.height > 0) {
        VkSwapchainCreateInfoKHR info{VK_STRUCTURE_TYPE_SWAPCHAIN_CREATE_INFO_KHR};
        info.surface = shown.surface;
        // Each image more than needed shows keys and mouse a refresh later.
        info.minImageCount =
            std::min(std::max(limits.minImageCount, 3u), limits.maxImageCount ? limits.maxImageCount : ~0u);
        info.imageFormat = plain.format;
        info.imageColorSpace = plain.colorSpace;
        info.imageExtent = size;
        info.imageArrayLayers = 1;
        // The images are only cleared, copied or blitted into, never drawn on in a pass.
        info.imageUsage = VK_IMAGE_USAGE_TRANSFER_DST_BIT;
        info.preTransform = limits.currentTransform;
        info.compositeAlpha = limits.supportedCompositeAlpha & VK_COMPOSITE_ALPHA_OPAQUE_BIT_KHR
                                  ? VK_COMPOSITE_ALPHA_OPAQUE_BIT_KHR
                                  : VK_COMPOSITE_ALPHA_INHERIT_BIT_KHR;
        // The one mode every Vulkan driver with a swapchain must offer; it shows pictures in
        // order, at a refresh.
        info.presentMode = VK_PRESENT_MODE_FIFO_KHR;
        info.clipped = VK_TRUE;
        info.oldSwapchain = old;
        checkVulkan(vkCreateSwapchainKHR(device, &info, nullptr, &shown.chain));
    }
    // Destroyed only now because the new chain was made with it as its predecessor. Without a size
    // it goes as well, and no chain remains.
    if (old) vkDestroySwapchainKHR(device, old, nullptr);
    shown.size = size;
    shown.format = plain.format;
    shown.images.clear();
    if (shown.chain) {
        std::uint32_t count = 0;
        vkGetSwapchainImagesKHR(device, shown.chain, &count, nullptr);
        shown.images.resize(count);
        vkGetSwapchainImagesKHR(device, shown.chain, &count, shown.images.data());
    }
    // The list only grows: going from 4 images to 3 keeps the fourth semaphore for a later chain,
    // and closeWindow() destroys them all.
    while (shown.drawn.size() < shown.images.size()) {
        VkSemaphoreCreateInfo info{VK_STRUCTURE_TYPE_SEMAPHORE_CREATE_INFO};
        checkVulkan(vkCreateSemaphore(device, &info, nullptr, &shown.drawn.emplace_back()));
    }
}

// Does nothing without a window. The card must be done with the semaphores and the chain
// beforehand, since nothing here waits for it.
void Gpu::Inside::closeWindow() {
    if (!window) return;
    for (VkSemaphore semaphore : window->drawn) vkDestroySemaphore(device, semaphore, nullptr);
    for (VkSemaphore semaphore : window->free) vkDestroySemaphore(device, semaphore, nullptr);
    vkDestroySwapchainKHR(device, window->chain, nullptr);
}

namespace {

// The middle of the window, as large as the picture gets without being squeezed; a hundredth is not seen.
VkRect2D placeInWindow(const TextureShape& picture, VkExtent2D window) {
    const double shape = static_cast<double>(picture.width) / picture.height;
    // The width that would go with the full height, and the height that would go with the full
    // width. A 1000x500 picture in a 1000x800 window gives 1600 and 500: only the height shrinks,
    // and the picture starts 150 rows down.
    const double width = shape * window.height, height = window.width / shape;
    VkRect2D place{{}, window};
    // Within a hundredth the picture fills the window and is stretched a little: 1000x500 in
    // 1000x505 covers all 505 rows, since 500 is not below 499.95.
    if (width < 0.99 * window.width) place.extent.width = static_cast<std::uint32_t>(width);
    if (height < 0.99 * window.height) place.extent.height = static_cast<std::uint32_t>(height);
    place.offset.x = static_cast<std::int32_t>(window.width - place.extent.width) / 2;
    place.offset.y = static_cast<std::int32_t>(window.height - place.extent.height) / 2;
    return place;
}

// After the copies so far, before those that follow.
void changeLayout(VkCommandBuffer commands, VkImage image, VkImageLayout from, VkImageLayout to) {
    VkImageMemoryBarrier2 barrier{VK_STRUCTURE_TYPE_IMAGE_MEMORY_BARRIER_2};
    // Copies, blits and clears all count as transfers here, so one barrier serves between any two
    // of them.
    barrier.srcStageMask = barrier.dstStageMask = VK_PIPELINE_STAGE_2_ALL_TRANSFER_BIT;
    barrier.srcAccessMask = barrier.dstAccessMask = VK_ACCESS_2_TRANSFER_WRITE_BIT;
    barrier.oldLayout = from;
    barrier.newLayout = to;
    barrier.srcQueueFamilyIndex = barrier.dstQueueFamilyIndex = VK_QUEUE_FAMILY_IGNORED;
    barrier.image = image;
    barrier.subresourceRange = {VK_IMAGE_ASPECT_COLOR_BIT, 0, 1, 0, 1};
    VkDependencyInfo dependency{VK_STRUCTURE_TYPE_DEPENDENCY_INFO};
    dependency.imageMemoryBarrierCount = 1;
    dependency.pImageMemoryBarriers = &barrier;
    vkCmdPipelineBarrier2(commands, &dependency);
}

}  // namespace

// Scaled to the window, whatever size that has; black where the window has another shape.
void Gpu::Inside::drawIntoWindow(GpuTextureBody& picture, std::uint32_t image) {
    constexpr VkImageLayout target = VK_IMAGE_LAYOUT_TRANSFER_DST_OPTIMAL;
    // Copy commands are not allowed inside a render pass. This and the change of use come before
    // the image is touched.
    finishPass();
    useTexture(picture, Use::CopyFrom);
    const VkCommandBuffer commands = record();
    const VkImage shown = window->images[image];
    const auto [offset, extent] = placeInWindow(picture.shape, window->size);
    // From UNDEFINED, whatever the image held may be thrown away; the picture and the black around
    // it replace it.
    changeLayout(commands, shown, VK_IMAGE_LAYOUT_UNDEFINED, target);
    if (offset.x > 0 || offset.y > 0) {
        const VkClearColorValue black{{0, 0, 0, 1}};
        const VkImageSubresourceRange whole{VK_IMAGE_ASPECT_COLOR_BIT, 0, 1, 0, 1};
        vkCmdClearColorImage(commands, shown, target, &black, 1, &whole);
        // The layout stays the same; this only holds the copy back until the clear is done, which
        // could otherwise wipe out the picture.
        changeLayout(commands, shown, target, target);
    }
    VkImageBlit region{};
    region.srcSubresource = region.dstSubresource = {VK_IMAGE_ASPECT_COLOR_BIT, 0, 0, 1};
    region.srcOffsets[1] = {picture.shape.width, picture.shape.height, 1};
    region.dstOffsets[0] = {offset.x, offset.y, 0};
    region.dstOffsets[1] = {offset.x + static_cast<std::int32_t>(extent.width),
                            offset.y + static_cast<std::int32_t>(extent.height), 1};
    const VkExtent3D own{static_cast<std::uint32_t>(picture.shape.width),
                         static_cast<std::uint32_t>(picture.shape.height), 1};
    // A copy can neither scale nor change the order of the colours, so size and format must both
    // match; the blit does either.
    if (own.width == extent.width && own.height == extent.height &&
        window->format == vulkanFormat(picture.shape.format)) {  // a processor copies faster than it scales
        const VkImageCopy copy{region.srcSubresource, {}, region.dstSubresource, region.dstOffsets[0], own};
        vkCmdCopyImage(commands, picture.image, VK_IMAGE_LAYOUT_TRANSFER_SRC_OPTIMAL, shown, target, 1,
                       &copy);
    } else {
        vkCmdBlitImage(commands, picture.image, VK_IMAGE_LAYOUT_TRANSFER_SRC_OPTIMAL, shown, target, 1,
                       &region, VK_FILTER_LINEAR);
    }
    changeLayout(commands, shown, target, VK_IMAGE_LAYOUT_PRESENT_SRC_KHR);
}

// Works out the size a chain would get now, by the same rule as createChain(), without needing or
// making a chain.
bool Gpu::windowHas(int width, int height) const {
    VkSurfaceCapabilitiesKHR limits{};
    vkGetPhysicalDeviceSurfaceCapabilitiesKHR(in->devices[in->chosen], in->window->surface, &limits);
    const VkExtent2D size = shownSize(limits, in->windowSize());
    return static_cast<int>(size.width) == width && static_cast<int>(size.height) == height;
}

PresentResult Gpu::present(const GpuTexture& picture, int interval, int refreshHz) {
    Presentation& shown = *in->window;
    // What was recorded so far is submitted even when no picture appears, so the work goes on and
    // its number moves forward.
    const auto notShown = [&] {
        submit();
        return PresentResult::NotShown;
    };
    // Not every driver says that the window has grown or shrunk: it then shows a corner of the picture.
    const VkExtent2D size = in->windowSize();
    const bool resized = size.width != shown.madeFor.width || size.height != shown.madeFor.height;
    if (!shown.chain || resized) in->createChain();
    // Still none when the window has no size or its surface was just replaced.
    if (!shown.chain) return notShown();

    // A processor that draws need not idle while the window is asked for its next picture.
    if (adapter().software) submit();
    // Comes round again after three acquired images. By then record() has waited for the
    // submission that used it, as no more than two are on their way.
    const VkSemaphore free = shown.free[shown.nextFree];
    std::uint32_t index = 0;
    constexpr double patience = 0.1;  // a covered window may never get an image
    if (!shown.pace.lastPictureTaken(patience)) return notShown();
    VkResult result = vkAcquireNextImageKHR(
        in->device, shown.chain, static_cast<std::uint64_t>(patience * 1e9), free, VK_NULL_HANDLE, &index);
    if (isGone(result)) {
        in->renewWindow(result);
        return notShown();
    }
    if (result == VK_TIMEOUT || result == VK_NOT_READY) return notShown();
    in->check(result);
    // Only after an image was acquired: a timeout leaves the semaphore unsignalled, so the next
    // try may use the same one.
    shown.nextFree = (shown.nextFree + 1) % AcquireSlots;

    in->drawIntoWindow(*picture, index);
    in->submit(free, shown.drawn[index]);

    // The driver keeps an interval of 1; a longer one is kept here.
    if (interval > 1) {
        // Half a refresh early, so that the driver's own wait picks the right one: interval 2 at
        // 60 Hz is due after 1.5 / 60 = 25 ms and shows at the second refresh, near 33 ms. The
        // card draws meanwhile, as the work is already submitted.
        const double due = shown.lastShown + (interval - 0.5) / refreshHz;
        // A time already past gives no pause, and 0.2 seconds is the longest, however low the
        // refresh rate.
        pauseSeconds(std::clamp(due - nowSeconds(), 0.0, 0.2));
    }
    VkPresentInfoKHR info{VK_STRUCTURE_TYPE_PRESENT_INFO_KHR};
    info.waitSemaphoreCount = 1;
    info.pWaitSemaphores = &shown.drawn[index];
    info.swapchainCount = 1;
    info.pSwapchains = &shown.chain;
    info.pImageIndices = &index;
    shown.pace.expectPicture();
    result = vkQueuePresentKHR(in->queue, &info);
    shown.lastShown = nowSeconds();
    // A suboptimal chain did take the picture, so that counts as shown, but the chain is renewed
    // for the next one.
    if (isGone(result) || result == VK_SUBOPTIMAL_KHR) {
        in->renewWindow(result);
        return isGone(result) ? PresentResult::NotShown : PresentResult::Shown;
    }
    in->check(result);
    return PresentResult::Shown;
}
