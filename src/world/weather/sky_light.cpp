/*
 * Finds the direction of the key light. The phase of the weather selects two neighbouring keys of
 * a table, and the light is mixed between them, smoothly or in steps. A study whose kind is listed
 * in a second table overrides what the frame's sky holds.
 */
#include "world/weather/sky_light.h"

#include <cmath>
#include <cstddef>
#include <iterator>

#include "foundation/shaping.h"

namespace {

// The times must ascend, since the search stops at the first key later than the phase. The first
// and last keys share one direction, so the light doesn't jump when the cycle starts over.
struct LightKey {
    double time;
    Vec3 direction;  // not of unit length
};

// clang-format off
constexpr LightKey LightKeys[] = {
    {  0, NoonLight},
    { 51, {-0.247, 0.639,  0.732}},
    {108, {-0.592, 0.534,  0.604}},
    {152, {-0.858, 0.332,  0.391}},
    {191, {-0.984, 0.103,  0.152}},  // the sun sets, the moon takes over
    {204, {-0.956, 0.205, -0.194}},
    {239, {-0.556, 0.481, -0.678}},
    {341, {-0.167, 0.736, -0.667}},
    {438, { 0.457, 0.519, -0.723}},
    {473, { 0.912, 0.257, -0.318}},
    {496, { 0.968, 0.129,  0.214}},  // dawn
    {561, { 0.823, 0.342,  0.478}},
    {630, { 0.553, 0.517,  0.651}},
    {WeatherCycle, NoonLight},
};

struct StudyLight {
    int kind;
    Vec3 direction;
    // Those marked have a length of about 1.0008 and are handed out unchanged.
    bool asWritten;  // these two are not normalised
};
constexpr StudyLight StudyLights[] = {
    {GreyForm,  {-0.683, 0.572,  0.456}, true},
    {7,         { 0.106, 0.652, -0.75},  false},
    {EastForm,  { 0.683, 0.572, -0.456}, true},
    {9,         {-0.602, 0.393,  0.696}, false},
    {HallAlone, { 0.173, 0.502, -0.847}, false},
    {11,        {-0.862, 0.477, -0.177}, false},
    {12,        {-0.24,  0.413,  0.877}, false},
    {13,        {-0.54,  0.322,  0.779}, false},
    {14,        {-0.087, 0.586,  0.805}, false},
    {15,        {-0.596, 0.542,  0.594}, false},
    {16,        { 0.029, 0.589,  0.807}, false},
    {17,        NoonLight,               false},
    {18,        {-0.251, 0.647,  0.713}, false},
    {19,        {-0.377, 0.576,  0.724}, false},
};
// clang-format on

}  // namespace

Vec3 sunDirectionAt(const WeatherSample& weather, bool stepped) {
    for (std::size_t b = 1; b < std::size(LightKeys); ++b) {
        const LightKey &from = LightKeys[b - 1], &to = LightKeys[b];
        if (to.time <= weather.phase) continue;
        // Share of the way from one key to the next.
        double w = ramp(weather.phase, from.time, to.time - from.time);
        // Rounds to thirds: between the keys at 0 and 51 s the light jumps at 8.5, 25.5 and 42.5
        // s, and so reaches each key ahead of its time.
        if (stepped) w = std::round(3 * w) / 3;
        // A mix of two directions is shorter than they are, so its length is restored last.
        return normalize3((1 - w) * from.direction + w * to.direction);
    }
    // Reached only if the phase is not below WeatherCycle.
    return normalize3(LightKeys[0].direction);
}

Vec3 keyLightDirection(const SkyLight& sky, bool smooth) {
    for (const StudyLight& light : StudyLights)
        if (light.kind == sky.studyKind)
            return light.asWritten ? light.direction : normalize3(light.direction);
    // Kinds without an entry, such as AsInPlay and BlackForm, keep the light of the sky.
    return smooth ? sky.smoothSkyLight : sky.steppedSkyLight;
}
