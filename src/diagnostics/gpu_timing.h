// What the graphics card needs for a frame and for each of its stages, measured without ever waiting:
// twelve sets of queries in turn, each read when its turn comes round again.
#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "diagnostics/frame_stages.h"
#include "platform/gpu.h"

inline constexpr int TimingSets = 12;

// At the end of a run: calls `read` for each set until its times have arrived, or have had time enough.
void awaitTimes(Gpu& gpu, const std::function<bool(int set)>& read);

// "bench": the whole frame between two marks.
struct FrameTimer {
    struct Set {
        GpuQuery begin, end;
        int sample = -1;  // that it measures, -1: free
    };
    std::array<Set, TimingSets> sets;
    int current = -1;
};

// "profile": a mark at the end of each stage; for one frame of each view also what the stages drew.
struct StageTimer {
    struct Set {
        std::array<GpuQuery, SceneMarks> marks;
        int sample = -1;
    };
    struct Load {
        GpuQuery query;
        std::string view;
        int stage;  // 1 to 16
    };
    std::array<Set, TimingSets> sets;
    std::vector<Load> loads;
    int current = -1;
    bool timed = false, counted = false;  // this frame: its times, its loads
};
