// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include "verify/verify_suites.h"

void runVerifySuites(ResourceGuard&) {}
