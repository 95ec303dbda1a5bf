/*
 * Each mark ends one stage and begins the next, so the times join without gaps.
 */
#include "diagnostics/frame_stages.h"

#include "platform/system.h"

void markFrameStage(FrameStageTimes& times, FrameStage stage) {
    if (times.lastMark == 0) return;
    const double now = nowSeconds();
    times.stage[stage] = static_cast<float>((now - times.lastMark) * 1000);
    times.lastMark = now;
}
