// What the card tells of its work: when, and how much.
#include "platform/gpu_inside.h"

namespace {

// The pool must still have a free index. The query holds it until GpuRelease puts it back on the
// list.
GpuQuery takeQuery(Gpu::Inside* gpu, QueryPool& from) {
    GpuQuery query(new GpuQueryBody{gpu, &from, from.free.back()});
    from.free.pop_back();
    return query;
}

// Counts all that is drawn until endCount.
void beginCount(Gpu::Inside& gpu, const GpuQueryBody& query, VkQueryControlFlags how) {
    // Without a pool, counting quietly does nothing, and as no work is noted for the query,
    // reading it returns false.
    if (!query.from->pool) return;
    gpu.closePass();
    const VkCommandBuffer commands = gpu.record();
    // A query must be reset before each use, and that is not allowed inside a rendering pass. A
    // count begun outside a pass must also end outside one, so endCount closes the pass as well.
    vkCmdResetQueryPool(commands, query.from->pool, query.index, 1);
    vkCmdBeginQuery(commands, query.from->pool, query.index, how);
}

void endCount(Gpu::Inside& gpu, GpuQueryBody& query) {
    if (!query.from->pool) return;
    gpu.closePass();
    vkCmdEndQuery(gpu.record(), query.from->pool, query.index);
    query.work = gpu.work;
}

// False until the card has written the answer.
template <class Answer>
bool readQuery(Gpu& gpu, VkDevice device, const GpuQueryBody& query, Answer& answer) {
    // A work number of 0 means that nothing was ever recorded for this query.
    if (query.work == 0 || !gpu.finished(query.work)) return false;
    // Answer has to consist of 64-bit counters alone, in the order in which the pool delivers
    // them.
    const VkResult result = vkGetQueryPoolResults(device, query.from->pool, query.index, 1, sizeof answer,
                                                  &answer, sizeof answer, VK_QUERY_RESULT_64_BIT);
    if (result == VK_NOT_READY) return false;
    checkVulkan(result);
    return true;
}

}  // namespace

GpuQuery Gpu::createTimestamp() { return takeQuery(in.get(), in->timestamps); }
GpuQuery Gpu::createStatistics() { return takeQuery(in.get(), in->statistics); }
GpuQuery Gpu::createCoverage() { return takeQuery(in.get(), in->coverages); }

void Gpu::writeTimestamp(const GpuQuery& query) {
    in->closePass();
    const VkCommandBuffer commands = in->record();
    vkCmdResetQueryPool(commands, in->timestamps.pool, query->index, 1);
    // Notes the time when all commands recorded before it have finished, not when they start.
    vkCmdWriteTimestamp2(commands, VK_PIPELINE_STAGE_2_ALL_COMMANDS_BIT, in->timestamps.pool, query->index);
    query->work = in->work;
}

void Gpu::beginStatistics(const GpuQuery& query) { beginCount(*in, *query, 0); }
void Gpu::endStatistics(const GpuQuery& query) { endCount(*in, *query); }
// Precise asks for the exact number of samples; without it, the card may answer any value above
// zero.
void Gpu::beginCoverage(const GpuQuery& query) { beginCount(*in, *query, VK_QUERY_CONTROL_PRECISE_BIT); }
void Gpu::endCoverage(const GpuQuery& query) { endCount(*in, *query); }

bool Gpu::readTimestamp(const GpuQuery& query, double& milliseconds) {
    std::uint64_t ticks = 0;
    if (!readQuery(*this, in->device, *query, ticks)) return false;
    // The period is in nanoseconds per tick: 50000 ticks of 40 ns are 2000000 ns, or 2 ms. Only
    // the difference between two such times says something.
    milliseconds = static_cast<double>(ticks) * in->timestampPeriod * 1e-6;
    return true;
}

bool Gpu::readStatistics(const GpuQuery& query, PipelineStatistics& statistics) {
    return readQuery(*this, in->device, *query, statistics);
}

bool Gpu::countsPixels() const { return in->coverages.pool; }
bool Gpu::readCoverage(const GpuQuery& query, std::uint64_t& pixels) {
    return readQuery(*this, in->device, *query, pixels);
}

void GpuRelease::operator()(GpuQueryBody* query) const {
    // The index is free at once, with no wait for the card: its next use first records a reset.
    query->from->free.push_back(query->index);
    delete query;
}
