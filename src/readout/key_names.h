// Texts name keys by the letters of an English keyboard. On the player's own, others may stand there.
#pragma once

#include <string>

// `printed` tells what stands on the key of a letter.
std::string withPrintedKeys(std::string text, char (*printed)(char letter));
