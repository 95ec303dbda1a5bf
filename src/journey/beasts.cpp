/*
 * Computes the pose of a beast from its table row, the time and the player's feet, with no state
 * carried from one call to the next. The clock gives one number, how far up the beast has climbed,
 * and ramps over it lead from the stroll on the ground to the trunk and on to the limb. Position,
 * heading, pitch and gait all follow that number, so their ranges have to be changed together. The
 * only thing kept is a table of bark radii, filled on first use.
 */
#include "journey/beasts.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/seed.h"
#include "foundation/shaping.h"
#include "world/surface/surface.h"
#include "world/vegetation/great_trees.h"
#include "world/weather/weather.h"

namespace {

struct PlaceAnimalRow {
    int tree, limb;        // it climbs to
    double angle, radius;  // the far end of its walk, from the tree
    double phase;          // seconds by which its clock is ahead
    double scale;
};

// clang-format off
constexpr PlaceAnimalRow PlaceAnimals[] = {
    {0, 1, 3.33,  15.82, 0.0,  1.11},
    {0, 3, 2.913, 13.5,  3.11, 0.83},
    {5, 1, 1.16,  14.8,  6.37, 1.08},
    {5, 6, 0.765, 10.8,  2.6,  0.922},
    {6, 1, 1.476, 11.4,  5.36, 1.14},
    {6, 2, 3.39,  12.11, 1.11, 0.91},
    {9, 1, 1.62,  16.0,  0.7,  1.06},
    {9, 3, 0.318, 13.6,  6.72, 0.903},
};
// clang-format on
constexpr int AnimalCount = std::size(PlaceAnimals), LastTree = 9;

// The shorter way round, signed: from 3 to -3 it is about +0.28, not -6.
double turnTo(double from, double to) { return std::remainder(to - from, 2 * Pi); }

// The way up the trunk: `climb` 0 on the ground, 1 far out on the limb.
struct TrunkWay {
    const GreatTreeRecord& tree;
    const PlaceAnimalRow& row;
    double girth = greatTreeGirth(tree);
    double limbAngle = greatTreeLimbHeading(tree, row.limb);
    // Limb 1 gives 0.354 and limb 6 gives 0.594; from limb 7 the heights start over.
    double forkHeight = 0.306 + 0.048 * (row.limb % 7);  // share of the stem's

    double angle(double climb) const {
        // Starts on the side where the walk ends and has come round to the limb at climb 0.62.
        return row.angle + ramp(climb, 0.11, 0.51) * turnTo(row.angle, limbAngle);
    }
    // Stays at the foot until climb 0.139 and reaches the fork at 0.651; the rest of the climb is
    // spent on the limb.
    double height(double climb) const { return forkHeight * clamp01((climb - 0.139) / 0.512); }
};

// How far the bark of trunk and roots stands out where the beast climbs.
double trunkClingRadius(const TrunkWay& way, double climb) {
    // Looks from outside straight in to the stem. The hit comes back as a share of that line, so
    // 0.75 leaves a quarter of the reach as the radius.
    const double reach = 5.22 * way.girth;
    const Vec3 middle = greatTreeStemPoint(way.tree, way.height(climb)) + 0.417 * WorldUp;
    const Vec3 outside = middle + reach * directionFromYaw(way.angle(climb));
    return (1 - segmentHitsPlaceItems(outside, middle, 0)) * reach;
}

constexpr int ClingSteps = 40;
using ClingRadii = std::array<std::array<double, ClingSteps + 1>, AnimalCount>;

double barkRadius(int animal, double climb) {
    // Measured once for all animals, as it takes 41 segment tests for each of them.
    static const ClingRadii radii = [] {
        ClingRadii table;
        for (int i = 0; i < AnimalCount; ++i) {
            const TrunkWay way{greatTreeTable()[PlaceAnimals[i].tree], PlaceAnimals[i]};
            for (int n = 0; n <= ClingSteps; ++n)
                table[i][n] = trunkClingRadius(way, static_cast<double>(n) / ClingSteps);
        }
        return table;
    }();
    // The cap keeps n + 1 inside the row: climb 1 gives n = 39 with weight 1, which is the last
    // entry.
    const int n = std::min(static_cast<int>(ClingSteps * climb), ClingSteps - 1);
    return blend(radii[animal][n], radii[animal][n + 1], ClingSteps * climb - n);
}

Vec3 clingPoint(const TrunkWay& way, int animal, double climb) {
    const double h = way.height(climb);
    // A smooth guess in girths: 1.423 at the foot, narrowing towards 0.563 higher up.
    double radius = (1.423 - 0.491 * smoothstep01(h / 0.15) - 0.369 * ramp(h, 0.146, 0.424)) * way.girth;
    // Near the roots the measured bark may push the beast outwards, but not inwards. This fades
    // out between heights 0.136 and 0.279. At climb 0 the result has no weight in the pose, so the
    // lookup is skipped.
    if (climb > 0 && h < 0.279) {
        const double bark = 0.935 * barkRadius(animal, climb);
        radius += (std::max(bark, radius) - radius) * ramp(h, 0.279, -0.143);
    }
    return greatTreeStemPoint(way.tree, h) + (radius + 0.022) * directionFromYaw(way.angle(climb));
}

// On the ground it walks out from its tree and back, every half minute.
struct Stroll {
    double distance;    // from the tree
    double stride;      // 0..1
    double direction;   // +1 outwards
    double turnedBack;  // 0..1
};

Stroll strollOf(const PlaceAnimalRow& row, double girth, double day) {
    // Seconds into the 30 second round. The beast leaves at 1, is out from 7.1 to 15.4 and is back
    // at 20.7.
    const double f = std::fmod(3.75 * row.tree + 2.28 * row.phase + day + 9, 30);
    const double out = ramp(f, 1, 6.1) * ramp(f, 20.7, -5.3);
    const double nearest = 2.23 * girth + 2.37;
    // The stride is zero at both ends of the walk. The direction flips at 11 and the body turns
    // from 10.5 to 12.1, both while it stands at the far end; it faces outwards again by 27.
    return {nearest + (row.radius - nearest) * out, smoothstep01(out / 0.33) * ramp(out, 1, -0.31),
            f < 11 ? 1.0 : -1.0, ramp(f, 10.5, 1.6) * ramp(f, 27, -2.3)};
}

double feedingWindow(const PlaceAnimalRow& row, double clock) {
    // An odd sum is up the tree from 29 to 92, an even one from 73 to 123, with the climbs before
    // and after.
    if ((row.tree + row.limb) % 2) return ramp(clock, 11, 18) * ramp(clock, 111, -19);
    return ramp(clock, 55, 18) * ramp(clock, 142, -19);
}

}  // namespace

// The table must reach the highest tree number used above, as the other functions index it without
// asking.
int placeAnimalCount() { return isAuthoredWorld() && greatTreeTable().size() > LastTree ? AnimalCount : 0; }

Vec3 placeAnimalHome(int animal) {
    const GreatTreeRecord& tree = greatTreeTable()[PlaceAnimals[animal].tree];
    return {tree.x, tree.groundY, tree.z};
}

PlaceAnimalPose placeAnimalPose(int animal, double time, Vec3 playerFeet) {
    const PlaceAnimalRow& row = PlaceAnimals[animal];
    const TrunkWay way{greatTreeTable()[row.tree], row};
    const double day = std::fmod(time, WeatherCycle), clock = row.phase + day;
    const double night = ramp(clock, 163, 21) * ramp(clock, 522, -24);
    // Feeding is over at clock 142 and the night climb starts at 163, so the beast comes down in
    // between.
    const double c = std::max(feedingWindow(row, clock), night);  // how far up it has climbed
    const Stroll stroll = strollOf(row, way.girth, day);

    PlaceAnimalPose pose;
    pose.scale = row.scale;
    pose.phase = row.phase;

    Vec3 onGround = placeAnimalHome(animal) + stroll.distance * directionFromYaw(row.angle);
    onGround.y = walkableHeightAt(onGround);
    const double hop = ramp(c, 0.005, 0.213);  // from the ground to the trunk
    // The last term makes the way to the trunk a leap, highest halfway: 0.73 times the scale above
    // the straight line.
    const Vec3 onTrunk = onGround + hop * (clingPoint(way, animal, c) - onGround) +
                         2.92 * row.scale * hop * (1 - hop) * WorldUp;

    // Waits at 0.138 until c is about 0.666 and reaches about 0.71 at c = 1. The lower bound also
    // keeps the point 0.012 further in on the limb.
    const double out = std::clamp(1.709 * (c - 0.585), 0.138, 0.72);  // along the limb
    const auto limbPoint = [&](double s) { return greatTreeLimbPoint(way.tree, row.limb, s); };
    const Vec3 limb = limbPoint(out + 0.012) - limbPoint(out - 0.012), along = normalize3(limb);
    // World up without its part along the limb, hence square to it.
    const Vec3 upperSide = normalize3(WorldUp - along.y * along);
    const Vec3 onLimb = limbPoint(out) + (0.61 - 0.021 * row.limb) * way.girth * (1 - 0.8 * out) * upperSide;
    pose.position = onTrunk + ramp(c, 0.63, 0.103) * (onLimb - onTrunk);
    // On sloping ground the straight way to the trunk could pass below the surface.
    if (0 < c && c < 0.346) pose.position.y = std::max(pose.position.y, walkableHeightAt(pose.position));

    pose.climb = ramp(c, 0.077, 0.142) * ramp(c, 0.74, -0.112);
    pose.perch = ramp(c, 0.641, 0.107);

    // Away from the tree on the way out, towards it on the way back and on the trunk, then along the limb.
    const double angle = way.angle(c);
    const double inwards = smoothstep01(c / 0.127) * (1 - stroll.turnedBack) + stroll.turnedBack;
    // The angle itself points away from the tree and adding Pi turns the beast to face it. That
    // half turn is taken back beyond c = 0.728, while the perch swings the heading to the limb.
    pose.heading = angle + Pi * inwards - Pi * ramp(c, 0.728, 0.11) +
                   pose.perch * turnTo(angle, atan2Exact(limb.x, limb.z));
    pose.pitch = 0.921 * pose.perch * atan2Exact(limb.y, horizontalLength(limb)) + 1.431 * pose.climb;

    pose.gait = std::max(ramp(c, 0.007, 0.097) * ramp(c, 0.995, -0.099), (1 - hop) * stroll.stride);
    // The phase comes from the distance covered, so steps match the ground. On the way back
    // distance and sign both reverse, and the phase still grows: from 10 to 9 it goes from -55.35
    // to -49.2.
    pose.gaitPhase = blend(6.15 * stroll.direction * (stroll.distance - 1),
                           5.82 * (c * way.tree.height + stroll.distance), hop);

    pose.sleep = ramp(night, 0.882, 0.118);
    // Starts at 10 metres and is full at 2.86.
    pose.alert = ramp(vectorLength(playerFeet - pose.position), 10, -7.14) * (1 - night);
    pose.nibble = ramp(sinExact(1.69 * clock), 0.41, 0.44) * (1 - night) * (1 - pose.gait) * (1 - pose.alert);
    return pose;
}
