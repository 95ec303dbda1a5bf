/*
 * Threads draw slices from one shared counter until it reaches the count, so quick ones take more.
 */
#include "foundation/parallel.h"

#include <algorithm>
#include <atomic>
#include <exception>
#include <mutex>
#include <thread>
#include <vector>

void inParallel(int count, const std::function<void(int, int)>& work) {
    // hardware_concurrency may return 0 when the number is unknown.
    const int cores = std::max(1, static_cast<int>(std::thread::hardware_concurrency()));
    const int slice = std::max(1, count / (4 * cores));  // small enough that no core waits long for another
    std::atomic<int> next = 0;
    std::exception_ptr failure;
    std::mutex failureLock;

    const auto takeSlices = [&] {
        try {
            for (int first; (first = next.fetch_add(slice)) < count;)
                work(first, std::min(first + slice, count));
        } catch (...) {
            const std::lock_guard lock(failureLock);
            if (!failure) failure = std::current_exception();
            // Stops further slices from being handed out; those already running finish.
            next = count;
        }
    };
    {
        std::vector<std::jthread> workers;
        // Starts at 1 because the caller is a worker too.
        for (int i = 1; i < std::min(cores, (count + slice - 1) / slice); ++i)
            workers.emplace_back(takeSlices);
        takeSlices();
    }
    // The jthreads have joined at the brace above, so no lock is needed here.
    if (failure) std::rethrow_exception(failure);
}
