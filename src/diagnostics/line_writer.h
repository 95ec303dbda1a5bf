// A text file that a thread of its own writes line by line: the game never waits for the disk.
#pragma once

#include <condition_variable>
#include <deque>
#include <fstream>
#include <mutex>
#include <string>
#include <thread>

class LineWriter {
  public:
    LineWriter() = default;
    ~LineWriter() { finish(); }
    LineWriter(const LineWriter&) = delete;
    LineWriter& operator=(const LineWriter&) = delete;

    // Writes the first line at once. False when the file or the thread cannot be had.
    bool open(const std::string& path, const std::string& firstLine);

    // False when 24 lines wait already, or when the disk has refused one.
    bool write(std::string line);

    struct Totals {
        int lines = 0;  // written, without the first
        std::size_t longestQueue = 0;
        double longestWrite = 0;  // milliseconds
        bool good = false;        // every line is in the closed file
    };
    Totals finish();  // writes what waits

  private:
    void work();

    std::ofstream file_;
    std::thread thread_;
    Totals totals_;

    std::mutex lock_;  // guards all that follows
    std::condition_variable wake_;
    std::deque<std::string> waiting_;
    bool stopping_ = false, failed_ = false;
};
