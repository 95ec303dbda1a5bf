// What the game asks of the operating system besides window, sound and graphics.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

// The steady clock, in seconds.
double nowSeconds();

// Returns at most a fraction of a millisecond late.
void pauseSeconds(double seconds);

// The one status check of graphics, picture and file calls. A negative status throws std::runtime_error with
// "Graphics or file operation failed (0x", the status in hexadecimal and ").".
void checkGraphics(std::int32_t status);

std::string executableFolder();
int processId();

// From then on Ctrl-C, a closed terminal and the end of the session only ask for the end, as a click on the
// window's cross does. A second Ctrl-C ends the process at once. A log that nobody reads any more
// (`./play | tee`) ends nothing.
void catchEndSignals();
bool endAsked();  // since the last call

// Shows `text` in place of the one before; empty: none. Only on a terminal.
void renewTerminalLine(const std::string& text);

// Free memory and disk, in bytes. False when the figure cannot be read.
struct MemoryFigures {
    std::uint64_t available = 0;     // physical memory that can be had without swapping
    std::uint64_t freePageFile = 0;  // the same and the free swap space
};
bool readMemoryFigures(MemoryFigures& figures);

struct ProcessFigures {
    std::uint64_t peakWorkingSet = 0;  // most physical memory so far
    std::uint64_t privateUsage = 0;    // memory that is this process's alone, in memory or swapped out
    std::uint64_t workingSet = 0;      // physical memory now
};
bool readProcessFigures(ProcessFigures& figures);

bool readFreeDisk(const char* folder, std::uint64_t& bytes);

// The temperature sensor of the graphics card at a PCI address such as "0000:01:00.0", through hwmon.
// Values are tenths of a degree Celsius.
class GpuSensor {
  public:
    // 0 or a negative error number, here and below.
    int open(const std::string& pciAddress, const std::string& devices = "/sys/bus/pci/devices");
    bool isOpen() const { return !folder_.empty(); }
    void close() { folder_.clear(); }
    int read(std::uint32_t& temperature) const;
    int readCritical(std::uint32_t& temperature) const;

  private:
    std::string folder_;
};

// One holder at a time; free again when the process ends, however it ends.
class InstanceLock {
  public:
    enum class Result { Taken, HeldByOther, Failed };
    InstanceLock() = default;
    ~InstanceLock() { release(); }
    InstanceLock(const InstanceLock&) = delete;
    InstanceLock& operator=(const InstanceLock&) = delete;

    Result take(const char* name);          // among the programs of this user
    Result takeFolder(const char* folder);  // among all that write into it
    void release();

  private:
    Result lockFile();

    int file_ = -1;
};

// Replaces a file whole or leaves it as it was, also through a power cut. Of a link: what it leads to.
bool replaceFile(const std::string& path, std::string_view content);

// When a file was last written, in local time: "2027-01-02-183012".
std::string lastWritten(const std::string& path);

// Data that travels inside the program (cmake/embed.cmake). Empty when there is none of
// that name.
std::span<const std::byte> embeddedData(std::string_view name);
