/*
 * Films a fixed picture through the GPU and checks the files of the take: the reel of JPEG
 * pictures, the table of times and sizes, and the sound. The fixture's film method plays the part
 * of the main loop, capturing a frame, submitting it and waiting for GPU and writer, on a clock
 * that the test moves itself. Afterwards readFilm collects the files, and expectWhole walks
 * through the reel by the sizes in the table.
 */
#include "diagnostics/movie_take.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "diagnostics/guard/resource_guard.h"
#include "platform/system.h"

namespace fs = std::filesystem;

namespace {

TEST(PictureGrid, ThirtyMomentsASecond) {
    struct Case {
        double frame;  // seconds
        int pictures;  // in the first 10 s
    };
    for (const Case& c : {Case{1.0 / 144, 300}, {1.0 / 60, 300}, {1.0 / 24, 240}, {0.05, 200}, {0.62, 17}}) {
        PictureGrid grid;
        int pictures = 0;
        // The small margin keeps a frame that lands on 10 s by rounding from being counted.
        for (int frame = 0; frame * c.frame < 10 - 1e-9; ++frame) {
            if (!grid.isDue(frame * c.frame)) continue;
            // A picture is taken only when due, and pass then moves the grid on. Frames longer
            // than 1/30 s give one picture each and no catching up: at 0.62 s, frames 0 to 16 end
            // at 9.92 s, which makes 17.
            grid.pass(frame * c.frame);
            ++pictures;
        }
        EXPECT_EQ(pictures, c.pictures) << c.frame;
    }
}

struct Film {
    std::vector<std::size_t> sizes;  // of the pictures, from times.csv
    std::string reel;
    std::uintmax_t soundFrames = 0;
};

std::string contents(const fs::path& path) {
    std::ostringstream text;
    text << std::ifstream(path, std::ios::binary).rdbuf();
    return text.str();
}

Film readFilm(const fs::path& folder) {
    Film film;
    film.reel = contents(folder / "reel.mjpg");
    // A sound frame has 4 bytes, two samples of 16 bits.
    film.soundFrames = fs::file_size(folder / "mix.pcm") / 4;
    std::istringstream rows(contents(folder / "times.csv"));
    std::string row;
    std::getline(rows, row);
    EXPECT_EQ(row, "index,frame,elapsed,bytes");
    while (std::getline(rows, row)) film.sizes.push_back(std::stoul(row.substr(row.rfind(',') + 1)));
    return film;
}

// Every row is one whole picture of the reel, and nothing else is in it.
void expectWhole(const Film& film) {
    std::size_t start = 0;
    for (const std::size_t size : film.sizes) {
        ASSERT_LE(start + size, film.reel.size());
        // A JPEG begins with FF D8 and ends with FF D9. Finding both at the borders given by the
        // table shows that sizes and pictures match.
        EXPECT_EQ(film.reel.substr(start, 2), "\xFF\xD8");
        EXPECT_EQ(film.reel.substr(start + size - 2, 2), "\xFF\xD9");
        start += size;
    }
    EXPECT_EQ(start, film.reel.size());
}

// A disk that fills up takes half a picture of the reel, and then nothing more.
void fillDisk(const fs::path& reel) {
    std::ofstream(reel, std::ios::app) << "half a picture";
    // Every write to /dev/full fails as on a full disk.
    const int full = open("/dev/full", O_WRONLY);
    for (const fs::directory_entry& file : fs::directory_iterator("/proc/self/fd")) {
        std::error_code closedMeanwhile;
        // Any descriptor that leads to the reel is replaced in place, so the writer keeps its
        // number and fails at its next write. The links hold absolute paths, so reel must be
        // absolute too. An entry may vanish during the walk; the error code then stands in for an
        // exception, and the empty path matches nothing.
        if (fs::read_symlink(file, closedMeanwhile) == reel) dup2(full, std::stoi(file.path().filename()));
    }
    close(full);
}

class MovieTakeTest : public testing::Test {
  protected:
    MovieTakeTest() {
        gpu.open(0);
        picture = gpu.createTarget(1920, 1080, GpuFormat::BGRA8);
        std::vector<std::uint8_t> pixels(1920 * 1080 * 4);
        // An uneven pattern instead of one colour, so the pictures have some content to compress.
        for (std::size_t i = 0; i < pixels.size(); ++i) pixels[i] = static_cast<std::uint8_t>(i * i >> 9);
        gpu.updateTexture(picture, pixels.data());
        resetJourneyAtStart(journey);
        fs::create_directories(folder);
    }
    ~MovieTakeTest() override {
        closeMovieTake(take);
        fs::remove_all(folder);
    }
    bool begin() { return beginMovieTake(take, gpu, sound, guard, picture, folder / "run"); }
    void letWriterFinish() {
        const auto busy = [&] {
            // Asked only while recording. A problem ends the wait too, since the missing pictures
            // would then never arrive.
            const MovieWriter::Totals totals = take.writer->totals();
            return totals.problem.empty() && totals.pictures < take.written + take.handed;
        };
        while (take.recording && busy()) pauseSeconds(0.001);
    }
    // Frames of 50 ms, until the film ends.
    void film(int frames) {
        for (int i = 0; i < frames && take.recording; ++i) {
            // At 50 ms a frame is longer than the 1/30 s between pictures, so each one is due.
            // Waiting for queue and writer keeps the number of skipped pictures from depending on
            // the machine's speed.
            now += 0.05;
            saved = captureTakeFrame(take, picture, journey, ++frame, true, now);
            gpu.submit();
            gpu.waitForQueue(10);
            letWriterFinish();
        }
    }

    fs::path folder = fs::path(testing::TempDir()) / ("kelva-film-" + std::to_string(processId()));
    Gpu gpu{{}};
    GpuTexture picture;
    SoundEngine sound;
    JourneyState journey;
    ResourceGuard guard;
    // Declared after the GPU, sound and guard that it is begun with, so it is destroyed before
    // them.
    MovieTake take;
    double now = 100;
    std::uint32_t frame = 0;
    bool saved = true;
};

TEST_F(MovieTakeTest, PicturesTimesAndSoundBelongTogether) {
    ASSERT_TRUE(begin());
    film(20);
    EXPECT_TRUE(endMovieTake(take, now, "stop"));
    EXPECT_EQ(take.pending, 0);
    const Film film = readFilm(take.folder);
    EXPECT_EQ(film.sizes.size(), 20u);
    EXPECT_EQ(take.skipped, 0);
    expectWhole(film);
    // The first picture is at 100.05 and the last at 101, so the sound lasts 0.95 s, which at
    // 44100 frames a second gives 41895.
    EXPECT_EQ(film.soundFrames, 41895u);  // 0.95 s
    EXPECT_FALSE(begin());                // one film a run
}

TEST_F(MovieTakeTest, AFilmThatCannotBeWrittenEndsAlone) {
    ASSERT_TRUE(begin());
    film(5);
    fillDisk(fs::absolute(take.folder) / "reel.mjpg");
    // Up to 60 frames, but the loop leaves off once the failed write has ended the recording.
    film(60);
    EXPECT_FALSE(saved);
    EXPECT_FALSE(take.recording);
    const Film film = readFilm(take.folder);
    EXPECT_GT(film.sizes.size(), 0u);
    // The half picture added by fillDisk must be gone from the reel again, or its length would
    // exceed the sum of the sizes.
    expectWhole(film);
}

TEST_F(MovieTakeTest, AFilmThatCouldNotBeginMayBeTriedAgain) {
    EXPECT_FALSE(beginMovieTake(take, gpu, sound, guard, picture, folder / "missing/run"));
    // Without a film, capturing a frame does no work and still counts as success.
    EXPECT_TRUE(captureTakeFrame(take, picture, journey, 1, true, now));
    EXPECT_TRUE(begin());
}

}  // namespace
