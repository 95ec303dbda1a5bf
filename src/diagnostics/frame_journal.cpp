/*
 * Collects one compact record per frame in memory and turns them into CSV text only at the end, so
 * that no file is written while frames are being measured. openFrameJournal must come first: its
 * path switches recording on. appendFrameJournalRecord adds to the list until it is full, and
 * writeFrameJournal takes the path away again and writes everything in one go.
 */
#include "diagnostics/frame_journal.h"

#include <filesystem>
#include <fstream>
#include <ostream>
#include <utility>

#include "diagnostics/csv_line.h"
#include "diagnostics/guard/resource_guard.h"
#include "foundation/run_log.h"

namespace {

// At 60 frames a second this lasts 800 seconds. Later frames are dropped and the earliest are
// kept.
constexpr std::size_t MostRecords = 48000;

// Wraps at 4 GiB: a figure of 5 GiB is logged as 1 GiB.
std::uint32_t lowBits(std::uint64_t bytes) { return static_cast<std::uint32_t>(bytes); }

std::string journalLine(CsvLine::Kind kind, const JournalRecord& r) {
    const FrameFacts& f = r.facts;
    const FrameStageTimes& t = r.times;
    // The clock values are in seconds: from 12.000 to 12.016 gives 16 ms.
    const auto millis = [](double from, double to) { return (to - from) * 1000; };
    CsvLine line(kind);
    line.add("frame", f.frame, "width", f.width, "height", f.height, "bells", r.bells, "place", r.place);
    line.add("focus", f.focus, "ready", f.ready, "draw", f.drawn, "presented", f.presented);
    line.add("aboard", r.aboard, "landed", r.landed, "home", r.home, "temp_valid", r.sensorValid);
    line.add("frame_ms", r.frameMillis, "wait_ms", millis(f.start, f.waitEnd), "cpu_ms",
             millis(f.waitEnd, f.workEnd), "present_ms", millis(f.workEnd, f.presentEnd));
    line.add("world", f.worldSeconds, "start_clock", f.start);
    line.add("x", r.x, "y", r.y, "z", r.z, "bank", r.bank, "front", r.front, "wind", r.wind);
    line.add("temp_dC", r.temperature, "pending", f.pendingTiles, "upload_bytes", f.uploadedBytes);
    line.add("mesh_bytes", lowBits(f.meshBytes), "working_peak_bytes", r.processPeak, "local_peak_bytes",
             r.localPeak);
    // The names are matched to FrameStage by position, so a new stage needs its name at the same
    // place here.
    static constexpr const char* stages[FrameStageCount] = {
        "input_ms",   "restore_ms", "controls_ms", "sim_ms",    "save_ms",  "camera_ms",
        "stream_ms",  "sun_ms",     "audio_ms",    "checks_ms", "scene_ms", "labels_ms",
        "capture_ms", "after_ms",   "health_ms",   "journal_ms"};
    for (int stage = 0; stage < FrameStageCount; ++stage) line.add(stages[stage], t.stage[stage]);
    line.add("slot_key", t.keyCode, "writer_wait_ms", t.writerWait, "scene_peak_stage", t.scenePeakStage,
             "scene_peak_ms", t.scenePeak, "first_draw_ms", t.firstDraw, "loading_pause_ms", t.loadingPause);
    // A frame that was not drawn shows 0 here, whatever interval was set.
    line.add("sync", f.drawn ? f.syncInterval : 0, "expired", f.expiredWaits, "audio_retained",
             f.audioRetained, "audio_empty_total", f.audioEmptyTotal);
    line.add("present_stats_ms", t.presentStats, "opening_note_ms", t.openingNote);
    return line.text();
}

}  // namespace

void openFrameJournal(FrameJournal& journal, const std::string& path) {
    journal.path = path;
    // Room for all records is taken at once, so that adding one never moves the whole list in the
    // middle of a frame.
    journal.records.reserve(MostRecords);
    runLog() << "frame_scene_stages";
    for (int mark = 0; mark < SceneMarks; ++mark) runLog() << " " << mark << "=" << SceneStageNames[mark];
    runLog() << std::endl;
}

void appendFrameJournalRecord(FrameJournal& journal, const ResourceGuard& guard, const FrameFacts& facts,
                              const JourneyState& journey, const FrameStageTimes& times) {
    if (journal.path.empty() || journal.records.size() == MostRecords) return;
    const Vec3 player = journey.playerPos;
    // The braces below do not accept a double for a float without an explicit conversion.
    const auto narrow = [](double value) { return static_cast<float>(value); };
    journal.records.push_back({facts, times, 0, journey.bellState.bells, journey.place, journey.aboard,
                               journey.landed, journey.bellState.home, narrow(player.x), narrow(player.y),
                               narrow(player.z), narrow(journey.bank), narrow(journey.bellState.front),
                               narrow(journey.bellState.wind), guard.sensorValid, guard.temperature,
                               lowBits(guard.processPeak), lowBits(guard.localPeak)});
    // Taken only after the record has been stored, so that the frame time includes the cost of
    // storing it; until then the field holds 0.
    journal.records.back().frameMillis = (nowSeconds() - facts.start) * 1000;
}

void writeFrameJournal(FrameJournal& journal) {
    // Emptying the path first makes a second call do nothing and stops further records, even if
    // the file is then refused.
    const std::string path = std::exchange(journal.path, "");
    if (path.empty()) return;
    std::error_code unreadable;  // then the file cannot be opened either
    if (std::filesystem::exists(std::filesystem::symlink_status(path, unreadable))) {
        runLog() << "frame_journal refused existing path" << std::endl;
        return;
    }
    std::ofstream file(path, std::ios::binary);
    file << journalLine(CsvLine::Header, {});
    for (const JournalRecord& record : journal.records) file << journalLine(CsvLine::Row, record);
    // Closing flushes the last rows, so io in the log line covers them too. A failure is only
    // logged and does not throw.
    file.close();
    runLog() << "frame_journal " << path << " rows=" << journal.records.size()
             << " full=" << (journal.records.size() == MostRecords) << " io=" << file.good() << std::endl;
}
