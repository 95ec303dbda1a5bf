/*
 * Measures how a point or a straight way lies to the sky seam. Both functions work from the foot
 * on the straight axis, clamped to the seam's half length; the sample then adds the bends of the
 * curve, while the test of a way allows for them with a margin. Outside the authored world neither
 * finds a seam.
 */
#include "world/weather/seam.h"

#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/seed.h"
#include "foundation/shaping.h"
#include "world/weather/seam_curve.h"

SeamSample sampleSeamProximity(Vec3 point) {
    constexpr double Gate = 2269;
    const Vec3 r = point - SeamCentre;
    // The seam is still over 1900 m away at this gate, far beyond SeamSensed, so the jump to the
    // default sample goes unnoticed.
    if (dot(r, r) > Gate * Gate || !isAuthoredWorld()) return {};

    const double along = dot(r, seamAxis);
    const double h = std::clamp(along, -SeamHalfLength, SeamHalfLength);
    const Vec3 wave{SeamBows.x * sinExact(SeamTurns.x * h), SeamBows.y * sinExact(SeamTurns.y * h),
                    SeamBows.z * sinExact(SeamTurns.z * h)};

    SeamSample seam;
    seam.seamPoint = SeamCentre + h * seamAxis + wave;
    const Vec3 toSeam = seam.seamPoint - point;
    seam.seamDistance = vectorLength(toSeam);
    seam.seamDirection = toSeam * (1 / std::max(seam.seamDistance, 1.0));
    seam.pull = smoothStep(SeamPulls, 43, seam.seamDistance);
    // `along` is not clamped here, so the tear fades out past the ends, from 256 to 386 m along
    // the axis. The factor `pull` keeps it from exceeding the pull.
    seam.tear = smoothStep(74, 32, seam.seamDistance) * seam.pull * smoothStep(386, 256, std::abs(along));
    return seam;
}

bool segmentNearSeamAxis(Vec3 point, Vec3 dir, double reach) {
    // The bows add up to at most 26.7 m, which the 28 covers. Wider bows need a wider margin.
    constexpr double Near = SeamPulls + 28;
    const Vec3 q = point - SeamCentre;
    if (!isAuthoredWorld()) return false;
    if (vectorLength(q) > reach + SeamHalfLength + Near) return false;
    if (dot(dir, dir) < 0.001) return false;

    // Nearest points of the two segments: first on the lines, then clamped to axis and way.
    const Vec3 d = normalize3(dir);
    const double s = dot(seamAxis, d), qAlong = dot(q, seamAxis), qAhead = dot(q, d);
    // The floor of 1e-6 avoids a division by zero when the way runs parallel to the axis.
    double t = std::clamp((s * qAlong - qAhead) / std::max(1 - s * s, 1e-6), 0.0, reach);
    const double h = std::clamp(s * t + qAlong, -SeamHalfLength, SeamHalfLength);
    t = std::clamp(h * s - qAhead, 0.0, reach);
    const Vec3 gap = q + t * d - h * seamAxis;
    // With t at 0 the start is the nearest point: the way leads off, and doesn't count even if it
    // begins within the pull.
    return t > 0 && dot(gap, gap) < Near * Near;
}
