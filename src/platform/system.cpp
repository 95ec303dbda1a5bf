/*
 * Wraps the Linux calls behind the game's clock, signals, memory and disk figures, temperature
 * sensor, locks and files. Most functions stand alone and report failure in their result, while
 * checkGraphics and executableFolder throw. The end signals share one flag, which the handler sets
 * and endAsked collects. The memory figures are parsed out of /proc by readSmallFile and
 * addFigure, and both ways of taking an InstanceLock end in lockFile.
 */
#include "platform/system.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <sys/statvfs.h>
#include <time.h>
#include <unistd.h>

#include <cerrno>
#include <charconv>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <system_error>

namespace fs = std::filesystem;

double nowSeconds() {
    timespec now;
    clock_gettime(CLOCK_MONOTONIC, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

void pauseSeconds(double seconds) {
    // Written as a negation so that NaN returns here as well.
    if (!(seconds > 0)) return;
    timespec end;
    clock_gettime(CLOCK_MONOTONIC, &end);
    const auto whole = static_cast<time_t>(seconds);
    end.tv_sec += whole;
    end.tv_nsec += static_cast<long>((seconds - static_cast<double>(whole)) * 1e9);
    // The kernel refuses a nanosecond part of a full second or more. With 900000000 on the clock
    // and a pause of 0.25 s the sum is 1150000000, which becomes 150000000 and one second more.
    if (end.tv_nsec >= 1000000000) {
        end.tv_nsec -= 1000000000;
        ++end.tv_sec;
    }
    // The end is an absolute time, so a sleep broken by a signal can simply be repeated without
    // making the pause longer.
    while (clock_nanosleep(CLOCK_MONOTONIC, TIMER_ABSTIME, &end, nullptr) == EINTR) {
    }
}

void checkGraphics(std::int32_t status) {
    if (status >= 0) return;
    char text[64];
    std::snprintf(text, sizeof text, "Graphics or file operation failed (0x%x).",
                  static_cast<unsigned>(status));
    throw std::runtime_error(text);
}

std::string executableFolder() { return fs::read_symlink("/proc/self/exe").parent_path().string(); }

int processId() { return getpid(); }

namespace {

// A signal handler may do very little; writing a flag of this type is among what it may.
volatile std::sig_atomic_t endSignalled = 0;

}  // namespace

void catchEndSignals() {
    std::signal(SIGPIPE, SIG_IGN);
    std::signal(SIGXFSZ, SIG_IGN);  // the write fails, as on a full disk
    struct sigaction action = {}, before = {};
    action.sa_handler = [](int) { endSignalled = 1; };
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
        // SA_RESETHAND puts the default action back after the first SIGINT, which is how the
        // second one ends the process. SA_RESTART lets system calls that the signal interrupted go
        // on.
        action.sa_flags = signal == SIGINT ? static_cast<int>(SA_RESETHAND | SA_RESTART) : SA_RESTART;
        sigaction(signal, &action, &before);
        if (before.sa_handler == SIG_IGN) sigaction(signal, &before, nullptr);  // started with nohup
    }
}

bool endAsked() {
    if (!endSignalled) return false;
    // Several signals between two calls count as one request.
    endSignalled = 0;
    return true;
}

// Goes back to the start of the line, erases it, and has line wrapping off while the text is
// written. Text equal to the last one is not written again.
void renewTerminalLine(const std::string& text) {
    static const bool terminal = isatty(STDERR_FILENO);
    static std::string shown;
    if (!terminal || text == shown) return;
    // What is too long for a narrow terminal is cut off.
    std::fprintf(stderr, "\r\x1b[K\x1b[?7l%s\x1b[?7h", text.c_str());
    shown = text;
}

namespace {

// Files of /proc and /sys are written anew for each read: one call gets them whole.
std::string readSmallFile(const char* path) {
    const int file = open(path, O_RDONLY | O_CLOEXEC);
    if (file < 0) return {};
    char text[8192];
    const ssize_t size = read(file, text, sizeof text);
    close(file);
    return std::string(text, size > 0 ? static_cast<std::size_t>(size) : 0);
}

// The figure after `key` at the start of a line, given in KiB. False when the file has no such line.
bool addFigure(const std::string& text, std::string_view key, std::uint64_t& bytes) {
    // A key counts only at the start of a line. When it is found behind a line break, `at` is that
    // break and at + key.size() is the key's last character, so the search for a digit still
    // begins before the figure.
    std::size_t at = text.starts_with(key) ? 0 : text.find(std::string("\n").append(key));
    if (at == std::string::npos) return false;
    at = text.find_first_of("0123456789", at + key.size());
    if (at == std::string::npos) return false;
    std::uint64_t kib = 0;
    std::from_chars(text.data() + at, text.data() + text.size(), kib);
    // Added, not assigned: callers sum two lines by passing the same variable twice or one that is
    // already filled. 1000 KiB available and 500 KiB of free swap make freePageFile 1024000 +
    // 512000 = 1536000.
    bytes += kib * 1024;
    return true;
}

}  // namespace

bool readMemoryFigures(MemoryFigures& figures) {
    const std::string text = readSmallFile("/proc/meminfo");
    // Cleared first, so a figure that was not reached is 0. After a false result the others may
    // already be filled in.
    figures = {};
    if (!addFigure(text, "MemAvailable:", figures.available)) return false;
    figures.freePageFile = figures.available;
    return addFigure(text, "SwapFree:", figures.freePageFile);
}

// Never VmPeak or VmSize: those count address space that was only reserved.
bool readProcessFigures(ProcessFigures& figures) {
    const std::string text = readSmallFile("/proc/self/status");
    figures = {};
    return addFigure(text, "VmHWM:", figures.peakWorkingSet) &&
           addFigure(text, "RssAnon:", figures.privateUsage) &&
           addFigure(text, "VmSwap:", figures.privateUsage) && addFigure(text, "VmRSS:", figures.workingSet);
}

bool readFreeDisk(const char* folder, std::uint64_t& bytes) {
    struct statvfs disk;
    if (statvfs(folder, &disk) != 0) return false;
    // f_bavail leaves out the blocks reserved for the superuser, and is counted in units of
    // f_frsize, not f_bsize.
    bytes = static_cast<std::uint64_t>(disk.f_bavail) * disk.f_frsize;
    return true;
}

int GpuSensor::open(const std::string& pciAddress, const std::string& devices) {
    close();
    std::error_code error;
    if (pciAddress.empty()) return -ENODEV;
    // The name of the folder below hwmon is not fixed, so the first one with a temperature file is
    // taken. With the error code passed in, a missing hwmon folder gives an empty loop and so
    // -ENODEV.
    for (const auto& entry : fs::directory_iterator(devices + "/" + pciAddress + "/hwmon", error)) {
        if (!fs::exists(entry.path() / "temp1_input", error)) continue;
        folder_ = entry.path().string();
        return 0;
    }
    return -ENODEV;
}

namespace {

int readTemperature(const std::string& path, std::uint32_t& temperature) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return -errno;
    char text[32];
    const ssize_t size = read(file, text, sizeof text);
    // Kept before close, which may overwrite errno.
    const int error = errno;
    close(file);
    if (size < 0) return -error;
    std::int64_t thousandths = 0;
    // The text has no terminating zero, so the length read is the limit; parsing stops at the line
    // break. An empty read ends as -EINVAL.
    if (std::from_chars(text, text + size, thousandths).ec != std::errc()) return -EINVAL;
    // From thousandths to tenths of a degree: 45300 becomes 453. The result is unsigned, so
    // anything below zero is given as 0.
    temperature = thousandths > 0 ? static_cast<std::uint32_t>(thousandths / 100) : 0;
    return 0;
}

}  // namespace

int GpuSensor::read(std::uint32_t& temperature) const {
    return readTemperature(folder_ + "/temp1_input", temperature);
}

int GpuSensor::readCritical(std::uint32_t& temperature) const {
    return readTemperature(folder_ + "/temp1_crit", temperature);
}

InstanceLock::Result InstanceLock::take(const char* name) {
    release();
    // After `su`, and in containers, the first may be missing or another user's.
    const char* folder = std::getenv("XDG_RUNTIME_DIR");
    const std::string inRuntime = folder && *folder ? std::string(folder) + "/" + name + ".lock" : "";
    // The user's number in the name keeps the locks of different users apart in the shared folder.
    const std::string inTemporary = "/tmp/" + std::string(name) + "-" + std::to_string(getuid()) + ".lock";
    for (const std::string& path : {inRuntime, inTemporary}) {
        if (path.empty()) continue;
        // O_NOFOLLOW: the temporary folder belongs to everybody.
        file_ = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC | O_NOFOLLOW, 0600);
        // The second path is tried only when the first cannot be opened. A lock that another
        // program holds is an answer, and going on to the next path would let two holders in.
        if (file_ >= 0) return lockFile();
    }
    return Result::Failed;
}

InstanceLock::Result InstanceLock::takeFolder(const char* folder) {
    release();
    // flock needs no write access, so the folder itself serves as the lock and no extra file
    // appears in it.
    file_ = open(folder, O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    return file_ >= 0 ? lockFile() : Result::Failed;
}

InstanceLock::Result InstanceLock::lockFile() {
    if (flock(file_, LOCK_EX | LOCK_NB) == 0) return Result::Taken;
    // Read before release, whose close may change errno.
    const bool held = errno == EWOULDBLOCK;
    release();
    return held ? Result::HeldByOther : Result::Failed;
}

void InstanceLock::release() {
    // The lock goes with its descriptor. The lock file stays on disk and is opened again next
    // time.
    if (file_ >= 0) close(file_);
    file_ = -1;
}

namespace {

bool writeAll(int file, std::string_view content) {
    while (!content.empty()) {
        const ssize_t written = write(file, content.data(), content.size());
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) return false;
        // A write may take only part of the content; the loop goes on with the rest.
        content.remove_prefix(static_cast<std::size_t>(written));
    }
    return true;
}

// A rename is an entry in the folder, so it is certain to outlast a power cut only once the folder
// has been flushed, too.
bool flushFolder(const std::string& path) {
    const std::string folder = fs::path(path).parent_path().string();
    const int file = open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (file < 0) return false;
    const bool flushed = fsync(file) == 0;
    return close(file) == 0 && flushed;
}

std::string behindLinks(fs::path path) {
    std::error_code problem;
    // The limit ends a chain of links that leads in a circle. A relative target counts from the
    // link's own folder, while an absolute one replaces the whole path.
    for (int links = 0; links < 40 && fs::is_symlink(path, problem); ++links)
        path = path.parent_path() / fs::read_symlink(path, problem);
    return path.string();
}

}  // namespace

// The order matters: the content is flushed before the rename, or a power cut could leave the name
// on a file without its data. The temporary file lies beside the target because a rename cannot
// cross file systems. When only the last flush fails, the result is false although the new content
// is already in place.
bool replaceFile(const std::string& name, std::string_view content) {
    const std::string path = behindLinks(name), temporary = path + ".tmp";
    const int file = open(temporary.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    if (file < 0) return false;
    const bool written = writeAll(file, content) && fsync(file) == 0;
    if (close(file) != 0 || !written) return false;
    return std::rename(temporary.c_str(), path.c_str()) == 0 && flushFolder(path);
}

std::string lastWritten(const std::string& path) {
    struct stat file {};
    tm time{};
    char text[32];
    stat(path.c_str(), &file);
    localtime_r(&file.st_mtime, &time);
    return {text, std::strftime(text, sizeof text, "%Y-%m-%d-%H%M%S", &time)};
}

namespace {

struct EmbeddedItem {
    const char* name;
    const std::byte *begin, *end;
};

}  // namespace

// The linker gathers the items of all libraries (cmake/embedded.cpp.in) between these two.
extern "C" {
// The linker defines these two for a section named kelva_embedded. Weak, because without such a
// section neither exists: both addresses are then null, the loop in embeddedData ends at once and
// the result is empty.
extern const EmbeddedItem __start_kelva_embedded[] __attribute__((weak));
extern const EmbeddedItem __stop_kelva_embedded[] __attribute__((weak));
}

std::span<const std::byte> embeddedData(std::string_view name) {
    for (const EmbeddedItem* item = __start_kelva_embedded; item != __stop_kelva_embedded; ++item) {
        if (item->name == name) return {item->begin, item->end};
    }
    return {};
}
