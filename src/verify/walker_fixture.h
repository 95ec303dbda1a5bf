// Lands at a site, walks to its bell and back, and checks every step on the way.
#pragma once

#include <string>

#include "journey/control_input.h"
#include "journey/journey_state.h"
#include "world/layout/sites.h"

struct WalkerFixture {
    JourneyState journey;
    double tickLength = 0;  // seconds
    int site = 0;           // row of SiteAnchorTable
    int doorSide = 0;       // -1 and 1: leaves and enters by that side door; 0: by the stern stair
    bool coarse = false;    // long ticks: runs, and stops less exactly

    int failedChecks = 0;
    std::string firstFault;  // what the first one checked
    int stepCount = 0;
    int wetSteps = 0;  // on bridges
    int restores = 0;  // journeys that went on from their own save
    double maxStepRise = 0, maxCameraMove = 0;

    Vec3 anchor() const { return SiteAnchorTable[site].position; }
};

WalkerFixture makeWalkerFixture(int site, double ticksPerSecond, bool sideDoor);
void noteWalkerCheck(WalkerFixture& fixture, bool passed, const std::string& label);

void walkerStep(WalkerFixture& fixture, ControlInput input);
void walkerPause(WalkerFixture& fixture, double seconds);
void actAndSettle(WalkerFixture& fixture);  // E, and the walk into or out of the seat

// Both do nothing once a check has failed.
void walkFixtureToPoint(WalkerFixture& fixture, Vec3 target, const std::string& label);
void walkFixtureToHallPoint(WalkerFixture& fixture, double x, double z, const std::string& label);

void verifySaveRestoresPose(WalkerFixture& fixture);  // the walk goes on from the restored journey

void landAtSite(WalkerFixture& fixture);
void walkSiteRoute(WalkerFixture& fixture);  // from the landing to the bell, back aboard and up again
