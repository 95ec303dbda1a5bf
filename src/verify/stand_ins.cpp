// Suites that nobody has written yet; whoever writes one deletes its line here.
#include "verify/suites.h"

void verifySiteLandings(VerifyContext&) {}
void verifySightLines(VerifyContext&) {}
void verifyWestBerth(VerifyContext&) {}
void verifyRainHouseHall(VerifyContext&) {}
void verifyVimanaAccess(VerifyContext&) {}
void verifyDistricts(VerifyContext&) {}
void verifyWorldPlan(VerifyContext&) {}
