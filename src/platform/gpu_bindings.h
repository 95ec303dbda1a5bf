// Where the slots stand in the one table that all programs share. cmake/compile_shader.cmake reads the same
// numbers and shifts the shaders' registers there.
#pragma once

#include "platform/gpu.h"

inline constexpr std::uint32_t ConstantBinding = 0;
inline constexpr std::uint32_t SamplerBinding = 4;
inline constexpr std::uint32_t TextureBinding = 8;
inline constexpr std::uint32_t WrittenBinding = 32;

static_assert(ConstantBinding + ConstantSlots <= SamplerBinding);
static_assert(TextureBinding + TextureSlots <= WrittenBinding);
