// The world beyond the home valley: square cells, each with a seeded identity and kind.
#pragma once

#include <cstdint>

#include "foundation/vector.h"

inline constexpr double RegionSize = 6656;              // metres
inline constexpr double HomeHalfSize = RegionSize / 2;  // the home valley's cell lies around the origin
std::int64_t regionIndexAt(double metres);

enum RegionKind : std::uint8_t { Opening, Wild, Meadow, Pass, Steps, High, Low };

struct RegionRecord {
    std::int64_t cellX, cellZ;
    std::uint64_t id;
    RegionKind kind = Opening;
    Vec3 centre;                             // jittered; y 0
    Vec3 axisAlong, axisAcross;              // the cell's frame
    Vec3 floor;                              // the landing floor; y is its level
    Vec3 inboundAlong, inboundAcross;        // the frame of the approach
    double frameAngle = 0;                   // radians, 0..2 pi
    double acrossScale = 1, alongScale = 1;  // divide distances in the landforms
    double heightScale = 1;                  // multiplies heights
    double skew = 0;                         // shears the across coordinate by the along coordinate
    double side = 1;                         // +1 or -1: where asymmetric features lie
    double radius = 0;                       // reach of the shaping around `centre`
    double reach = 0;                        // High and Low: the profile point's distance along the axis
    double rise = 0;                         // High and Low: metres added
    double inbound = 0;                      // approach heading
};

RegionRecord computeRegionRecord(std::int64_t cellX, std::int64_t cellZ);

// The cell nearest to (x, z), from a small cache of this thread. Copy the record to keep it.
const RegionRecord& regionRecordAt(double x, double z);

// The middle of a High or Low massif.
Vec3 profilePoint(const RegionRecord& region);

// The cell, up to six away, whose floor lies nearest to the origin: side -1 west, +1 east, 0 anywhere;
// Opening stands for any with a floor. The default record where there is none.
RegionRecord nearestRegionOfKind(int side, RegionKind kind);
bool pointInRegionFeature(Vec3 point);  // decorations keep out of it
const char* regionKindName(RegionKind kind);
