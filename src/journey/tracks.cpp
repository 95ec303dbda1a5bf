#include "journey/tracks.h"

#include <cassert>

#include "foundation/shaping.h"

namespace {

// Flat where the way turns back, otherwise the harmonic mean of both slopes.
double keySlope(double before, double after) {
    return before * after <= 0 ? 0 : 2 * before * after / (before + after);
}

Vec3 tangentAt(std::span<const TrackKey> track, std::size_t key) {
    if (key == 0 || key + 1 == track.size()) return {};
    const TrackKey &previous = track[key - 1], &here = track[key], &next = track[key + 1];
    const auto slope = [&](double Vec3::*axis) {
        return keySlope((here.position.*axis - previous.position.*axis) / (here.time - previous.time),
                        (next.position.*axis - here.position.*axis) / (next.time - here.time));
    };
    return {slope(&Vec3::x), slope(&Vec3::y), slope(&Vec3::z)};
}

}  // namespace

Vec3 trackPoint(std::span<const TrackKey> track, double time) {
    assert(!track.empty());
    if (time <= track.front().time) return track.front().position;
    std::size_t i = 1;
    while (i < track.size() && time >= track[i].time) ++i;
    if (i == track.size()) return track.back().position;

    const TrackKey &from = track[i - 1], &to = track[i];
    const double h = to.time - from.time, u = (time - from.time) / h;
    return from.position + smoothstep01(u) * (to.position - from.position) +
           h * u * (1 - u) * ((1 - u) * tangentAt(track, i - 1) - u * tangentAt(track, i));
}
