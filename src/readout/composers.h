// The story's texts. Each composer finds the lines that the situation has laid down and may overwrite any.
#pragma once

#include "readout/readout.h"

void composeHelmPrompts(const JourneyState& journey, ReadoutLines& lines);
void composeOnFootPrompts(const JourneyState& journey, ReadoutLines& lines);
void composeStoryPrompts(const JourneyState& journey, ReadoutLines& lines);
void composeStatusPrompts(const JourneyState& journey, ReadoutLines& lines);
