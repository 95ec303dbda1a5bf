/*
 * Builds the ground in the strip along the river, from the water's bed to the valley sides, the
 * road and a few level places. riverCorridorHeight fetches the river and road data for x, adds
 * distances and noise for the point, and sends the height through a fixed chain of passes. Later
 * passes overrule earlier ones: valley and falls first, then the river bed, the road bed over it,
 * and last the small pads that must end up level. Offset is positive north of the river's centre
 * line, and bankDistance is negative in the water.
 */
#include "world/terrain/river_corridor.h"

#include "foundation/curve.h"
#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/layout/reed_bend.h"
#include "world/layout/remembered.h"
#include "world/layout/road.h"
#include "world/terrain/landforms.h"

namespace {

// Past the falls the road descends by itself, metres along x.
constexpr CurvePoint DetourLevel[] = {{623, 737},  {750, 702},  {818, 657},  {932, 580},  {1048, 508},
                                      {1168, 439}, {1289, 384}, {1378, 353}, {1474, 319}, {1620, 273}};

double roadLevelAt(double x, const RiverSection& river) {
    // The road runs 4.35 above the river, but only 1.66 above it between x = 1686 and 1837. On the
    // detour the curve takes over by the detour weight.
    const double besideRiver = river.level + 4.35 - 2.69 * ramp(x, 1602, 84) * ramp(x, 1922, -85);
    return besideRiver + roadDetourWeight(x) * (interpMonotone(x, DetourLevel) - besideRiver);
}

RiverColumn computeRiverColumn(double x) {
    const RiverSection river = riverCourseAt(x);
    RiverColumn column{river, roadZAt(x, river), roadLevelAt(x, river), roadDetourWeight(x), 0, 0};
    if (593 < x && x < 1658) {
        // Central differences over 6 along x. The river is read again at both points because the
        // road's line and level depend on it. The range matches the one in roadBed, the reader of
        // these slopes; elsewhere they stay 0.
        const RiverSection before = riverCourseAt(x - 3), after = riverCourseAt(x + 3);
        column.roadTurn = (roadZAt(x + 3, after) - roadZAt(x - 3, before)) / 6;
        column.roadIncline = (roadLevelAt(x + 3, after) - roadLevelAt(x - 3, before)) / 6;
    }
    return column;
}

// The valley floor beside the water; at the falls it steps down, the later the farther from the river.
double valleyFloor(const CorridorPoint& p) {
    const double level = p.river.level, x = p.x;
    if (x <= 773 || x >= 1398) return level;
    const double spread = smoothStep(90, 286, std::abs(p.offset));
    // Near the river the step from 652 down to 367 takes place between x = 1072 and 1094; far from
    // it, between 788 and 1374.
    const double step = smoothStep(1072 - 284 * spread, 1094 + 280 * spread, x + 27 * spread * p.noise33);
    return level + ramp(x, 1398, -180) * ramp(x, 775, 203) * (652 - 285 * step + 1.4 * p.grain - level);
}

double blendValley(const CorridorPoint& p, double floor, double height) {
    const double x = p.x, distance = p.bankDistance, offset = std::abs(p.offset);
    // Counts only south of the river, between x = 1246 and 2170; there it moves the start of the
    // valley side from 14 out to 165.
    const double reach = ramp(x, 1246, 264) * ramp(x, 2170, -220) * ramp(p.offset, 11, -18);
    double valley = floor + 2.6 + 1.28 * p.grain +
                    smoothStep(14 + 151 * reach, 219 + 143 * reach, distance) * (69 + 28 * p.noise33);
    if (1668 < x && x < 2050 && p.offset < 0) {  // a terrace on the south side
        const double terrace =
            floor + 2.3 + 0.63 * p.noise33 + 0.16 * p.noise10 + 10 * smoothStep(131, 226, distance);
        valley = blend(valley, smin(terrace, valley, 2.2),
                       smoothStep(1668, 1774, x) * smoothStep(2050, 1896, x) * smoothStep(21, 101, distance) *
                           smoothStep(266, 192, distance));
    }
    double weight = ramp(x, -129, 162) * smoothStep(438 + 24 * p.noise33, 69, offset) * ramp(x, 3725, -415);
    if (x > 2460)  // downstream the valley follows the water's edge
        weight = blend(weight, ramp(distance, 137, -137) * ramp(x, 3555, -140),
                       ramp(x, 2460, 740) * ramp(x, 3725, -415));
    // Joins the two weights without passing 1: 0.5 and 0.5 give 0.75.
    return blend(height, valley, weight + (1 - weight) * reach * ramp(offset, 294, -95));
}

double upstreamValley(const CorridorPoint& p, double floor, double relief, double height) {
    const double x = p.x, z = p.z;
    const double weight = ramp(x, 1062, -253) * ramp(x, -129, 162) * ramp(std::abs(p.offset), 716, -185);
    if (weight == 0) return height;
    const double distance = std::max(p.bankDistance - 23, 0.0), rough = ramp(distance, 66, 198);
    const double noise123 = sampleValueNoise2D(x + 0.37 * z, z - 0.22 * x, 123, 485);
    const double noise68 = sampleValueNoise2D(x, z, 68, 489);
    const double rising = floor + 5 + p.grain + 0.91 * distance + rough * (35 * noise123 + 12 * p.noise33);
    const double falling =
        floor + 4.1 + p.grain -
        ((0.88 + 0.17 * noise123 + 0.13 * noise68) * distance + 0.00095 * (distance * distance)) +
        rough * (21 * sinExact(0.013 * z + 0.024 * x) + 16 * p.noise33 + 31 * noise123);
    const double bank = floor + 3.9 + p.grain;
    // The natural relief is held between a rising and a falling surface. With noise and sine 0 and
    // distance 100, that is from about 93 below to 96 above the floor. Nearer than 8 to the water
    // only the bank counts.
    const double valley =
        bank + ramp(p.bankDistance, 8, 37) * (smax(falling, smin(rising, relief, 41), 46) - bank);
    return blend(height, valley, weight);
}

double fallsLedge(const CorridorPoint& p, double height) {
    return height + 23 * ramp(p.x, 848, 150) * ramp(std::abs(p.offset), 38, -38) * ramp(p.x, 1128, -90);
}

// The bed replaces the ground in the water and a few metres beside it.
double riverBed(const CorridorPoint& p, double height) {
    const double x = p.x, distance = p.bankDistance, level = p.river.level;
    const double weight = ramp(x, 15, 17) * ramp(distance, 18, -15) * ramp(x, 3431, -28);
    if (weight == 0) return height;
    // The bed cuts the water level at the bank and, without grain, reaches its full depth of 8
    // about 11 inside it.
    double bed = level + std::clamp(0.74 * (distance + ramp(x, 1280, 122) * p.grain), -8.0, 5.3);
    if (x > 1261) {
        const double shallow = ramp(x, 1324, 306) * ramp(x, 2020, -151);
        const double slope = 0.46 - 0.221 * shallow +
                             0.082 * sampleValueNoise2D(x + 0.44 * p.z, p.z - 0.29 * x, 83, 563) +
                             0.066 * p.noise33;
        const double lower =
            level + std::clamp(slope * (distance + 0.79 * p.grain), -(7.4 - 3.2 * shallow), 3.82);
        bed = blend(bed, lower, ramp(x, 1261, 85) * ramp(x, 3312, -142));
    }
    if (1054 <= x && x <= 1130) {  // over the lip the bed follows the cliff into the plunge pool
        // The incoming height already holds the falls, so this pass has to run after
        // fallsLandform. The min below lets the cliff lower the bed but not raise it.
        const double cliff = height - 3.9 + 0.74 * std::max(distance, 0.0);
        bed = std::min(bed, bed + ramp(x, 1054, 13) * ramp(x, 1130, -21) * (cliff - bed));
        bed -= 5.5 * smoothStep(1091, 1109, x) * ramp(x, 1130, -13) * smoothStep(4, -7, distance);
    }
    return blend(height, bed, weight);
}

double roadBed(const CorridorPoint& p, double height) {
    const double x = p.x, fromRoad = p.z - p.column.roadZ;
    const double weight = smoothStep(18 + 41 * p.column.detourWeight, 6, std::abs(fromRoad)) *
                          ramp(x, 12, 20) * ramp(x, 3348, -20);
    if (weight <= 0) return height;
    double level = p.column.roadLevel;
    if (593 < x && x < 1658) {  // level across the road, not along z
        const double turn = p.column.roadTurn;
        // The nearest point of a slanting road lies fromRoad * turn / (turn * turn + 1) further
        // along x, and the incline turns that into height. With turn 1, incline -0.5 and fromRoad
        // 10 the shift is 5 and the level changes by -2.5.
        level += smoothStep(593, 702, x) * smoothStep(1658, 1501, x) *
                 smoothStep(47, 19, std::abs(fromRoad)) * fromRoad * p.column.roadIncline * turn /
                 (turn * turn + 1);
    }
    // The ramp is 0 up to 2 from the bank, which keeps the road bed from filling the water.
    return blend(height, level + 0.23 * p.grain, ramp(p.bankDistance, 2, 5) * weight);
}

// The water's cross slope goes on over the banks.
double crossTilt(const CorridorPoint& p, double height) {
    // Added after both beds, so that river, bank and road lean together; it is whole up to 18 from
    // the bank and gone at 78.
    return height + ramp(p.bankDistance, 78, -60) * p.river.crossSlope * p.offset;
}

double lookoutPad(const CorridorPoint& p, double height) {
    const double dx = p.x - RoadLookout.x, dz = p.z - RoadLookout.z;
    if (std::abs(dx) >= 18 || std::abs(dz) >= 18) return height;
    const double distance = std::sqrt(dx * dx + 0.76 * (dz * dz));
    // The pad fades out at 11 plus noise, while the box above begins at 15.7 in this stretched
    // distance. A larger pad would need a larger box, or its edge would be cut off square.
    return blend(height, RoadLookout.y + 0.012 * dx + 0.022 * dz, smoothStep(p.noise33 + 11, 5.7, distance));
}

// Dry ground closes the river at its source and at its mouth.
double closedRiverEnds(const CorridorPoint& p, double height) {
    // The barriers are whole at x = 7 to 14 and 3434 to 3441, just outside the range 15 to 3431 in
    // which riverBed digs. They only raise ground, to 4 above the water at least.
    const double weight =
        std::max(ramp(p.x, 3407, 27) * ramp(p.x, 3531, -90), ramp(p.x, 27, -13) * ramp(p.x, -60, 67)) *
        ramp(std::abs(p.offset), 38, -32);
    return height + weight * (std::max(p.river.level + 4, height) - height);
}

// The level ground at Reed Bend; its inner part is the floor of the ghat.
double ghatPad(const CorridorPoint& p, double height) {
    const double x = p.x;
    if (x <= 2220 || x >= 2590) return height;
    const double distance = std::abs(p.z - ghatFrontZ(x));
    height =
        blend(height, 122.25 + 0.008 * (2400 - x) + 0.055 * p.noise10,
              ramp(x, 2307, 34) * ramp(x, 2550, -90) * ramp(distance, 32, -21) * ramp(p.bankDistance, 1, 8));
    // A constant height with no noise or slope, laid over the gently tilted outer pad, so it has
    // to come second.
    return blend(
        height, 122.57,
        ramp(x, 2310, 24) * ramp(x, 2450, -32) * ramp(distance, 24, -8) * ramp(p.bankDistance, 0.87, 2.4));
}

}  // namespace

// Results are kept by x, so computeRiverColumn may depend on nothing else; what varies with z
// belongs in CorridorPoint.
const RiverColumn& riverColumnAt(double x) { return remembered<computeRiverColumn>(x); }

double riverCorridorHeight(double x, double z, double relief) {
    // blendValley's weight is 0 up to x = -129 and from 3725 on, inside these limits, so the
    // valley has faded out before the cut-off.
    if (x < -147 || x > 3800 || z > -221 || z < -2420) return relief;
    const RiverColumn& column = riverColumnAt(x);
    const double noise33 = sampleValueNoise2D(x, z, 33, 31), noise10 = sampleValueNoise2D(x, z, 10, 32);
    const CorridorPoint point{x,
                              z,
                              column,
                              column.river,
                              z - column.river.centreZ,
                              riverEdgeDistance(column.river, z),
                              noise33,
                              noise10,
                              2.4 * noise33 + noise10};

    const double floor = valleyFloor(point);
    double height = blendValley(point, floor, relief);
    // The same 1062 at which upstreamValley's weight becomes 0. It also gets the raw relief, since
    // it limits the natural ground and not the valley just blended in.
    if (x < 1062) height = upstreamValley(point, floor, relief, height);
    height = fallsLedge(point, height);
    height = northBenchCarve(point, height);
    height = fallsLandform(point, height);
    height = roadShoulderFill(point, height);
    height = roadBankRamp(point, height);
    height = riverBed(point, height);
    height = roadBed(point, height);
    height = crossTilt(point, height);
    height = lookoutPad(point, height);
    height = closedRiverEnds(point, height);
    return ghatPad(point, height);
}
