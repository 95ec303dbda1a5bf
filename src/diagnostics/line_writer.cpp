/*
 * Lines pass from the caller through a short queue to one worker thread, which alone uses the file
 * between open and finish. The lock covers the queue, the flags and the totals, but not the disk
 * write, so a slow disk does not hold up the caller. A full queue or a failed write makes the
 * writer refuse all further lines.
 */
#include "diagnostics/line_writer.h"

#include <algorithm>
#include <system_error>

#include "platform/system.h"

namespace {

constexpr std::size_t MostWaiting = 24;

}  // namespace

bool LineWriter::open(const std::string& path, const std::string& firstLine) {
    file_.open(path, std::ios::binary | std::ios::trunc);
    file_ << firstLine << std::flush;
    if (!file_) return false;
    try {
        thread_ = std::thread(&LineWriter::work, this);
    } catch (const std::system_error&) {
        file_.close();
        return false;
    }
    return true;
}

bool LineWriter::write(std::string line) {
    {
        const std::lock_guard guard(lock_);
        // The flag stays set: a 25th waiting line is dropped and no later one is taken, but those
        // already waiting are still written.
        failed_ |= waiting_.size() == MostWaiting;
        if (failed_ || !thread_.joinable()) return false;
        waiting_.push_back(std::move(line));
        totals_.longestQueue = std::max(totals_.longestQueue, waiting_.size());
    }
    wake_.notify_one();
    return true;
}

void LineWriter::work() {
    std::unique_lock guard(lock_);
    while (true) {
        wake_.wait(guard, [&] { return stopping_ || !waiting_.empty(); });
        // An empty queue after waking means that stopping_ is set, so finish lets the waiting
        // lines out first.
        if (waiting_.empty()) return;
        const std::string line = std::move(waiting_.front());
        waiting_.pop_front();
        guard.unlock();
        const double start = nowSeconds();
        file_ << line << std::flush;
        const double millis = (nowSeconds() - start) * 1000;
        guard.lock();
        totals_.longestWrite = std::max(totals_.longestWrite, millis);
        if (!file_) {
            failed_ = true;
            return;
        }
        ++totals_.lines;
    }
}

LineWriter::Totals LineWriter::finish() {
    if (!thread_.joinable()) return totals_;
    {
        const std::lock_guard guard(lock_);
        stopping_ = true;
    }
    wake_.notify_one();
    thread_.join();
    file_.close();
    // Tested after close(), whose last flush can still fail.
    totals_.good = !failed_ && file_.good();
    return totals_;
}
