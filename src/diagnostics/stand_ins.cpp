// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include "diagnostics/flight_log.h"
#include "diagnostics/movie_take.h"
#include "diagnostics/present_history.h"
#include "diagnostics/reports.h"

bool openFlightLog(FlightLogRecorder& recorder, const std::string&) {
    if (recorder.openedOnce) return false;
    return recorder.active = recorder.openedOnce = true;
}
void recordFlightSample(FlightLogRecorder&, const FrameFacts&, const JourneyState&, const CameraPose&, double,
                        bool, bool) {}
void appendFrameJournalRecord(FlightLogRecorder&, const FrameFacts&, const JourneyState&,
                              const FrameStageTimes&) {}
void endFlightLog(FlightLogRecorder& recorder) { recorder.active = false; }
void writeFrameJournal(FlightLogRecorder&) {}

void noteOpeningHitch(EarlyFrameMonitor&, const FrameFacts&, double) {}
void recordArrivalPresent(EarlyFrameMonitor&, const FrameFacts&) {}
void logPresentHistory(EarlyFrameMonitor&) {}
void updateFrameTimeStats(FrameTimeStats&, bool, double) {}
void logPoseLine(const JourneyState&, const FrameFacts&) {}

void beginBenchFrame(BenchRecord&, Gpu&) {}
void recordBenchSample(BenchRecord& bench, Gpu&, const std::string& phase, const FrameFacts& facts,
                       const JourneyState& journey, double workMillis) {
    bench.samples.push_back({phase, facts, journey, 0, workMillis});
}
void writeBenchReport(BenchRecord&, Gpu&, const std::string&) {}

void beginProfileSample(ProfileRecord& profile, Gpu&, const std::string& view, std::uint32_t frame,
                        int number) {
    profile.samples.push_back({view, frame, number});
}
void endProfileFrame(ProfileRecord& profile, Gpu&, double workMillis, bool focus) {
    profile.samples.back().workMillis = workMillis;
    profile.samples.back().focus = focus;
}
void writeProfileReport(ProfileRecord&, Gpu&, const std::string&) {}

bool beginMovieTake(MovieTake&, Gpu&, const std::string&) { return false; }
void captureTakeFrame(MovieTake&, Gpu&, const FrameFacts&, double) {}
void endMovieTake(MovieTake& take, Gpu&, double, const char*) { take.recording = false; }
void closeMovieTake(MovieTake&) {}
