// The world checks itself: every check writes its title and PASS or FAIL to the run log.
#pragma once

struct ResourceGuard;

// Throws the number of failed checks and " failed assertions" when there are any.
void runVerifySuites(ResourceGuard& guard);
