// Choosing and opening the card.
#include <SDL2/SDL_vulkan.h>

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include "platform/gpu_inside.h"

namespace {

constexpr const char* ValidationLayer = "VK_LAYER_KHRONOS_validation";

// Vulkan's lists are read in two calls: the first, with a null array, gives only the count, and
// the second fills an array of that size. The other lists in this file are read the same way. With
// no layers the array is empty and the answer is false.
bool hasLayer(const char* name) {
    std::uint32_t count = 0;
    vkEnumerateInstanceLayerProperties(&count, nullptr);
    std::vector<VkLayerProperties> layers(count);
    vkEnumerateInstanceLayerProperties(&count, layers.data());
    return std::any_of(layers.begin(), layers.end(),
                       [&](const auto& layer) { return std::strcmp(layer.layerName, name) == 0; });
}

bool hasExtension(VkPhysicalDevice device, const char* name) {
    std::uint32_t count = 0;
    vkEnumerateDeviceExtensionProperties(device, nullptr, &count, nullptr);
    std::vector<VkExtensionProperties> extensions(count);
    vkEnumerateDeviceExtensionProperties(device, nullptr, &count, extensions.data());
    return std::any_of(extensions.begin(), extensions.end(), [&](const auto& extension) {
        return std::strcmp(extension.extensionName, name) == 0;
    });
}

// Exceptions must not cross the driver: the message waits for the next submission, which throws it.
VKAPI_ATTR VkBool32 VKAPI_CALL rememberError(VkDebugUtilsMessageSeverityFlagBitsEXT,
                                             VkDebugUtilsMessageTypeFlagsEXT,
                                             const VkDebugUtilsMessengerCallbackDataEXT* data, void* gpu) {
    // The pointer is the one createInstance puts into pUserData, so the Inside object must stay at
    // its address for as long as the instance lives.
    std::string& error = static_cast<Gpu::Inside*>(gpu)->validationError;
    // Only the first message is kept, because later ones are often just consequences of it.
    if (error.empty()) error = data->pMessage;
    // VK_FALSE lets the call that caused the message carry on; VK_TRUE would make the layer abort
    // it.
    return VK_FALSE;
}

// A queue that draws, computes and tells the time; -1 when there is none.
int drawingFamily(VkPhysicalDevice device) {
    std::uint32_t count = 0;
    vkGetPhysicalDeviceQueueFamilyProperties(device, &count, nullptr);
    std::vector<VkQueueFamilyProperties> families(count);
    vkGetPhysicalDeviceQueueFamilyProperties(device, &count, families.data());
    constexpr VkQueueFlags needed = VK_QUEUE_GRAPHICS_BIT | VK_QUEUE_COMPUTE_BIT;
    // One family must offer everything, since createDevice asks for a single queue. The first
    // match wins, so canRunGame, canShow and createDevice all arrive at the same family for the
    // same card. A family that only computes is passed over, and so is one with zero
    // timestampValidBits, which cannot write timestamps.
    for (std::uint32_t i = 0; i < count; ++i) {
        if ((families[i].queueFlags & needed) == needed && families[i].timestampValidBits > 0) {
            return static_cast<int>(i);
        }
    }
    return -1;
}

// The feature structures are chained through pNext, features to has12 to has13, and one call fills
// them all. Only what the game cannot do without is tested here; createDevice deals with optional
// features separately. The swapchain extension counts only when there is a window, so a card
// without it can still serve when nothing is shown.
bool canRunGame(VkPhysicalDevice device, bool inWindow) {
    VkPhysicalDeviceVulkan13Features has13{VK_STRUCTURE_TYPE_PHYSICAL_DEVICE_VULKAN_1_3_FEATURES};
    VkPhysicalDeviceVulkan12Features has12{VK_STRUCTURE_TYPE_PHYSICAL_DEVICE_VULKAN_1_2_FEATURES, &has13};
    VkPhysicalDeviceFeatures2 features{VK_STRUCTURE_TYPE_PHYSICAL_DEVICE_FEATURES_2, &has12};
    vkGetPhysicalDeviceFeatures2(device, &features);
    return has13.dynamicRendering && has13.synchronization2 && has12.timelineSemaphore &&
           has12.hostQueryReset && hasExtension(device, VK_KHR_PUSH_DESCRIPTOR_EXTENSION_NAME) &&
           (!inWindow || hasExtension(device, VK_KHR_SWAPCHAIN_EXTENSION_NAME)) && drawingFamily(device) >= 0;
}

GpuAdapter describe(VkPhysicalDevice device) {
    VkPhysicalDevicePCIBusInfoPropertiesEXT pci{
        VK_STRUCTURE_TYPE_PHYSICAL_DEVICE_PCI_BUS_INFO_PROPERTIES_EXT};
    VkPhysicalDeviceDriverProperties driver{VK_STRUCTURE_TYPE_PHYSICAL_DEVICE_DRIVER_PROPERTIES};
    VkPhysicalDeviceProperties2 properties{VK_STRUCTURE_TYPE_PHYSICAL_DEVICE_PROPERTIES_2, &driver};
    const bool knowsPci = hasExtension(device, VK_EXT_PCI_BUS_INFO_EXTENSION_NAME);
    // The PCI structure may join the chain only if the card has the extension, and it must be
    // linked before the query below fills the chain.
    if (knowsPci) driver.pNext = &pci;
    vkGetPhysicalDeviceProperties2(device, &properties);

    GpuAdapter adapter;
    adapter.name = properties.properties.deviceName;
    adapter.driver = std::string(driver.driverName) + " " + driver.driverInfo;
    // Major times 100 plus minor, so Vulkan 1.3 becomes 103; the patch number is dropped.
    adapter.vulkanVersion = VK_API_VERSION_MAJOR(properties.properties.apiVersion) * 100 +
                            VK_API_VERSION_MINOR(properties.properties.apiVersion);
    adapter.software = properties.properties.deviceType == VK_PHYSICAL_DEVICE_TYPE_CPU;
    if (knowsPci) {
        char address[32];
        // Hexadecimal in the usual PCI notation: domain 0, bus 10, device 0, function 1 gives
        // 0000:0a:00.1.
        std::snprintf(address, sizeof address, "%04x:%02x:%02x.%x", pci.pciDomain, pci.pciBus, pci.pciDevice,
                      pci.pciFunction);
        adapter.pciAddress = address;
    }
    adapter.vendor = properties.properties.vendorID;
    adapter.device = properties.properties.deviceID;
    const bool dedicated = properties.properties.deviceType == VK_PHYSICAL_DEVICE_TYPE_DISCRETE_GPU;
    VkPhysicalDeviceMemoryProperties memory;
    vkGetPhysicalDeviceMemoryProperties(device, &memory);
    for (std::uint32_t i = 0; i < memory.memoryHeapCount; ++i) {
        const VkMemoryHeap& heap = memory.memoryHeaps[i];
        // Integrated cards also mark heaps as device local, but that is ordinary system memory, so
        // only a discrete card can have dedicated bytes.
        const bool own = dedicated && (heap.flags & VK_MEMORY_HEAP_DEVICE_LOCAL_BIT);
        std::uint64_t& bytes = own ? adapter.dedicatedBytes : adapter.sharedBytes;
        // The largest heap counts, not the sum. A discrete card with device-local heaps of 8 GiB
        // and 256 MiB reports 8 GiB as dedicated, and its other heaps compete for sharedBytes in
        // the same way.
        bytes = std::max(bytes, heap.size);
    }
    return adapter;
}

// Lower is better. Virtual and unknown cards get 2, which puts them behind real hardware but ahead
// of a processor that draws in software.
int rank(VkPhysicalDevice device) {
    VkPhysicalDeviceProperties properties;
    vkGetPhysicalDeviceProperties(device, &properties);
    switch (properties.deviceType) {
        case VK_PHYSICAL_DEVICE_TYPE_DISCRETE_GPU:
            return 0;
        case VK_PHYSICAL_DEVICE_TYPE_INTEGRATED_GPU:
            return 1;
        case VK_PHYSICAL_DEVICE_TYPE_CPU:
            return 3;
        default:
            return 2;
    }
}

}  // namespace

void Gpu::Inside::createInstance() {
    std::vector<const char*> extensions, layers;
    if (options.window) {
        unsigned count = 0;
        auto* window = static_cast<SDL_Window*>(options.window);
        // SDL names the surface extensions that this platform's windows need; without them
        // openSurface could not create a surface.
        SDL_Vulkan_GetInstanceExtensions(window, &count, nullptr);
        extensions.resize(count);
        SDL_Vulkan_GetInstanceExtensions(window, &count, extensions.data());
    }
    // If the layer is not installed, validation is quietly left out, because naming a missing
    // layer would make vkCreateInstance fail.
    const bool validate = options.validate && hasLayer(ValidationLayer);
    VkDebugUtilsMessengerCreateInfoEXT listener{VK_STRUCTURE_TYPE_DEBUG_UTILS_MESSENGER_CREATE_INFO_EXT};
    listener.messageSeverity = VK_DEBUG_UTILS_MESSAGE_SEVERITY_ERROR_BIT_EXT;
    listener.messageType =
        VK_DEBUG_UTILS_MESSAGE_TYPE_VALIDATION_BIT_EXT | VK_DEBUG_UTILS_MESSAGE_TYPE_PERFORMANCE_BIT_EXT;
    listener.pfnUserCallback = rememberError;
    listener.pUserData = this;
    if (validate) {
        layers.push_back(ValidationLayer);
        extensions.push_back(VK_EXT_DEBUG_UTILS_EXTENSION_NAME);
    }

    VkApplicationInfo application{VK_STRUCTURE_TYPE_APPLICATION_INFO};
    application.pApplicationName = "Kelva";
    application.apiVersion = VK_API_VERSION_1_3;
    VkInstanceCreateInfo info{VK_STRUCTURE_TYPE_INSTANCE_CREATE_INFO};
    // The messenger can exist only while the instance does. Chaining the same description here
    // also catches errors made inside vkCreateInstance and vkDestroyInstance themselves.
    info.pNext = validate ? &listener : nullptr;
    info.pApplicationInfo = &application;
    info.enabledLayerCount = static_cast<std::uint32_t>(layers.size());
    info.ppEnabledLayerNames = layers.data();
    info.enabledExtensionCount = static_cast<std::uint32_t>(extensions.size());
    info.ppEnabledExtensionNames = extensions.data();
    if (vkCreateInstance(&info, nullptr, &instance) != VK_SUCCESS) {
        throw std::runtime_error("A Vulkan 1.3 graphics device is required.");
    }
    if (validate) {
        // This function belongs to an extension, so its address has to be asked of the instance.
        const auto create = reinterpret_cast<PFN_vkCreateDebugUtilsMessengerEXT>(
            vkGetInstanceProcAddr(instance, "vkCreateDebugUtilsMessengerEXT"));
        checkVulkan(create(instance, &listener, nullptr, &messenger));
    }
}

// Without a window every card will do. The family is cast without a check for -1, so the card must
// have passed canRunGame first, as listAdapters makes sure. A failed query counts as no.
bool Gpu::Inside::canShow(VkPhysicalDevice adapter) const {
    if (!window) return true;
    VkBool32 can = VK_FALSE;
    const auto queue = static_cast<std::uint32_t>(drawingFamily(adapter));
    return vkGetPhysicalDeviceSurfaceSupportKHR(adapter, queue, window->surface, &can) == VK_SUCCESS && can;
}

// In laptops with two cards the faster one may have no way to the screen.
void Gpu::Inside::listAdapters() {
    std::uint32_t count = 0;
    vkEnumeratePhysicalDevices(instance, &count, nullptr);
    std::vector<VkPhysicalDevice> found(count);
    vkEnumeratePhysicalDevices(instance, &count, found.data());
    // The version is compared first, so canRunGame asks about 1.3 features only on cards that know
    // Vulkan 1.3.
    std::erase_if(found, [&](VkPhysicalDevice device) {
        VkPhysicalDeviceProperties properties;
        vkGetPhysicalDeviceProperties(device, &properties);
        return properties.apiVersion < VK_API_VERSION_1_3 || !canRunGame(device, options.window != nullptr);
    });
    // Showing is tested apart from running, so that the error below appears only when capable
    // cards exist but none reaches the window. If no card is capable at all, both lists stay empty
    // and nothing is thrown here.
    std::copy_if(found.begin(), found.end(), std::back_inserter(devices),
                 [&](VkPhysicalDevice device) { return canShow(device); });
    if (devices.empty() && !found.empty()) throw std::runtime_error("Display queue unavailable.");
    // The stable sort keeps Vulkan's own order among cards of equal rank. Found as integrated,
    // discrete A, discrete B, they end up as discrete A, discrete B, integrated, so index 0 is the
    // preferred one.
    std::stable_sort(devices.begin(), devices.end(),
                     [](VkPhysicalDevice a, VkPhysicalDevice b) { return rank(a) < rank(b); });
    // Filled after sorting, so that devices and adapters share their indices; createDevice and
    // videoMemory rely on it through chosen.
    for (VkPhysicalDevice device : devices) adapters.push_back(describe(device));
}

// Failure of vkCreateDevice is returned rather than thrown, before the queue, the timestamp period
// or the memory are touched.
VkResult Gpu::Inside::createDevice() {
    const VkPhysicalDevice adapter = devices[chosen];
    std::vector<const char*> extensions{VK_KHR_PUSH_DESCRIPTOR_EXTENSION_NAME};
    if (options.window) extensions.push_back(VK_KHR_SWAPCHAIN_EXTENSION_NAME);
    // The budget extension is optional: without it the card still opens, and videoMemory returns
    // its default values.
    knowsBudget = hasExtension(adapter, VK_EXT_MEMORY_BUDGET_EXTENSION_NAME);
    if (knowsBudget) extensions.push_back(VK_EXT_MEMORY_BUDGET_EXTENSION_NAME);

    VkPhysicalDeviceFeatures available;
    vkGetPhysicalDeviceFeatures(adapter, &available);
    VkPhysicalDeviceVulkan13Features use13{VK_STRUCTURE_TYPE_PHYSICAL_DEVICE_VULKAN_1_3_FEATURES};
    use13.dynamicRendering = use13.synchronization2 = VK_TRUE;
    use13.robustImageAccess = VK_TRUE;  // programs look past the edges of the picture
    VkPhysicalDeviceVulkan12Features use12{VK_STRUCTURE_TYPE_PHYSICAL_DEVICE_VULKAN_1_2_FEATURES, &use13};
    use12.timelineSemaphore = use12.hostQueryReset = use12.separateDepthStencilLayouts = VK_TRUE;
    VkPhysicalDeviceFeatures2 features{VK_STRUCTURE_TYPE_PHYSICAL_DEVICE_FEATURES_2, &use12};
    // These three are copied from what the card supports, because requesting a missing feature
    // makes vkCreateDevice fail. createQueries checks the first two again before it makes the
    // matching pools.
    features.features.pipelineStatisticsQuery = available.pipelineStatisticsQuery;
    features.features.occlusionQueryPrecise = available.occlusionQueryPrecise;
    features.features.fullDrawIndexUint32 = available.fullDrawIndexUint32;

    family = static_cast<std::uint32_t>(drawingFamily(adapter));
    const float priority = 1;
    VkDeviceQueueCreateInfo queues{VK_STRUCTURE_TYPE_DEVICE_QUEUE_CREATE_INFO};
    queues.queueFamilyIndex = family;
    queues.queueCount = 1;
    queues.pQueuePriorities = &priority;
    // The basic features travel inside the pNext chain, so pEnabledFeatures has to stay null;
    // Vulkan does not allow both.
    VkDeviceCreateInfo info{VK_STRUCTURE_TYPE_DEVICE_CREATE_INFO, &features};
    info.queueCreateInfoCount = 1;
    info.pQueueCreateInfos = &queues;
    info.enabledExtensionCount = static_cast<std::uint32_t>(extensions.size());
    info.ppEnabledExtensionNames = extensions.data();
    const VkResult result = vkCreateDevice(adapter, &info, nullptr, &device);
    if (result != VK_SUCCESS) return result;
    vkGetDeviceQueue(device, family, 0, &queue);

    VkPhysicalDeviceProperties properties;
    vkGetPhysicalDeviceProperties(adapter, &properties);
    // Nanoseconds per timestamp tick: with a period of 10, a difference of 500 ticks is 5000 ns.
    timestampPeriod = properties.limits.timestampPeriod;
    pushDescriptors = reinterpret_cast<PFN_vkCmdPushDescriptorSetKHR>(
        vkGetDeviceProcAddr(device, "vkCmdPushDescriptorSetKHR"));
    memory.open(adapter, device, adapters[chosen].software);
    return VK_SUCCESS;
}

// The surface needs the instance, and listAdapters needs the surface to ask which cards can show
// on it. No device is made yet; that waits for open, so the caller can look through adapters
// first.
Gpu::Gpu(const GpuOptions& options) : in(std::make_unique<Inside>()) {
    in->options = options;
    in->createInstance();
    if (options.window) {
        in->window = std::make_unique<Presentation>(options.window);
        in->openSurface();
    }
    in->listAdapters();
}

// The index refers to the list from adapters and is not checked. Zero means success; otherwise the
// number is the VkResult of vkCreateDevice, and none of the later steps has run.
int Gpu::open(std::size_t adapter) {
    in->chosen = adapter;
    if (const VkResult result = in->createDevice(); result != VK_SUCCESS) return result;
    in->createFixedObjects();
    in->openCache();
    if (in->options.window) in->openWindow();
    return 0;
}

Gpu::~Gpu() {
    if (in->device) {
        // Nothing the card may still be using can be destroyed, so all submitted work has to
        // finish first.
        vkDeviceWaitIdle(in->device);
        in->closeWindow();
        // The cache is saved before destroyFixedObjects destroys it, and memory closes only after
        // that function has given its blocks back.
        in->saveCache();
        in->destroyFixedObjects();
        in->memory.close();
        vkDestroyDevice(in->device, nullptr);
    }
    // The surface outlives the device, since a swapchain must go before its surface, but it has to
    // go before the instance that made it.
    if (in->window) vkDestroySurfaceKHR(in->instance, in->window->surface, nullptr);
    if (in->messenger) {
        const auto destroy = reinterpret_cast<PFN_vkDestroyDebugUtilsMessengerEXT>(
            vkGetInstanceProcAddr(in->instance, "vkDestroyDebugUtilsMessengerEXT"));
        destroy(in->instance, in->messenger, nullptr);
    }
    if (in->instance) vkDestroyInstance(in->instance, nullptr);
    // Nobody can be told any more that the last calls were wrong, except on the terminal.
    if (!in->validationError.empty()) std::fprintf(stderr, "%s\n", in->validationError.c_str());
}

const std::vector<GpuAdapter>& Gpu::adapters() const { return in->adapters; }
const GpuAdapter& Gpu::adapter() const { return in->adapters[in->chosen]; }
int Gpu::lostStatus() const { return in->lost; }

// Adds up all heaps, unlike describe, which takes the largest. Local follows the heap's flag
// alone, so an integrated card can have local figures here although its adapter lists no dedicated
// bytes. Before open has succeeded there is no chosen card to rely on.
VideoMemory Gpu::videoMemory() const {
    VideoMemory total;
    if (!in->knowsBudget || adapter().software) return total;
    VkPhysicalDeviceMemoryBudgetPropertiesEXT budget{
        VK_STRUCTURE_TYPE_PHYSICAL_DEVICE_MEMORY_BUDGET_PROPERTIES_EXT};
    VkPhysicalDeviceMemoryProperties2 memory{VK_STRUCTURE_TYPE_PHYSICAL_DEVICE_MEMORY_PROPERTIES_2, &budget};
    vkGetPhysicalDeviceMemoryProperties2(in->devices[in->chosen], &memory);
    for (std::uint32_t i = 0; i < memory.memoryProperties.memoryHeapCount; ++i) {
        const bool local = memory.memoryProperties.memoryHeaps[i].flags & VK_MEMORY_HEAP_DEVICE_LOCAL_BIT;
        (local ? total.localUsage : total.sharedUsage) += budget.heapUsage[i];
        (local ? total.localBudget : total.sharedBudget) += budget.heapBudget[i];
    }
    return total;
}
