// A screen of its own for a test: an Xvfb server that ends with the object. DISPLAY points at it meanwhile.
#pragma once

#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>

class VirtualScreen {
  public:
    explicit VirtualScreen(const char* size = "1920x1080x24") {
        // A number of our own: servers that look for a free one get in each other's way.
        const std::string display = ":" + std::to_string(100 + getpid() % 50000);
        int pipe[2];
        if (pipe2(pipe, 0) != 0) return;
        const std::string writer = std::to_string(pipe[1]);  // the server writes there when it is ready
        std::filesystem::create_directory(folder_);
        const char* arguments[] = {
            "Xvfb",     display.c_str(), "-displayfd", writer.c_str(), "-screen",       "0",    size,
            "-noreset", "-nolisten",     "tcp",        "-fbdir",       folder_.c_str(), nullptr};
        // Without -noreset a server starts anew when its last client leaves, and drops who comes meanwhile.
        posix_spawn_file_actions_t actions;
        posix_spawn_file_actions_init(&actions);
        posix_spawn_file_actions_addclose(&actions, pipe[0]);
        posix_spawn_file_actions_addopen(&actions, 2, "/dev/null", O_WRONLY, 0);
        const bool started =
            posix_spawnp(&server_, "Xvfb", &actions, nullptr, const_cast<char**>(arguments), environ) == 0;
        posix_spawn_file_actions_destroy(&actions);
        close(pipe[1]);
        // To the end of the line: the server gives up when the pipe closes under its pen.
        char letter = 0;
        while (started && letter != '\n' && read(pipe[0], &letter, 1) == 1) {
        }
        ready_ = letter == '\n';
        close(pipe[0]);
        if (!started) server_ = 0;
        setenv("DISPLAY", display.c_str(), 1);
        setenv("SDL_VIDEODRIVER", "x11", 1);
    }

    ~VirtualScreen() {
        std::error_code ignored;
        std::filesystem::remove_all(folder_, ignored);
        if (server_ <= 0) return;
        kill(server_, SIGTERM);
        waitpid(server_, nullptr, 0);
    }

    VirtualScreen(const VirtualScreen&) = delete;
    VirtualScreen& operator=(const VirtualScreen&) = delete;

    bool ready() const { return ready_; }
    // Whether anything but black stands in its middle.
    bool showsSomething() const {
        std::ifstream file(folder_ / "Xvfb_screen0", std::ios::binary);
        file.seekg(static_cast<std::streamoff>(std::filesystem::file_size(folder_ / "Xvfb_screen0") / 2));
        char pixels[4000] = {};
        file.read(pixels, sizeof pixels);
        return std::ranges::any_of(pixels, [](char byte) { return byte != 0 && byte != '\xFF'; });
    }

  private:
    const std::filesystem::path folder_ =
        std::filesystem::temp_directory_path() / ("kelva-screen-" + std::to_string(getpid()));
    pid_t server_ = 0;
    bool ready_ = false;
};
