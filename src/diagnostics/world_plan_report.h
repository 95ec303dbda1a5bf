// The world plan as text: two runs with one seed must write the same, down to every vertex of some tiles.
#pragma once

#include <string>

std::string writeWorldPlanReport();
