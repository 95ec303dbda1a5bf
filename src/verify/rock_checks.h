// Shared by the suites of the rock forms.
#pragma once

#include "verify/checks.h"
#include "world/rock/rock_body.h"

// All rain is accounted for, over `area` m2 of ground, and there are overhangs, catchments and channels.
bool runoffBudgetAccepted(const RunoffBudget& runoff, double area);

void verifyFoldTiles(VerifyContext& context, const FoldBody& fold);
