// Picture files: PNG written row by row, so that a frame never waits for a whole picture, and JPEG.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>

// 32-bit pixels in the order blue, green, red, alpha. The file has its name once it is whole. A failing write
// throws (checkGraphics).
class PngWriter {
  public:
    PngWriter(const std::string& path, int width, int height);
    ~PngWriter();  // removes a picture that was not finished
    PngWriter(const PngWriter&) = delete;
    PngWriter& operator=(const PngWriter&) = delete;

    void writeRows(const void* firstRow, std::size_t rowPitch, int rows);
    void finish();  // after the last row

  private:
    struct State;
    std::unique_ptr<State> state_;
};

// One complete JPEG file from 32-bit pixels in the order blue, green, red, alpha; quality 0 to 1.
// Returns its size in `out`, or 0 when `capacity` is too small.
std::size_t encodeJpeg(const std::uint8_t* pixels, int width, int height, double quality, std::uint8_t* out,
                       std::size_t capacity);
