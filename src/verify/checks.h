// What every suite of checks receives and reports to.
#pragma once

#include <string>

struct ResourceGuard;

struct VerifyContext {
    ResourceGuard& guard;
    int failures = 0;  // checks, not suites
};

// Writes the title and PASS or FAIL. Ctrl-C may end the run here, and the guard: it keeps the time limit.
void reportCheck(VerifyContext& context, bool passed, const std::string& title);
