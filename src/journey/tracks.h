// Smooth ways through timed points: boats and birds follow them without ever passing beyond a point.
#pragma once

#include <span>

#include "foundation/vector.h"

struct TrackKey {
    double time;  // seconds along the track, strictly rising
    Vec3 position;
};

Vec3 trackPoint(std::span<const TrackKey> track, double time);  // its ends hold before and after
