// The command line: mode word, seed, run identifier, selection. All four may be left out.
#pragma once

#include <string>
#include <vector>

inline constexpr const char* GlassFolder = "evidence-dq/glass/";

struct RunOptions {
    std::string mode = "play";  // one of the eight mode words
    std::string runId;          // names the run's folder; its beginning selects one of the variants below
    bool hasSelection = false;
    std::string selection;  // comma-separated studies, for the study modes

    bool play = false, live = false, bench = false, verify = false, blind = false, profile = false;
    bool study = false;    // photographs or times a list of studies instead of flying a journey
    bool preview = false;  // draws without a window

    // The variants. Which beginning stands for which: command_line.cpp.
    bool lab = false;  // "profile" without a window
    bool largePictures = false, fineGrid = false, rockLitAtOnce = false;
    bool glassFolder = false, readoutShown = false, loadingCardShown = false;
    bool compareOnly = false, quickOnly = false, oneStudy = false;

    std::string runFolder;  // ends with a slash
    std::string baseName;   // begins the name of every file of the run
    std::string runLogPath() const { return baseName + ".log"; }
};

// Stores the seed in WorldSeed. Throws with a sentence for the player when something is not understood.
RunOptions parseCommandLine(const std::vector<std::string>& arguments);
