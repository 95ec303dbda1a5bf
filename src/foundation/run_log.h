// The run log: one event a line, as blank-separated key=value pairs.
#pragma once

#include <iosfwd>

// The stream of the run's log; it swallows everything until openRunLog has succeeded.
// A writer that sets a precision or fixed notation leaves it in force for all later lines.
std::ostream& runLog();

// False when the file cannot be written. `path` is UTF-8.
bool openRunLog(const char* path);
void closeRunLog();
