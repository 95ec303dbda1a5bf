/*
 * Closes a report before checking it, so that a failed last flush throws too.
 */
#include "diagnostics/csv_line.h"

#include <fstream>
#include <stdexcept>

void closeReport(std::ofstream& file, const std::string& path) {
    file.close();
    if (!file) throw std::runtime_error("Cannot write the report " + path + ".");
}
