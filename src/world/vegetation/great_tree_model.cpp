// The great trees as they are drawn, and the balls that stand for their trunks and roots when something
// walks or flies into them.
#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/layout/sites.h"
#include "world/surface/surface.h"
#include "world/vegetation/great_trees.h"
#include "world/vegetation/plant_parts.h"

namespace {

// The golden angle in radians, about 137.5 degrees, which spreads any number of them round the
// trunk without lining them up.
constexpr double SpiralTurn = 2.39996;  // of flares and roots

std::uint32_t barkColour(const GreatTreeRecord& tree) {
    return tree.stout ? 0x604536 : tree.place == WindSteps ? 0x443734 : 0x483128;
}

// -- Trunk, flares and roots: tubes that mesh and colliders share

struct TreeTube {
    // Only a view of the visitor's local array, so a tube must be used up inside the visit call.
    std::span<const TrunkStation> stations;
    int sides;
    std::uint64_t seed;
    std::uint32_t colour;
    bool solid = true;
};

// A tube starts out of sight: on a slope as far down as the ground falls away under it.
TrunkStation rooted(TrunkStation start, Vec3 origin, double girth) {
    // Stations are relative to `origin` but the ground is sampled in world coordinates, hence the
    // sum here and the difference below. Eight points on the rim are tested because on a slope the
    // downhill edge would show first. The start is only ever lowered: with girth 1 and the lowest
    // rim ground at 10 it ends at 9.5, unless it was deeper already.
    double lowest = start.centre.y + origin.y;
    for (int i = 0; i < 8; ++i) {
        const Vec3 edge = start.centre + origin + start.radius * ringDirection(i, 8);
        lowest = std::min(lowest, groundHeightAt(edge) - 0.5 * girth);
    }
    start.centre.y = lowest - origin.y;
    return start;
}

// Two stations at the foot and below it, then one for each bend; the array of 12 has to grow with
// the table of ten bends.
template <class Visit>
void visitTrunk(const GreatTreeRecord& tree, Vec3 origin, std::uint64_t seed, bool full, const Visit& visit) {
    struct Bend {
        double height, radius;  // in heights and girths
    };
    static constexpr Bend bends[] = {{0.058, 1.14},  {0.17, 0.91},   {0.244, 0.938}, {0.319, 0.76},
                                     {0.431, 0.694}, {0.519, 0.604}, {0.603, 0.553}, {0.682, 0.4},
                                     {0.794, 0.21},  {0.921, 0.058}};
    const double girth = greatTreeGirth(tree);
    const Vec3 foot = Vec3{tree.x, tree.groundY, tree.z} - origin;
    std::array<TrunkStation, 12> trunk{{{foot - 1.72 * girth * WorldUp, 1.54 * girth}, {foot, 1.47 * girth}}};
    for (std::size_t i = 0; i < std::size(bends); ++i)
        trunk[i + 2] = {greatTreeStemPoint(tree, bends[i].height) - origin, bends[i].radius * girth};
    trunk[0] = rooted(trunk[0], origin, girth);
    visit(TreeTube{trunk, full ? 29 : 13, seed, barkColour(tree)});
}

// Buttresses that wind up the trunk.
template <class Visit>
void visitFlares(const GreatTreeRecord& tree, Vec3 origin, std::uint64_t seed, bool full,
                 const Visit& visit) {
    struct Rib {
        double height, out, aside, radius;  // the first in heights, the others in girths
    };
    // The first rib lies below the foot, as greatTreeStemPoint runs straight down for a negative
    // height. `aside` changes sign on the way up, which makes the buttress wind.
    static constexpr Rib ribs[] = {{-0.075, 1.28, 0.04, 0.493},  {0.04, 1.064, -0.33, 0.41},
                                   {0.109, 0.862, -0.51, 0.346}, {0.23, 0.911, -0.145, 0.308},
                                   {0.278, 0.71, 0.269, 0.22},   {0.386, 0.624, 0.374, 0.203},
                                   {0.481, 0.345, 0.396, 0.085}};
    const double girth = greatTreeGirth(tree);
    for (int i = 0; i < (full ? 5 : 3); ++i) {
        const Vec3 out = directionFromYaw(tree.leanYaw + SpiralTurn * i);
        const Vec3 aside = (i % 2 != 0 ? 1 : -1) * rightOf(out);
        std::array<TrunkStation, std::size(ribs)> flare;
        std::ranges::transform(ribs, flare.begin(), [&](const Rib& rib) {
            return TrunkStation{
                greatTreeStemPoint(tree, rib.height) - origin + girth * (rib.out * out + rib.aside * aside),
                rib.radius * girth};
        });
        flare[0] = rooted(flare[0], origin, girth);
        const std::uint64_t key = seed + static_cast<std::uint64_t>(i);
        visit(TreeTube{flare, full ? 10 : 5, key + 397,
                       scaleColourRGB(barkColour(tree), 0.846 + 0.384 * hashToUnit(key), 0)});
    }
}

// Compares the ground half a metre to either side, so 1.2 is the rise over one metre, a slope of
// about 50 degrees along x or z.
bool isCliff(Vec3 point) {
    const auto rise = [&](Vec3 step) { return groundHeightAt(point + step) - groundHeightAt(point - step); };
    return std::max(std::abs(rise({0.5, 0, 0})), std::abs(rise({0, 0, 0.5}))) > 1.2;
}

// Roots that run over the ground and into it, each with a side root; some carry a pale strand.
template <class Visit>
void visitRoots(const GreatTreeRecord& tree, Vec3 origin, std::uint64_t seed, const Visit& visit) {
    const double girth = greatTreeGirth(tree);
    for (int i = 0; i < 11; ++i) {
        // Everything random about a root comes from the seed and its number. Balls and mesh
        // therefore agree only if buildGreatTreeMesh is given the seed that greatTreeSeed returns,
        // which is what buildSolidTrees uses.
        const std::uint64_t key = splitMix64(seed + 31 * static_cast<std::uint64_t>(i));
        const Vec3 out = directionFromYaw(tree.leanYaw + SpiralTurn * i + 0.71 * hashToUnit(key));
        const Vec3 aside = (i % 2 != 0 ? 1 : -1) * rightOf(out);
        const double length = girth * (2.671 + 2.13 * hashToUnit(key + 1));
        const double thickness = girth * (0.216 + 0.177 * hashToUnit(key + 2));
        // `lift` and `radius` in thicknesses
        const auto onGround = [&](double along, double across, double lift, double radius) {
            // The height is taken from the ground at each point, so a root follows the terrain.
            // The second station, with lift 1.72 and radius 1.26, clears the ground by 0.46
            // thicknesses; the last, with -0.337 and 0.127, lies 0.21 under it, so no cut end
            // shows.
            Vec3 point = Vec3{tree.x, tree.groundY, tree.z} + length * along * out + length * across * aside;
            point.y = groundHeightAt(point) + lift * thickness;
            return TrunkStation{point - origin, radius * thickness};
        };
        // The trunk is about one girth in radius at this height, so a start 0.61 girths from its
        // axis is hidden inside the bark.
        const Vec3 start = greatTreeStemPoint(tree, 0.101) - origin + 0.61 * girth * out;
        const TrunkStation root[] = {{start, 1.23 * thickness},
                                     onGround(0.31, -0.019, 1.72, 1.26),
                                     onGround(0.497, 0.073, 0.538, 0.817),
                                     onGround(0.731, 0.085, 0.25, 0.613),
                                     onGround(0.868, 0.014, -0.143, 0.411),
                                     onGround(1, -0.076, -0.337, 0.127)};
        // Starts at the root's third station with a smaller radius, so the joint lies inside the
        // root.
        const TrunkStation fork[] = {
            onGround(0.497, 0.073, 0.538, 0.51), onGround(0.662, 0.204, 0.239, 0.416),
            onGround(0.74, 0.227, -0.14, 0.265), onGround(0.859, 0.369, -0.4, 0.103)};
        // A root that ends on steep ground, or whose fork does, is left out whole, strand
        // included. The stations are relative, so `origin` goes back on for the test.
        if (isCliff(root[5].centre + origin) || isCliff(fork[3].centre + origin)) continue;
        visit(TreeTube{root, 11, key, barkColour(tree)});
        visit(TreeTube{fork, 7, key + 10, barkColour(tree)});
        if (i % 3 != 1) continue;
        const TrunkStation strand[] = {
            {start + 1.21 * thickness * out, 0.024 * thickness},
            {root[1].centre + 0.83 * thickness * WorldUp + 0.62 * thickness * out, 0.051 * thickness},
            {root[2].centre + 0.821 * thickness * WorldUp, 0.013 * thickness}};
        visit(TreeTube{strand, 5, key + 14, 0xBB8543, false});
    }
}

// Mesh and colliders both get their tubes here, so a tube added to one of these visitors appears
// in both unless it is marked as not solid. Roots come with the full tree only.
template <class Visit>
void visitTreeTubes(const GreatTreeRecord& tree, Vec3 origin, std::uint64_t seed, bool full,
                    const Visit& visit) {
    visitTrunk(tree, origin, seed, full, visit);
    visitFlares(tree, origin, seed, full, visit);
    if (full) visitRoots(tree, origin, seed, visit);
}

// -- The crown

struct GreatTree {  // under construction
    MeshBuilder& mesh;
    Vec3 origin;
    const GreatTreeRecord& record;
    std::uint64_t seed;
    bool full;

    double height() const { return record.height; }
    Vec3 stem(double t) const { return greatTreeStemPoint(record, t) - origin; }
    Vec3 limb(int number, double s) const { return greatTreeLimbPoint(record, number, s) - origin; }
    void sweep(std::span<const TrunkStation> stations, int sides, std::uint64_t key) const {
        sweepTrunkTube(mesh, stations, sides, key, barkColour(record));
    }
};

struct Foliage {
    double heading, size;  // size in heights of the tree
    std::uint64_t key;
    int count;
    double scale;  // of light: below 1 for leaves in the shade of others
    bool hanging = false;
};

// Each leaf has its own key, made from the cluster's key and its index, so a smaller count leaves
// the first ones as they are: at a branch tip the reduced tree shows 4 of the full tree's 7, in
// the same places.
void placeFoliage(const GreatTree& tree, Vec3 point, const Foliage& leaves) {
    for (int i = 0; i < leaves.count; ++i) {
        const std::uint64_t key = splitMix64(leaves.key + 43 * static_cast<std::uint64_t>(i));
        const Vec3 out = directionFromYaw(leaves.heading + 2.399963 * i + 0.541 * hashToUnit(key));
        const double length = leaves.size * tree.height() * (0.716 + 0.56 * hashToUnit(key + 1));
        const double tilt = leaves.hanging ? 0.384 * hashToUnit(key + 2) - 0.79  //
                                           : 0.983 * hashToUnit(key + 2) - 0.267;
        const double twist = 0.431 * hashToUnit(key + 3) - 0.221;
        const double width = length * (1.14 + 0.328 * hashToUnit(key + 4));
        int style = tree.record.place == WindSteps && i % 3 == 0 ? 8 : 1;
        // Tested last, so it wins over the line above: hanging leaf 0 of a stout tree in Wind
        // Steps gets 10, not 8.
        if (tree.record.stout && (leaves.hanging || i % 5 == 2)) style = 10;
        addFrondBlade(tree.mesh,
                      {.root = point,
                       .frond = length * ((1 - 0.43 * std::abs(tilt)) * out + tilt * WorldUp),
                       .width = width * (rightOf(out) + twist * WorldUp),
                       .normal = normalize3(0.56 * out + (0.72 + 0.29 * tilt) * WorldUp),
                       .colour = scaleColourRGB(tree.record.crownColour,
                                                leaves.scale * (0.726 + 0.421 * hashToUnit(key + 5)), 0),
                       .style = style,
                       .ramp = 0.418 + 0.32 * leaves.scale + 0.092 * tilt,
                       .bow = (leaves.hanging ? -0.13 : 0.19) * length * WorldUp,
                       .fine = tree.full && i < 2});
    }
}

struct Limb {
    int number;
    std::uint64_t key;
    double heading, radius;
};

// A twig with a curtain of leaves, below a branch.
void hangTwig(const GreatTree& tree, const Limb& limb, Vec3 root, double heading, std::uint64_t key) {
    // Draws on the key of its branch, so a second twig on the same branch would get the same drop
    // and the same leaves.
    const double height = tree.height();
    const Vec3 out = directionFromYaw(limb.heading);
    const double drop = height * (0.095 + 0.136 * hashToUnit(key + 8));
    const Vec3 tip = root - drop * WorldUp + 0.021 * height * rightOf(out);
    const Vec3 middle = root + 0.58 * (tip - root) + 0.023 * height * out;
    const TrunkStation twig[] = {
        {root, 0.084 * limb.radius}, {middle, 0.058 * limb.radius}, {tip, 0.019 * limb.radius}};
    tree.sweep(twig, 5, key + 71);
    placeFoliage(tree, root, {heading, 0.127, key + 81, 4, 0.887, true});
    if (tree.record.stout) placeFoliage(tree, middle, {heading, 0.062, key + 87, 4, 0.918, true});
}

// Branches leave the limb on alternating sides, from 0.372 of its length for number 0 to 0.8 for
// number 4; a number above 5 would start past the tip.
void addBranch(const GreatTree& tree, const Limb& limb, int number) {
    const double height = tree.height();
    const std::uint64_t key = splitMix64(limb.key + 47 * static_cast<std::uint64_t>(number));
    const int side = number % 2 != 0 ? 1 : -1;
    const double heading = limb.heading + side * (0.741 + 0.787 * hashToUnit(key));
    const Vec3 along = directionFromYaw(limb.heading);
    const Vec3 root = tree.limb(limb.number, 0.372 + 0.107 * number);
    const Vec3 reach = height * (0.099 + 0.138 * hashToUnit(key + 1)) * directionFromYaw(heading);
    const Vec3 inner = root + 0.39 * reach + 0.019 * height * WorldUp + 0.057 * height * along;
    const Vec3 tip = root + reach + height * (0.006 + 0.179 * hashToUnit(key + 2)) * WorldUp;
    const Vec3 outer = inner + 0.59 * (tip - inner) + 0.033 * height * side * rightOf(along);

    const TrunkStation branch[] = {{root, 0.46 * limb.radius},
                                   {inner, 0.369 * limb.radius},
                                   {outer, 0.23 * limb.radius},
                                   {tip, 0.079 * limb.radius}};
    tree.sweep(branch, tree.full ? 7 : 4, key);
    placeFoliage(tree, tip,
                 {heading, 0.123 + 0.053 * hashToUnit(key + 7), key + 70, tree.full ? 7 : 4, 0.89});
    if (!tree.full) return;
    placeFoliage(tree, outer, {heading + 1.57, 0.123, key + 18, 5, 0.744});
    // Numbers 0 and 3 lie on opposite sides of the limb, so one curtain hangs on each.
    if (number == 0) hangTwig(tree, limb, inner, heading, key);
    if (number == 3) hangTwig(tree, limb, outer, heading, key);
}

void addLimb(const GreatTree& tree, int number) {
    struct Station {
        double at, radius;  // in limb radii
    };
    static constexpr Station stations[] = {{0, 1},         {0.183, 0.837}, {0.386, 0.689},
                                           {0.577, 0.483}, {0.768, 0.329}, {1, 0.189}};
    const Limb limb{number, splitMix64(tree.seed + 691 * static_cast<std::uint64_t>(number)),
                    greatTreeLimbHeading(tree.record, number),
                    (0.61 - 0.021 * number) * greatTreeGirth(tree.record)};
    std::array<TrunkStation, std::size(stations)> tube;
    std::ranges::transform(stations, tube.begin(), [&](const Station& station) {
        return TrunkStation{tree.limb(number, station.at), station.radius * limb.radius};
    });
    tree.sweep(tube, tree.full ? 13 : 6, limb.key);
    placeFoliage(tree, tree.limb(number, 1), {limb.heading, 0.199, limb.key + 45, tree.full ? 11 : 6, 1});
    for (int branch = 0; branch < (tree.full ? 5 : 3); ++branch) addBranch(tree, limb, branch);
    // Dimmer leaves close to the stem, since limbs and branches carry theirs farther out and would
    // leave the middle of the crown open.
    placeFoliage(tree, tree.stem(0.669) + 0.091 * tree.height() * directionFromYaw(limb.heading),
                 {limb.heading, 0.183, limb.key + 63, tree.full ? 8 : 4, 0.829});
}

}  // namespace

// Adds the tubes, then nine limbs with their branches and leaves, then five clusters up the stem.
// `first` is taken before anything is added, because the mesh may hold other vertices already;
// roundCrown comes last, when all of this tree's vertices are there.
void buildGreatTreeMesh(MeshBuilder& mesh, Vec3 tileOrigin, const GreatTreeRecord& record, std::uint64_t seed,
                        bool full) {
    const std::size_t first = mesh.vertices.size();
    visitTreeTubes(record, tileOrigin, seed, full, [&](const TreeTube& tube) {
        sweepTrunkTube(mesh, tube.stations, tube.sides, tube.seed, tube.colour);
    });
    const GreatTree tree{mesh, tileOrigin, record, seed, full};
    for (int limb = 0; limb < 9; ++limb) addLimb(tree, limb);
    for (int i = 0; i < 5; ++i)  // the top
        placeFoliage(tree, tree.stem(0.701 + 0.039 * i),
                     {record.leanYaw - 1.45 * i, 0.179, seed + 101 * static_cast<std::uint64_t>(i), 7, 1.08});
    roundCrown(mesh, first);
}

// -- What stands in the way

namespace {

// In world coordinates, since buildSolidTrees passes an empty origin.
struct ColliderBall {
    Vec3 centre;
    double radius;
};
struct SolidTube {  // one trunk, flare or root
    std::vector<ColliderBall> balls;
    Rect plan;  // holds them all
};
using SolidTree = std::vector<SolidTube>;

Rect planOf(const std::vector<ColliderBall>& balls) {
    // Inside out at first, so the first ball sets all four bounds. Without balls it stays that way
    // and holds no point.
    Rect plan{1e9, -1e9, 1e9, -1e9};
    for (const auto& [centre, radius] : balls)
        plan = {std::min(plan.x0, centre.x - radius), std::max(plan.x1, centre.x + radius),
                std::min(plan.z0, centre.z - radius), std::max(plan.z1, centre.z + radius)};
    return plan;
}

// Balls along a tube so close that nothing slips between them; nobody reaches the upper trunk.
SolidTube solidTube(const GreatTreeRecord& tree, std::span<const TrunkStation> stations) {
    std::vector<ColliderBall> balls;
    for (std::size_t i = 1; i < stations.size(); ++i) {
        const TrunkStation &from = stations[i - 1], &to = stations[i];
        // Judged by the lower end, so a piece that crosses the limit still gets all its balls.
        if (std::min(from.centre.y, to.centre.y) > tree.groundY + 0.31 * tree.height) continue;
        const double length = vectorLength(to.centre - from.centre);
        // Close enough for the thinner end, but never under 0.34, which limits the number of balls
        // along thin roots.
        const double spacing = std::max(0.61 * std::min(from.radius, to.radius), 0.34);
        // At least one step, so a piece of no length does not divide by zero below.
        const int steps = std::max(1, static_cast<int>(std::ceil(length / spacing)));
        for (int step = 0; step <= steps; ++step) {
            const double t = static_cast<double>(step) / steps;
            // Half the spacing goes into the ball, so that two equal neighbours still cover the
            // full radius midway between them. A piece of length 3 with radius 1 at both ends has
            // spacing 0.61, 5 steps, half 0.3 and radius 1.19, which makes balls of 1.227.
            const double half = 0.5 * length / steps, radius = 1.19 * blend(from.radius, to.radius, t);
            balls.push_back(
                {from.centre + t * (to.centre - from.centre), std::sqrt(half * half + radius * radius)});
        }
    }
    return {balls, planOf(balls)};
}

std::vector<SolidTree> buildSolidTrees() {
    std::vector<SolidTree> trees;
    for (const GreatTreeRecord& tree : greatTreeTable()) {
        // One entry per tree even if it got no tube, because segmentHitsPlaceItems pairs the
        // entries with greatTreeTable by index. `full` is true below whatever is drawn, so roots
        // block even where the reduced tree shows none.
        SolidTree& tubes = trees.emplace_back();
        visitTreeTubes(tree, {}, greatTreeSeed(tree), true, [&](const TreeTube& tube) {
            if (tube.solid) tubes.push_back(solidTube(tree, tube.stations));
        });
    }
    return trees;
}

// The share of `path` after which a ball that starts at `offset` from the other one touches it.
double contactFraction(Vec3 offset, Vec3 path, double reach) {
    // Solves |offset + s * path| = reach for the smaller s. Offset (5, 0, 0), path (-10, 0, 0) and
    // reach 1 give gap 24, square 100, approach 50 and discriminant 100, so s = 24 / (10 + 50) =
    // 0.4, where the distance is 5 - 4 = 1.
    const double gap = dot(offset, offset) - reach * reach, square = dot(path, path);
    // Already touching counts as blocked, even when the path leads away.
    if (gap <= 0) return 0;
    const double approach = -dot(path, offset);
    if (approach <= 0 || square < 1e-15) return 1;
    const double discriminant = approach * approach - gap * square;
    // Gap over a sum avoids subtracting two nearly equal numbers. The result may exceed 1 for a
    // ball beyond the end of the path; the caller's minimum starts at 1 and caps it.
    return discriminant < 0 ? 1 : gap / (std::sqrt(discriminant) + approach);
}

}  // namespace

// Returns the share of the way from a to b that a ball of this radius can go: 1 is clear, 0 means
// it touches something at the start.
double segmentHitsPlaceItems(Vec3 a, Vec3 b, double radius) {
    if (!isAuthoredWorld()) return 1;
    // Built on the first call that gets this far and kept for the whole run, while other threads
    // that arrive wait. Later changes to the ground would not reach these balls.
    static const std::vector<SolidTree> trees = buildSolidTrees();
    const Vec3 path = b - a;
    const double length = vectorLength(path);
    const std::span<const GreatTreeRecord> table = greatTreeTable();
    double clear = 1;
    for (std::size_t i = 0; i < trees.size(); ++i) {
        const GreatTreeRecord& tree = table[i];
        const double reach = 5.7 * greatTreeGirth(tree) + length + 1;
        if (std::abs(a.x - tree.x) >= reach || std::abs(a.z - tree.z) >= reach) continue;
        // No point of the path is lower than a.y - length, and the centres of the balls end below
        // 0.4 of the height.
        if (a.y - length > tree.groundY + 0.61 * tree.height) continue;
        for (const auto& [balls, plan] : trees[i]) {
            // The path stays within `length` of a, so a start farther than length + radius from
            // the plan can touch none of its balls.
            if (!contains(plan, a.x, a.z, length + radius)) continue;  // nearly all
            for (const ColliderBall& ball : balls)
                clear = std::min(clear, contactFraction(a - ball.centre, path, radius + ball.radius));
            if (clear <= 0) return 0;
        }
    }
    return clear;
}
