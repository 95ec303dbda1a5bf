// Where the milliseconds of one frame go; the frame journal copies this record row by row.
#pragma once

#include <array>
#include <cstdint>

enum FrameStage {
    StageInput,
    StageRestore,
    StageControls,
    StageSim,
    StageSave,
    StageCamera,
    StageStream,
    StageSun,
    StageAudio,
    StageChecks,
    StageScene,
    StageLabels,
    StageCapture,
    StageAfter,
    StageHealth,
    StageJournal,
    FrameStageCount
};

// The scene render ends each of its stages with a mark; mark 0 begins the frame.
inline constexpr int SceneMarks = 17;
inline constexpr const char* SceneStageNames[SceneMarks] = {
    "begin", "shadow",  "structures", "leaves",  "land",      "lighting", "trunks",    "canopy", "sky",
    "banks", "vehicle", "river",      "prepare", "firmament", "cloud",    "composite", "hud"};

struct FrameStageTimes {
    std::array<float, FrameStageCount> stage{};  // all times in milliseconds
    float scenePeak = 0;                         // the longest stage of the scene render ...
    std::uint32_t scenePeakStage = 0;            // ... and its mark, 1 to 16
    float writerWait = 0, firstDraw = 0, loadingPause = 0, presentStats = 0, openingNote = 0;
    double lastMark = 0;        // steady clock, seconds; 0: this frame is not timed
    double renderMark = 0;      // the same within the scene render
    std::uint32_t keyCode = 0;  // of the function key handled in the frame: 5, 7, 8 or 9
};

// Gives the slot the time since the last mark. Does nothing in a frame that is not timed.
void markFrameStage(FrameStageTimes& times, FrameStage stage);
