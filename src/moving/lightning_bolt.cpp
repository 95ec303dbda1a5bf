/*
 * Draws a lightning bolt as a chain of thin sprites from high in the air down to the strike point.
 * buildLightningBolt goes down in 34 steps, shifts each by sines and hashed jitter, and has
 * addSegment split it into four zigzag pieces; at some steps addBranch adds a fading side arm. The
 * jitter comes from spot, seed and step, not from time, so the bolt holds its shape while it
 * flashes.
 */
#include <algorithm>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "moving/sprites.h"

namespace {

// -0.5 to 0.5
double jitter(std::uint64_t key) { return hashToUnit(key) - 0.5; }

struct Bolt {
    const MovingFrameContext& context;
    double width, strength;

    void addPiece(Vec3 from, Vec3 to, double widthShare, double alpha) const {
        const Vec3 a = context.fromEye(from), b = context.fromEye(to);
        addBillboardQuad(context.mesh, a, b, widthShare * width * normalize3(cross(a, b)), 0xC1DEFF,
                         alpha * strength, LightningBolt);
    }

    // Four pieces that zigzag from one point to the next.
    void addSegment(Vec3 from, Vec3 to, std::uint64_t key) const {
        // Takes two keys, salt and salt + 1, so the salts below must stay two apart or bends would
        // repeat one another.
        const auto between = [&](Vec3 a, Vec3 b, double range, std::uint64_t salt) {
            Vec3 middle = 0.5 * (a + b);
            middle.x += range * jitter(key + salt);
            middle.z += range * jitter(key + salt + 1);
            return middle;
        };
        const Vec3 half = between(from, to, 22, 301);
        const Vec3 first = between(from, half, 12, 303), last = between(half, to, 12, 305);
        addPiece(from, first, 1, 1);
        addPiece(first, half, 0.88, 1);
        addPiece(half, last, 1.154, 1);
        addPiece(last, to, 1, 1);
    }

    void addBranch(Vec3 from, double aside, std::uint64_t key) const {
        for (int i = 0; i < 8; ++i) {
            const std::uint64_t k = key + 72 + i;
            const Vec3 to = from + Vec3{aside + 34 * jitter(k), -23, 34 * jitter(k - 1) - 12};
            const Vec3 middle = 0.5 * (from + to) + Vec3{15 * jitter(k - 54), 0, 15 * jitter(k - 55)};
            // Eight steps are as many as this fading bears: the last piece has 0.94 - 0.833 =
            // 0.107 left, and a ninth step would go below zero.
            addPiece(from, middle, 0.616, 1 - 0.119 * i);
            addPiece(middle, to, 0.521, 0.94 - 0.119 * i);
            from = to;
        }
    }
};

}  // namespace

void buildLightningBolt(const MovingFrameContext& context, const WeatherSample& weather) {
    if (weather.flash < 0.023) return;
    const Vec3 strike = lightningStrikePoint(weather);
    const double distance = vectorLength(context.fromEye(strike));
    // Width grows with distance, so that a far bolt does not thin away to nothing.
    const Bolt bolt{context, 0.409 + 0.00489 * distance, lightningReach(distance) * weather.flash};
    if (bolt.strength < 0.009) return;

    constexpr int Segments = 34;
    const Vec3 top{strike.x + 121, std::max(1925.0, strike.y + 792), strike.z - 94};
    const int spot = lightningSpot(weather);
    Vec3 last = top;
    for (int g = 1; g <= Segments; ++g) {
        const double u = static_cast<double>(g) / Segments;
        // Sideways wandering is nil at u = 1, so the bolt ends on the strike point however wild it
        // was above.
        const double wild = (0.27 * sinExact(Pi * u) + 0.73) * ramp(u, 1, -0.21);
        const std::uint64_t key =
            splitMix64(static_cast<std::uint64_t>(spot) * 0x9E3779B97F4A7C15 + WorldSeed -
                       static_cast<std::uint64_t>(g) * 0x2E4AB5CD2E6D12FD + 69721);
        Vec3 next = top + u * (strike - top);
        next.x += (86 * sinExact(14 * u + spot) + 41 * jitter(key)) * wild;
        next.z += (24 * sinExact(17 * u + spot) + 41 * jitter(key + 1)) * wild;
        // The tip goes 3 into the ground, leaving no gap beneath it.
        if (g == Segments) next.y -= 3;
        bolt.addSegment(last, next, key);
        // Steps 2, 9, 16, 23 and 30 branch, by turns to either side, from the point where the step
        // begins.
        if (g % 7 == 2) bolt.addBranch(last, g % 2 ? 21 : -23, key);
        last = next;
    }
}
