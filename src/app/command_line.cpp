#include "app/command_line.h"

#include <algorithm>
#include <stdexcept>

#include "foundation/seed.h"

namespace {

constexpr const char* ModeWords[] = {"play",    "live",  "bench", "preview",
                                     "profile", "views", "blind", "verify"};

// How the run's id begins can change what is drawn, or which studies are taken.
struct Variant {
    const char *mode, *beginning;
    bool RunOptions::*chosen;
};
constexpr Variant Variants[] = {
    {"profile", "lab-", &RunOptions::lab},                  // draws without a window
    {"preview", "hd-", &RunOptions::largePictures},         // 1920 pixels wide, not 1280
    {"preview", "grid-", &RunOptions::fineGrid},            // clouds and river in full size
    {"preview", "glass-", &RunOptions::glassFolder},        // photographs go to GlassFolder
    {"preview", "dial-", &RunOptions::readoutShown},        // with the readout; "dial-help", "dial-small"
    {"preview", "pocket-", &RunOptions::loadingCardShown},  // photographs the loading card too
    {"views", "compare-", &RunOptions::compareOnly},        // two studies
    {"views", "quick-", &RunOptions::quickOnly},            // twenty studies
    {"views", "shot-", &RunOptions::oneStudy},              // the study that the rest of the id names
};

// The library's own exceptions say no more than "stoull".
std::uint64_t seedFromText(const std::string& text) {
    try {
        return std::stoull(text);
    } catch (const std::invalid_argument&) {
        throw std::invalid_argument("invalid stoull argument");
    } catch (const std::out_of_range&) {
        throw std::out_of_range("stoull argument out of range");
    }
}

void setModeFlags(RunOptions& options) {
    const std::string& mode = options.mode;
    options.play = mode == "play";
    options.live = mode == "live";
    options.bench = mode == "bench";
    options.verify = mode == "verify";
    options.blind = mode == "blind";
    options.profile = mode == "profile";
    for (const Variant& variant : Variants)
        options.*variant.chosen = mode == variant.mode && options.runId.starts_with(variant.beginning);
    options.preview = mode == "preview" || options.lab;
    options.rockLitAtOnce = options.preview && options.runId.find("forward-") != std::string::npos;
    options.study = mode == "views" || options.blind || options.preview || options.profile;
}

}  // namespace

RunOptions parseCommandLine(const std::vector<std::string>& arguments) {
    RunOptions options;
    if (arguments.size() > 1) options.mode = arguments[1];
    if (arguments.size() > 2) WorldSeed = seedFromText(arguments[2]);
    if (std::ranges::find(ModeWords, options.mode) == std::end(ModeWords))
        throw std::runtime_error("Unknown mode.");
    if (arguments.size() > 3) options.runId = arguments[3];
    if (options.runId.size() > 255 ||  // it becomes the name of a folder
        options.runId.find_first_not_of("0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ-_") !=
            std::string::npos)
        throw std::runtime_error("Invalid run ID");
    options.hasSelection = arguments.size() > 4;
    if (options.hasSelection) options.selection = arguments[4];
    setModeFlags(options);

    options.runFolder = "evidence-dq/";
    if (!options.runId.empty()) options.runFolder += options.runId + "/";
    options.baseName = options.runFolder + options.mode + "-" + std::to_string(WorldSeed);
    return options;
}
