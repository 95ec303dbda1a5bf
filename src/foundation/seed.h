// The one number from which the whole world is computed.
#pragma once

#include <cstdint>

inline constexpr std::uint64_t DefaultSeed = 740831;  // the world with the authored places

// Written once, from the command line, before any world data is generated.
inline std::uint64_t WorldSeed = DefaultSeed;
inline bool isAuthoredWorld() { return WorldSeed == DefaultSeed; }
