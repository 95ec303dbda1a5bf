// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include "diagnostics/movie_take.h"

bool beginMovieTake(MovieTake&, Gpu&, const std::string&) { return false; }
void captureTakeFrame(MovieTake&, Gpu&, const FrameFacts&, double) {}
void endMovieTake(MovieTake& take, Gpu&, double, const char*) { take.recording = false; }
void closeMovieTake(MovieTake&) {}
