// Suites that nobody has written yet; whoever writes one deletes its line here.
#include "verify/suites.h"

void verifyVimanaAccess(VerifyContext&) {}
