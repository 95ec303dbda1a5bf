// Picture files: PNG written row by row, so that a frame never waits for a whole picture, and JPEG.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// 32-bit pixels in the order blue, green, red, alpha. A failing write throws (checkGraphics).
class PngWriter {
  public:
    PngWriter(const std::string& path, int width, int height);
    ~PngWriter();  // a file that was not finished stays incomplete
    PngWriter(const PngWriter&) = delete;
    PngWriter& operator=(const PngWriter&) = delete;

    void writeRows(const void* firstRow, std::size_t rowPitch, int rows);
    void finish();  // after the last row

  private:
    struct State;
    std::unique_ptr<State> state_;
};

// Reads any PNG as blue, green, red, alpha without padding. Throws when the file is no PNG.
struct Picture {
    int width = 0, height = 0;
    std::vector<std::uint8_t> pixels;
};
Picture readPng(const std::string& path);

// One complete JPEG file from 24-bit pixels in the order blue, green, red; quality 0 to 1.
// Returns its size in `out`, or 0 when `capacity` is too small.
std::size_t encodeJpeg(const std::uint8_t* pixels, int width, int height, double quality, std::uint8_t* out,
                       std::size_t capacity);
