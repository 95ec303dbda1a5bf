/*
 * Completes Gpu::Inside as an empty struct, so that the destructor can delete it.
 */
#include "platform/gpu.h"

struct Gpu::Inside {};

Gpu::~Gpu() = default;
