/*
 * Passes pictures from the caller to a thread through a queue; the thread appends each as a JPEG
 * to one file and its time to a second. open comes first, since it makes the files, the buffer and
 * the thread. The lock is held only for the queue and the totals, never while encoding or writing,
 * so a slow disk does not hold up write. The first failure ends the thread and stays in the
 * totals; finish joins the thread before it touches the files.
 */
#include "diagnostics/movie_writer.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>
#include <system_error>

#include "platform/picture.h"
#include "platform/system.h"

namespace {

constexpr double Quality = 0.837;

}  // namespace

bool MovieWriter::open(const std::string& folder) {
    reelPath_ = folder + "/reel.mjpg";
    reel_.open(reelPath_, std::ios::binary);
    times_.open(folder + "/times.csv", std::ios::binary);
    times_ << "index,frame,elapsed,bytes\n";
    times_.setf(std::ios::fixed);
    times_.precision(8);
    if (!reel_ || !times_) return false;
    jpeg_.resize(MostPictureBytes);
    try {
        thread_ = std::thread(&MovieWriter::work, this);
    } catch (const std::system_error&) {
        return false;
    }
    return true;
}

void MovieWriter::write(const MoviePicture& picture) {
    {
        const std::lock_guard guard(lock_);
        waiting_.push_back(picture);
    }
    wake_.notify_one();
}

MovieWriter::Totals MovieWriter::totals() {
    const std::lock_guard guard(lock_);
    return totals_;
}

void MovieWriter::work() {
    std::unique_lock guard(lock_);
    while (true) {
        wake_.wait(guard, [&] { return stopping_ || !waiting_.empty(); });
        // An empty queue here means that a stop was asked for. While pictures wait, a stop only
        // lets the loop run on until they are written.
        if (waiting_.empty()) return;
        const MoviePicture picture = waiting_.front();
        guard.unlock();
        std::string problem;
        try {
            writeOne(picture);
        } catch (const std::runtime_error& error) {
            problem = error.what();
        }
        guard.lock();
        // The picture stayed in the queue while it was written. Only this thread removes entries,
        // so the front is still the same one.
        waiting_.erase(waiting_.begin());
        if (problem.empty()) continue;
        totals_.problem = problem;
        return;
    }
}

void MovieWriter::writeOne(const MoviePicture& picture) {
    const double start = nowSeconds();
    const std::size_t size =
        encodeJpeg(picture.pixels.data(), width_, height_, Quality, jpeg_.data(), jpeg_.size());
    if (size == 0) throw std::runtime_error("Invalid JPEG packet.");
    const double encoded = nowSeconds();

    // Every picture reaches its file at once: a run that is killed leaves whole ones.
    reel_.write(reinterpret_cast<const char*>(jpeg_.data()), static_cast<std::streamsize>(size)).flush();
    const int index = totals_.pictures;  // only this thread changes it
    if (reel_) times_ << index << "," << picture.frame << "," << picture.seconds << "," << size << std::endl;
    if (!reel_ || !times_) throw std::runtime_error("Cannot write the movie.");

    const double end = nowSeconds();
    const std::lock_guard guard(lock_);
    // The first picture has no predecessor: lastSeconds_ is still 0 and would give a false gap.
    if (index > 0) totals_.longestGap = std::max(totals_.longestGap, picture.seconds - lastSeconds_);
    lastSeconds_ = picture.seconds;
    ++totals_.pictures;
    totals_.bytes += size;
    totals_.work += end - start;
    totals_.longestWork = std::max(totals_.longestWork, end - start);
    totals_.longestEncoding = std::max(totals_.longestEncoding, encoded - start);
    totals_.longestWrite = std::max(totals_.longestWrite, end - encoded);
}

MovieWriter::Totals MovieWriter::finish() {
    // A second call ends here, such as the destructor's after an explicit finish.
    if (!thread_.joinable()) return totals_;
    {
        const std::lock_guard guard(lock_);
        stopping_ = true;
    }
    wake_.notify_one();
    thread_.join();
    reel_.close();
    if (!totals_.problem.empty()) {  // without the half picture, which also makes room for the times
        std::error_code ignored;
        // The bytes are counted after both files took their part: with two pictures of 300000
        // bytes and a failed third, the file is cut to 600000.
        std::filesystem::resize_file(reelPath_, totals_.bytes, ignored);
    }
    times_.close();
    if (totals_.problem.empty() && (!reel_ || !times_)) totals_.problem = "Cannot write the movie.";
    return totals_;
}
