#include "foundation/maths.h"

#include <emmintrin.h>
#include <sleef.h>

double expExact(double x) { return Sleef_cinz_expd1_u10purec(x); }
double sinExact(double x) { return Sleef_cinz_sind1_u10purec(x); }
double cosExact(double x) { return Sleef_cinz_cosd1_u10purec(x); }
double atan2Exact(double y, double x) { return Sleef_cinz_atan2d1_u10purec(y, x); }
double powExact(double x, double y) { return Sleef_cinz_powd1_u10purec(x, y); }
double log2Exact(double x) { return Sleef_cinz_log2d1_u10purec(x); }

namespace {

template <typename Pair, typename Single>
void inPairs(const double* in, double* out, std::size_t count, Pair pair, Single single) {
    std::size_t i = 0;
    for (; i + 2 <= count; i += 2) _mm_storeu_pd(out + i, pair(_mm_loadu_pd(in + i)));
    if (i < count) out[i] = single(in[i]);
}

}  // namespace

void expExact(const double* in, double* out, std::size_t count) {
    inPairs(in, out, count, Sleef_cinz_expd2_u10sse2, Sleef_cinz_expd1_u10purec);
}
void sinExact(const double* in, double* out, std::size_t count) {
    inPairs(in, out, count, Sleef_cinz_sind2_u10sse2, Sleef_cinz_sind1_u10purec);
}
void cosExact(const double* in, double* out, std::size_t count) {
    inPairs(in, out, count, Sleef_cinz_cosd2_u10sse2, Sleef_cinz_cosd1_u10purec);
}
