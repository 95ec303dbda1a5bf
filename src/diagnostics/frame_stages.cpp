#include "diagnostics/frame_stages.h"

#include <chrono>

void markFrameStage(FrameStageTimes& times, FrameStage stage) {
    if (times.lastMark == 0) return;
    const double now =
        std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
    times.stage[stage] = static_cast<float>((now - times.lastMark) * 1000);
    times.lastMark = now;
}
