/*
 * Samples the journey, the streamed ground and the weather at a limited rate and hands each sample
 * as a CSV line to the recorder's writer. openFlightLog has to succeed first; it also starts the
 * frame journal under the same ending. recordFlightSample then gathers its findings into a Row,
 * which five column functions turn into text, and the same functions produce the header. The
 * recorder carries the row count, the time of the next row and the ground already visited from
 * call to call. The log ends on request, at its row limit or at the first failed write.
 */
#include "diagnostics/flight_log.h"

#include <algorithm>
#include <filesystem>
#include <ostream>

#include "diagnostics/csv_line.h"
#include "diagnostics/guard/resource_guard.h"
#include "foundation/run_log.h"
#include "journey/boats.h"
#include "journey/errand.h"
#include "journey/shown_weights.h"
#include "journey/whereabouts.h"
#include "world/layout/grid.h"
#include "world/surface/surface.h"
#include "world/weather/weather.h"

namespace {

constexpr double RowInterval = 0.04;  // seconds
// At 0.04 s or more between rows, this many cover at least 600 seconds.
constexpr int MostRows = 15000;
// Limits the work of trackGround, which goes through all the remembered tiles for each row. Once
// the map is full, new ground is no longer added, but known ground is still followed.
constexpr std::size_t MostTrodden = 640;
constexpr int FullDetail = 48;  // segments

// What a row tells that has to be worked out first.
struct Findings {
    // The same steady clock that sets the time of the next row. It is read once per sample, so
    // that "clock" and "remaining" in a row agree.
    double clock = 0;
    int detail = 0;
    bool back = false;  // the ground under the player came back in full detail
    double floor = 0, heightAboveGround = 0, stormShelf = 0, shelter = 0;
    bool atHelm = false, atBed = false;
    int atBell = -1;
    std::uint64_t workingSet = 0;
    Vec3 station, ferry;  // the player in the hall's frame; the white ferry
    WeatherSample weather{};
};

// Holds references to everything but the findings, so a Row must not outlive the call that builds
// it.
struct Row {
    const FlightLogRecorder& recorder;
    const ResourceGuard& guard;
    const FrameFacts& facts;
    const FlightMoment& moment;
    Findings found;
};

void addFlight(CsvLine& line, const Row& row) {
    const FrameFacts& f = row.facts;
    const JourneyState& j = row.moment.journey;
    // The row is counted only after it has been written, so the first one has sequence 0.
    line.add("sequence", row.recorder.rows, "frame", f.frame, "clock", row.found.clock);
    line.add("world", f.worldSeconds, "ready", f.ready, "focus", f.keyboard, "width", f.width);
    line.add("x", j.playerPos.x, "y", j.playerPos.y, "z", j.playerPos.z);
    line.add("sx", j.shipPos.x, "sy", j.shipPos.y, "sz", j.shipPos.z);
    line.add("vx", j.shipVel.x, "vy", j.shipVel.y, "vz", j.shipVel.z);
    line.add("yaw", j.yaw, "pitch", j.pitch, "heading", j.heading, "bank", j.bank, "orbit", j.orbit);
    line.add("agl", row.found.heightAboveGround, "floor", row.found.floor);
    line.add("aboard", j.aboard, "landed", j.landed, "pilot", j.pilot, "mute", j.mute);
    line.add("gangway", j.landed && j.support.gangway, "hits", j.contacts);
}

void addStreamingAndCamera(CsvLine& line, const Row& row) {
    const FrameFacts& f = row.facts;
    const CameraPose& pose = row.moment.pose;
    const TileKey tile = tileKeyAt(row.moment.journey.playerPos);
    line.add("late", f.underfootLate, "missing", f.missingTiles, "pending", f.pendingTiles);
    line.add("evictions", f.evictions, "tiles", f.residentTiles, "mesh", f.meshBytes);
    line.add("upload", f.uploadedBytes, "working", row.found.workingSet);
    line.add("local_peak", row.guard.localPeak, "nonlocal_peak", row.guard.sharedPeak);
    line.add("recording", row.moment.takeRecording, "dt", f.dt);
    line.add("eyeX", pose.eye.x, "eyeY", pose.eye.y, "eyeZ", pose.eye.z);
    line.add("dx", pose.dir.x, "dy", pose.dir.y, "dz", pose.dir.z, "roll", pose.roll);
    line.add("tile_i", tile.x, "tile_j", tile.z, "detail", row.found.detail);
    line.add("retired", row.recorder.retired, "revisited", row.recorder.revisited);
    line.add("back", row.found.back, "observed", row.recorder.trodden.size());
    line.add("sky_clock", row.moment.lightTime);
}

void addPlaceAndBells(CsvLine& line, const Row& row) {
    const JourneyState& j = row.moment.journey;
    const BellState& bells = j.bellState;
    const Findings& found = row.found;
    line.add("place", j.place, "transfer", j.transfer.kind);
    line.add("port", j.support.port, "starboard", j.support.starboard);
    line.add("stationX", found.station.x, "stationY", found.station.y, "stationZ", found.station.z);
    line.add("atHelm", found.atHelm, "atBed", found.atBed, "foreground", row.facts.focus);
    line.add("bells", bells.bells, "wind", bells.wind, "front", bells.front, "waiting", bells.waiting);
    line.add("rested", bells.rested, "home", bells.home, "atBell", found.atBell, "echo", bells.echo);
    line.add("exposure", found.stormShelf, "airTime", bells.airTime);
}

void addMachine(CsvLine& line, const Row& row) {
    const FlightMoment& moment = row.moment;
    line.add("stable", moment.stableFrames, "locked", moment.presetLocked);
    // Stays at 0 once the deadline has passed: a deadline of 12 at clock 15 gives 0, not -3.
    line.add("remaining", std::max(moment.trialDeadline - row.found.clock, 0.0));
    line.add("temperature", row.guard.temperature, "telemetry", row.guard.sensorValid);
    line.add("photo", moment.photoPending);
}

void addStory(CsvLine& line, const Row& row) {
    const JourneyState& j = row.moment.journey;
    const FerryState& ferry = j.ferry;
    const WeatherSample& weather = row.found.weather;
    line.add("hold", j.hold, "hull", j.hull, "tirun", j.outsideView, "watch", j.watch);
    line.add("spare", j.spare, "stored", j.stored, "shut", j.shut, "sheltered", row.found.shelter);
    line.add("falls", j.falls, "tows", j.tows, "repairs", j.repairs, "rests", j.rests);
    line.add("heldTime", j.heldTime, "contacts", j.contacts, "note", j.note);
    line.add("emergency", j.emergency, "drop", j.drop, "bandage", j.bandage);
    line.add("ash", weather.ash, "rain", weather.rain, "storm", weather.storm);
    line.add("mission", ferry.mission, "crossing", ferry.crossing, "donated", ferry.donated);
    line.add("diverted", ferry.diverted, "coilPaid", ferry.coilPaid, "screenPull", ferry.screenPull);
    line.add("pressure", ferry.pressure, "ferryTime", ferry.ferryTime, "mooredAt", ferry.mooredAt);
    line.add("brace", j.brace, "floorFailures", row.facts.collisionFailures);
    line.add("lamp", j.lamp, "kindled", j.kindled, "replyTime", j.replyTime);
    line.add("ferryX", row.found.ferry.x, "ferryY", row.found.ferry.y, "ferryZ", row.found.ferry.z);
    line.add("glass", j.glass);
}

// The order of this list is the order of the columns. Header and rows both go through it, so a new
// column function is needed here only once.
std::string flightLine(CsvLine::Kind kind, const Row& row) {
    CsvLine line(kind);
    for (const auto add : {addFlight, addStreamingAndCamera, addPlaceAndBells, addMachine, addStory})
        add(line, row);
    return line.text();
}

// Default values are enough, as a header prints names only. The moment made here has an empty
// groundDetail, so no column function may call it; trackGround does that beforehand, for real
// rows.
std::string headerLine(const FlightLogRecorder& recorder) {
    const ResourceGuard guard;
    const JourneyState journey;
    return flightLine(CsvLine::Header, {recorder, guard, {}, {journey, {}}, {}});
}

// Notes which ground has left the graphics card since the player stood on it, and whether this has come back.
void trackGround(FlightLogRecorder& recorder, const FrameFacts& facts, const FlightMoment& moment,
                 Findings& found) {
    // Until the world is ready no ground is judged, and detail and back keep their defaults.
    if (!facts.ready) return;
    const TileKey here = tileKeyAt(moment.journey.playerPos);
    // A missing tile (-1) is logged as 0, just like one that is there but not drawn.
    found.detail = std::max(moment.groundDetail(here), 0);
    for (auto& [key, gone] : recorder.trodden) {
        // Only a negative answer counts as gone; a tile that is merely not drawn (0) is still
        // there. Tiles already marked are skipped, so that one loss is not counted again in each
        // row.
        if (gone || moment.groundDetail(key) >= 0) continue;
        gone = true;
        ++recorder.retired;
    }
    // Coarser ground is neither remembered nor taken as a return: a lost tile that comes back with
    // fewer than 48 segments stays marked until it has full detail under the player.
    if (found.detail < FullDetail) return;
    const auto known = recorder.trodden.find(here);
    if (known == recorder.trodden.end()) {
        if (recorder.trodden.size() < MostTrodden) recorder.trodden.emplace(here, false);
    } else if (known->second) {
        // Clearing the mark lets the next loss count again. Leaving, returning and leaving once
        // more gives retired 2 and revisited 1.
        known->second = false;
        found.back = true;
        ++recorder.revisited;
        runLog() << "tile_return " << here.x << " " << here.z << " frame=" << facts.frame
                 << " detail=" << found.detail << " speed=" << horizontalLength(moment.journey.shipVel)
                 << std::endl;
    }
}

// Fills in the findings that depend on the journey alone, and the memory of the process. Unlike
// trackGround it keeps nothing from one row to the next.
void lookAround(const JourneyState& journey, Findings& found) {
    const FerryState& ferry = journey.ferry;
    found.floor = topSurfaceHeightAt(journey.playerPos);
    found.heightAboveGround = vimanaHeightAboveGround(journey);
    found.stormShelf = stormShelfIntensity(journey.bellState.front, journey.shipPos);
    found.shelter = shelterFactor(journey);
    found.atHelm = atHelmSeat(journey);
    found.atBed = walkerAtDaybed(journey);
    found.atBell = siteIndexAtPlayer(journey);
    found.station = toVimanaLocal(journey);
    found.ferry = ferryPosition(ferry);
    found.weather = sampleWeatherSchedule(journey.watch);
    ProcessFigures process;
    // If the figures cannot be read, the working set stays 0 in the row.
    if (readProcessFigures(process)) found.workingSet = process.workingSet;
}

// Looks at the entry itself without following a link, so even a link to nowhere makes the name
// taken.
bool taken(const std::string& path) { return std::filesystem::exists(std::filesystem::symlink_status(path)); }

// Both files of one log have the same ending, the first that is free.
std::string freeEnding(const std::string& flight, const std::string& frames) {
    // The process number keeps runs apart, and a counter helps when its name is used already:
    // process 4120 tries 4120.csv, then 4120-1.csv, up to 4120-63.csv. If all 64 are taken, the
    // empty result makes openFlightLog give up.
    const std::string process = std::to_string(processId());
    for (int n = 0; n < 64; ++n) {
        const std::string ending = process + (n > 0 ? "-" + std::to_string(n) : "") + ".csv";
        if (!taken(flight + ending) && !taken(frames + ending)) return ending;
    }
    return "";
}

}  // namespace

bool openFlightLog(FlightLogRecorder& recorder, const std::string& baseName) {
    if (recorder.openedOnce) return false;
    // Set before the attempt, so a failed opening is not tried again either.
    recorder.openedOnce = true;
    const std::string flight = baseName + "-flight-", frames = baseName + "-frames-";
    const std::string ending = freeEnding(flight, frames);
    if (ending.empty() || !recorder.writer.open(flight + ending, headerLine(recorder))) return false;
    // Comes after the flight log has opened; otherwise the journal keeps its empty path and
    // records nothing.
    openFrameJournal(recorder.journal, frames + ending);
    runLog() << "flight_log " << flight + ending << " max_rows=" << MostRows << " hz=25" << std::endl;
    return recorder.active = true;
}

bool recordFlightSample(FlightLogRecorder& recorder, const ResourceGuard& guard, const FrameFacts& facts,
                        const FlightMoment& moment) {
    const double now = nowSeconds();
    // A frame in which no row is due is no failure. After the log has ended this also returns
    // true, so a failed write is reported just once.
    if (!recorder.active || now < recorder.nextRow) return true;
    // Counts from this row and not from the planned time, so a long frame is not followed by a
    // burst of late rows. The interval is a minimum: at a steady 60 frames a second a row falls on
    // every third frame, 0.05 s apart.
    recorder.nextRow = now + RowInterval;
    Row row{recorder, guard, facts, moment, {.clock = now}};
    // Has to run before the line is made, because the row also prints the retired and revisited
    // counts changed here.
    trackGround(recorder, facts, moment, row.found);
    lookAround(moment.journey, row.found);
    const bool written = recorder.writer.write(flightLine(CsvLine::Row, row));
    recorder.rows += written;
    // The last permitted row still returns true; the log then ends in the same call.
    if (!written || recorder.rows == MostRows) endFlightLog(recorder);
    return written;
}

void endFlightLog(FlightLogRecorder& recorder) {
    // Makes a second call harmless, for instance at the end of a run whose log has already stopped
    // at its limit. The frame journal is not ended here.
    if (!recorder.active) return;
    recorder.active = false;
    const LineWriter::Totals totals = recorder.writer.finish();
    // io is 1 only if the writer reports success and has put out as many lines as rows were
    // counted here.
    runLog() << "flight_log_end rows=" << recorder.rows
             << " io=" << (totals.good && totals.lines == recorder.rows) << " emitted=" << totals.lines
             << " max_queue=" << totals.longestQueue << " peak_write_ms=" << totals.longestWrite << std::endl;
}
