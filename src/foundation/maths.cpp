/*
 * Wraps SLEEF's reproducible functions, the ones with cinz in their names, so that callers need no
 * vector types. With SSE2 a single number is copied into both lanes and the low one is read back;
 * elsewhere the scalar versions do the work. Both branches have to define the same set of
 * functions with the same accuracy, or processors would part in the last bits.
 */
#include "foundation/maths.h"

#include <sleef.h>

#ifdef __SSE2__
#include <emmintrin.h>

// SLEEF's functions for pairs have the same bits as those for one number, and are quicker even for one.
namespace {

double low(__m128d pair) { return _mm_cvtsd_f64(pair); }
NumberPair both(__m128d pair) { return {low(pair), low(_mm_unpackhi_pd(pair, pair))}; }

template <typename Function>
void inPairs(const double* in, double* out, std::size_t count, Function function) {
    std::size_t i = 0;
    // Both numbers are loaded before either result is stored, which is what lets `in` and `out` be
    // one array.
    for (; i + 2 <= count; i += 2) _mm_storeu_pd(out + i, function(_mm_loadu_pd(in + i)));
    // An odd count leaves one number: of 5, the loop takes 0 to 3 and this takes 4, without
    // reading past the end.
    if (i < count) out[i] = low(function(_mm_set1_pd(in[i])));
}

}  // namespace

double expExact(double x) { return low(Sleef_cinz_expd2_u10sse2(_mm_set1_pd(x))); }
double sinExact(double x) { return low(Sleef_cinz_sind2_u10sse2(_mm_set1_pd(x))); }
double cosExact(double x) { return low(Sleef_cinz_cosd2_u10sse2(_mm_set1_pd(x))); }
double atan2Exact(double y, double x) {
    return low(Sleef_cinz_atan2d2_u10sse2(_mm_set1_pd(y), _mm_set1_pd(x)));
}
double powExact(double x, double y) { return low(Sleef_cinz_powd2_u10sse2(_mm_set1_pd(x), _mm_set1_pd(y))); }
double log2Exact(double x) { return low(Sleef_cinz_log2d2_u10sse2(_mm_set1_pd(x))); }

// _mm_set_pd takes the high lane first, so a lands in the low lane, which `both` returns as
// `first`.
NumberPair sinPairExact(double a, double b) { return both(Sleef_cinz_sind2_u10sse2(_mm_set_pd(b, a))); }
NumberPair cosPairExact(double a, double b) { return both(Sleef_cinz_cosd2_u10sse2(_mm_set_pd(b, a))); }

void expExact(const double* in, double* out, std::size_t count) {
    inPairs(in, out, count, Sleef_cinz_expd2_u10sse2);
}

#else  // ARM and others: the same bits, one after the other

double expExact(double x) { return Sleef_cinz_expd1_u10purec(x); }
double sinExact(double x) { return Sleef_cinz_sind1_u10purec(x); }
double cosExact(double x) { return Sleef_cinz_cosd1_u10purec(x); }
double atan2Exact(double y, double x) { return Sleef_cinz_atan2d1_u10purec(y, x); }
double powExact(double x, double y) { return Sleef_cinz_powd1_u10purec(x, y); }
double log2Exact(double x) { return Sleef_cinz_log2d1_u10purec(x); }

NumberPair sinPairExact(double a, double b) { return {sinExact(a), sinExact(b)}; }
NumberPair cosPairExact(double a, double b) { return {cosExact(a), cosExact(b)}; }

void expExact(const double* in, double* out, std::size_t count) {
    for (std::size_t i = 0; i < count; ++i) out[i] = expExact(in[i]);
}

#endif
