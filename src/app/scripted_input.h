// Two text files beside the program that can drive the keys: "pilot.txt" is rewritten by an outside tool
// while the game runs, "split-route.txt" is a fixed route, the same in every run.
#pragma once

#include <array>
#include <fstream>
#include <string>

#include "app/key_state.h"

// The code of "!" in "pilot.txt": no key, but the wish to end the run.
inline constexpr int ScriptedQuit = 33;

// "pilot.txt": the first line alone counts. "live W 2.5 ^ 0.8" holds W for 2.5 s and Space for 0.8 s.
struct PilotScript {
    std::string path = "pilot.txt";
    std::string lastLine;                 // applied last
    std::string unfinishedLine;           // read last without its line feed: perhaps half written
    std::array<double, 256> holdUntil{};  // world seconds, by key code
    double lastPoll = 0;                  // world seconds
};

// Brings the scripted keys up to date. A new line replaces all holds and presses its keys once.
void pollPilotScript(PilotScript& script, double worldSeconds, KeySet& keys);

// "split-route.txt": entries of a label, a number of frames and key letters, such as "trail 240 W+".
struct TimedKeyReader {
    explicit TimedKeyReader(const std::string& path = {}) : file(path) {}

    std::ifstream file;
    std::string label, keys;  // of the current entry
    int framesLeft = 0;
};

// Sets the keys of the next frame; false at the end of the file. Throws at an entry that makes no sense.
bool feedTimedTestKeys(TimedKeyReader& reader, KeySet& keys);
int countRouteFrames(const std::string& path);  // throws as well
