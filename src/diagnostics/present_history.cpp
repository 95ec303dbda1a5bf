/*
 * Gathers frame times and writes them to the run log. The monitor collects slow frames and the
 * first presents until logPresentHistory writes both lists, once. The frame rate figures are
 * separate: updateFrameTimeStats fills a batch of samples, works out both figures when the batch
 * is full, and keeps them on show while the next one fills. logPoseLine keeps no state of its own
 * and writes one line from what it is given.
 */
#include "diagnostics/present_history.h"

#include <algorithm>
#include <cmath>
#include <ostream>

#include "foundation/maths.h"
#include "foundation/run_log.h"

namespace {

constexpr std::size_t MostArrivals = 48;

}  // namespace

void noteOpeningHitch(EarlyFrameMonitor& monitor, const FrameFacts& facts, double wallSeconds) {
    monitor.hitches.push_back({facts, wallSeconds});
}

void recordArrivalPresent(EarlyFrameMonitor& monitor, const FrameFacts& facts) {
    std::vector<EarlyFrameMonitor::Arrival>& arrivals = monitor.arrivals;
    if (arrivals.size() == MostArrivals) return;
    // The first arrival is measured against itself, which makes its interval 0.
    const double last = arrivals.empty() ? facts.presentEnd : arrivals.back().facts.presentEnd;
    arrivals.push_back({facts, facts.presentEnd - last});
}

void logPresentHistory(EarlyFrameMonitor& monitor) {
    // Without an arrival nothing is written and the flag stays clear, so a later call can still
    // write the hitches too.
    if (monitor.written || monitor.arrivals.empty()) return;
    monitor.written = true;
    std::ostream& log = runLog();
    log.precision(8);
    for (const auto& [facts, wall] : monitor.hitches) {
        log << "opening_slow frame=" << facts.frame << " world=" << facts.worldSeconds << " dt=" << facts.dt
            << " wall=" << wall << " pending=" << facts.pendingTiles << " upload=" << facts.uploadedBytes
            << "\n";
    }
    // The driver does not count what reached the screen: its statistics have the status 1, not asked.
    for (const auto& [facts, sinceLast] : monitor.arrivals) {
        log << "arrival_present frame=" << facts.frame << " ready=" << facts.ready
            << " world=" << facts.worldSeconds << " submit_ms=" << (facts.workEnd - facts.waitEnd) * 1000
            << " present_ms=" << (facts.presentEnd - facts.workEnd) * 1000
            << " interval_ms=" << sinceLast * 1000 << " wait_ms=" << (facts.waitEnd - facts.start) * 1000
            << " upload=" << facts.uploadedBytes
            << " statistics=1 submitted=0 displayed=0 refresh=0 sync=0\n";
    }
    log.flush();
}

void updateFrameTimeStats(FrameTimeStats& stats, bool counts, double wallSeconds) {
    // The negated comparison also catches NaN, which would otherwise spoil the sum for the whole
    // batch.
    if (!counts || !(wallSeconds > 0) || !std::isfinite(wallSeconds)) {
        stats = {};
        return;
    }
    stats.samples[stats.count++] = wallSeconds;
    stats.sum += wallSeconds;
    const int count = stats.count;
    // A batch ends after one second or with a full array, whichever comes first; this also keeps
    // the index above within the array.
    if (stats.sum < 1 && count < static_cast<int>(stats.samples.size())) return;
    // The rank is rounded up, then made an index from 0: 60 samples give 5799 / 100 = 57, so index
    // 56; a single sample gives index 0.
    const auto percentile = stats.samples.begin() + (count * 95 + 99) / 100 - 1;
    // This reorders the samples, which does no harm because the batch is dropped below.
    std::nth_element(stats.samples.begin(), percentile, stats.samples.begin() + count);
    stats.framesPerSecond = static_cast<int>(std::lround(count / stats.sum));
    // Seconds to tenths of a millisecond: 0.0167 becomes 167.
    stats.p95Tenths = static_cast<int>(std::lround(*percentile * 10000));
    stats.count = 0;
    stats.sum = 0;
}

void logPoseLine(const JourneyState& journey, const FrameFacts& facts) {
    const Vec3 player = journey.playerPos;
    runLog() << std::fixed;
    runLog().precision(3);
    runLog() << facts.worldSeconds << " focus=" << facts.focus << " foot=" << !journey.aboard
             << " rest=" << journey.landed << " x=" << player.x << " y=" << player.y << " z=" << player.z
             << " yaw=" << std::fmod(journey.yaw, 2 * Pi) << " pitch=" << journey.pitch
             << " speed=" << horizontalLength(journey.shipVel) << " vy=" << journey.shipVel.y
             << " agl=" << vimanaHeightAboveGround(journey)
             << " craft=" << vectorLength(player - journey.shipPos) << " mute=" << journey.mute
             << " evicted=" << facts.evictions << " heading=" << journey.heading << " orbit=" << journey.orbit
             << " hits=" << journey.contacts << " view=" << (journey.pilot ? "pilot" : "chase") << std::endl;
}
