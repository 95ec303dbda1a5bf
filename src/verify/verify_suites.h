// The world checks itself: every check writes its title and PASS or FAIL to the run log.
#pragma once

struct ResourceGuard;

// Returns the number of failed checks.
int runVerifySuites(ResourceGuard& guard);
