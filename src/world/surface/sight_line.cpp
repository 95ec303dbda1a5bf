/*
 * Tests straight lines against the scarp, the Fold and the ground. A SightLine record goes through
 * the tests, and a new block replaces the stored one only if its fraction is smaller, so the
 * nearest remains. checkSightLine fills the basic record, probeFoldFaceSight extends it for one
 * triangle of the Fold, and sightLinePasses judges the result. segmentClearOfRock keeps no record
 * and stops at the first failure.
 */
#include "world/surface/sight_line.h"

#include <cmath>

#include "world/rock/rock_body.h"
#include "world/rock/rock_casts.h"
#include "world/rock/rock_column.h"
#include "world/surface/surface.h"
#include "world/surface/surface_contact.h"

namespace {

void blockAt(SightLine& line, double fraction, Vec3 point) {
    line.blockFraction = fraction;
    line.block = point;
}

// The scarp, and the ground at every kink of its triangles along the line.
void traceScarpAndGround(Vec3 eye, Vec3 target, double margin, SightLine& line) {
    // Lowering the whole line by the margin makes rock that comes within the margin beneath it
    // count as a block; the stored point is put back on the true line.
    const Vec3 delta = target - eye, lowered = margin * WorldUp;
    if (touchesBox(ScarpForm, eye, target)) {
        const RockHit hit = castSegment(getScarp(), eye - lowered, target - lowered, false);
        if (hit.fraction < line.blockFraction) blockAt(line, hit.fraction, eye + hit.fraction * delta);
    }
    const SightSegment segment{eye, delta, margin};
    sampleSegmentClearance(segment, 0, line);
    sampleSegmentAtGridCrossings(segment, eye.x, delta.x, line);
    sampleSegmentAtGridCrossings(segment, eye.z, delta.z, line);
    // Cells are split along lines of constant x + z, so a diagonal is crossed where that sum meets
    // a multiple of the pitch.
    sampleSegmentAtGridCrossings(segment, eye.x + eye.z, delta.x + delta.z, line);
    sampleSegmentClearance(segment, 1, line);
}

}  // namespace

SightLine checkSightLine(Vec3 eye, Vec3 target, double margin) {
    SightLine line;
    line.aim = target;
    line.range = vectorLength(target - eye);
    traceScarpAndGround(eye, target, margin, line);
    if (touchesBox(FoldForm, eye, target)) {
        const Vec3 lowered = margin * WorldUp;
        const RockHit hit = castSegment(getFold(), eye - lowered, target - lowered, false);
        if (hit.fraction < line.blockFraction) {
            blockAt(line, hit.fraction, eye + hit.fraction * (target - eye));
            line.firstRock = static_cast<int>(hit.triangle);
        }
    }
    return line;
}

SightLine probeFoldFaceSight(Vec3 eye, int lateral, int row, int side) {
    constexpr double margin = 0.35;
    const FoldBody& fold = getFold();
    const int axis = FoldForm.columns / 2;
    // The sides mirror each other about the axis: lateral 10 takes column axis + 10 on one side
    // and axis - 11 on the other, with the other half of the cell.
    const std::uint32_t target = side > 0 ? latticeTriangleId(FoldForm, row, axis + lateral, 0)
                                          : latticeTriangleId(FoldForm, row, axis - 1 - lateral, 1);
    const auto [a, b, c] = latticeTriangle(fold, target);
    const Vec3 normal = normalize3(cross(b - a, c - a));
    const Vec3 centre = (a + b + c) * (1.0 / 3);

    // Ending 0.5 m off the face, more than the margin of 0.35, keeps the lowered line from running
    // into the very face it is aimed at.
    SightLine line = checkSightLine(eye, centre + 0.5 * normal, margin);
    const RockHit hit = castSegment(fold, eye, centre, false);
    line.aim = centre;
    line.target = static_cast<int>(target);
    line.facing = dot(normal, normalize3(eye - centre));
    line.range = vectorLength(centre - eye);
    // Must be read here, before the steps below can store a block of their own.
    line.marginOK = line.blockFraction == RockHit{}.fraction;
    line.firstRock = hit.found() ? static_cast<int>(hit.triangle) : -1;
    if (hit.triangle != target && hit.fraction < line.blockFraction) {
        blockAt(line, hit.fraction, eye + hit.fraction * (centre - eye));
    }
    traceScarpAndGround(eye, centre, margin, line);
    return line;
}

bool sightLinePasses(const SightLine& line) {
    return line.marginOK && std::isinf(line.blockFraction) && line.bankGap > 0 &&
           (line.target < 0 || (line.target == line.firstRock && line.facing > 0.02));
}

bool segmentClearOfRock(Vec3 from, Vec3 to, double clearance) {
    const Vec3 lowered = clearance * WorldUp;
    if (segmentTouchesFoldFootprint(from, to) &&
        castSegmentRockForms(from - lowered, to - lowered, false).found()) {
        return false;
    }
    // Ten metres give 3 steps, with samples at 1/3 and 2/3; the ends are not sampled, and a
    // segment of up to 4 m has no samples.
    const int steps = static_cast<int>(std::ceil(vectorLength(to - from) / 4));
    for (int i = 1; i < steps; ++i) {
        const Vec3 point = from + (static_cast<double>(i) / steps) * (to - from);
        const bool clear = insideFoldFootprint(point) ? !rockColumnInside(rockColumnAt(point - lowered))
                                                      : point.y > groundHeightAt(point) + clearance;
        if (!clear) return false;
    }
    return true;
}
