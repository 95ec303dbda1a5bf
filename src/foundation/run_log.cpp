/*
 * Keeps the one log stream inside a function, so that it exists from its first use.
 */
#include "foundation/run_log.h"

#include <fstream>
#include <locale>

namespace {

std::ofstream& stream() {
    static std::ofstream log;
    return log;
}

}  // namespace

std::ostream& runLog() { return stream(); }

bool openRunLog(const char* path) {
    // Keeps numbers free of local decimal commas.
    stream().imbue(std::locale::classic());
    stream().open(path, std::ios::out | std::ios::trunc);
    return stream().is_open();
}

void closeRunLog() { stream().close(); }
