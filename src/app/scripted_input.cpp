/*
 * Turns two kinds of text file into the held and pressed keys of a KeySet, through one shared
 * table of letters. The pilot file is read again and again, and its holds end at points in world
 * time; the route is read once from front to back, and its holds last a number of frames. Both
 * ways rewrite the held keys on every successful call but only add to the pressed ones, so
 * clearing those is left to the caller.
 */
#include "app/scripted_input.h"

#include <algorithm>
#include <filesystem>
#include <sstream>
#include <stdexcept>
#include <string_view>

#include "foundation/run_log.h"

namespace {

int scriptKeyCode(char letter) {
    switch (letter) {
        case '+':
            return Key::Shift;
        case '_':
            return Key::Ctrl;
        case '^':
            return Key::Space;
        case '<':
            return Key::Left;
        case ']':
            return Key::Up;
        case '>':
            return Key::Right;
        case '[':
            return Key::Down;
        case '5':
            return Key::F5;
        case '9':
            return Key::F9;
        case 'P':
            return Key::F12;
        case '*':
            return Key::F10;
        case '!':
            return ScriptedQuit;
        default:
            // Letters stand for their own character code, W for 87. The cast keeps the code from 0
            // to 255, within the range of holdUntil.
            return static_cast<unsigned char>(letter);
    }
}

// The first line of the file once it is surely whole. A line without its line feed may still be half
// written ("W 2" of "W 25"): it counts when two polls in a row read the same text.
std::string finishedLine(PilotScript& script) {
    std::error_code problem;
    if (!std::filesystem::is_regular_file(script.path, problem)) return "";  // a pipe would hold the game
    std::ifstream file(script.path);
    std::string line;
    std::getline(file, line);
    // The end of the file is met only when no line feed came first. "live W 2" is kept back at
    // first; if the next poll reads "live W 25", that is kept back too, and the poll after it
    // returns it.
    const bool whole = !file.eof() || line == script.unfinishedLine;
    script.unfinishedLine = line;
    return whole ? line : "";
}

void applyPilotLine(PilotScript& script, double worldSeconds, KeySet& keys) {
    std::istringstream words(script.lastLine);
    std::string word;
    words >> word;
    if (word != "live") return;
    // A line with nothing but "live" therefore releases all keys.
    script.holdUntil.fill(0);
    char letter;
    double seconds;
    while (words >> letter && letter != '#' && words >> seconds) {
        // An unknown letter is skipped together with its number, and the next pair is still read.
        if (std::string_view("WASDQERGVXZFCMH^_+[]<>59P!*").find(letter) == std::string_view::npos) continue;
        const int code = scriptKeyCode(letter);
        keys.pressed.set(code);
        // At world second 10, "W 60" holds until 55. With 0 seconds the key is pressed but not
        // held.
        script.holdUntil[code] = worldSeconds + std::clamp(seconds, 0.0, 45.0);
    }
    runLog() << worldSeconds << " input " << script.lastLine << std::endl;
}

void readNextEntry(TimedKeyReader& reader) {
    if (!(reader.file >> reader.framesLeft >> reader.keys) || reader.framesLeft < 1 ||
        reader.framesLeft > 900)
        throw std::runtime_error("Invalid key duration");
    if (reader.keys.find_first_not_of("WASDQERGVXZFCMJTNKI^_+[]<>-") != std::string::npos)
        throw std::runtime_error("Unknown test key");
}

}  // namespace

void pollPilotScript(PilotScript& script, double worldSeconds, KeySet& keys) {
    if (worldSeconds - script.lastPoll > 0.015) {
        script.lastPoll = worldSeconds;
        const std::string line = finishedLine(script);
        // The same text is not applied twice. To repeat a command its line must differ, for which
        // a changed remark after "#" is enough.
        if (!line.empty() && line != script.lastLine) {
            script.lastLine = line;
            applyPilotLine(script, worldSeconds, keys);
        }
    }
    for (std::size_t code = 0; code < keys.held.size(); ++code)
        keys.held[code] = script.holdUntil[code] > worldSeconds;
}

bool feedTimedTestKeys(TimedKeyReader& reader, KeySet& keys) {
    const bool newEntry = reader.framesLeft == 0;
    if (newEntry) {
        // The file may end only before a label; an end inside an entry throws in readNextEntry.
        if (!(reader.file >> reader.label)) return false;
        readNextEntry(reader);
    }
    keys.held.reset();
    for (const char letter : reader.keys)
        if (letter != '-') keys.held.set(scriptKeyCode(letter));
    // "trail 240 W+" presses W and Shift in its first frame and holds them for 240 calls; the next
    // call reads a new entry.
    if (newEntry) keys.pressed |= keys.held;
    --reader.framesLeft;
    return true;
}

// Plays the whole route into a spare key set, so a bad entry throws here. A file that cannot be
// opened gives 0.
int countRouteFrames(const std::string& path) {
    TimedKeyReader reader(path);
    KeySet keys;
    int frames = 0;
    while (feedTimedTestKeys(reader, keys)) ++frames;
    return frames;
}
