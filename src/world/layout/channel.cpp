/*
 * Describes a winding channel by station g, which is x + z plus an offset, and finds where its
 * water lies. Authored tables give the level, centre lines and half widths at a station.
 * channelStationAt adds some waviness to the widths, and the frame, the signed cross-section
 * distance and the tile flags build on its result. A level query passes the plan box, the station
 * range and the cross-section before it reads a height, which comes straight from the level table.
 */
#include "world/layout/channel.h"

#include <algorithm>

#include "foundation/curve.h"
#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "world/layout/grid.h"
#include "world/layout/remembered.h"

namespace {

// Authored along the station g, in metres.
constexpr CurvePoint WaterLevel[] = {
    {-1224, 394}, {-1184, 394},  {-1131, 388}, {-1060, 361}, {-1017, 326}, {-957, 314},   {-918, 284},
    {-892, 265},  {-827, 247},   {-771, 203},  {-717, 183},  {-636, 166},  {-573, 158},   {-516, 156},
    {-466, 144},  {-402, 125},   {-363, 119},  {-295, 113},  {-221, 110},  {-161, 106.2}, {-73, 104.2},
    {63, 103.98}, {126, 103.26}, {207, 100.6}, {292, 99.4},  {348, 97.21}, {420, 92.37},  {493, 85.63},
    {548, 81.6},  {584, 81.3},   {640, 78.1},  {717, 74.4},  {773, 72.6},  {893, 72.6}};
constexpr CurvePoint CentreLine[] = {
    {-1224, -4840}, {-1111, -4779}, {-1013, -4729}, {-930, -4672}, {-861, -4611}, {-770, -4536},
    {-681, -4447},  {-589, -4365},  {-475, -4273},  {-408, -4194}, {-354, -4136}, {-309, -4104},
    {-232, -4024},  {-143, -3971},  {-93, -3948},   {-46, -3933},  {-21, -3930},  {50, -3930},
    {94, -3933},    {142, -3944},   {188, -3941},   {244, -3917},  {284, -3895},  {319, -3889},
    {355, -3885},   {394, -3895},   {449, -3914},   {493, -3926},  {527, -3940},  {574, -3924},
    {621, -3885},   {665, -3867},   {704, -3836},   {731, -3794},  {758, -3781},  {801, -3789},
    {828, -3772},   {858, -3747},   {893, -3735}};
constexpr CurvePoint MainHalfWidth[] = {
    {-1224, 0}, {-1196, 13}, {-1160, 18}, {-1093, 9}, {-961, 11}, {-906, 8},  {-843, 14}, {-801, 8},
    {-731, 15}, {-693, 11},  {-611, 15},  {-544, 21}, {-457, 12}, {-378, 17}, {-313, 21}, {-246, 14},
    {-179, 18}, {-98, 16},   {-56, 12},   {-16, 9.2}, {25, 8.25}, {69, 11},   {113, 13},  {151, 17},
    {179, 14},  {221, 9},    {288, 14},   {317, 16},  {357, 13},  {387, 21},  {419, 24},  {443, 17},
    {478, 27},  {515, 32},   {546, 21},   {579, 29},  {617, 22},  {649, 14},  {688, 18},  {719, 31},
    {751, 26},  {797, 48},   {836, 53},   {862, 29},  {893, 0}};
constexpr CurvePoint ArmHalfWidth[] = {{-206, 0}, {-169, 7}, {-113, 13}, {-39, 18}, {47, 28},  {105, 34},
                                       {138, 26}, {206, 24}, {232, 31},  {274, 39}, {316, 29}, {349, 19},
                                       {381, 22}, {414, 33}, {445, 25},  {480, 17}, {501, 11}, {537, 0}};
constexpr CurvePoint ArmOffset[] = {{-221, 0},  {-144, 10}, {-95, 26},  {-43, 63}, {14, 97},  {77, 119},
                                    {139, 133}, {181, 136}, {215, 128}, {253, 96}, {278, 79}, {329, 57},
                                    {374, 54},  {409, 46},  {445, 37},  {467, 24}, {516, 8},  {559, 0}};

ChannelStation computeChannelStation(double g) {
    ChannelStation station{};
    station.g = g;
    station.level = interpMonotone(g, WaterLevel);
    station.centreZ = interpMonotone(g, CentreLine);
    const double wobble = sinExact(0.077 * g + 0.3) + 0.58 * sinExact(0.173 * g);
    // The wobble fades out at both ends of the channel and between stations -45 and 44, where the
    // table alone sets the width. The outer max stops a width from going negative.
    station.halfWidth = std::max(
        0.0, interpMonotone(g, MainHalfWidth) + 1.7 * wobble * ramp(g, -1224, 45) * ramp(g, 893, -54) *
                                                    (ramp(g, 44, 64) + ramp(g, -45, -63)));
    // This must be exactly 0 away from the arm, since channelCrossSectionDistance takes any larger
    // value as a second arm; hence the fades at -201 and 537.
    station.armHalfWidth =
        std::max(0.0, interpMonotone(g, ArmHalfWidth) + (2.3 * sinExact(0.04 * g + 1) - 0.81 * wobble) *
                                                            ramp(g, -201, 70) * ramp(g, 537, -112));
    station.armCentreZ = station.centreZ + interpMonotone(g, ArmOffset);
    return station;
}

}  // namespace

ChannelStation channelStationAt(double g) { return remembered<computeChannelStation>(g); }

ChannelFrame channelStationFrameAt(double g) {
    ChannelFrame frame{channelStationAt(g), {}, 0, 0, 0, 0};
    const auto slope = [&](std::span<const CurvePoint> table, double reach) {
        return (interpMonotone(g + reach, table) - interpMonotone(g - reach, table)) / (2 * reach);
    };
    // The surface falls along g, which grows equally with x and z.
    const double fall = -slope(WaterLevel, 1);
    frame.normal = normalize3({fall, 1, fall});

    // A metre of g moves a line by (1 - slope, slope) in plan.
    const auto heading = [](double slope) {
        // A slope of 0 gives 0.25, 0.5 gives 0.5 and 1 gives 0.75. Finite slopes keep the angle
        // between -45 and 135 degrees, so the clamp only catches rounding.
        return std::clamp(atan2Exact(slope, 1 - slope) / Pi + 0.25, 0.0, 1.0);
    };
    const double mainSlope = slope(CentreLine, 4), armSlope = mainSlope + slope(ArmOffset, 4);
    frame.mainHeading = heading(mainSlope);
    frame.armHeading = heading(armSlope);
    // Turns an offset in z at a fixed station into metres square to the main arm: 1 for a slope of
    // 0, about 1.41 for 0.5. The root is never below 0.7, so it cannot divide by zero.
    frame.lateralScale = 1 / std::sqrt((1 - mainSlope) * (1 - mainSlope) + mainSlope * mainSlope);
    frame.midZ = frame.centreZ + interpMonotone(g, ArmOffset) / 2;
    return frame;
}

double channelWaterLevel(double g) {
    // Stations through the lattice's diagonals: the water is straight along each lattice triangle.
    const double cells = (g - ChannelOffset) / LatticePitch, cell = std::floor(cells);
    // At g = 0, cells is -2481.75, so floor picks -2482, the station is -0.667 and the level lies
    // a quarter of the way to station 2. Truncation would pick the wrong cell, as g -
    // ChannelOffset is negative all along the channel.
    const double station = ChannelOffset + cell * LatticePitch;
    const double level = interpMonotone(station, WaterLevel);
    return level + (cells - cell) * (interpMonotone(station + LatticePitch, WaterLevel) - level);
}

double channelCrossSectionDistance(const ChannelStation& station, double z) {
    const double g = station.g, offset = z - station.centreZ;
    double distance = std::abs(offset) - station.halfWidth;
    if (station.armHalfWidth > 0) {
        const double arm = std::abs(z - station.armCentreZ) - station.armHalfWidth;
        // A smooth minimum, written as a negated maximum, joins the two arms into one body of
        // water.
        const double both = -smax(-distance, -arm, 4.5);
        const double hull = std::max(
            z - std::max(station.armCentreZ + station.armHalfWidth, station.centreZ + station.halfWidth),
            std::min(station.armCentreZ - station.armHalfWidth, station.centreZ - station.halfWidth) - z);
        // Where the arms overlap there is one open band, without an island between them.
        const double overlap =
            (station.centreZ + station.halfWidth - station.armCentreZ + station.armHalfWidth - 0.1) / 18.9;
        distance = both + smoothstep01(overlap) * (hull - both);
    }
    // Positive values mean land, so a maximum cuts the island out of the water. At stations -18
    // and 188 the island's value is below -9 whatever z is, so the range check does not slice
    // through land.
    if (-18 < g && g < 188) {  // an island in the second arm
        const double along = (g - 83) / 63;
        // The island's middle is shifted from the arm's centre towards the main arm, by about
        // 0.468 of the half width. The floor of 0.86 keeps the divisor above zero.
        const double across =
            (1.23 * sinExact(0.067 * g + 0.35) + 0.468 * station.armHalfWidth + (z - station.armCentreZ)) /
            std::max((0.116 * sinExact(0.127 * g) + 1) * std::min(7.14, 0.253 * station.armHalfWidth), 0.86);
        const double island = 0.481 * sinExact(0.113 * g) + 6.12 * (1 - along * along - across * across);
        distance = smax(distance, island, 1.56);
    }
    if (660 < g && g < 878) {  // an island near the end
        const double along = (g - 813) / 46;
        const double across = (offset - 26.7 - 2.3 * along) / 10.1;
        distance =
            std::max(0.937 * sinExact(0.181 * g) + 9.2 * (1 - along * along - across * across), distance);
    }
    return std::max({g - ChannelEnd, ChannelStart - g, distance});
}

bool channelBandWaterLevel(Vec3 point, double& level) {
    if (!insideChannelBox(point.x, point.z)) return false;
    const double g = channelCoordinate(point.x, point.z);
    // A cheap early exit: the cross-section distance also counts metres past the ends, so the
    // limit of 3.5 is what decides there.
    if (g < ChannelStart - 4 || g > ChannelEnd + 4) return false;
    if (channelCrossSectionDistance(channelStationAt(g), point.z) > 3.5) return false;
    level = channelWaterLevel(g);
    return true;
}

bool tileOnDescendingChannel(std::int64_t tileX, std::int64_t tileZ) {
    constexpr int firstX = -13, firstZ = -20;
    using Flags = std::array<std::array<bool, 7>, 6>;  // by column of tiles
    // Filled once, on the first call; the 6 by 7 tiles cover the ground of insideChannelBox.
    static const Flags flags = [] {
        Flags touched{};
        // Goes 18 stations past each end, so that tiles close to the water are marked too.
        for (int g = -1242; g <= 911; ++g) {
            const ChannelStation station = channelStationAt(g);
            const double last =
                std::max(station.armCentreZ + station.armHalfWidth, station.centreZ + station.halfWidth) + 24;
            for (double z = station.centreZ - station.halfWidth - 23; z <= last; z += 2) {
                const std::int64_t column = tileIndexAt(channelX(g, z)) - firstX,
                                   row = tileIndexAt(z) - firstZ;
                if (0 <= column && column < 6 && 0 <= row && row < 7) touched[column][row] = true;
            }
        }
        return touched;
    }();
    const std::int64_t column = tileX - firstX, row = tileZ - firstZ;
    return 0 <= column && column < 6 && 0 <= row && row < 7 && flags[column][row];
}
