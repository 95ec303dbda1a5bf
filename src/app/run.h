// The whole life of the program between its entry and its exit.
#pragma once

#include <string>

// Filled when the run made a movie take: the entry then copies the finished run log into its folder.
struct ClipReceipt {
    std::string runLogPath, takeLogPath;
};

// Returns 0; every failure is an exception with a sentence for the player.
int run(int argc, char** argv, ClipReceipt& receipt);
