// The pictures of a film on their way to the disk: a thread of its own encodes and writes them, in order.
#pragma once

#include <condition_variable>
#include <cstdint>
#include <fstream>
#include <mutex>
#include <span>
#include <string>
#include <thread>
#include <vector>

inline constexpr std::size_t MostPictureBytes = 4 << 20;

struct MoviePicture {
    std::span<const std::uint8_t> pixels;  // 32 bits each; they must stay as they are until it is written
    std::uint32_t frame = 0;               // of the main loop
    double seconds = 0;                    // since the film began
};

class MovieWriter {
  public:
    MovieWriter(int width, int height) : width_(width), height_(height) {}
    ~MovieWriter() { finish(); }
    MovieWriter(const MovieWriter&) = delete;
    MovieWriter& operator=(const MovieWriter&) = delete;

    // reel.mjpg and times.csv. False when the files or the thread cannot be had.
    bool open(const std::string& folder);
    void write(const MoviePicture& picture);

    struct Totals {
        int pictures = 0;  // written
        std::uint64_t bytes = 0;
        double longestGap = 0;  // seconds between two pictures
        // Seconds of work: all, and the longest
        double work = 0, longestWork = 0, longestEncoding = 0, longestWrite = 0;
        std::string problem;  // a sentence; the film is over
    };
    Totals totals();

    // Writes what waits and closes the files. After a failure they keep what is whole.
    Totals finish();

  private:
    void work();
    void writeOne(const MoviePicture& picture);

    const int width_, height_;
    std::string reelPath_;
    std::ofstream reel_, times_;
    std::vector<std::uint8_t> jpeg_;
    double lastSeconds_ = 0;
    std::thread thread_;

    std::mutex lock_;  // guards all that follows
    std::condition_variable wake_;
    std::vector<MoviePicture> waiting_;  // a few at most
    Totals totals_;
    bool stopping_ = false;
};
