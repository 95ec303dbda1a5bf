/*
 * Builds ellipsoids by stretching ready-made unit balls along three half axes. The balls are made
 * once, at the first call, and shared by all later ones; the two flags choose how many points are
 * used. Each call adds its own vertices and joins them by index, from one pole over the rings to
 * the other.
 */
#include "moving/ellipsoid.h"

#include <algorithm>
#include <vector>

#include "foundation/maths.h"

namespace {

struct UnitPoint {
    double a, pole, b;
};

// The points of a ball between its two poles, ring by ring.
struct Ball {
    int rings, around;
    std::vector<UnitPoint> points;

    Ball(int rings, int around) : rings(rings), around(around) {
        for (int i = 1; i <= rings; ++i) {
            // The poles are left out, since addEllipsoid adds them as single vertices. Five rings
            // lie at -60, -30, 0, 30 and 60 degrees.
            const double latitude = (static_cast<double>(i) / (rings + 1) - 0.5) * Pi;
            for (int j = 0; j < around; ++j) {
                const Vec3 d = cosExact(latitude) * ringDirection(j, around);
                points.push_back({d.x, sinExact(latitude), d.z});
            }
        }
    }
};

// With the poles, the four sizes come to 47, 20, 14 and 10 vertices.
const Ball& ballFor(bool detailed, bool fine) {
    static const Ball roundest{5, 9}, round{3, 6}, coarse{2, 6}, coarsest{2, 4};
    if (fine) return detailed ? roundest : round;
    return detailed ? coarse : coarsest;
}

}  // namespace

void addEllipsoid(MeshBuilder& mesh, bool detailed, Vec3 centre, Vec3 a, Vec3 pole, Vec3 b,
                  std::uint32_t colour, bool fine) {
    const Ball& ball = ballFor(detailed, fine);
    // Normals need each axis divided by its squared length, or stretched parts would be shaded
    // wrongly: an axis of length 2 becomes one of 0.5. This holds for axes at right angles. The
    // lower bound avoids dividing by 0 for a flat part.
    const auto bent = [](Vec3 axis) { return axis * (1 / std::max(dot(axis, axis), 1e-7)); };
    const Vec3 normalA = bent(a), normalPole = bent(pole), normalB = bent(b), tip = normalize3(pole);

    // The indices rely on this order: pole, rings, pole. `first` is the first ring vertex, so
    // first - 1 is the lower pole.
    const std::uint32_t first = addVertex(mesh, centre - pole, -tip, {colour, Fur}) + 1;
    for (const UnitPoint& p : ball.points)
        addVertex(mesh, centre + p.a * a + p.pole * pole + p.b * b,
                  normalize3(p.a * normalA + p.pole * normalPole + p.b * normalB), {colour, Fur});
    const std::uint32_t last = addVertex(mesh, centre + pole, tip, {colour, Fur});

    const std::uint32_t lastRing = last - ball.around;
    for (int j = 0; j < ball.around; ++j) {
        const std::uint32_t here = j, next = (j + 1) % ball.around;
        addTriangleIndices(mesh, first - 1, first + next, first + here);
        // Stops before the last ring, which has no ring above it and is closed by the upper pole
        // instead.
        for (std::uint32_t ring = first; ring < lastRing; ring += ball.around) {
            const std::uint32_t above = ring + ball.around;
            addTriangleIndices(mesh, ring + here, ring + next, above + next);
            addTriangleIndices(mesh, ring + here, above + next, above + here);
        }
        addTriangleIndices(mesh, last, lastRing + here, lastRing + next);
    }
}
