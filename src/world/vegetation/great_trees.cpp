/*
 * Holds the table of great trees and the curves of their stems and limbs. greatTreeTable fills the
 * table on first use and puts each foot on the ground; the point functions then work from a record
 * alone, without state, so whatever draws a tree and whatever collides with it get the same shape.
 * Limbs start on the stem curve, so a change to the stem moves them too.
 */
#include "world/vegetation/great_trees.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/layout/reed_bend.h"
#include "world/layout/sites.h"
#include "world/surface/surface.h"

namespace {

using GreatTrees = std::array<GreatTreeRecord, 12>;

GreatTrees plantGreatTrees() {
    // Those of Reed Bend stand in the ghat's frame, those of the Rain House are measured from its site.
    const auto atGhat = [](double x, double z) { return ghatLocalToWorld({x, 0, z}); };
    const Vec3 rainHouse = SiteAnchorTable[RainHouse].position;
    const double windSteps = SiteAnchorTable[WindSteps].position.y;
    const double foldCamp = SiteAnchorTable[FoldCamp].position.y;
    struct Row {
        Vec3 foot;  // y: roughly the height of the ground
        double height, leanYaw, leanFraction;
        std::uint32_t crownColour, place;
        bool stout;
    };
    // clang-format off
    const std::array<Row, 12> rows{{
        {atGhat(23.6, -10.7),                      38.4,  0.664, 0.193, 0x3C6741, ReedBend,  true},
        {atGhat(-57.8, 47.2),                      33.6, -2.492, 0.11,  0x658134, ReedBend,  false},
        {atGhat(71.9, 108.4),                      54.1, -0.451, 0.183, 0x34553C, ReedBend,  true},
        {atGhat(-83.1, 146.2),                     45.9, -2.356, 0.166, 0x636E32, ReedBend,  false},
        {{rainHouse.x - 49, rainHouse.y, -268.5},  32.4, -0.33,  0.13,  0x46725B, RainHouse, true},
        {{rainHouse.x - 26.2, rainHouse.y, -311.6}, 23.5, -1.95, 0.182, 0x71542B, RainHouse, false},
        {{-5036, windSteps, -1143.6},              35.9, -1.82,  0.278, 0x28493F, WindSteps, false},
        {{-5026.4, windSteps, -1184.9},            28.7, -2.47,  0.226, 0x616038, WindSteps, true},
        {{-2661.8, foldCamp, -3946.6},             32.9,  1.26,  0.127, 0x47703A, FoldCamp,  true},
        {{-2711.6, foldCamp, -3910.7},             38.6, -1.253, 0.16,  0x3D603C, FoldCamp,  false},
        {{-2660.1, foldCamp, -3896.5},             22.1,  0.931, 0.103, 0x96542C, FoldCamp,  false},
        {{-4948.4, windSteps, -1163.9},            28.8,  1.941, 0.224, 0x456A38, WindSteps, true},
    }};
    // clang-format on
    GreatTrees trees;
    // x and z are kept as given; the y of a row only goes into groundHeightAt and is replaced by
    // what that returns.
    std::ranges::transform(rows, trees.begin(), [](const Row& row) {
        return GreatTreeRecord{row.foot.x,  groundHeightAt(row.foot), row.foot.z,      row.height,
                               row.leanYaw, row.leanFraction,         row.crownColour, row.place,
                               row.stout};
    });
    return trees;
}

}  // namespace

std::span<const GreatTreeRecord> greatTreeTable() {
    // Lives until the program ends, so spans and references into it stay valid.
    static const GreatTrees trees = plantGreatTrees();
    return trees;
}

std::uint64_t greatTreeSeed(const GreatTreeRecord& tree) {
    // Made from the position rounded to whole metres, not from the row number: reordering the
    // table keeps each tree's seed, while moving a tree by a metre changes it.
    return splitMix64(latticeKey(std::llround(tree.x), std::llround(tree.z)) + 2788614);
}

// The stem leans more and more up to 0.69 of its height and goes on straight from there.
Vec3 greatTreeStemPoint(const GreatTreeRecord& tree, double t) {
    // The lean goes with the square of this, so at t = 0.345 a tree has a quarter of it: with
    // height 40 and leanFraction 0.2 that is 2 metres, and 8 from 0.69 up. The clamp also sends
    // the stem straight down for negative t, which the flares use.
    const double height = tree.height, bent = clamp01(t / 0.69);
    const Vec3 lean = directionFromYaw(tree.leanYaw);
    return Vec3{tree.x, tree.groundY, tree.z} + height * t * WorldUp +
           height * tree.leanFraction * bent * bent * lean +
           0.022 * height * bent * sinExact(13.1 * t) * rightOf(lean);
}

Vec3 greatTreeLimbPoint(const GreatTreeRecord& tree, int limb, double s) {
    const double height = tree.height, heading = greatTreeLimbHeading(tree, limb);
    const Vec3 out = directionFromYaw(heading);
    // u1 depends on the limb's number alone and u2 on the place as well; the tree's seed plays no
    // part.
    const double u1 = hashToUnit(static_cast<std::uint64_t>(121 * limb + 771));
    const double u2 = hashToUnit(tree.place + static_cast<std::uint64_t>(53 * limb + 11471));
    const double rise = height * (0.565 + 0.289 * u1);
    const double reach =  // farther along the lean
        height * (0.86 + 0.15 * cosExact(heading - tree.leanYaw)) * (0.288 + 0.11 * u2);
    const Vec3 root = greatTreeStemPoint(tree, 0.306 + 0.048 * (limb % 7));
    const Vec3 tip = Vec3{tree.x, tree.groundY, tree.z} +
                     1.04 * height * tree.leanFraction * directionFromYaw(tree.leanYaw) + rise * WorldUp +
                     reach * out;
    // 0 at both ends, so the sideways swing and the sag leave root and tip where they are. In the
    // middle the sag is between 0.028 and 0.11 heights, never upwards.
    const double bow = height * sinExact(Pi * s);
    return root + s * (tip - root) + 0.039 * sinExact(limb + 1) * bow * rightOf(out) -
           (0.069 + 0.041 * sinExact(2.4 * limb)) * bow * WorldUp;
}
