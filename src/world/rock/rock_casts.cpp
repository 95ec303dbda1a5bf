/*
 * Casts segments against the triangles of the rock forms and measures the rock above and below a
 * footprint. A cast is clipped to the form's box in plan, walks the triangle index in short
 * stretches and passes one RockHit through all triangle tests, which starts at infinity and only
 * ever moves nearer. The footprint probe draws its candidates from the same index, but cuts each
 * triangle to the rectangle and sorts the pieces by height.
 */
#include "world/rock/rock_casts.h"

#include <array>

#include "foundation/maths.h"
#include "world/rock/rock_column.h"
#include "world/rock/rock_index.h"

namespace {

constexpr double None = std::numeric_limits<double>::infinity();

// Narrows [tMin, tMax] to the part of origin + t * delta inside [low, high].
bool clipSlab(double& tMin, double& tMax, double origin, double delta, double low, double high) {
    // Without a slope there is nothing to divide by: the origin alone decides, and the interval
    // stays as it was.
    if (std::abs(delta) < 1e-12) return low <= origin && origin <= high;
    const double t1 = (low - origin) / delta, t2 = (high - origin) / delta;
    tMin = std::max(tMin, std::min(t1, t2));
    tMax = std::min(tMax, std::max(t1, t2));
    return tMax >= tMin;
}

// Solves for `u` and `v`, the weights of corners b and c, and for `t` along the segment, leaving
// as soon as one is out of range.
void castTriangle(const LatticeTriangle& triangle, std::uint32_t id, Vec3 from, Vec3 delta, bool frontOnly,
                  RockHit& hit) {
    const Vec3 e1 = triangle.b - triangle.a, e2 = triangle.c - triangle.a;
    const Vec3 h = cross(delta, e2);
    const double det = dot(e1, h);
    // Both sides scale alike with the lengths, so this judges the angle and not the size. A
    // segment of no length and a triangle without area also end here, before the divisions by det.
    if (det * det <= 1e-22 * dot(e1, e1) * dot(e2, e2) * dot(delta, delta)) return;  // along the face
    // det is positive when the segment runs against the normal, towards the open side.
    if (frontOnly && det <= 0) return;

    // The slack lets a segment through a shared edge hit at least one neighbour despite rounding.
    constexpr double low = -1e-8, high = 1.00000001;
    const Vec3 g = from - triangle.a;
    const double u = dot(g, h) / det;
    if (!(u >= low && u <= high)) return;
    const Vec3 k = cross(g, e1);
    const double v = dot(delta, k) / det;
    if (v < low || u + v > high) return;
    const double t = dot(e2, k) / det;
    if (!(t >= low && t <= high) || !(t < hit.fraction)) return;
    hit = {.fraction = std::max(t, 0.0), .normal = normalize3(cross(e1, e2)), .triangle = id};
}

// A piece of a face in the frame of a footprint: x across, y height, z along. Each clip adds a corner at
// most.
struct Polygon {
    // A triangle cut by four sides has at most 3 + 4 = 7 corners; `add` relies on that.
    std::array<Vec3, 8> corners;
    int count = 0;

    void add(Vec3 corner) { corners[count++] = corner; }
};

// Keeps the side on which distance(corner) is not positive.
template <class Distance>
Polygon clipPolygon(const Polygon& polygon, const Distance& distance) {
    Polygon clipped;
    for (int i = 0; i < polygon.count; ++i) {
        const Vec3 from = polygon.corners[i], to = polygon.corners[(i + 1) % polygon.count];
        const double d0 = distance(from), d1 = distance(to);
        if (d0 <= 0) clipped.add(from);
        // A corner exactly on the line is kept above and makes no second one here. With distances
        // -1 and 3 the new corner lies at -1 / -4 = 0.25 of the edge.
        if ((d0 < 0 && d1 > 0) || (d0 > 0 && d1 < 0)) clipped.add(from + (to - from) * (d0 / (d0 - d1)));
    }
    return clipped;
}

// What the footprint cuts out of a face.
Polygon clipToFootprint(Polygon piece) {
    constexpr double halfWidth = 4.221, halfLength = 8.421;
    piece = clipPolygon(piece, [](Vec3 p) { return p.x - halfWidth; });
    piece = clipPolygon(piece, [](Vec3 p) { return -p.x - halfWidth; });
    piece = clipPolygon(piece, [](Vec3 p) { return p.z - halfLength; });
    return clipPolygon(piece, [](Vec3 p) { return -p.z - halfLength; });
}

void addPiece(FootprintRockSpan& span, const Polygon& piece, double height) {
    if (piece.count == 0) return;
    double low = None, high = -None;
    for (int i = 0; i < piece.count; ++i) {
        low = std::min(low, piece.corners[i].y);
        high = std::max(high, piece.corners[i].y);
    }
    ++span.touching;
    if (high < height) {
        span.highestBelow = std::max(span.highestBelow, high);
    } else if (low > height) {
        // A piece that merely touches the height is neither below nor above, and counts as
        // straddling.
        span.lowestAbove = std::min(span.lowestAbove, low);
    } else {
        ++span.straddling;
    }
}

}  // namespace

RockHit castSegment(const FoldBody& body, Vec3 from, Vec3 to, bool frontOnly) {
    const RockForm& form = *body.form;
    RockHit hit;
    if (!touchesBox(form, from, to)) return hit;
    const Vec3 delta = to - from;
    double tMin = 0, tMax = 1;
    if (!clipSlab(tMin, tMax, from.x, delta.x, form.x0, form.x1)) return hit;
    if (!clipSlab(tMin, tMax, from.z, delta.z, form.z0, form.z1)) return hit;

    const double length = std::max(std::abs(delta.x), std::abs(delta.z)) * (tMax - tMin);
    // With cells of 8 m, 20 m make 3 stretches, none longer than a cell on either axis. An upright
    // segment has length 0 and still needs one.
    const int steps = std::max(1, static_cast<int>(std::ceil(length / form.cellSize)));
    double lastX = from.x + tMin * delta.x, lastZ = from.z + tMin * delta.z;
    for (int i = 1; i <= steps; ++i) {
        const double t = tMin + (static_cast<double>(i) / steps) * (tMax - tMin);
        const double x = from.x + t * delta.x, z = from.z + t * delta.z;
        const IndexRange cells =
            indexRange(form, std::min(lastX, x), std::max(lastX, x), std::min(lastZ, z), std::max(lastZ, z));
        forEachTriangleIn(body, cells, [&](std::uint32_t id) {
            // Gets the whole segment, not the stretch, so fractions refer to `from` and `to`.
            castTriangle(latticeTriangle(body, id), id, from, delta, frontOnly, hit);
        });
        // A large triangle may be hit beyond this stretch while a nearer one waits in the next
        // cells, so only a hit within the stretch ends the walk.
        if (t >= hit.fraction) break;
        lastX = x;
        lastZ = z;
    }
    return hit;
}

RockHit castSegmentRockForms(Vec3 from, Vec3 to, bool frontOnly) {
    RockHit nearest;
    for (const auto& [form, body] : rockForms()) {
        if (!touchesBox(form, from, to)) continue;
        // Asked for only after the box test, so a form that the segment misses is not built here.
        const RockHit hit = castSegment(body(), from, to, frontOnly);
        if (hit.fraction < nearest.fraction) nearest = hit;
    }
    return nearest;
}

FootprintRockSpan probeFoldUnderFootprint(const FoldBody& fold, Vec3 point, double heading) {
    // The corners lie sqrt(4.221² + 8.421²) = 9.42 m away, so this covers every heading.
    constexpr double reach = 10;  // of the footprint's corners, metres
    const double sine = sinExact(heading), cosine = cosExact(heading);
    const auto toFootprint = [&](Vec3 corner) {
        const double dx = corner.x - point.x, dz = corner.z - point.z;
        // Turns the heading onto z: an offset of (sine, cosine) becomes x 0, z 1. Heights stay
        // those of the world, to be compared with point.y.
        return Vec3{dx * cosine - dz * sine, corner.y, dx * sine + dz * cosine};
    };
    const IndexRange cells =
        indexRange(*fold.form, point.x - reach, point.x + reach, point.z - reach, point.z + reach);
    FootprintRockSpan span;
    forEachTriangleIn(fold, cells, [&](std::uint32_t id) {
        const auto [a, b, c] = latticeTriangle(fold, id);
        Polygon face;
        for (const Vec3 corner : {a, b, c}) face.add(toFootprint(corner));
        addPiece(span, clipToFootprint(face), point.y);
    });
    return span;
}
