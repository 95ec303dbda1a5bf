/*
 * Photographs a known 320 by 300 picture and compares the decoded PNG with the source bytes. A job
 * is started by beginPhoto and then driven by encodePhotoSlice until it is no longer pending, or
 * finished in one call by waitPhotograph; writePhotoPngNow takes no job. The fixture gives each
 * test a new Gpu, job and folder, so a picture written by one test can't block the same name in
 * the next.
 */
#include "diagnostics/photograph.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "../support/png_file.h"
#include "diagnostics/guard/resource_guard.h"

namespace fs = std::filesystem;

namespace {

class PhotographTest : public testing::Test {
  protected:
    PhotographTest() {
        gpu.open(0);
        // The values wrap at 256 and rise by 3 after every 50 bytes, which fits neither a pixel
        // nor a row, so swapped channels or shifted rows show up in the comparison.
        for (std::size_t i = 0; i < pixels.size(); ++i)
            pixels[i] = static_cast<std::uint8_t>(i / 50 * 3 + i % 4 * 60);
        picture = gpu.createTarget(Width, Height, GpuFormat::BGRA8);
        gpu.updateTexture(picture, pixels.data());
        fs::create_directories(folder);
    }
    ~PhotographTest() override { fs::remove_all(folder); }

    static constexpr int Width = 320, Height = 300;
    fs::path folder = fs::path(testing::TempDir()) / ("kelva-photos-" + std::to_string(processId()));
    Gpu gpu{{}};
    GpuTexture picture;
    std::vector<std::uint8_t> pixels = std::vector<std::uint8_t>(Width * Height * 4);
    PhotoJob job;
    ResourceGuard guard;
};

TEST_F(PhotographTest, SlicesMakeTheWholePicture) {
    const std::string path = folder / "slices.png";
    ASSERT_TRUE(beginPhoto(job, gpu, picture, path));
    // 300 rows in groups of 96 make three full groups and one of 12, which is why more than three
    // groups are expected below.
    EXPECT_EQ(job.groupRows, 96);
    EXPECT_FALSE(beginPhoto(job, gpu, picture, folder / "other.png"));  // one at a time
    gpu.setTargets({&picture});                                         // the next frame draws over it
    gpu.clearColour(0, 0, 0, 0);
    gpu.submit();
    // The limit of 20 s turns a job that never ends into a failed test instead of a hanging one.
    const double end = nowSeconds() + 20;
    while (job.pending() && nowSeconds() < end) encodePhotoSlice(job, gpu, false);
    EXPECT_GT(job.groups, 3);
    EXPECT_EQ(readPng(path).pixels, pixels);
    EXPECT_FALSE(beginPhoto(job, gpu, picture, path));  // never over an older one
}

TEST_F(PhotographTest, ShutDownFinishesIt) {
    ASSERT_TRUE(beginPhoto(job, gpu, picture, folder / "last.png"));
    waitPhotograph(job, gpu, guard);
    EXPECT_FALSE(job.pending());
    EXPECT_EQ(readPng(folder / "last.png").pixels, pixels);
}

TEST_F(PhotographTest, AFolderThatCannotBeWrittenLosesThePhotographAlone) {
    ASSERT_TRUE(beginPhoto(job, gpu, picture, folder / "missing/lost.png"));
    gpu.submit();
    // After the loop this holds the answer of the last slice, the one that ended the job.
    bool kept = true;
    while (job.pending()) kept = encodePhotoSlice(job, gpu, false);
    EXPECT_FALSE(kept);
    EXPECT_TRUE(beginPhoto(job, gpu, picture, folder / "next.png"));
}

TEST_F(PhotographTest, AtOnce) {
    writePhotoPngNow(gpu, picture, folder / "now.png");
    EXPECT_EQ(readPng(folder / "now.png").pixels, pixels);
}

}  // namespace
