/*
 * Records one film of 1920 x 1080 pictures with its soundtrack. For each frame captureTakeFrame
 * writes sound, frees the slots that the writer has finished, offers it at most one copy and
 * starts a new one when the grid asks for it. The slots form a ring that begins at first: pending
 * counts the copies in it, and the oldest handed of these are with the writer. finishTake is the
 * orderly end for a cap, a failure or a request; closeMovieTake gives up the copies not yet handed
 * over.
 */
#include "diagnostics/movie_take.h"

#include <algorithm>
#include <filesystem>
#include <ostream>
#include <stdexcept>

#include "diagnostics/guard/resource_guard.h"
#include "foundation/run_log.h"
#include "platform/system.h"

namespace {

constexpr int Width = 1920, Height = 1080;
constexpr int LongestTake = 260;                     // seconds
constexpr std::uint64_t MostReelBytes = 5ull << 29;  // 2.5 GiB
constexpr std::uint32_t FramesToArrive = 3;
constexpr double DrainSeconds = 0.45;

std::string makeTakeFolder(const std::string& baseName) {
    const std::string first = baseName + "-take-" + std::to_string(processId());
    for (int n = 0; n < 64; ++n) {
        const std::string folder = n == 0 ? first : first + "-" + std::to_string(n);
        std::error_code problem;
        // create_directory returns false without an error when the folder exists, and then the
        // next suffix is tried, up to -63. A real error ends the search.
        if (std::filesystem::create_directory(folder, problem)) return folder;
        if (problem) break;
    }
    return {};
}

// Frees the slots that the writer is done with.
void countWritten(MovieTake& take, int written) {
    // The argument is a running total, so only its growth since the last call counts. With handed
    // 2 and pending 3, one more picture leaves 1 and 2.
    const int done = written - take.written;
    take.first = (take.first + done) % MovieTake::Slots;
    take.pending -= done;
    take.handed -= done;
    take.written = written;
}

// Gives the oldest copy to the writer, if the card has finished it.
bool handOver(MovieTake& take) {
    // The slots before this one are already with the writer: with first 2 and handed 1, slot 3 is
    // next, unless the ring wraps.
    const MovieTake::Slot& slot = take.slots[(take.first + take.handed) % MovieTake::Slots];
    if (!take.gpu->copyFinished(slot.copy)) {
        ++take.busy;
        return false;
    }
    take.writer->write({take.gpu->pixels(slot.copy), slot.frame, slot.time - take.start});
    ++take.handed;
    return true;
}

void handOverWhenDue(MovieTake& take, std::uint32_t frame) {
    if (take.handed == take.pending) return;
    const MovieTake::Slot& oldest = take.slots[(take.first + take.handed) % MovieTake::Slots];
    // A copy from frame 100 is first asked for in frame 103, or sooner if the ring is full. The
    // unsigned difference stays right when the frame counter wraps.
    if (frame - oldest.frame >= FramesToArrive || take.pending == MovieTake::Slots) handOver(take);
}

void copyPicture(MovieTake& take, const GpuTexture& picture, std::uint32_t frame, double now) {
    const double elapsed = now - take.start;
    if (!take.grid.isDue(elapsed)) return;
    if (take.pending == MovieTake::Slots) {
        // The grid is not passed here, since no picture was taken for this moment.
        ++take.skipped;
        return;
    }
    // The index uses pending before it is raised below, which gives the first slot behind those in
    // use.
    MovieTake::Slot& slot = take.slots[(take.first + take.pending) % MovieTake::Slots];
    slot.copy = take.gpu->startCopy(picture, std::move(slot.copy));
    slot.time = now;
    slot.frame = frame;
    take.highWater = std::max(take.highWater, ++take.pending);
    take.grid.pass(elapsed);
}

void drain(MovieTake& take) {
    if (take.handed == take.pending) return;
    take.gpu->submit();
    // Waits at most 0.45 s, or 4.5 s with a software adapter. Copies not finished by then are not
    // handed over and stay in the pending count of the log.
    const double end = nowSeconds() + gpuDeadline(*take.guard, DrainSeconds);
    while (take.handed < take.pending && nowSeconds() < end)
        if (!handOver(take)) pauseSeconds(0.001);
}

// `problem`: why the film cannot go on, or nothing.
bool finishTake(MovieTake& take, double now, const char* reason, std::string problem) {
    take.recording = false;
    drain(take);
    const MovieWriter::Totals totals = take.writer->finish();
    countWritten(take, totals.pictures);
    Soundtrack& track = take.sound->soundtrack;
    // Closed before its state is tested, because the last buffered samples go out here and that
    // can fail too.
    track.file.close();
    if (problem.empty()) problem = totals.problem;
    if (problem.empty() && !track.file) problem = "Cannot write the local soundtrack.";
    const bool good = problem.empty();
    if (!good) runLog() << problem << std::endl;
    runLog() << "take_end " << take.folder << " reason=" << (good ? reason : "failed")
             << " frames=" << totals.pictures << " seconds=" << (take.start < 0 ? 0 : now - take.start)
             << " audio_s=" << static_cast<double>(track.frames) / SoundRate
             << " max_gap_s=" << totals.longestGap << " pending=" << take.pending
             << " high_water=" << take.highWater << " skipped=" << take.skipped << " busy=" << take.busy
             << " bytes=" << totals.bytes << " avg_ms=" << totals.work * 1000 / std::max(totals.pictures, 1)
             << " max_ms=" << totals.longestWork * 1000 << " encode_ms=" << totals.longestEncoding * 1000
             << " write_ms=" << totals.longestWrite * 1000 << " io=" << good << std::endl;
    // The writer goes before the slots whose pixels it was handed.
    take.writer.reset();
    take.slots = {};
    return good;
}

}  // namespace

bool beginMovieTake(MovieTake& take, Gpu& gpu, SoundEngine& sound, const ResourceGuard& guard,
                    const GpuTexture& picture, const std::string& baseName) {
    const TextureShape shape = shapeOf(picture);
    // Only a successful start sets begunOnce: after a failed one another try is possible, after a
    // take none is.
    if (take.begunOnce || shape.width != Width || shape.height != Height) return false;
    take.gpu = &gpu;
    take.sound = &sound;
    take.guard = &guard;
    take.folder = makeTakeFolder(baseName);
    if (take.folder.empty()) return false;
    sound.soundtrack.file.open(take.folder + "/mix.pcm", std::ios::binary);
    take.writer = std::make_unique<MovieWriter>(Width, Height);
    if (!take.writer->open(take.folder) || !sound.soundtrack.file) {
        take.writer.reset();
        sound.soundtrack.file.close();
        return false;
    }
    take.begunOnce = take.recording = true;
    runLog() << "take_begin " << take.folder << " bgr=" << Width << "x" << Height
             << " convert=bgra-to-bgr scale=1x1 pcm_s16le=" << SoundRate << "x2 queue=" << MovieTake::Slots
             << " target=30 time_limit_s=" << LongestTake << " jpeg_limit=" << MostReelBytes << std::endl;
    return true;
}

bool captureTakeFrame(MovieTake& take, const GpuTexture& picture, const JourneyState& journey,
                      std::uint32_t frame, bool focused, double now) {
    if (!take.recording) return true;
    if (take.start < 0) take.start = now;
    try {
        writeLocalSoundtrack(*take.sound, journey, now, focused);
    } catch (const std::runtime_error& problem) {
        return finishTake(take, now, "failed", problem.what());
    }
    const MovieWriter::Totals totals = take.writer->totals();
    // Comes before the copying below, so that slots which the writer has just finished can serve
    // this frame.
    countWritten(take, totals.pictures);
    if (!totals.problem.empty()) return finishTake(take, now, "failed", totals.problem);
    // Keeps room for the largest possible size of each picture not yet written and of the next
    // one: with 3 pending, four must still fit. Reaching a cap is no failure, so the result is
    // true if everything was written.
    if (now - take.start >= LongestTake ||
        (take.pending + 1) * MostPictureBytes + totals.bytes > MostReelBytes)
        return finishTake(take, now, "cap", {});
    handOverWhenDue(take, frame);
    copyPicture(take, picture, frame, now);
    return true;
}

bool endMovieTake(MovieTake& take, double now, const char* reason) {
    // True also when no take is running, for example after a cap has ended it.
    return !take.recording || finishTake(take, now, reason, {});
}

void closeMovieTake(MovieTake& take) {
    if (take.recording) {
        take.recording = false;
        // There is no drain here: copies that the writer was not given are dropped and remain in
        // the logged pending count.
        const MovieWriter::Totals totals = take.writer->finish();
        countWritten(take, totals.pictures);
        runLog() << "take_incomplete " << take.folder << " frames=" << totals.pictures
                 << " pending=" << take.pending << " bytes=" << totals.bytes
                 << " peak_work_ms=" << totals.longestWork * 1000
                 << " encode_ms=" << totals.longestEncoding * 1000
                 << " write_ms=" << totals.longestWrite * 1000 << std::endl;
    }
    take.writer.reset();
    take.slots = {};
}
