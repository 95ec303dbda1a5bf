// The suites of checks, in the order in which a run calls them. Each writes its own lines.
#pragma once

#include "verify/checks.h"

void verifyStart(VerifyContext& context);

// The places of the default world
void verifyFanTable(VerifyContext& context);
void verifyLongFold(VerifyContext& context);
void verifyFoldCampChannels(VerifyContext& context);
void verifyOuterFall(VerifyContext& context);
void verifyBellsAndRest(VerifyContext& context);
void verifySiteLandings(VerifyContext& context);

void verifyStartCandidates(VerifyContext& context);
void verifySightLines(VerifyContext& context);
void verifyWestBerth(VerifyContext& context);
void verifyRainHouseHall(VerifyContext& context);
void verifyVimanaAccess(VerifyContext& context);
void verifyJourneyRecords(VerifyContext& context);
void verifyTileJoins(VerifyContext& context);
void verifyDistricts(VerifyContext& context);
void verifyTarns(VerifyContext& context);
void verifyFarDistricts(VerifyContext& context);
void verifyWorldPlan(VerifyContext& context);
void verifyTileEdges(VerifyContext& context);
void verifyFoldDrainage(VerifyContext& context);
void verifyCliffAndFalls(VerifyContext& context);
void verifyRiverStation(VerifyContext& context);
void verifyGhatView(VerifyContext& context);    // the default world only
void verifyRiverSteps(VerifyContext& context);  // the default world only
void verifyOpenViews(VerifyContext& context);
void verifyRiverWater(VerifyContext& context);
void verifyScriptedJourney(VerifyContext& context);
