/*
 * Copies a picture from the graphics card and writes it as a PNG, either in one go or as a job
 * spread over many calls. beginPhoto starts the copy, and encodePhotoSlice then does one step a
 * call: nothing until the copy has arrived, next the opening of the file, then a group of rows.
 * The job holds all the state between calls, and its copy marks it as pending, so releasing the
 * copy ends it. waitPhotograph drives the same steps in a loop until the job is over.
 */
#include "diagnostics/photograph.h"

#include <algorithm>
#include <filesystem>
#include <ostream>
#include <stdexcept>

#include "diagnostics/guard/resource_guard.h"
#include "foundation/run_log.h"

namespace {

constexpr int RowPixels = 30720;            // the first slice: 16 rows of 1920 pixels
constexpr int MinGroup = 3, MaxGroup = 64;  // rows of a slice
constexpr int FinishingGroup = 128;
constexpr double FinishSeconds = 2;

// Rows for the next slice, so that it takes about as long as a frame can spare.
int nextGroup(int group, int width, double sliceMillis) {
    const double target = width == 3840 ? 4.91 : 2.2;
    const double ratio = std::clamp(target / std::max(sliceMillis, 0.027), 0.68, 1.4);
    return std::clamp(static_cast<int>(0.47 * group + 0.75 + 0.53 * group * ratio), MinGroup, MaxGroup);
}

void addSliceTime(PhotoJob& job, double sliceStart) {
    const double seconds = nowSeconds() - sliceStart;
    job.total += seconds;
    job.peakSlice = std::max(job.peakSlice, seconds);
}

void completePhoto(PhotoJob& job, double sliceStart) {
    job.file->finish();
    job.file.reset();
    job.copy.reset();
    addSliceTime(job, sliceStart);
    runLog() << "Captured " << job.path << " pixels=" << job.width << "x" << job.height
             << " scanline_groups=" << job.groups << " latency_ms=" << (nowSeconds() - job.start) * 1000
             << " peak_ms=" << job.peakSlice * 1000 << " total_ms=" << job.total * 1000 << std::endl;
}

// Opens the file first, in a slice of its own.
void writeSlice(PhotoJob& job, const std::uint8_t* pixels, bool finish) {
    const double sliceStart = nowSeconds();
    if (!job.file) {
        job.file = std::make_unique<PngWriter>(job.path, job.width, job.height);
        return addSliceTime(job, sliceStart);
    }
    // The last group takes what is left: 1080 rows in groups of 128 end with one of 56.
    const int rows = std::min(finish ? FinishingGroup : job.groupRows, job.height - job.rowsDone);
    const std::size_t pitch = static_cast<std::size_t>(job.width) * 4;
    job.file->writeRows(pixels + job.rowsDone * pitch, pitch, rows);
    job.rowsDone += rows;
    ++job.groups;
    if (job.rowsDone == job.height) return completePhoto(job, sliceStart);
    job.groupRows = nextGroup(job.groupRows, job.width, (nowSeconds() - sliceStart) * 1000);
    addSliceTime(job, sliceStart);
}

}  // namespace

void writePhotoPngNow(Gpu& gpu, const GpuTexture& picture, const std::string& path) {
    const TextureShape shape = shapeOf(picture);
    const GpuCopy copy = gpu.startCopy(picture);
    gpu.submit();
    const std::uint8_t* pixels = gpu.pixels(copy).data();  // waits for the card: there is no file yet
    PngWriter file(path, shape.width, shape.height);
    file.writeRows(pixels, static_cast<std::size_t>(shape.width) * 4, shape.height);
    file.finish();
    runLog() << "Captured " << path << std::endl;
}

bool beginPhoto(PhotoJob& job, Gpu& gpu, const GpuTexture& picture, const std::string& path) {
    if (job.pending() || std::filesystem::exists(path)) return false;
    const TextureShape shape = shapeOf(picture);
    // Clears the row count and the times of the photograph before, which completePhoto leaves in
    // place.
    job = {};
    job.start = nowSeconds();
    job.path = path;
    job.width = shape.width;
    job.height = shape.height;
    job.groupRows = RowPixels / shape.width;
    job.copy = gpu.startCopy(picture);
    addSliceTime(job, job.start);
    return true;
}

bool encodePhotoSlice(PhotoJob& job, Gpu& gpu, bool finish) {
    // An open file proves that the copy has arrived, so the card is asked only before that.
    if (!job.pending() || (!job.file && !gpu.copyFinished(job.copy))) return true;
    const std::uint8_t* pixels = gpu.pixels(job.copy).data();
    try {
        writeSlice(job, pixels, finish);
        return true;
    } catch (const std::runtime_error& problem) {  // of the file alone
        runLog() << "Lost " << job.path << ": " << problem.what() << std::endl;
        // Releases the copy and the file, so that pending() turns false and a new photograph can
        // begin.
        job = {};
        return false;
    }
}

void waitPhotograph(PhotoJob& job, Gpu& gpu, ResourceGuard& guard) {
    if (!job.pending()) return;
    // beginPhoto only records the copy and does not submit it; the loop below would wait for it in
    // vain.
    gpu.submit();
    const double end = nowSeconds() + gpuDeadline(guard, FinishSeconds);
    while (job.pending()) {
        if (nowSeconds() > end) stopForGuard(guard, "Photograph stalled.");
        encodePhotoSlice(job, gpu, true);
        // Pauses only while the card is still copying; once the file is open, the slices follow
        // each other without a break.
        if (job.pending() && !job.file) pauseSeconds(0.001);
        checkResourceGuard(guard, false);
    }
}
