// The few functions whose last bit decides where a rock stands: the same results on every processor.
#pragma once

#include <cmath>
#include <cstddef>

#ifdef __FAST_MATH__
#error "Kelva's world matches to the last bit: build it without -ffast-math."
#endif

inline constexpr double Pi = 3.141592653589793;

// Use these in place of the C library's wherever a value reaches the world, a mesh or a save.
// (sqrt, floor, fabs and the like are exact everywhere: take those from <cmath>.)
double expExact(double x);
double sinExact(double x);
double cosExact(double x);
double atan2Exact(double y, double x);
double powExact(double x, double y);
double log2Exact(double x);

// Two at once for the price of one.
struct NumberPair {
    double first, second;
};
NumberPair sinPairExact(double a, double b);
NumberPair cosPairExact(double a, double b);

// A batch: out[i] has the same bits as the single call. `in` and `out` may be the same array.
void expExact(const double* in, double* out, std::size_t count);
