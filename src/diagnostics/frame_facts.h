// What one frame of the main loop was: every telemetry file is made of these records.
#pragma once

#include <cstddef>
#include <cstdint>

struct FrameFacts {
    std::uint32_t frame = 0;
    double worldSeconds = 0;  // since the world was ready
    double dt = 0;
    // Steady clock, seconds: the frame begins, its wait for the display ends, its work ends, it is shown.
    double start = 0, waitEnd = 0, workEnd = 0, presentEnd = 0;
    bool ready = false, drawn = false, presented = false;
    bool keyboard = false;  // the window has it
    bool focus = false;     // ... and is in front
    int width = 0, height = 0;
    int syncInterval = 1;
    std::uint32_t expiredWaits = 0;  // for the display, in this frame

    // Tile streaming
    std::size_t pendingTiles = 0;
    std::uint32_t missingTiles = 0, residentTiles = 0, evictions = 0, uploadedBytes = 0;
    std::uint32_t installedTiles = 0, lastUploadBytes = 0;
    double tileBuildMillis = 0;  // of the workers, for what they handed over in this frame
    bool fullGround = false;     // the player stands on a tile in full detail
    std::uint64_t meshBytes = 0;

    int audioRetained = -1;  // sound blocks still queued at the refill
    std::uint32_t audioEmptyTotal = 0;

    // Sums of the run: frames whose walker stood below the surface, or on a tile without full detail
    int collisionFailures = 0, underfootLate = 0;
};
