// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include "platform/gpu.h"

std::uint64_t gpuHostMemory() { return 0; }
const GpuAdapter& Gpu::adapter() const {
    static const GpuAdapter none;
    return none;
}
VideoMemory Gpu::videoMemory() const { return {}; }
int Gpu::lostStatus() const { return 0; }
