/*
 * Models a stream by station s, which is -z, as an upper reach that ends in a fall over a cliff
 * and a lower reach that begins beneath it. Tables and a little waviness give the exact section at
 * a station; fallStreamSpanAt straightens these sections between regular stations, as the water is
 * drawn. A level query takes such a section for each reach that covers the station and accepts the
 * point if it lies within the half width plus a margin.
 */
#include "world/layout/fall_stream.h"

#include <algorithm>

#include "foundation/curve.h"
#include "foundation/maths.h"
#include "foundation/shaping.h"

namespace {

// Authored along the station s, in metres.
constexpr CurvePoint UpperCentre[] = {{-176, -3472}, {-121, -3458}, {-76, -3470}, {-12, -3433}, {36, -3417},
                                      {91, -3424},   {139, -3407},  {171, -3403}, {203, -3412}, {244, -3408},
                                      {283, -3380},  {313, -3371},  {352, -3384}, {384, -3384}};
// clang-format off
constexpr CurvePoint UpperLevel[] = {{-176, 1101}, {-137, 1101}, {-94, 1088}, {-48, 1047}, {-1, 1036},
                                     {36, 1031},   {69, 995},    {96, 972},   {138, 949},  {157, 908},
                                     {193, 876},   {228, 860},   {246, 829},  {274, 799},  {304, 783},
                                     {329, 762},   {358, 754},   {FallStreamLip, StreamLipLevel}};
// clang-format on
constexpr CurvePoint UpperHalfWidth[] = {{-176, 0}, {-145, 22}, {-109, 19},  {-62, 11},   {-24, 16},
                                         {41, 11},  {89, 13},   {158, 8.7},  {199, 11},   {224, 15},
                                         {258, 12}, {292, 9.6}, {340, 14.1}, {357, 17.3}, {384, 15.5}};

constexpr CurvePoint LowerCentre[] = {
    {396, -3381},  {420, -3381},  {464, -3384},  {518, -3361},  {557, -3354},  {621, -3368},
    {665, -3343},  {718, -3294},  {747, -3285},  {807, -3302},  {861, -3283},  {898, -3241},
    {931, -3218},  {964, -3223},  {1036, -3229}, {1088, -3207}, {1149, -3153}, {1187, -3148},
    {1244, -3181}, {1293, -3161}, {1356, -3137}, {1408, -3108}};
// clang-format off
constexpr CurvePoint LowerLevel[] = {{396, StreamPoolLevel}, {496, StreamPoolLevel},
                                     {558, 479},  {591, 475},  {628, 452},
                                     {703, 436},  {749, 416},  {776, 392},  {809, 387},  {886, 337},
                                     {931, 322},  {974, 296},  {1014, 288}, {1062, 266}, {1115, 245},
                                     {1155, 237}, {1204, 236}, {1273, 224}, {1318, 221}, {1408, 221}};
// clang-format on
constexpr CurvePoint LowerHalfWidth[] = {
    {396, 0},   {404, 18},  {420, 37},  {442, 51},  {468, 56},  {495, 34},  {539, 15},  {571, 13},
    {598, 20},  {627, 15},  {658, 23},  {709, 17},  {755, 12},  {779, 14},  {811, 21},  {849, 14},
    {874, 14},  {932, 16},  {948, 12},  {1015, 16}, {1102, 19}, {1127, 22}, {1164, 14}, {1202, 13},
    {1257, 16}, {1303, 26}, {1337, 42}, {1363, 36}, {1392, 22}, {1408, 0}};

// The drawn water's margin is compared with a little room, so that its own vertices count as water.
constexpr double MarginRoom = 0.00013;

}  // namespace

StreamSection fallStreamUpperAt(double s) {
    StreamSection section{s, 0, 0, 0, false};
    if (s >= FallStreamLip) {  // the water's throw over the cliff
        // Runs from 0 at the lip to 1 at station 420, the end of the upper reach. At 0 the centre,
        // level and half width equal the last entries of the tables, so the water does not jump at
        // the lip.
        const double a = std::clamp((s - FallStreamLip) / 36, 0.0, 1.0);
        section.centreX = 3 * a * a - 3384;
        // The drop grows with the square of the way out: at station 402, halfway, the water has
        // lost a quarter of StreamFall.
        section.level = StreamLipLevel - StreamFall * a * a;
        // Narrows from 15.5 to about 10.6 at a = 0.66, then widens again to about 12.0 at the
        // foot.
        section.halfWidth = 15.5 * (1 - 0.319 * smoothstep01(a / 0.66) + 0.093 * ramp(a, 0.66, 0.34));
        return section;
    }
    section.centreX = interpMonotone(s, UpperCentre);
    section.level = interpMonotone(s, UpperLevel);
    // The waviness fades out at the lip, where the half width must meet the fixed 15.5 of the
    // throw.
    section.halfWidth =
        interpMonotone(s, UpperHalfWidth) + (0.57 * sinExact(0.197 * s) + sinExact(0.073 * s)) * 0.977 *
                                                ramp(s, -176, 26) * ramp(s, FallStreamLip, -25);
    return section;
}

StreamSection fallStreamLowerAt(double s) {
    const double wobble = 2.2 * sinExact(0.071 * s + 0.1) + 0.726 * sinExact(0.179 * s + 1.2);
    // The fades leave the half width at the table's 0 at both ends, so the reach closes there.
    return {s, interpMonotone(s, LowerCentre), interpMonotone(s, LowerLevel),
            interpMonotone(s, LowerHalfWidth) + wobble * ramp(s, 409, 42) * ramp(s, 1408, -33), true};
}

StreamSection fallStreamSpanAt(double s, bool isLowerReach) {
    // The finer step follows the steep curve of the fall. Station 376 is a multiple of both steps,
    // so the two spacings meet without a gap. For s = 385.3 in the upper reach, k is 770 and t is
    // 0.6, between stations 385 and 385.5.
    const double step = !isLowerReach && s >= 376 ? 0.5 : 2;
    const double k = std::floor(s / step), t = s / step - k;
    const StreamSection a = fallStreamAt(k * step, isLowerReach),
                        b = fallStreamAt((k + 1) * step, isLowerReach);
    return {s, blend(a.centreX, b.centreX, t), blend(a.level, b.level, t), blend(a.halfWidth, b.halfWidth, t),
            isLowerReach};
}

double fallStreamMargin(const StreamSection& section) {
    if (section.isLowerReach || section.s <= 380) return 8;
    // Narrows to nothing at the lip, straight between stations of half a metre.
    const double station = std::floor(2 * section.s) / 2;
    // Past the lip both ramps are 0, so the falling water gets no margin. The half-metre stations
    // are those that fallStreamSpanAt uses here.
    const double m0 = ramp(FallStreamLip, station, 4);
    const double m1 = ramp(FallStreamLip, station + 0.5, 4);
    return 8 * (m0 + (m1 - m0) * (section.s - station) * 2);
}

double streamReachDistance(const StreamSection& section, double x) {
    const StreamReach& reach = streamReach(section.isLowerReach);
    // The largest of the three is the limit that is passed furthest or, inside, the nearest one.
    return std::max(
        {section.s - reach.end, reach.start - section.s, std::abs(x - section.centreX) - section.halfWidth});
}

bool inDrawnWater(const StreamSection& section, double x) {
    return streamReachDistance(section, x) <= fallStreamMargin(section) + MarginRoom;
}

bool fallStreamWaterLevel(Vec3 point, double& level) {
    if (!insideFallStreamBox(point.x, point.z)) return false;
    const double s = -point.z;
    // The reaches overlap from station 396 to 420. The upper one is tried first, so under the fall
    // its level wins where both hold the point. level stays untouched when neither does.
    for (const bool isLowerReach : {false, true}) {
        const StreamReach& reach = streamReach(isLowerReach);
        if (s < reach.start || s > reach.end) continue;
        const StreamSection section = fallStreamSpanAt(s, isLowerReach);
        if (!inDrawnWater(section, point.x)) continue;
        level = section.level;
        return true;
    }
    return false;
}
