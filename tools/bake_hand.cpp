// bake_hand FILE: the open right hand that holds the valley, palm up, from the wrist's forearm to the
// fingertips.
//
// The hand is a distance field, turned into a mesh on a grid. Lengths are kilometres, x leads to the forearm
// and z to the thumb. Each vertex carries how open the sky is above it and how deep it lies in a fold of the
// skin, for no shadow falls on the hand.
#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <fstream>
#include <span>
#include <vector>

#include "foundation/mesh.h"
#include "foundation/parallel.h"
#include "foundation/shaping.h"
#include "foundation/vector.h"
#include "world/layout/great_hand.h"

namespace {

// The hand is written with x towards the fingertips.
constexpr Vec3 toHand(Vec3 p) { return {HollowMiddle / 1000 - p.x, p.y, p.z}; }

double bell(double x) { return std::exp(-x * x); }

struct Ball {
    Vec3 centre;
    double radius;
};

// Where a point lies beside the line from a to b.
struct Beside {
    double along;  // 0 at a, 1 at b
    double distance;
};
// Projects p onto the line and holds the foot between the ends, so that a point past an end
// measures to that end and limbs get round caps. a and b must differ, or the division is 0 / 0.
Beside besideLine(Vec3 p, Vec3 a, Vec3 b) {
    const Vec3 line = b - a;
    const double t = std::clamp(dot(p - a, line) / dot(line, line), 0.0, 1.0);
    return {t, vectorLength(p - a - t * line)};
}

// A limb that narrows from ball to ball. `pad` swells its middle: flesh between two joints.
double boneDistance(Vec3 p, const Ball& from, const Ball& to, double pad) {
    const Beside beside = besideLine(p, from.centre, to.centre);
    const double radius = from.radius + beside.along * (to.radius - from.radius);
    // The factor 4t(1 - t) is 1 halfway and 0 at both ends, so a pad of 0.1 thickens the middle by
    // 10% while neighbouring bones still meet with equal radii.
    return beside.distance - radius * (1 + pad * 4 * beside.along * (1 - beside.along));
}

// Estimates the distance from how fast the scaled length grows at p. With equal radii r it is
// exact: (d / r) * (d / r - 1) / (d / r²) gives d - r. At the centre the slope vanishes, so the
// smallest radius stands in, negative for inside.
double ellipsoidDistance(Vec3 p, Vec3 centre, Vec3 radii) {
    const Vec3 d = p - centre, unit{d.x / radii.x, d.y / radii.y, d.z / radii.z};
    const Vec3 slope{unit.x / radii.x, unit.y / radii.y, unit.z / radii.z};
    const double length = vectorLength(unit), steepness = vectorLength(slope);
    return steepness < 1e-9 ? -std::min({radii.x, radii.y, radii.z}) : length * (length - 1) / steepness;
}

using Finger = std::array<Ball, 4>;  // knuckle, two joints, tip

struct FingerRow {
    Vec3 knuckle;
    double towardsThumb;  // radians
    double length;
    double rise[3];  // of each bone, radians
    double base, tip;
};
// clang-format off
constexpr FingerRow FingerRows[] = {
    {{ 9.2, -1.95,  6.25},  0.110, 16.2, {-0.10, 0.10, 0.26}, 2.08, 1.20},
    {{10.2, -2.10,  2.05},  0.020, 18.4, {-0.11, 0.12, 0.30}, 2.18, 1.24},
    {{ 9.7, -2.05, -2.25}, -0.060, 17.0, {-0.09, 0.17, 0.36}, 2.05, 1.16},
    {{ 8.2, -1.75, -6.30}, -0.190, 13.2, {-0.04, 0.23, 0.44}, 1.72, 0.98},
};
constexpr Finger Thumb{{{{-7.2, -2.0, 5.6}, 3.5}, {{-1.4, -1.3, 10.9}, 2.45},
                        {{4.4, -0.65, 14.9}, 1.95}, {{8.9, 0.55, 16.3}, 1.22}}};
// clang-format on

Finger bendFinger(const FingerRow& row) {
    // The shares add up to 1, so the bones together have the row's length and the last ball gets
    // the tip's radius. In the second row the first bone is 0.46 * 18.4 = 8.46 long and ends with
    // radius 2.18 - 0.46 * 0.94 = 1.75.
    constexpr double shares[] = {0.46, 0.30, 0.24};
    Finger finger{{{row.knuckle, row.base}}};
    double done = 0;
    for (int i = 0; i < 3; ++i) {
        const double length = shares[i] * row.length, level = std::cos(row.rise[i]);
        const Vec3 way{level * std::cos(row.towardsThumb), std::sin(row.rise[i]),
                       level * std::sin(row.towardsThumb)};
        done += shares[i];
        finger[i + 1] = {finger[i].centre + length * way, row.base + done * (row.tip - row.base)};
    }
    return finger;
}

// The thumb must stay last, for handDistance picks its wider join by index 4. The array is filled
// before main runs, so the threads find it ready and just read it.
const std::array<Finger, 5> Fingers{bendFinger(FingerRows[0]), bendFinger(FingerRows[1]),
                                    bendFinger(FingerRows[2]), bendFinger(FingerRows[3]), Thumb};

double fingerDistance(Vec3 p, const Finger& finger) {
    double distance = boneDistance(p, finger[0], finger[1], 0.03);
    distance = smin(distance, boneDistance(p, finger[1], finger[2], 0.07), 0.35);
    return smin(distance, boneDistance(p, finger[2], finger[3], 0.1), 0.35);
}

// The opening in which the valley lies.
constexpr double HollowFloor = -0.45;
// Signed distance, in plan, to a slot with round ends: the clamp finds the nearest point of its
// middle line, then the radius is taken off. It is negative inside. The layout's lengths are
// divided by 1000 to reach kilometres.
double hollowPlan(Vec3 p) {
    constexpr double end = HollowHalfLength / 1000;
    return std::hypot(p.x - std::clamp(p.x, -end, end), p.z) - HollowRadius / 1000;
}

double palmDistance(Vec3 p) {
    // A thick slab, 11 wide at the wrist and 17 at the fingers.
    const double halfWidth = 5.5 + 3 * ramp(p.x, -10.4, 18);
    // A box shrunk by 1.9 on each side and then grown by the same radius keeps its size but gets
    // round edges. Its top lies at -2.45 + 2.3 = -0.15, which is 0.3 above the floor of the
    // hollow.
    const double round = 1.9;
    const Vec3 over{std::max(std::abs(p.x) - 10.4 + round, 0.0),
                    std::max(std::abs(p.y + 2.45) - 2.3 + round, 0.0),
                    std::max(std::abs(p.z) - halfWidth + round, 0.0)};
    double distance = vectorLength(over) - round;

    // The ball of the thumb, the heel of the hand, and the pads below the fingers.
    distance = smin(distance, ellipsoidDistance(p, {-4.2, -1.75, 6.5}, {7.2, 2.9, 3.3}), 1.3);
    distance = smin(distance, ellipsoidDistance(p, {-3.6, -1.8, -6.3}, {7.6, 2.7, 2.9}), 1.3);
    for (int i = 0; i < 4; ++i) {
        const Vec3 pad = FingerRows[i].knuckle + Vec3{-0.4, 0.1, 0};
        distance = smin(distance, ellipsoidDistance(p, pad, {2.9, 2.35, 2.35}), 0.9);
    }
    // Wrist and forearm, which sinks away into the haze.
    constexpr Ball arm[] = {
        {{-9.6, -2.9, 0.1}, 3.5}, {{-15, -3.4, -0.1}, 3.5}, {{-27, -5.8, -0.5}, 5.0}, {{-45, -10, -1}, 6.2}};
    for (int i = 0; i < 3; ++i) {
        // Wider than high.
        const auto flat = [](Vec3 v) { return Vec3{v.x, v.y * 1.22, v.z * 0.8}; };
        // Scaling before measuring makes a round limb oval: a radius of 3.5 becomes 3.5 / 0.8 =
        // 4.4 sideways and 3.5 / 1.22 = 2.9 upwards. The centres are scaled as well, so the limb
        // stays where the table puts it.
        const Ball from{flat(arm[i].centre), arm[i].radius}, to{flat(arm[i + 1].centre), arm[i + 1].radius};
        distance = smin(distance, boneDistance(flat(p), from, to, 0), 2.2);
    }
    return distance;
}

double handDistance(Vec3 p) {
    double distance = palmDistance(p);
    for (std::size_t i = 0; i < Fingers.size(); ++i)
        distance = smin(distance, fingerDistance(p, Fingers[i]), i == 4 ? 1.4 : 0.8);
    // The larger of the two terms is negative just where p lies both within the plan and above the
    // floor. Its negation is positive there, and the maximum turns that space into outside. The
    // opening has no lid, so whatever reaches over it is cut away too; 0.3 rounds the rim.
    return smax(distance, -std::max(hollowPlan(p), HollowFloor - p.y), 0.3);
}

// The lines of the palm, in plan: life, head and heart.
constexpr std::array<Vec3, 6> LifeLine{
    {{5.2, 0, 8.0}, {3.4, 0, 5.4}, {0.2, 0, 3.2}, {-3.8, 0, 2.5}, {-7.6, 0, 3.2}, {-10.2, 0, 4.4}}};
constexpr std::array<Vec3, 4> HeadLine{{{5.2, 0, 8.0}, {4.2, 0, 3.0}, {1.8, 0, -2.5}, {-2.2, 0, -8.4}}};
constexpr std::array<Vec3, 4> HeartLine{{{8.4, 0, 4.2}, {6.9, 0, 0.2}, {6.1, 0, -4.2}, {5.6, 0, -8.8}}};

double lineFold(Vec3 p, std::span<const Vec3> line, double width) {
    double nearest = 1e9;
    for (std::size_t i = 0; i + 1 < line.size(); ++i)
        nearest = std::min(nearest, besideLine({p.x, 0, p.z}, line[i], line[i + 1]).distance);
    return bell(nearest / width);
}

// 0..1; on the inner side of the hand only.
double foldAt(Vec3 p, Vec3 normal) {
    // p is in the hand's axes but normal is in the mesh's. That works because just normal.y is
    // read, and toHand leaves y as it is.
    double fold = std::max(
        {lineFold(p, LifeLine, 0.3), 0.8 * lineFold(p, HeadLine, 0.26), 0.8 * lineFold(p, HeartLine, 0.26)});
    for (const Finger& finger : Fingers) {
        for (int joint = 1; joint < 3; ++joint) {
            const Vec3 way = normalize3(finger[joint + 1].centre - finger[joint - 1].centre);
            const Vec3 from = p - finger[joint].centre;
            // A crease is a plane across the finger, which would otherwise run on through the
            // neighbouring fingers. The limit of 1.7 radii keeps it at its own joint.
            if (vectorLength(from) > 1.7 * finger[joint].radius) continue;
            const double along = dot(from, way);
            fold = std::max({fold, 0.7 * bell(along / 0.22), 0.4 * bell((along - 0.62) / 0.2)});
        }
    }
    fold = std::max(fold, 0.6 * bell((p.x + 11.3) / 0.28) * ramp(std::abs(p.z), 6, -2));  // the wrist's
    return fold * ramp(normal.y, -0.1, 0.5);
}

struct Grid {
    Vec3 origin;
    double cell;
    int x, y, z;

    std::size_t index(int i, int j, int k) const {
        return (static_cast<std::size_t>(k) * y + j) * x + static_cast<std::size_t>(i);
    }
    Vec3 point(double i, double j, double k) const { return origin + cell * Vec3{i, j, k}; }
};
// In the mesh's own axes.
constexpr Grid Space{{-33, -17.5, -13}, 0.272, 306, 75, 120};

double distanceAt(Vec3 p) { return handDistance(toHand(p)); }

Vec3 normalAt(Vec3 p) {
    constexpr double e = 0.05;
    return normalize3({distanceAt(p + Vec3{e, 0, 0}) - distanceAt(p - Vec3{e, 0, 0}),
                       distanceAt(p + Vec3{0, e, 0}) - distanceAt(p - Vec3{0, e, 0}),
                       distanceAt(p + Vec3{0, 0, e}) - distanceAt(p - Vec3{0, 0, e})});
}

// The share of the sky's light that comes past the fingers.
double opennessAt(Vec3 p, Vec3 normal) {
    constexpr int rays = 40;
    double light = 0, all = 0;
    for (int i = 0; i < rays; ++i) {
        const double up = (i + 0.5) / rays, turn = 2.399963 * i, level = std::sqrt(1 - up * up);
        const Vec3 way{level * std::cos(turn), up, level * std::sin(turn)};
        const double weight = std::max(dot(way, normal), 0.0);
        // Adds up to 20 over the 40 rays, which is what an upward normal collects under an open
        // sky, so such a spot gets 1. Slanted skin gets less, since rays behind it bring no light
        // yet are counted here.
        all += up;
        if (weight <= 0) continue;
        double travelled = 0.25, open = 1;
        while (travelled < 14 && open > 0.02) {
            const double clear = distanceAt(p + travelled * way);
            // The narrowest gap in proportion to its distance decides: 0.2 clear at 2 km gives 5 *
            // 0.1 + 0.1 = 0.6, so the shade of a finger has a soft edge.
            open = std::min(open, std::clamp(5 * clear / travelled + 0.1, 0.0, 1.0));
            // Steps of at least 0.2 let a ray that skims the skin come to an end, after about 70
            // steps at the most.
            travelled += std::max(clear, 0.2);
        }
        light += weight * open;
    }
    return std::min(light / all, 1.0);
}

MeshVertex bakeVertex(Vec3 p) {
    // The distance is an estimate near ellipsoids and smooth joins, so one step may miss the skin;
    // the second starts closer and corrects it.
    for (int i = 0; i < 2; ++i) p -= distanceAt(p) * normalAt(p);  // onto the skin
    const Vec3 normal = normalAt(p);
    const auto byte = [](double value) { return static_cast<std::uint32_t>(std::lround(255 * value)); };
    // Openness fills the top byte and the fold the next one. Both must lie in 0..1, for a larger
    // value would spill out of its byte.
    const std::uint32_t colour = byte(opennessAt(p, normal)) << 24 | byte(foldAt(toHand(p), normal)) << 16;
    const auto f = [](double value) { return static_cast<float>(value); };
    return {f(p.x), f(p.y), f(p.z), f(normal.x), f(normal.y), f(normal.z), colour, 0};
}

// One vertex in each cell that the skin crosses, and a square of four of them around each crossed edge.
MeshBuilder meshOfHand() {
    const Grid& g = Space;
    std::vector<float> field(static_cast<std::size_t>(g.x) * g.y * g.z);
    inParallel(g.z, [&](int first, int last) {
        for (int k = first; k < last; ++k)
            for (int j = 0; j < g.y; ++j)
                for (int i = 0; i < g.x; ++i)
                    field[g.index(i, j, k)] = static_cast<float>(distanceAt(g.point(i, j, k)));
    });

    std::vector<std::uint32_t> vertexOf(field.size(), ~0u);
    std::vector<Vec3> points;
    for (int k = 0; k + 1 < g.z; ++k)
        for (int j = 0; j + 1 < g.y; ++j)
            for (int i = 0; i + 1 < g.x; ++i) {
                Vec3 sum;
                int crossings = 0;
                for (int edge = 0; edge < 12; ++edge) {
                    // The number of an edge holds its axis and its place among the four parallel
                    // ones: edge 6 has axis 1, u = 0 and v = 1, and runs from corner (0, 0, 1) to
                    // (0, 1, 1).
                    const int axis = edge / 4, u = edge & 1, v = edge >> 1 & 1;
                    const std::array<int, 3> a = axis == 0   ? std::array{0, u, v}
                                                 : axis == 1 ? std::array{u, 0, v}
                                                             : std::array{u, v, 0};
                    std::array<int, 3> b = a;
                    b[axis] = 1;
                    const double da = field[g.index(i + a[0], j + a[1], k + a[2])];
                    const double db = field[g.index(i + b[0], j + b[1], k + b[2])];
                    // Zero counts as outside, here and in the search for squares below. The two
                    // tests must agree, or a square would ask for a cell that has no vertex.
                    if ((da < 0) == (db < 0)) continue;
                    std::array<double, 3> at{double(a[0]), double(a[1]), double(a[2])};
                    // Where a straight line between the two samples crosses zero: -0.1 and 0.3
                    // give 0.25. The signs differ, so the divisor is not zero.
                    at[axis] = da / (da - db);
                    sum += {at[0], at[1], at[2]};
                    ++crossings;
                }
                if (crossings == 0) continue;
                vertexOf[g.index(i, j, k)] = static_cast<std::uint32_t>(points.size());
                const Vec3 middle = sum * (1.0 / crossings);
                points.push_back(g.point(i + middle.x, j + middle.y, k + middle.z));
            }

    MeshBuilder mesh;
    mesh.vertices.resize(points.size());
    // The vertices keep the order of the points, because vertexOf already holds these numbers. The
    // list has its full size beforehand, so the threads can fill separate elements.
    inParallel(static_cast<int>(points.size()), [&](int first, int last) {
        for (int i = first; i < last; ++i) mesh.vertices[i] = bakeVertex(points[i]);
    });

    const auto addSquare = [&](std::array<std::uint32_t, 4> corners, bool outwards) {
        if (!outwards) std::swap(corners[1], corners[3]);
        for (const int corner : {0, 1, 2, 0, 2, 3}) mesh.indices.push_back(corners[corner]);
    };
    // Starts at 1 because the cells one step back are read, and stops early for the point one step
    // ahead. Skin that leaves the grid is therefore left open at its border.
    for (int k = 1; k + 1 < g.z; ++k)
        for (int j = 1; j + 1 < g.y; ++j)
            for (int i = 1; i + 1 < g.x; ++i) {
                const bool inside = field[g.index(i, j, k)] < 0;
                const auto cell = [&](int di, int dj, int dk) {
                    return vertexOf[g.index(i - di, j - dj, k - dk)];
                };
                // Four cells share the edge to the next point. Their corners go round
                // counter-clockwise as seen from the far end of the axis, which is right when this
                // point is inside and the next one outside; otherwise addSquare turns them round.
                if (inside != (field[g.index(i + 1, j, k)] < 0))
                    addSquare({cell(0, 1, 1), cell(0, 0, 1), cell(0, 0, 0), cell(0, 1, 0)}, inside);
                if (inside != (field[g.index(i, j + 1, k)] < 0))
                    addSquare({cell(1, 0, 1), cell(1, 0, 0), cell(0, 0, 0), cell(0, 0, 1)}, inside);
                if (inside != (field[g.index(i, j, k + 1)] < 0))
                    addSquare({cell(1, 1, 0), cell(0, 1, 0), cell(0, 0, 0), cell(1, 0, 0)}, inside);
            }
    return mesh;
}

}  // namespace

int main(int, char** arguments) {
    const MeshBuilder mesh = meshOfHand();
    // The header, the vertices and the indices are written as they lie in memory, so a reader
    // needs the same byte order and the same layout of MeshVertex.
    const std::uint32_t header[] = {0x50414C31, static_cast<std::uint32_t>(mesh.vertices.size()),
                                    static_cast<std::uint32_t>(mesh.indices.size())};
    std::ofstream file(arguments[1], std::ios::binary);
    const auto write = [&](std::span<const std::byte> bytes) {
        file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    };
    write(std::as_bytes(std::span(header)));
    write(std::as_bytes(std::span(mesh.vertices)));
    write(std::as_bytes(std::span(mesh.indices)));
    return file.flush() ? 0 : 1;
}
