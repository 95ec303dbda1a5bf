// A screen of its own for a test: an Xvfb server that ends with the object. DISPLAY points at it meanwhile.
#pragma once

#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <string>

class VirtualScreen {
  public:
    explicit VirtualScreen(const char* size = "1920x1080x24") {
        int pipe[2];
        if (pipe2(pipe, 0) != 0) return;
        // The server picks a free display and writes its number to the pipe when it is ready.
        const std::string number = std::to_string(pipe[1]);
        const char* arguments[] = {"Xvfb", "-displayfd", number.c_str(), "-screen", "0",
                                   size,   "-nolisten",  "tcp",          nullptr};
        posix_spawn_file_actions_t actions;
        posix_spawn_file_actions_init(&actions);
        posix_spawn_file_actions_addclose(&actions, pipe[0]);
        posix_spawn_file_actions_addopen(&actions, 2, "/dev/null", O_WRONLY, 0);
        if (posix_spawnp(&server_, "Xvfb", &actions, nullptr, const_cast<char**>(arguments), environ) != 0) {
            server_ = 0;
        }
        posix_spawn_file_actions_destroy(&actions);
        close(pipe[1]);
        char text[16] = {};
        const bool ready = server_ > 0 && read(pipe[0], text, sizeof text - 1) > 0;
        close(pipe[0]);
        if (!ready) return;
        display_ = ":" + std::to_string(std::atoi(text));
        setenv("DISPLAY", display_.c_str(), 1);
        setenv("SDL_VIDEODRIVER", "x11", 1);
    }

    ~VirtualScreen() {
        if (server_ <= 0) return;
        kill(server_, SIGTERM);
        waitpid(server_, nullptr, 0);
    }

    VirtualScreen(const VirtualScreen&) = delete;
    VirtualScreen& operator=(const VirtualScreen&) = delete;

    bool ready() const { return !display_.empty(); }

  private:
    pid_t server_ = 0;
    std::string display_;
};
