// The world plan as text: two runs with one seed must write the same, down to every vertex of some tiles.
#pragma once

#include <iosfwd>
#include <string>

#include "world/layout/regions.h"

std::string writeWorldPlanReport();
void writeRegionLine(std::ostream& stream, const RegionRecord& region, const char* name);
