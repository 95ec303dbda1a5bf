// Two threads that build terrain tiles ahead of the viewer. The main thread asks and collects.
#pragma once

#include <condition_variable>
#include <deque>
#include <exception>
#include <functional>
#include <mutex>
#include <optional>
#include <span>
#include <thread>
#include <vector>

#include "world/tiles/tile_plan.h"

// What a worker still does to each tile that it has built.
using TileFinish = std::function<void(TileMeshResult&)>;

struct TileWorkerPool {
    TileWorkerPool() = default;
    ~TileWorkerPool();  // as stopTileWorkers
    TileWorkerPool(const TileWorkerPool&) = delete;
    TileWorkerPool& operator=(const TileWorkerPool&) = delete;

    std::mutex lock;  // guards all that follows, but for the threads
    std::condition_variable wake;
    std::deque<TileRequest> requests;    // oldest first
    std::deque<TileMeshResult> results;  // oldest first; while 12 wait, no worker takes a request
    TilePlan inFlight;                   // waiting, being built, or waiting to be collected
    std::size_t inFlightPeak = 0;
    bool stopRequested = false;
    std::exception_ptr failure;  // the first one of a worker, which then ended

    TileFinish finish;  // set before the workers start
    std::vector<std::thread> workers;
};

inline constexpr int TileWorkerCount = 2;
inline constexpr std::size_t MostTilesInFlight = 48;

void startTileWorkers(TileWorkerPool& pool, TileFinish finish = {});
void stopTileWorkers(TileWorkerPool& pool);  // drops what waits and frees the queues

// Replaces the requests that still wait; tiles that are being built stay in flight.
void purgeStreamingQueue(TileWorkerPool& pool, std::span<const TileRequest> nearestFirst);
std::size_t pendingStreamJobs(TileWorkerPool& pool);  // tiles in flight

// The oldest finished tile, when its vertices and 32-bit indices take at most `room` bytes. Rethrows what
// went wrong in a worker.
std::optional<TileMeshResult> takeFinishedTile(TileWorkerPool& pool, std::size_t room);
