// Which studies the study modes show: the catalogue, narrowed by the command line.
#pragma once

#include "album/study.h"
#include "app/command_line.h"

// `start` is the journey at its planned start. Never empty: throws when nothing matches.
Studies buildStudyList(const RunOptions& options, const JourneyState& start);
