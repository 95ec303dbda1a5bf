// The walk zones of the hall: where a walker inside it may stand, how high, and where one zone leads into
// the next. All points are hall-local.
#pragma once

#include <cstdint>

#include "foundation/vector.h"
#include "vimana/support.h"

// Values of JourneyState::place.
enum class WalkZone : std::uint32_t {
    outside,
    sternStair,
    deck,
    lowerStair,
    lowerRoom,
    portStair,
    starboardStair,
    lookoutStair,
    lookout
};
bool isStair(WalkZone zone);

// `smooth` gives the even slope of a stair in place of its treads.
double vimanaZoneFloorHeight(WalkZone zone, Vec3 local, const VimanaSupport& support, bool smooth);

// For `outside`: clear of the hull, its wheels and its stairs.
bool inHullWalkRegion(WalkZone zone, Vec3 local, const VimanaSupport& support);
bool insideVimanaFootprint(Vec3 local);
// From somebody who goes on along `way` (unit) and misses a stair by a pace: the sidestep to it.
Vec3 asideOfStair(WalkZone zone, Vec3 local, Vec3 way, const VimanaSupport& support);
// Abreast of the side doors and the lookout's open side, between these two (z).
inline constexpr double ActionBandStern = -4.414, ActionBandBow = -3.194;
bool inActionBand(Vec3 local);
inline constexpr double LowerRoomHalfWidth = 2.717;  // without the side doorways
// In line with the stair down to the hold, and with the one up to the lookout.
bool onLowerStairLine(Vec3 local);
bool onLookoutStairLine(Vec3 local);
// How far from the middle of the stern stair and of a side door a walker can go.
inline constexpr double GangwayHalfWidth = 0.559, DoorwayHalfWidth = 0.429;

// The step from `local` to `next` may lead into another zone. False when nobody can stand there.
bool advanceWalkZone(WalkZone& zone, Vec3 local, Vec3 next, const VimanaSupport& support);
