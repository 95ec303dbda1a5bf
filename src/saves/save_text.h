// A whole journey as one line of text, closed by a checksum.
#pragma once

#include <string>
#include <string_view>

#include "journey/journey_state.h"

struct SavedJourney {
    JourneyState journey;
    double clock = 0;      // journey time
    bool stepped = false;  // a save of an older version: the walker had to step clear of what is new there
};

inline constexpr std::size_t LongestText = 1536;  // without its line feed

// Empty while the player is on the way into or out of the seat, in a fall or waiting for a tow.
std::string formatJourneySave(const JourneyState& journey, double clock);

// False when the text is damaged, of another world or tells what cannot be: then `saved` stays as it is.
bool parseJourneySave(std::string_view text, SavedJourney& saved);

std::string sealSave(std::string payload);  // adds the checksum
