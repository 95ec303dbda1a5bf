// What the player can do about a failure.
#pragma once

#include <string>

// The sentence of the failure, and below it the advice if there is one.
std::string withAdvice(const std::string& failure);
