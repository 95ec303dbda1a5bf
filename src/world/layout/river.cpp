/*
 * Describes the river as one cross-section for each x, cut along z. riverCourseAt reads the base
 * shape from four tables, then lets a helper change it in three stretches that do not overlap. The
 * other functions measure a z against such a section, either handed in or made on the spot. To
 * test many z at one x, make the section once and pass it on.
 */
#include "world/layout/river.h"

#include "foundation/curve.h"
#include "foundation/maths.h"
#include "foundation/noise.h"
#include "foundation/shaping.h"

namespace {

// Authored along x, in metres. The centre line's point at 1810 belongs to the lookout on the road.
// clang-format off
constexpr CurvePoint WaterLevel[] = {
    {32, 1070},    {185, 1010},   {356, 939},    {475, 852},    {620, 739},  {740, 704},    {863, 662},
    {1008, 646},   {FallsLip, RiverLipLevel}, {FallsFoot, RiverPoolLevel}, {1170, RiverPoolLevel},
    {1330, 336},   {1496, 300},   {1558, 279},
    {1608, 257},   {1650, 247.8}, {1708, 244.4}, {1774, 242.9}, {1810, 242}, {1833, 235.3}, {1856, 225.4},
    {1890, 218.1}, {1927, 211},   {2050, 171},   {2210, 135},   {2300, 122}, {2350, 120.6}, {2400, 120},
    {2470, 118.8}, {2690, 106},   {2840, 96},    {3160, 76},    {3328, 72}};
// clang-format on
constexpr CurvePoint CentreLine[] = {{32, -1584},   {174, -1507},  {297, -1552},  {455, -1410},
                                     {648, -1442},  {790, -1392},  {853, -1382},  {1008, -1366},
                                     {1112, -1366}, {1224, -1366}, {1360, -1414}, {1554, -1320},
                                     {1620, -1246}, {1712, -1121}, {1744, -1134}, {1810, -1198.0270485736805},
                                     {1960, -1283}, {2088, -1380}, {2210, -1364}, {2320, -1412.4},
                                     {2400, -1442}, {2490, -1476}, {2660, -1634}, {2850, -1570},
                                     {3088, -1780}, {3328, -1704}};
// Below zero there is no island, yet the value still counts: it limits how far below zero
// riverEdgeDistance goes in midstream.
constexpr CurvePoint IslandHalfWidth[] = {{32, -20},  {827, -20}, {853, 0},    {927, 26},   {1008, 52},
                                          {1072, 54}, {1112, 48}, {1125, -10}, {1178, -24}, {3328, -24}};
constexpr CurvePoint WaterHalfWidth[] = {
    {8, 3},     {32, 12},   {187, 14},  {351, 19},   {516, 18},  {648, 14},  {771, 19},  {844, 29},
    {927, 58},  {1008, 83}, {1072, 86}, {1112, 94},  {1183, 88}, {1337, 36}, {1550, 24}, {1621, 22},
    {1689, 35}, {1731, 48}, {1772, 36}, {1810, 29},  {1857, 30}, {2080, 20}, {2240, 25}, {2400, 19},
    {2510, 25}, {2790, 32}, {3100, 32}, {3328, 100}, {3390, 78}, {3440, 5}};

// Rise of a table around x, a metre along the river.
double slopeAt(std::span<const CurvePoint> table, double x, double reach) {
    return (interpMonotone(x + reach, table) - interpMonotone(x - reach, table)) / (2 * reach);
}

// The upper reach meanders, widens into two pools and banks in its bends.
void wanderUpperReach(RiverSection& section, double x) {
    // The ramps start from 0 at the two ends of the stretch in which riverCourseAt calls this, so
    // the river shows no step there. Change both places together.
    const double weight = ramp(x, 33, 65) * ramp(x, 826, -78);
    const double r = 0.56 * sampleValueNoise2D(x, 51, 16, 772) + sampleValueNoise2D(x, 58, 44, 771);
    const double v = 0.53 * sampleValueNoise2D(x, 74, 19, 774) + sampleValueNoise2D(x, 86, 58, 773);
    section.centreZ += (3.8 * v - 2.21 * r) * weight;
    section.halfWidth +=
        (5.3 * gaussian((x - 429) / 37) + 8.34 * gaussian((x - 129) / 37) + 0.81 + 3.17 * r + 2.1 * v) *
        weight;
    const double bend = slopeAt(CentreLine, x, 43), fall = slopeAt(WaterLevel, x, 43);
    // The tilt of tiltMiddleBend at 0.71 of its strength; bend comes from the table and leaves out
    // the meanders added above.
    section.crossSlope = 0.71 * fall * bend / (bend * bend + 1) * ramp(x, 82, 69) * ramp(x, 771, -86);
}

void tiltMiddleBend(RiverSection& section, double x) {
    const double bend = slopeAt(CentreLine, x, 31), fall = slopeAt(WaterLevel, x, 31);
    // The section runs along z, not square to the stream. For the surface to be level square to
    // the stream, it must rise by fall * bend / (bend * bend + 1) along z: a fall of -0.1 and a
    // bend of 1 give -0.05.
    section.crossSlope = fall * bend / (bend * bend + 1) * ramp(x, 1812, 39) * ramp(x, 2257, -83);
}

// The two arms around the island are never of one width.
void shiftIslandArms(RiverSection& section, double x) {
    const double weight = ramp(x, 852, 128) * smoothstep01(section.islandHalfWidth / 19);
    // A positive shiftA narrows the arm towards +z by twice its value and widens the other as
    // much. At x = 1072 both arms are 32 m wide; a share of 0.171 gives a shift of 2.74 and arms
    // of 26.5 and 37.5 m.
    section.shiftA =
        (0.061 * sampleValueNoise2D(x, 6, 27, 292) + 0.039 * sinExact(0.047 * x - 0.72) + 0.171) *
        (section.halfWidth - section.islandHalfWidth) * weight * 0.5;
    // The bracket is 0 from 1072 to 1113, so the island does not sway along the falls.
    section.shiftB = (0.7 * sampleValueNoise2D(x, 0, 11, 293) + 1.31 * sinExact(0.057 * x)) *
                     (1 - ramp(x, 1136, -23) * ramp(x, 1046, 26)) * weight;
}

}  // namespace

RiverSection riverCourseAt(double x) {
    RiverSection section{};
    section.level = interpMonotone(x, WaterLevel);
    if (FallsLip < x && x < FallsFoot) {
        // A parabola replaces the table here, flat at the lip and ever steeper: halfway, at 1092,
        // the level is 640 - 280 * 0.25 = 570.
        const double u = (x - FallsLip) / (FallsFoot - FallsLip);
        section.level = RiverLipLevel - RiverFall * u * u;
    }
    section.centreZ = interpMonotone(x, CentreLine);
    section.islandHalfWidth = interpMonotone(x, IslandHalfWidth);
    section.halfWidth = interpMonotone(x, WaterHalfWidth);

    if (33 < x && x < 826) wanderUpperReach(section, x);
    if (1812 < x && x < 2257) tiltMiddleBend(section, x);
    if (853 < x && x < 1125) shiftIslandArms(section, x);
    return section;
}

double riverSurfaceHeight(const RiverSection& section, double z) {
    return section.level + section.crossSlope * (z - section.centreZ);
}

double riverEdgeDistance(const RiverSection& section, double z) {
    const double offset = std::abs(z - section.centreZ);
    const int side = z > section.centreZ ? 1 : -1;
    // With half widths of 54 and 86, an offset of 40 gives 14 on the island, 70 gives -16 in the
    // water and 100 gives 14 on the bank.
    return std::max(riverIslandHalfWidth(section, side) - offset, offset - riverBankHalfWidth(section, side));
}

double riverWaterMargin(double x) { return 3.5 + 4.5 * ramp(x, 3260, 84); }

double riverBankHalfWidth(const RiverSection& section, int side) {
    return section.halfWidth + side * (section.shiftB - section.shiftA);
}

double riverIslandHalfWidth(const RiverSection& section, int side) {
    return section.islandHalfWidth + side * (section.shiftA + section.shiftB);
}

double riverSideChannelCentre(const RiverSection& section, int side) {
    // Without an island the clamp puts the middle halfway between centre line and bank.
    const double island = std::max(riverIslandHalfWidth(section, side), 0.0);
    return section.centreZ + side * 0.5 * (riverBankHalfWidth(section, side) + island);
}

bool riverWaterLevel(Vec3 point, double& level) {
    if (point.x < RiverSource || point.x > RiverMouth) return false;
    const RiverSection section = riverCourseAt(point.x);
    // The inside of the island fails here too, beyond the margin; `level` is then left as it was.
    if (riverEdgeDistance(section, point.z) > riverWaterMargin(point.x)) return false;
    level = riverSurfaceHeight(section, point.z);
    return true;
}

bool inRiverReachZone(Vec3 point) {
    const auto [x, y, z] = point;
    if (x < 1500 || x > 2010) return false;
    const RiverSection section = riverCourseAt(x);
    // The plain half width will do, as shiftA and shiftB are 0 in this stretch.
    const double lowBank = section.centreZ - section.halfWidth;
    if (1628 < x && x < 2010 && z < lowBank) {
        const double reach =
            (19 * sampleValueNoise2D(x, z, 85, 88) + 243) * ramp(x, 1628, 118) * ramp(x, 2010, -91);
        if (lowBank - z < reach) return true;
    }
    const double beyondHighBank = z - section.centreZ - section.halfWidth;
    // This side begins 28 m inside the bank, so the water next to it counts as well.
    if (beyondHighBank <= -28) return false;
    return beyondHighBank <
           (24 * sampleValueNoise2D(x, z, 66, 85) + 136) * ramp(x, 1500, 199) * ramp(x, 2010, -194);
}
