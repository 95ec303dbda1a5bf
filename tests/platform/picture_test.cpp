/*
 * Writes pictures as PNG and JPEG and checks that the result is either whole or an error.
 * PngWriter takes rows in order, and the file appears under its name only after finish; encodeJpeg
 * fills the caller's buffer and returns the size used.
 */
#include "platform/picture.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <filesystem>
#include <stdexcept>
#include <string>

#include "../support/png_file.h"
#include "platform/system.h"

namespace {

// Channels differ by 60 and pixels by 3, modulo 256: pixel 1 is 3, 63, 123, 183, and pixel 100
// starts at 300 - 256 = 44.
std::vector<std::uint8_t> gradient(int width, int height) {
    std::vector<std::uint8_t> pixels(static_cast<std::size_t>(width) * height * 4);
    for (std::size_t i = 0; i < pixels.size(); ++i)
        pixels[i] = static_cast<std::uint8_t>(i / 4 * 3 + i % 4 * 60);
    return pixels;
}

TEST(Picture, PngRowsComeBackAsTheyWere) {
    constexpr int Width = 37, Height = 20, Pitch = 160;  // rows with padding, as a card hands them out
    // Filled to the full pitch of 40 pixels, so the 12 bytes after each row's 148 hold values that
    // would show if they got into the picture.
    const auto pixels = gradient(Pitch / 4, Height);
    const std::string path = testing::TempDir() + "kelva-rows-" + std::to_string(processId()) + ".png";
    PngWriter writer(path, Width, Height);
    writer.writeRows(pixels.data(), Pitch, 13);
    writer.writeRows(pixels.data() + 13 * Pitch, Pitch, 7);
    EXPECT_FALSE(std::filesystem::exists(path)) << "half a picture";
    writer.finish();

    const Picture read = readPng(path);
    ASSERT_EQ(read.width, Width);
    ASSERT_EQ(read.height, Height);
    for (int y = 0; y < Height; ++y) {
        for (int x = 0; x < Width * 4; ++x) ASSERT_EQ(read.pixels[y * Width * 4 + x], pixels[y * Pitch + x]);
    }
    std::remove(path.c_str());
}

TEST(Picture, AFailedWriteIsAnError) {
    EXPECT_THROW(PngWriter("/no/such/folder/x.png", 4, 4), std::runtime_error);
    // By a link of its own: the half picture is removed, and the device must stay.
    const std::string path = testing::TempDir() + "kelva-full-" + std::to_string(processId()) + ".png";
    std::filesystem::create_symlink("/dev/full", path + ".tmp");
    {
        PngWriter full(path, 512, 512);
        const auto pixels = gradient(512, 512);
        // The full device may be noticed while rows are written or only at the end, so either call
        // may throw.
        EXPECT_THROW((full.writeRows(pixels.data(), 512 * 4, 512), full.finish()), std::runtime_error);
    }
    // Checked after the block above, when the writer's destructor has run.
    EXPECT_FALSE(std::filesystem::is_symlink(path + ".tmp"));
    EXPECT_FALSE(std::filesystem::exists(path));
}

TEST(Picture, AJpegIsCompleteOrRefused) {
    const auto pixels = gradient(64, 48);
    std::vector<std::uint8_t> out(1 << 16);
    const std::size_t size = encodeJpeg(pixels.data(), 64, 48, 0.837, out.data(), out.size());
    ASSERT_GT(size, 100u);
    EXPECT_EQ(out[0], 0xFF);
    EXPECT_EQ(out[1], 0xD8);
    EXPECT_EQ(out[size - 2], 0xFF);
    EXPECT_EQ(out[size - 1], 0xD9);
    // A buffer ten bytes too small gives 0, not a cut picture.
    EXPECT_EQ(encodeJpeg(pixels.data(), 64, 48, 0.837, out.data(), size - 10), 0u);
}

}  // namespace
