/*
 * Builds tiles on worker threads for a caller that queues requests and collects results. A worker
 * takes a request, builds it without holding the lock, and puts the mesh into the results. The key
 * stays in flight from queueing to collection, which keeps a square from being built twice at
 * once. An exception in a worker is stored and thrown at the caller when it next collects.
 */
#include "world/tiles/tile_workers.h"

#include <algorithm>

#include "platform/system.h"
#include "world/tiles/tile_mesh.h"

namespace {

constexpr std::size_t MostResultsWaiting = 12;

// Writes the ground's triangles in blocks of 6 rows by 8 columns of cells: the graphics card then finds more
// of their vertices in its cache.
void reorderGround(const TileRequest& request, MeshBuilder& mesh) {
    constexpr std::uint32_t blockRows = 6, blockColumns = 8;
    const auto n = static_cast<std::uint32_t>(request.segments);
    // Both 48 and 96 divide by 6 and by 8, so the blocks fill the grid exactly. Only the first 6 *
    // n * n indices are written, from the grid's numbering alone; those of water and detail behind
    // them stay untouched.
    if (request.key.level != 1 || (n != 48 && n != 96) || mesh.indices.size() < std::size_t{6} * n * n)
        return;
    auto next = mesh.indices.begin();
    for (std::uint32_t band = 0; band < n; band += blockRows) {
        for (std::uint32_t group = 0; group < n; group += blockColumns) {
            for (std::uint32_t row = band; row < band + blockRows; ++row) {
                for (std::uint32_t column = group; column < group + blockColumns; ++column) {
                    const std::uint32_t topLeft = row * (n + 1) + column, bottomLeft = topLeft + n + 1;
                    const std::uint32_t topRight = topLeft + 1, bottomRight = bottomLeft + 1;
                    for (const std::uint32_t vertex :
                         {topLeft, bottomLeft, topRight, topRight, bottomLeft, bottomRight})
                        *next++ = vertex;
                }
            }
        }
    }
}

void buildRequests(TileWorkerPool& pool) {
    std::unique_lock lock(pool.lock);
    for (;;) {
        // Both workers may see 11 results and take a request each, so up to 13 can end up waiting.
        pool.wake.wait(lock, [&] {
            return pool.stopRequested || (!pool.requests.empty() && pool.results.size() < MostResultsWaiting);
        });
        if (pool.stopRequested) return;
        const TileRequest request = pool.requests.front();
        pool.requests.pop_front();
        lock.unlock();
        const double start = nowSeconds();
        TileMeshResult result = buildTerrainTile(request);
        reorderGround(result.request, result.mesh);
        result.bytes = builtBytes(result.mesh);
        if (pool.finish) pool.finish(result);
        result.buildSeconds = nowSeconds() - start;
        lock.lock();
        pool.results.push_back(std::move(result));
    }
}

void runTileWorker(TileWorkerPool& pool) {
    try {
        buildRequests(pool);
    } catch (...) {
        // Unwinding has already released the lock that buildRequests held, so taking it here
        // cannot deadlock.
        const std::lock_guard lock(pool.lock);
        if (!pool.failure) pool.failure = std::current_exception();
    }
}

}  // namespace

TileWorkerPool::~TileWorkerPool() { stopTileWorkers(*this); }

void startTileWorkers(TileWorkerPool& pool, TileFinish finish) {
    pool.finish = std::move(finish);
    for (int i = 0; i < TileWorkerCount; ++i) pool.workers.emplace_back(runTileWorker, std::ref(pool));
}

void stopTileWorkers(TileWorkerPool& pool) {
    {
        const std::lock_guard lock(pool.lock);
        pool.stopRequested = true;
    }
    pool.wake.notify_all();
    // A worker in the middle of a tile finishes it before it sees the flag. A second stop finds no
    // workers to join, so the destructor may follow an explicit call.
    for (std::thread& worker : pool.workers) worker.join();
    pool.workers.clear();
    pool.inFlight.clear();
    pool.results.clear();
    pool.requests.clear();
}

void purgeStreamingQueue(TileWorkerPool& pool, std::span<const TileRequest> nearestFirst) {
    {
        const std::lock_guard lock(pool.lock);
        for (const TileRequest& request : pool.requests) pool.inFlight.erase(request.key);
        pool.requests.clear();
        for (const TileRequest& request : nearestFirst) {
            if (pool.inFlight.size() >= MostTilesInFlight) break;
            // A key that is being built or waits to be collected is refused, even if it is now
            // wanted with other segments. With 7 such tiles, 41 new ones fit.
            if (pool.inFlight.emplace(request.key, request.segments).second) pool.requests.push_back(request);
        }
        pool.inFlightPeak = std::max(pool.inFlightPeak, pool.inFlight.size());
    }
    pool.wake.notify_all();
}

std::size_t pendingStreamJobs(TileWorkerPool& pool) {
    const std::lock_guard lock(pool.lock);
    return pool.inFlight.size();
}

std::optional<TileMeshResult> takeFinishedTile(TileWorkerPool& pool, std::size_t room) {
    std::optional<TileMeshResult> result;
    {
        const std::lock_guard lock(pool.lock);
        if (pool.failure) std::rethrow_exception(pool.failure);
        // Only the oldest result is looked at: while it is too large for the room, smaller ones
        // behind it wait as well.
        if (pool.results.empty() || pool.results.front().bytes > room) return result;
        result = std::move(pool.results.front());
        pool.results.pop_front();
        pool.inFlight.erase(result->request.key);
    }
    pool.wake.notify_all();
    return result;
}
