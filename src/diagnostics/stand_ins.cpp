// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include "diagnostics/movie_take.h"
#include "diagnostics/present_history.h"
#include "diagnostics/reports.h"

void noteOpeningHitch(EarlyFrameMonitor&, const FrameFacts&, double) {}
void recordArrivalPresent(EarlyFrameMonitor&, const FrameFacts&) {}
void logPresentHistory(EarlyFrameMonitor&) {}
void updateFrameTimeStats(FrameTimeStats&, bool, double) {}
void logPoseLine(const JourneyState&, const FrameFacts&) {}

void writeBenchReport(BenchRecord&, Gpu&, const std::string&) {}

bool beginMovieTake(MovieTake&, Gpu&, const std::string&) { return false; }
void captureTakeFrame(MovieTake&, Gpu&, const FrameFacts&, double) {}
void endMovieTake(MovieTake& take, Gpu&, double, const char*) { take.recording = false; }
void closeMovieTake(MovieTake&) {}
