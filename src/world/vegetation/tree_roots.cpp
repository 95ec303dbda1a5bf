// The roots of trees, which follow the ground and keep out of the ghat's stonework.
#include "foundation/noise.h"
#include "world/layout/reed_bend.h"
#include "world/layout/start_anchor.h"
#include "world/surface/surface.h"
#include "world/vegetation/plant_parts.h"
#include "world/vegetation/trees.h"

namespace {

// Before this line of the ghat's frame no root comes up.
constexpr double GhatFront = -24.077;

// What all roots of one tree share. `base` is in the mesh but the ground is sampled in the world,
// so `origin` goes along into every snap.
struct RootSystem {
    MeshBuilder& mesh;
    Vec3 origin, base;
    double trunkRadius;
    std::uint32_t colour;
    bool rich, besideGhat;

    Vec3 snap(Vec3 point, double lift) const {
        return snapPlantPointToGround(besideGhat, origin, point, lift);
    }
};

struct Root {
    int number;
    std::uint64_t key;
    Vec3 out, side;
    double length, thickness;
    double swerve;  // metres to the side at the tip
};

void addRoot(const RootSystem& tree, const Root& root) {
    const auto [number, key, out, side, length, w, swerve] = root;
    const Vec3 start =
        tree.base + 0.47 * tree.trunkRadius * out + w * (1.37 + 2.84 * hashToUnit(key + 4)) * WorldUp;
    const Vec3 p1 = tree.snap(tree.base + 1.37 * tree.trunkRadius * out, 0.743 * w);
    const Vec3 p2 = tree.snap(tree.base + 0.56 * length * out + 0.61 * swerve * side, 0.374 * w);
    // Tested before anything enters the mesh, so a rejected root leaves no partial tube. With a
    // length of 3 m, a first step of more than 3 m up or down, or a second of more than 2.07 m,
    // drops the root.
    if (std::abs(p1.y - tree.base.y) > length || std::abs(p2.y - p1.y) > 0.69 * length) return;  // too steep
    const Vec3 p3 = tree.snap(tree.base + 0.82 * length * out + 0.21 * swerve * side, 0.092 * w);
    const Vec3 p4 = tree.snap(tree.base + length * out + swerve * side, -0.091);
    const TrunkStation stations[] = {
        {start, 0.5 * w}, {p1, w}, {p2, 0.583 * w}, {p3, 0.347 * w}, {p4, 0.129 * w}};
    sweepTrunkTube(tree.mesh, stations, tree.rich ? 12 : 6, key, tree.colour);
    if (!tree.rich) return;

    const double fork = number % 2 != 0 ? 0.25 : -0.346;
    const Vec3 q1 = tree.snap(p2 + length * (fork * side + 0.17 * out), 0.106 * w);
    const Vec3 q2 = tree.snap(q1 + length * (0.27 * out + 0.11 * side), -0.066);
    // At p2 the rootlet is thinner than the root, 0.43 w against 0.583 w, so its start is hidden
    // inside.
    const TrunkStation rootlet[] = {{p2, 0.43 * w}, {q1, 0.216 * w}, {q2, 0.071 * w}};
    sweepTrunkTube(tree.mesh, rootlet, 7, key + 26, tree.colour);
}

// The tree at the ghat clasps the bank with long roots that wind and fork.
void addButtressRoot(const RootSystem& tree, const Root& root) {
    struct Bend {
        double out;             // share of the reach; the swerve grows with it
        double curl;            // share of the coil
        double lift;            // in thicknesses
        double radius;          // in thicknesses
        bool alternate = true;  // the coil turns the other way for every second root
    };
    static constexpr Bend mainBends[] = {
        {0.214, 0.073, 0.391, 0.801},  {0.394, 0.341, 0.231, 0.591},   {0.526, 0.124, 0.172, 0.363},
        {0.679, -0.218, 0.052, 0.297}, {0.831, -0.219, -0.071, 0.216}, {1, 0.011, -0.44, 0.129, false},
    };
    // These curls stay on one side and grow past a whole coil, while those of the main root swing
    // back across its line. That parts the fork from the root.
    static constexpr Bend forkBends[] = {
        {0.539, 0.8, 0.071, 0.25}, {0.622, 1.209, -0.034, 0.193}, {0.84, 1.13, -0.34, 0.088}};

    const double w = root.thickness, reach = root.length * (0.851 + 0.078 * hashToUnit(root.key + 7));
    const double coil = 0.19 * reach, turn = root.number % 2 != 0 ? -1 : 1;
    const auto stationAt = [&](const Bend& bend) {
        // With a reach of 4 m the coil is 0.76 m. At the second main bend a swerve of 1 m gives
        // 0.394 + 0.259 = 0.653 m for an even root and 0.135 m for an odd one.
        const double aside = bend.out * root.swerve + bend.curl * (bend.alternate ? turn : 1) * coil;
        return TrunkStation{
            tree.snap(tree.base + bend.out * reach * root.out + aside * root.side, bend.lift * w),
            bend.radius * w};
    };

    // One station longer than mainBends, since the first lies in the trunk. A further bend needs a
    // longer array, and the same holds for `fork` and forkBends.
    TrunkStation stations[7] = {
        {tree.base + 0.49 * tree.trunkRadius * root.out + (0.34 + 0.44 * hashToUnit(root.key + 5)) * WorldUp,
         0.85 * w}};
    for (std::size_t k = 0; k < std::size(mainBends); ++k) stations[k + 1] = stationAt(mainBends[k]);
    sweepTrunkTube(tree.mesh, stations, 14, root.key, tree.colour);

    // stations[2] is the second main bend, where the root is 0.591 w thick and covers the start of
    // the fork.
    TrunkStation fork[4] = {{stations[2].centre, 0.381 * w}};
    for (std::size_t k = 0; k < std::size(forkBends); ++k) fork[k + 1] = stationAt(forkBends[k]);
    sweepTrunkTube(tree.mesh, fork, 8, root.key + 17, tree.colour);
}

}  // namespace

void buildTreeRoots(MeshBuilder& mesh, Vec3 origin, Vec3 base, double trunkRadius, double yaw,
                    std::uint64_t seed, std::uint32_t barkColour, bool rich) {
    // The foot is compared within a centimetre because adding `origin` back to `base` can round.
    const bool besideGhat = isAuthoredWorld() && horizontalLength(origin + base - startTreeAnchor(0)) < 0.01;
    const RootSystem tree{mesh, origin, base, trunkRadius, barkColour, rich, besideGhat};
    for (int i = 0; i < (rich ? 9 : 5); ++i) {
        const std::uint64_t key = splitMix64(seed + 17 * static_cast<std::uint64_t>(i));
        // Steps of about 137.5 degrees keep the roots spread round the trunk for five as well as
        // for nine of them.
        const Vec3 out = directionFromYaw(yaw + 2.39996 * i + 0.24 * hashToUnit(key));
        const double length = trunkRadius * (2.86 + 5.07 * hashToUnit(key + 2));
        const Root root{.number = i,
                        .key = key,
                        .out = out,
                        .side = -rightOf(out),
                        .length = length,
                        .thickness = trunkRadius * (0.39 + 0.416 * hashToUnit(key + 1)),
                        .swerve = (hashToUnit(key + 3) - 0.5) * 0.54 * length};
        if (besideGhat && rich)
            addButtressRoot(tree, root);
        else
            addRoot(tree, root);
    }
}

Vec3 snapPlantPointToGround(bool nearGhat, Vec3 origin, Vec3 point, double lift) {
    if (nearGhat) {
        // Positive behind the front line. A point at -26 in the ghat's frame is 1.923 m inside, so
        // it moves 1.923 m along the start's heading and 1.2 m to the right of it.
        const double inside = GhatFront - worldToGhatLocal(origin + point).z;
        if (inside > 0) {
            const Vec3 ahead = directionFromYaw(startAnchor.heading);
            point += inside * ahead + 0.624 * inside * rightOf(ahead);
        }
    }
    // Sampled after the shift, so that the height belongs to the final place. The y that came in
    // is discarded.
    point.y = groundHeightAt(origin + point) - origin.y + lift;
    return point;
}
