// The descending channel below Fold Camp (default world). Stations are lines of constant x + z.
#pragma once

#include <cstdint>

#include "foundation/vector.h"

inline constexpr double ChannelStart = -1224, ChannelEnd = 893;  // stations with water

constexpr bool insideChannelBox(double x, double z) {
    return -3222 < x && x < -1836 && -5032 < z && z < -3401;
}
inline constexpr double ChannelOffset = 6618;  // from x + z to the station
constexpr double channelCoordinate(double x, double z) { return x + z + ChannelOffset; }
constexpr double channelX(double station, double z) { return station - ChannelOffset - z; }

struct ChannelStation {
    double g, level;                  // station; water height
    double centreZ, halfWidth;        // the main arm, measured in z along the station
    double armHalfWidth, armCentreZ;  // the second arm; half width 0 where there is none
};

struct ChannelFrame : ChannelStation {
    Vec3 normal;  // of the water surface
    double midZ, lateralScale;
    double mainHeading, armHeading;  // directions in plan, 0..1
};

ChannelStation channelStationAt(double g);
ChannelFrame channelStationFrameAt(double g);
double channelWaterLevel(double g);
double channelCrossSectionDistance(const ChannelStation& station, double z);  // negative in water
bool channelBandWaterLevel(Vec3 point, double& level);

bool tileOnDescendingChannel(std::int64_t tileX, std::int64_t tileZ);  // or close to it
