// The five lines of text along the bottom of the screen: what a frame has to say to the player.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "journey/journey_state.h"

struct ReadoutLines {
    std::array<std::string, 5> line;
    std::string& title() { return line[0]; }
    std::string& main() { return line[1]; }  // it and the hint below it stand in the middle
    std::string& hint() { return line[2]; }
    std::string& upperRight() { return line[3]; }  // at the right edge of the screen
    std::string& lowerRight() { return line[4]; }

    void warn(const std::string& text) { hint() = warning = text; }  // of what has to be done at once
    bool warns() { return !warning.empty() && hint().starts_with(warning); }
    std::string warning;

    bool quiet = false;     // the player hid the readout and nothing urgent is to be said
    bool guidance = false;  // the way back on board or the map table is being explained: stories wait

    friend bool operator==(const ReadoutLines&, const ReadoutLines&) = default;
};

struct ReadoutComposer {        // remembers the last survey of a landing spot, and what was shown in flight
    Vec3 surveyed{1e16, 0, 0};  // the hall's place, y the surface below it
    double surveyedHeading = 0;
    int surveyRefusal = 0;
    std::uint32_t landingSurveys = 0;  // of the run

    std::string title, hint;
    double shownSince = -2;  // journey time
    int actions = 0;         // of the player until then
};
std::string landingSurveyPrompt(ReadoutComposer& composer, const JourneyState& journey);

// `status` is a message that goes before everything else; empty for none.
ReadoutLines buildReadoutLines(ReadoutComposer& composer, const JourneyState& journey, int width, int height,
                               const std::string& status, bool helpShown, bool hidden);

// What the F6 overlay tells of display and speed.
struct PerformanceFigures {
    int sceneWidth, sceneHeight, mistWidth, mistHeight, screenWidth, screenHeight;
    std::string adapter, preset;
    int temperature;           // degrees Celsius, 0 unknown
    int framesPerSecond, p95;  // p95 in tenths of a millisecond
    int syncInterval;
};
ReadoutLines buildPerformanceOverlay(const PerformanceFigures& figures, const std::string& status);
