// Movie takes: the presented frames as JPEG pictures, 30 a second, with their times and the sound.
#pragma once

#include <string>

#include "diagnostics/frame_facts.h"

class Gpu;  // platform/gpu.h

struct MovieTake {
    bool begunOnce = false;  // a run records one take at most
    bool recording = false;
    std::string folder;  // once it has been made
};
bool beginMovieTake(MovieTake& take, Gpu& gpu, const std::string& baseName);
void captureTakeFrame(MovieTake& take, Gpu& gpu, const FrameFacts& facts, double now);
void endMovieTake(MovieTake& take, Gpu& gpu, double now, const char* reason);
void closeMovieTake(MovieTake& take);  // reports a take that was not ended
