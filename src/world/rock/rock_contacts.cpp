// A swept separating-axis test: while any of 13 axes keeps box and triangle apart, they do not touch.
#include "world/rock/rock_contacts.h"

#include <algorithm>
#include <cmath>

#include "foundation/shaping.h"
#include "world/rock/rock_index.h"

namespace {

// Only turns v into the box's axes. A point needs the box's centre subtracted first, while motions
// and normals do not.
Vec3 alongAxes(const std::array<Vec3, 3>& axes, Vec3 v) {
    return {dot(axes[0], v), dot(axes[1], v), dot(axes[2], v)};
}

// The time span in which box and triangle overlap on all axes so far; in the frame of the box.
struct SweepTest {
    Vec3 half, motion;
    std::array<Vec3, 3> corners;
    // Also ends the test early: once an axis puts the entry later than this, the remaining axes
    // need no look.
    double earliestKnown;  // a contact later than this is of no interest
    double enter = -1e9, leave = 1;
    Vec3 contactAxis;

    // False when the triangle cannot be touched during the step, or not early enough.
    bool sweepAxis(Vec3 axis) {
        // The triangle's span is widened by the box's reach along the axis, so that the box can be
        // treated as a moving point. With a span of 3 to 5, a reach of 1 and a speed of 4, it
        // enters at (3 - 1) / 4 = 0.5 and leaves at 1.5.
        const double radius =
            std::abs(axis.x) * half.x + std::abs(axis.y) * half.y + std::abs(axis.z) * half.z;
        // An edge parallel to a box axis gives a cross product of zero, which can separate
        // nothing.
        if (radius < 1e-13) return true;
        const double p0 = dot(axis, corners[0]), p1 = dot(axis, corners[1]), p2 = dot(axis, corners[2]);
        const double low = std::min({p0, p1, p2}), high = std::max({p0, p1, p2});
        const double speed = dot(axis, motion);
        // Without motion along the axis there is no time to divide out: the two are apart for the
        // whole step or overlap for all of it. Mere touching counts as overlap.
        if (std::abs(speed) < radius * 1e-14) return !(low - radius > 0 || high + radius < 0);

        double t0 = (low - radius) / speed, t1 = (high + radius) / speed;
        if (t0 > t1) std::swap(t0, t1);
        // Overlap needs all axes at once, so the last one to close sets the time and the normal,
        // which is turned against the motion. On a tie the axis tested earlier stays.
        if (t0 > enter) {
            enter = t0;
            contactAxis = speed < 0 ? axis : -axis;
        }
        leave = std::min(leave, t1);
        return !(enter > leave + 1e-11 || leave < -1e-10 || enter > earliestKnown);
    }

    // The cross products of the edge with the box's three axes, written out. They need not be unit
    // vectors, since reach, span and speed all scale alike.
    bool sweepEdge(Vec3 edge) {
        return sweepAxis({0, edge.z, -edge.y}) && sweepAxis({-edge.z, 0, edge.x}) &&
               sweepAxis({edge.y, -edge.x, 0});
    }

    bool sweepAllAxes() {
        const auto& [a, b, c] = corners;
        return sweepAxis({1, 0, 0}) && sweepAxis({0, 1, 0}) && sweepAxis({0, 0, 1}) &&
               sweepAxis(cross(b - a, c - b)) && sweepEdge(b - a) && sweepEdge(c - b) && sweepEdge(a - c);
    }
};

}  // namespace

MovingBox makeMovingBox(Vec3 centre, const std::array<Vec3, 3>& axes, Vec3 halfExtents, Vec3 motion) {
    const auto reach = [&](double x, double y, double z) {
        return std::abs(x) * halfExtents.x + std::abs(y) * halfExtents.y + std::abs(z) * halfExtents.z;
    };
    // The bounds are centred on the middle of the step. A reach of 1 and a motion of 4 along x
    // give a half width of 3 around 2, which covers -1 to 5.
    const Vec3 sweepHalf{reach(axes[0].x, axes[1].x, axes[2].x) + std::abs(motion.x) / 2,
                         reach(axes[0].y, axes[1].y, axes[2].y) + std::abs(motion.y) / 2,
                         reach(axes[0].z, axes[1].z, axes[2].z) + std::abs(motion.z) / 2};
    const Vec3 sweepCentre = centre + motion * 0.5;
    return {
        axes, halfExtents, centre, alongAxes(axes, motion), sweepCentre - sweepHalf, sweepCentre + sweepHalf};
}

void testTriangleInBodyFrame(const MovingBox& box, Vec3 a, Vec3 b, Vec3 c, RockContact& contact) {
    ++contact.tests;
    SweepTest test{.half = box.halfExtents,
                   .motion = box.motionLocal,
                   .corners = {alongAxes(box.axes, a - box.centre), alongAxes(box.axes, b - box.centre),
                               alongAxes(box.axes, c - box.centre)},
                   .earliestKnown = contact.time,
                   .contactAxis = {}};
    if (!test.sweepAllAxes()) return;
    // A box that touches at the start and moves away is no contact; otherwise it could not get
    // free of a surface it rests against.
    const bool onlyLeaving = test.leave < 1e-10 && test.enter < 0;
    if (onlyLeaving || test.enter > 1.0000000001 || test.leave < -1e-10) return;
    if (!(test.enter < contact.time)) return;

    contact.time = clamp01(test.enter);
    // Shallower entries count as resting against the face and not as being inside it.
    contact.overlapping = test.enter < -1e-7;
    const Vec3 n = test.contactAxis;
    contact.normal = normalize3(box.axes[0] * n.x + box.axes[1] * n.y + box.axes[2] * n.z);
}

void walkRockContacts(const MovingBox& box, const FoldBody& body, RockContact& contact) {
    const RockForm& form = *body.form;
    const Vec3 low = box.sweepMin, high = box.sweepMax;
    const auto [x0, x1, z0, z1] = indexRange(form, low.x, high.x, low.z, high.z);
    for (int cellZ = z0; cellZ <= z1; ++cellZ) {
        for (int cellX = x0; cellX <= x1; ++cellX) {
            for (const std::uint32_t id : cellTriangles(body, cellX, cellZ)) {
                ++contact.visited;
                const auto [a, b, c] = latticeTriangle(body, id);
                const double minX = std::min({a.x, b.x, c.x}), minZ = std::min({a.z, b.z, c.z});
                if (std::min({a.y, b.y, c.y}) > high.y || std::max({a.y, b.y, c.y}) < low.y) continue;
                if (minX > high.x || std::max({a.x, b.x, c.x}) < low.x) continue;
                if (minZ > high.z || std::max({a.z, b.z, c.z}) < low.z) continue;
                // Met before, in the first of the scanned cells that list it.
                if (cellX > x0 && indexCellX(form, minX) < cellX) continue;
                // Both checks together leave one test for each triangle. In a scan from column 4,
                // a triangle over columns 2 to 6 is tested in column 4 and skipped in 5 and 6.
                if (cellZ > z0 && indexCellZ(form, minZ) < cellZ) continue;
                testTriangleInBodyFrame(box, a, b, c, contact);
                // The time is already 0, so no other triangle could be met earlier.
                if (contact.overlapping) return;
            }
        }
    }
}

RockContact queryRockContacts(const MovingBox& box) {
    RockContact contact;
    for (const auto& [form, body] : rockForms())
        if (touchesBox(form, box.sweepMin, box.sweepMax)) walkRockContacts(box, body(), contact);
    return contact;
}
