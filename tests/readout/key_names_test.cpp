/*
 * Checks that withPrintedKeys swaps the key letters in a hint for those printed on the player's
 * keyboard, and leaves alone the capitals that belong to words and sentences.
 */
#include "readout/key_names.h"

#include <gtest/gtest.h>

namespace {

// The two strings run in parallel: M stands at index 4 of places and so gives the comma. A letter
// not listed comes back unchanged.
char onFrenchKeyboard(char letter) {
    constexpr std::string_view places = "AQWZM", printed = "QAZW,";
    const std::size_t at = places.find(letter);
    return at == places.npos ? letter : printed[at];
}

TEST(KeyNames, AreThoseOfThePlayersKeyboard) {
    const struct {
        const char *text, *french;
    } cases[] = {
        {"WASD    Walk          G    Align", "ZQSD    Walk          G    Align"},
        {"W/S Thrust   A/D Bank   Z / X    Slide", "Z/S Thrust   Q/D Bank   W / X    Slide"},
        {"Face aft, then A to cross back", "Face aft, then Q to cross back"},
        {"A then W    Up", "Q then Z    Up"},
        {"Hold C + A", "Hold C + Q"},
        {"A light. A fall.    M Mute", "A light. A fall.    , Mute"},
        {"QHD     F2   AWAY", "QHD     F2   AWAY"},
    };
    for (const auto& [text, french] : cases) EXPECT_EQ(withPrintedKeys(text, onFrenchKeyboard), french);
}

TEST(KeyNames, AreNotTheWordsOfAStory) {
    // Marks whatever letter it is given, so a pronoun taken for a key would show.
    const auto mark = [](char) { return '#'; };
    EXPECT_EQ(withPrintedKeys("I crossed this bank. I had room.    I    Inspect", mark),
              "I crossed this bank. I had room.    #    Inspect");
}

}  // namespace
