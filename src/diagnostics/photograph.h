// Photographs of the presented picture, as PNG files: at once for the study modes, or in small slices over
// the next frames, so that F12 never holds up the game.
#pragma once

#include <memory>
#include <string>

#include "platform/gpu.h"
#include "platform/picture.h"

struct ResourceGuard;  // diagnostics/guard/

void writePhotoPngNow(Gpu& gpu, const GpuTexture& picture, const std::string& path);

struct PhotoJob {
    GpuCopy copy;                     // while a photograph is pending
    std::unique_ptr<PngWriter> file;  // once the card has handed the picture over
    std::string path;
    int width = 0, height = 0, rowsDone = 0;
    int groupRows = 0;  // a slice; follows the time that the last one took
    int groups = 0;
    double start = 0, peakSlice = 0, total = 0;  // seconds

    bool pending() const { return copy != nullptr; }
};

// False while another photograph is being written, or when the file exists.
bool beginPhoto(PhotoJob& job, Gpu& gpu, const GpuTexture& picture, const std::string& path);
// Once a frame; does nothing without a photograph. False when the file cannot be written: the job is over.
bool encodePhotoSlice(PhotoJob& job, Gpu& gpu, bool finish);
void waitPhotograph(PhotoJob& job, Gpu& gpu, ResourceGuard& guard);  // at shut-down
