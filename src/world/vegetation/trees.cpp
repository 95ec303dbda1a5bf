/*
 * Turns a tree candidate into trunk, limbs, twigs and leaves in a mesh that other things share.
 * plantTree draws the traits from the seed into a TreeSpec, then takes the full model from detail
 * 48 on and the reduced one below. In the full model the trunk's stations come first, limbs start
 * from them, twigs from the limbs, and leaves sit at the ends of all three. Both models note the
 * vertex count before they add anything and hand it to roundCrown last, so nothing foreign may be
 * added in between. The same candidate gives the same tree each time.
 */
#include "world/vegetation/trees.h"

#include <algorithm>
#include <array>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "world/layout/start_anchor.h"
#include "world/vegetation/plant_parts.h"

namespace {

// In radians, about 137.5 degrees: successive leaves or limbs do not line up above each other,
// however many there are.
constexpr double GoldenAngle = 2.39996;

// Leaves all round a point, on a golden spiral from the top down.
void buildFrondCrown(const TreeSpec& tree, Vec3 centre, double azimuth, double length, std::uint64_t key,
                     int count) {
    for (int i = 0; i < count; ++i) {
        const std::uint64_t e = splitMix64(key + static_cast<std::uint64_t>(i));
        const Vec3 out = directionFromYaw(azimuth + GoldenAngle * i + 0.642 * hashToUnit(e));
        // The first leaf stands steeply at 0.859; the others take a random rise from -0.212 to
        // 0.7. `reach` completes the rise to a unit direction, so 0.859 leaves 0.512 sideways.
        const double t = hashToUnit(e + 1), rise = i == 0 ? 0.859 : 0.912 * t - 0.212;
        const double reach = std::sqrt(std::max(1 - rise * rise, 0.0));
        const double blade = length * (0.72 + 0.44 * hashToUnit(e + 2));
        const double twist = (hashToUnit(e + 4) - 0.5) * blade * 0.412;

        // In the highland form the leaves lie flatter and are also pushed along the tree's lean.
        Vec3 frond = reach * blade * out + blade * rise * (tree.highland ? 0.61 : 1) * WorldUp;
        if (tree.highland) frond += 0.172 * tree.lean;
        // Indices 0 to 5 give the styles 7, 1, 1, 7, 1, 1 with accents. In the highland form
        // without accents they give 0, 2, 1, 2, 1, 2.
        int style = i % 3 != 0 ? 1 : tree.accentFronds ? 7 : 0;
        if (tree.highland && i % 2 != 0) style = 2;
        addFrondBlade(tree.builder,
                      {.root = centre,
                       .frond = frond,
                       .width = blade * (0.887 + 0.328 * hashToUnit(e + 3)) * rightOf(out) + twist * WorldUp,
                       .normal = (0.685 + 0.14 * t) * out + (rise + 0.45) * WorldUp,
                       .colour = scaleColourRGB(tree.leafColour, 0.794 + 0.427 * hashToUnit(e + 5), 0),
                       .style = style,
                       .ramp = 0.493 + 0.29 * t,
                       .bow = 0.149 * blade * WorldUp,
                       .fine = tree.rich && i < 3});
    }
}

using Trunk = std::array<TrunkStation, 9>;

// Nine stations from below the foot to the tip. addLimb refers to them by index, so a changed
// order or count moves the limbs as well.
Trunk growTrunk(const TreeSpec& tree) {
    struct Bend {
        double rise, lean, side, radius;  // the side and the rise in heights, the radius in trunk radii
    };
    // The share of the lean grows to 1 at the last bend, which thus carries the whole of it.
    // Station k + 2 comes from bend k.
    const Bend bends[] = {
        {0.094, 0.059, -0.006, 1.08}, {0.211, 0.205, -0.015, 0.948},
        {0.353, 0.319, 0.018, 0.868}, {0.462, 0.634, 0.043, 0.776},
        {0.605, 0.768, 0.013, 0.574}, {tree.highland ? 0.686 : 0.76, 1, -0.036, 0.339},
    };
    const Vec3 ahead = directionFromYaw(tree.yaw), side = -rightOf(ahead);
    // The lowest station is sunk 1.56 trunk radii under the foot, which keeps the trunk's end out
    // of sight on sloping ground.
    Trunk trunk{{{tree.base - 1.56 * tree.trunkRadius * WorldUp, 1.71}, {tree.base, 1.39}}};
    std::size_t station = 2;
    for (const Bend& bend : bends)
        trunk[station++] = {tree.base + bend.rise * tree.height * WorldUp + bend.lean * tree.lean +
                                bend.side * tree.height * side,
                            bend.radius};
    // Built on station 7, so it must follow the loop. The trunk ends at 0.76 + 0.073 = 0.833 of
    // the height, or at 0.759 in the highland form.
    trunk[8] = {trunk[7].centre + 0.073 * tree.height * WorldUp + 0.142 * tree.height * ahead, 0.085};
    // Up to here the radii are in trunk radii; this one pass turns all nine into lengths.
    for (TrunkStation& at : trunk) at.radius *= tree.trunkRadius;
    return trunk;
}

// What a limb passes on to its twigs: the three points they can start from, and the radius and key
// that theirs derive from.
struct Limb {
    Vec3 out;  // horizontal
    Vec3 middle, outer, tip;
    double radius;
    std::uint64_t key;
};

void addTwig(const TreeSpec& tree, const Limb& limb, double azimuth, int twig) {
    const double height = tree.height;
    const std::uint64_t key = splitMix64(limb.key + 11 * static_cast<std::uint64_t>(twig));
    // Even twigs turn to one side of the limb and odd ones to the other, by 30 to 87 degrees.
    const double heading = azimuth + (0.523 + 0.99 * hashToUnit(key)) * (twig % 2 != 0 ? 1 : -1);
    // Twigs 2 and 3 share the limb's tip. A tree that is not rich has two twigs a limb, so none
    // start there.
    const Vec3 root = twig == 0 ? limb.middle : twig == 1 ? limb.outer : limb.tip;
    const double rise = (0.042 + 0.134 * hashToUnit(key + 2)) * (tree.highland ? 0.37 : 0.626) * height;
    const Vec3 tip =
        root + rise * WorldUp + height * (0.095 + 0.138 * hashToUnit(key + 1)) * directionFromYaw(heading);
    // The middle sags below the straight line and is pushed outwards along the limb: on a tree of
    // 10 m by 0.31 m and 0.35 m.
    const Vec3 middle = root + 0.538 * (tip - root) + 0.035 * height * limb.out - 0.031 * height * WorldUp;
    const double radius = (0.394 - 0.05 * twig) * limb.radius;

    const TrunkStation stations[] = {{root, radius}, {middle, 0.63 * radius}, {tip, 0.119 * radius}};
    sweepTrunkTube(tree.builder, stations, tree.rich ? 7 : 4, key + 7, tree.barkColour);
    buildFrondCrown(tree, tip, heading, height * (0.123 + 0.103 * hashToUnit(key + 3)), key,
                    tree.rich ? 8 : 4);
}

void addLimb(const TreeSpec& tree, const Trunk& trunk, int number, int limbs) {
    // Needs an entry for each of the nine limbs of a rich tree; the others use the first six.
    // Stations 4 to 7 lie at 0.353 to 0.76 of the height, or up to 0.686 in the highland form.
    static constexpr std::size_t starts[] = {4, 5, 6, 4, 6, 7, 5, 6, 7};  // stations of the trunk
    const double height = tree.height;
    const Vec3 root = trunk[starts[number]].centre;
    const std::uint64_t key = splitMix64(tree.seed + 67 * static_cast<std::uint64_t>(number));
    const double azimuth = tree.yaw + 0.457 + GoldenAngle * number;
    const Vec3 out = directionFromYaw(azimuth);

    const double reach = height * (0.259 + 0.201 * hashToUnit(key)) * (number > 4 ? 0.786 : 1);
    const double radius = tree.trunkRadius * (0.72 - 0.046 * number) * (0.71 + 0.344 * hashToUnit(key + 12));
    // Measured from the tree's foot, not from the limb's root, so that the tips form one crown. A
    // high limb can therefore droop: limb 5 of 6 on a lowland tree of 10 m starts at 7.6 m, but
    // its tip may rise as little as 6.67 m. 0.091 * number is computed first, so the division is
    // not an integer one.
    const double rise =
        height * (0.591 + 0.226 * hashToUnit(key + 1) + 0.091 * number / limbs) * (tree.highland ? 0.861 : 1);
    const Vec3 tip =
        tree.base + reach * out + (1.07 + 0.42 * hashToUnit(key + 2)) * tree.lean + rise * WorldUp;
    // The bow acts in full at the middle, by 0.59 at the outer point and not at the tip, so it
    // bends the limb without moving its end.
    const Vec3 bow = (hashToUnit(key + 3) - 0.52) * 0.134 * height * rightOf(out);
    const Limb limb{out,
                    root + 0.352 * (tip - root) - 0.056 * height * WorldUp + bow,
                    root + 0.654 * (tip - root) + 0.014 * height * WorldUp + 0.59 * bow,
                    tip,
                    radius,
                    key};

    const TrunkStation stations[] = {
        {root, radius}, {limb.middle, 0.816 * radius}, {limb.outer, 0.619 * radius}, {tip, 0.287 * radius}};
    sweepTrunkTube(tree.builder, stations, tree.rich ? 10 : 6, key, tree.barkColour);
    for (int twig = 0; twig < (tree.rich ? 4 : 2); ++twig) addTwig(tree, limb, azimuth, twig);
    buildFrondCrown(tree, tip, azimuth, height * (0.178 + 0.081 * hashToUnit(key + 4)), key + 4,
                    tree.rich ? 6 : 4);
}

}  // namespace

void buildTreeModel(const TreeSpec& tree, bool withRoots) {
    // The mesh may already hold other things; from this index on, the vertices belong to this
    // tree.
    const std::size_t first = tree.builder.vertices.size();
    const Trunk trunk = growTrunk(tree);
    sweepTrunkTube(tree.builder, trunk, tree.rich ? 23 : 11, tree.seed, tree.barkColour);
    if (withRoots)
        buildTreeRoots(tree.builder, tree.origin, tree.base, tree.trunkRadius, tree.yaw, tree.seed,
                       tree.barkColour, tree.rich);
    buildFrondCrown(tree, trunk[8].centre, tree.yaw, 0.226 * tree.height, tree.seed + 255,
                    tree.rich ? 10 : 6);
    // Passed on as well, since addLimb spreads the extra rise over the count. More than nine would
    // read past its list of stations.
    const int limbs = tree.rich ? 9 : 6;
    for (int number = 0; number < limbs; ++number) addLimb(tree, trunk, number, limbs);
    roundCrown(tree.builder, first);
}

void buildTreeModelLow(const TreeSpec& tree, int detail) {
    const std::size_t first = tree.builder.vertices.size();
    const double height = tree.height, radius = tree.trunkRadius;
    const Vec3 fork = tree.base + height * (tree.highland ? 0.409 : 0.339) * WorldUp + 0.41 * tree.lean;
    const Vec3 top = tree.base + height * (tree.highland ? 0.55 : 0.576) * WorldUp + tree.lean;
    // This model has no roots to cover the foot, so the trunk goes at least 0.52 m into the
    // ground. For a radius of 0.2 m, 2.1 radii would be only 0.42 m.
    const TrunkStation trunk[] = {{tree.base - std::max(2.1 * radius, 0.52) * WorldUp, 1.74 * radius},
                                  {fork, 0.77 * radius},
                                  {top, 0.294 * radius}};
    sweepTrunkTube(tree.builder, trunk, detail >= 24 ? 5 : 4, tree.seed, tree.barkColour);

    const double crown = height * (tree.highland ? 0.46 : 0.5 + 0.104 * hashToUnit(tree.seed + 29));
    // Below detail 24 the loop does not run and the tree is a bare trunk under its fronds.
    for (int i = 0; detail >= 24 && i < 4; ++i) {
        const std::uint64_t key = splitMix64(tree.seed + 64 * static_cast<std::uint64_t>(i));
        const double azimuth = tree.yaw + GoldenAngle * i, v = hashToUnit(key);
        // One draw sets both reach and droop, so the longest limbs hang lowest: from 0.401 crowns
        // out and 0.014 heights down to 0.651 and 0.115.
        const Vec3 tip = top + crown * (0.401 + 0.25 * v) * directionFromYaw(azimuth) -
                         height * (0.014 + 0.101 * v) * WorldUp + 0.129 * tree.lean;
        const TrunkStation limb[] = {{fork, 0.557 * radius}, {tip, 0.071 * radius}};
        sweepTrunkTube(tree.builder, limb, 3, key, tree.barkColour);
        buildFrondCrown(tree, tip, azimuth, crown * (0.73 + 0.24 * hashToUnit(key + 1)), key + 211, 4);
    }

    // Without limbs there are no leaves at their tips, and two more fronds help to fill the crown.
    const int fronds = detail < 24 ? 9 : 7;
    for (int i = 0; i < fronds; ++i) {
        // Not hashed, so neighbouring fronds have neighbouring keys. The offsets 8 and 41 must
        // stay further apart than the number of fronds, or one frond's length would reuse
        // another's colour draw.
        const std::uint64_t key = tree.seed + static_cast<std::uint64_t>(i);
        const Vec3 out = directionFromYaw(tree.yaw + GoldenAngle * i);
        const double f = (i + 0.5) / fronds, length = crown * (0.953 + 0.471 * hashToUnit(key + 8));
        // From first to last the fronds go from wide and flat to short and steep. With seven on a
        // lowland tree, the first reaches 0.951 lengths out and 0.187 up, the last 0.368 out and
        // 0.986 up.
        addFrondBlade(
            tree.builder,
            {.root = top - 0.11 * height * WorldUp + 0.82 * radius * out + (0.43 * f - 0.08) * tree.lean,
             .frond = (1 - 0.68 * f) * length * out +
                      (tree.highland ? 0.41 : 0.931) * length * (f + 0.13) * WorldUp,
             .width = 1.39 * length * rightOf(out),
             .normal = (0.976 - 0.42 * f) * out + (0.26 + 0.62 * f) * WorldUp,
             .colour = scaleColourRGB(tree.leafColour, 0.836 + 0.357 * hashToUnit(key + 41), 0),
             .style = tree.accentFronds && i % 3 == 0 ? 7 : 1,
             .ramp = 0.514 + 0.287 * f});
    }
    roundCrown(tree.builder, first);
}

namespace {

// How the trees of the start area stand to the way that the journey begins with.
struct StartTreePose {
    int type;
    double turn;  // from the start's heading
    double lean;  // share of the height
};
// Types without a row here, and the default -1, keep the yaw and lean drawn from the seed.
constexpr StartTreePose StartTreePoses[] = {{0, -1.294, 0.248}, {1, 1.197, 0.219}, {3, -1.733, 0.248}};

}  // namespace

void plantTree(MeshBuilder& mesh, Vec3 meshOrigin, const TreeCandidate& tree) {
    static constexpr std::uint32_t barks[] = {0x4F362A, 0x594439, 0x43302A, 0x624533, 0x463731};
    static constexpr std::uint32_t leaves[] = {0x395436, 0x344C35, 0x485F38, 0x587639,
                                               0x677338, 0x33493C, 0x61713A, 0x4C6839};
    const std::uint64_t seed = tree.seed;
    double yaw = 2 * Pi * hashToUnit(seed);
    // Highland trees all lean the same way, mostly towards +x, by about 0.284 of their height. The
    // others lean along their own yaw by 0.098 to 0.216.
    Vec3 lean = tree.highland ? Vec3{0.279 * tree.height, 0, 0.052 * tree.height}
                              : (0.098 + 0.118 * hashToUnit(seed + 16)) * tree.height * directionFromYaw(yaw);
    // Runs after the general choice and replaces both values, also for a highland tree.
    for (const StartTreePose& pose : StartTreePoses) {
        if (pose.type != tree.type) continue;
        yaw = startAnchor.heading + pose.turn;
        lean = pose.lean * tree.height * directionFromYaw(yaw);
    }

    // Type 0 is always red and type 1 never. Of the other lowland trees about one in 31 is.
    const bool redLeaved =
        tree.type == 0 || (!tree.highland && tree.type != 1 && splitMix64(seed + 617) % 31 == 3);
    const std::uint32_t leafColour = redLeaved       ? 0x81272C
                                     : tree.highland ? 0x354E3B
                                                     : leaves[splitMix64(seed + 68) % 8];
    // Detail 48 itself is not rich, and since the reduced model is for less than 48, it never gets
    // a rich spec.
    const bool rich = tree.detail > 48;
    const double girth = (tree.highland ? 0.029 : 0.025) * tree.height;
    // A rich trunk has a fixed, stouter girth: at 10 m in the lowland a radius of 0.404 m, against
    // 0.205 to 0.355 m for the others. The foot moves from the world into the mesh here, and
    // everything built from the spec stays there.
    const TreeSpec spec{.builder = mesh,
                        .origin = meshOrigin,
                        .base = tree.foot - meshOrigin,
                        .lean = lean,
                        .height = tree.height,
                        .trunkRadius = girth * (rich ? 1.616 : 0.82 + 0.6 * hashToUnit(seed + 328)),
                        .yaw = yaw,
                        .seed = seed,
                        .barkColour = barks[seed % 5],
                        .leafColour = leafColour,
                        .highland = tree.highland,
                        .rich = rich,
                        .accentFronds = !tree.highland && (redLeaved || hashToUnit(seed + 17) < 0.143)};
    if (tree.detail >= 48)
        buildTreeModel(spec, true);
    else
        buildTreeModelLow(spec, tree.detail);
}
