/*
 * Adds two kinds of stone to a mesh. A boulder is a convex block known only by its planes:
 * addBoulder lays a large square into each plane, lets the other planes clip it, and draws what is
 * left as a fan of triangles. The block is cut at about unit size; only the finished corners are
 * stretched, turned and moved. A small rock skips all this and is a cap with five sides. The seed
 * alone settles the random part of both shapes.
 */
#include <array>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/vegetation/stones.h"

namespace {

struct Plane {
    Vec3 normal;
    double distance;

    double above(Vec3 point) const { return dot(point, normal) - distance; }
};

// A face is a large square in its plane, cut by all the other planes.
struct Face {
    // A square has 4 corners and a cut adds at most one to a convex face, so 15 cuts give at most
    // 19.
    std::array<Vec3, 24> corners;
    std::size_t count = 0;

    void add(Vec3 corner) { corners[count++] = corner; }
};

Face squareIn(const Plane& plane) {
    const Vec3 normal = plane.normal;
    // The reference must not run parallel to the normal, or the cross product has no direction; a
    // steep normal takes the x axis.
    const Vec3 reference = std::abs(normal.y) < 0.82 ? WorldUp : Vec3{1, 0, 0};
    const Vec3 side = normalize3(cross(normal, reference));
    const Vec3 centre = plane.distance * normal, u = 4 * side, v = 4 * cross(normal, side);
    Face face;
    for (const Vec3 corner : {centre - u - v, centre + u - v, centre + u + v, centre - u + v})
        face.add(corner);
    return face;
}

Face clip(const Face& face, const Plane& plane) {
    Face kept;
    Vec3 from = face.corners[face.count - 1];
    double fromAbove = plane.above(from);
    for (std::size_t i = 0; i < face.count; ++i) {
        const Vec3 to = face.corners[i];
        const double toAbove = plane.above(to);
        if ((fromAbove <= 0) != (toAbove <= 0))
            kept.add(from + fromAbove / (fromAbove - toAbove) * (to - from));
        if (toAbove <= 0) kept.add(to);
        from = to;
        fromAbove = toAbove;
    }
    return kept;
}

struct BoulderPlanes {
    // Top, bottom and two for each side: 7 sides fill all 16.
    std::array<Plane, 16> planes;
    std::size_t count = 0;

    void add(Vec3 direction, double distance) { planes[count++] = {normalize3(direction), distance}; }
};

BoulderPlanes cutBoulder(int sides, std::uint64_t seed) {
    BoulderPlanes block;
    block.add({0.43 * hashToUnit(seed + 4) - 0.161, 1, 0.43 * hashToUnit(seed + 3) - 0.337},
              0.647 + 0.345 * hashToUnit(seed + 1));
    block.add({-0.09, -1, 0.016}, 0.84);
    for (int j = 0; j < sides; ++j) {
        const std::uint64_t key = splitMix64(seed + static_cast<std::uint64_t>(j));
        // A side stays in the first 53% of its share of the circle, so neighbours are at most 1.53
        // shares apart: 110 degrees with 5 sides, which keeps the block closed all round.
        const double yaw = 2 * Pi * (j + 0.53 * hashToUnit(key + 31)) / sides;
        block.add(directionFromYaw(yaw) + (0.362 * hashToUnit(key + 32) - 0.21) * WorldUp,
                  0.728 + 0.303 * hashToUnit(key + 33));
        block.add(directionFromYaw(yaw + 0.371) + (0.45 + 0.894 * hashToUnit(key + 34)) * WorldUp,
                  0.753 + 0.39 * hashToUnit(key + 35));
    }
    return block;
}

}  // namespace

void addBoulder(MeshBuilder& mesh, Vec3 centre, Vec3 size, std::uint64_t seed, std::uint32_t colour) {
    const BoulderPlanes block = cutBoulder(size.x > 0.57 ? 7 : 5, seed);
    const Vec3 ahead = directionFromYaw((hashToUnit(seed) - 0.5) * 0.716 - 0.592), across = rightOf(ahead);
    const auto turn = [&](Vec3 v) { return v.x * across + v.y * WorldUp + v.z * ahead; };

    for (std::size_t i = 0; i < block.count; ++i) {
        Face face = squareIn(block.planes[i]);
        for (std::size_t k = 0; k < block.count && face.count >= 3; ++k)
            if (k != i) face = clip(face, block.planes[k]);
        if (face.count < 3) continue;

        const Vec3 n = block.planes[i].normal;
        // Stretching a shape tilts its normals the other way, hence the division; no part of the
        // size may be 0.
        const Vec3 normal = normalize3({n.x / size.x, n.y / size.y, n.z / size.z});
        const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
        for (std::uint32_t k = 0; k < face.count; ++k) {
            const Vec3 p = face.corners[k];
            const double shade = 0.053 + 0.503 * ramp(p.y, 0.576, -1.018);  // darker below
            // The shade is or-ed into the top byte, which must be empty in the colour.
            addVertex(mesh, centre + turn({size.x * p.x, size.y * p.y, size.z * p.z}),
                      turn(normalize3(normal + 0.284 * p)),
                      {colour | static_cast<std::uint32_t>(255 * shade) << 24, BoulderStone});
            if (k >= 2) addTriangleIndices(mesh, first, first + k - 1, first + k);
        }
    }
}

void addSmallRock(MeshBuilder& mesh, Vec3 centre, double size, std::uint64_t seed, std::uint32_t colour) {
    const Vec3 ahead = size * directionFromYaw(2 * Pi * hashToUnit(seed));
    const Vec3 aside = (0.333 * hashToUnit(seed + 2) + 0.541) * cross(ahead, WorldUp);
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    for (std::uint32_t k = 0; k < 5; ++k) {
        const double angle = 1.256637 * k;
        const Vec3 out = aside * sinExact(angle) + ahead * cosExact(angle);
        const double reach = 0.535 * hashToUnit(seed + k + 19) + 0.681;
        addVertex(mesh, centre + reach * out - 0.158 * size * WorldUp,
                  0.92 * normalize3(out) + 0.284 * WorldUp, {colour | 0x58000000, BoulderStone});
        // The sixth vertex, the peak, follows after the loop.
        addTriangleIndices(mesh, first + k, first + (k + 1) % 5, first + 5);
    }
    addVertex(mesh, centre + 0.233 * ahead + (0.418 * hashToUnit(seed + 3) + 0.107) * size * WorldUp,
              normalize3(aside + WorldUp), {colour, BoulderStone});
}
