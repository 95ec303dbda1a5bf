// Start-up work on all cores: the caller works too and returns when everything is done.
#pragma once

#include <functional>

// Calls work(first, last) for slices that cover 0..count, in any order. The first exception of a
// worker is rethrown here.
void inParallel(int count, const std::function<void(int first, int last)>& work);
