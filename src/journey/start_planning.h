// Where the journey starts: six candidates from the seed, the best one is chosen.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "foundation/vector.h"
#include "world/surface/sight_line.h"

// What the player should see from the start: the pools below the falls, and faces of the Fold.
using ViewSurvey = std::array<SightLine, 8>;
ViewSurvey surveyViewsFrom(Vec3 eye);
bool viewSurveyClear(const ViewSurvey& survey);

struct StartPlan {
    Vec3 start, ship;    // the player's feet, the hall's berth
    double heading = 0;  // of the hall, and of the walk to it
    double score = 0;
    int slot = 0;  // 0 to 5; -1 for the fallback
    // The walk is dry and even; the hall can be boarded; sky, lift-off and landmarks are free.
    bool dry = false, path = false, board = false, wedge30 = false, lift = false, clue = false, depth = false;
    ViewSurvey survey{};

    bool passes() const { return dry && path && board && wedge30 && lift && clue && depth; }
};
StartPlan buildStartPlan(int slot);

// Runs on a thread of its own while the window opens; read its results after joining it.
void planJourneyStart();

inline StartPlan startRecord;                // the chosen start; startAnchor holds its places for the world
const std::vector<StartPlan>& startPlans();  // all candidates, the best first

void logStartCandidates();
void logSightLine(const std::string& prefix, const std::string& name, const SightLine& line);
void logSlotSightLines(const std::string& prefix, const ViewSurvey& survey);
