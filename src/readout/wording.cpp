/*
 * Builds the short strings the readout shows from numbers, world offsets and journey state. For a
 * target, the offset from the hall, the walker or a stair foot goes through bearingDistanceText,
 * which joins distanceText and relativeDirectionWords. The functions that guide the walker first
 * ask the layout helpers whether the ground leads to the target, and otherwise name a ramp or
 * steps to take first. Nothing here changes the journey or keeps state between calls.
 */
#include "readout/wording.h"

#include <algorithm>
#include <cassert>
#include <cctype>
#include <cmath>
#include <cstdio>

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "journey/boats.h"
#include "journey/lamp.h"
#include "vimana/hall.h"
#include "world/layout/sites.h"

namespace {

// Drops the sign and rounds to the nearest degree, so callers read the side from the angle itself:
// -3.6 degrees gives 4.
int wholeDegrees(double radians) { return static_cast<int>(std::abs(radians) * 180 / Pi + 0.5); }

}  // namespace

std::string fixedText(double value, int decimals) {
    char text[64];
    std::snprintf(text, sizeof text, "%.*f", decimals, value);
    return text;
}

std::string distanceText(double metres) {
    // The limit is 99.5 because from there the nearest metre would be 100. Steps of five metres
    // follow: 118 becomes 120.5 / 5, cut to 24, so "120 m".
    if (metres < 99.5) return std::to_string(static_cast<int>(metres + 0.5)) + " m";
    if (metres < 1000) return std::to_string(static_cast<int>((metres + 2.5) / 5) * 5) + " m";
    // Counts tenths of a kilometre and sets the point before the last digit: 1234 m gives 12, then
    // "1.2 km". From 1000 m up there are at least two digits, so one stands before the point.
    std::string tenths = std::to_string(std::llrint(std::min(metres, 1e9) / 100));
    return tenths.insert(tenths.size() - 1, ".") + " km";
}

std::string heightText(double metres) {
    std::string text = std::to_string(std::lround(metres)) + " m";
    // Five characters from the end lies before the last three digits and " m": "14000 m" becomes
    // "14,000 m".
    if (metres >= 1000) text.insert(text.size() - 5, ",");
    return text;
}

std::string relativeDirectionWords(Vec3 offset, double heading, bool coarse) {
    // Heading 0 looks along +z and positive turns go right, towards +x. The remainder wraps the
    // turn into half a circle either way, so 350 degrees reads as 10 to the left.
    const double turn = std::remainder(atan2Exact(offset.x, offset.z) - heading, 2 * Pi);
    const int degrees = wholeDegrees(turn);
    if (degrees < (coarse ? 13 : 4)) return "ahead";
    if (degrees >= 168) return "behind";
    const std::string side = turn > 0 ? "right" : "left";
    if (coarse) return degrees <= 110 ? side : "back " + side;
    return side + " " + std::to_string(degrees) + " deg";
}

std::string bearingDistanceText(Vec3 offset, double heading, bool coarse) {
    const double distance = horizontalLength(offset);
    // So close to the target the direction is left out; nearTargetCue changes to "Centred" at the
    // same distance.
    if (distance < 1.7) return distanceText(distance);
    return distanceText(distance) + " " + relativeDirectionWords(offset, heading, coarse);
}

std::string turnText(double angle) {
    const int degrees = wholeDegrees(angle);
    if (degrees < 2) return "straight in";
    return std::to_string(degrees) + (angle > 0 ? " deg right" : " deg left");
}

std::string secondsText(int seconds) { return std::to_string(seconds) + " s"; }
std::string percentText(int percent) { return std::to_string(percent) + "%"; }
std::string sizeText(int a, int b) { return std::to_string(a) + " x " + std::to_string(b); }

std::string hullText(const JourneyState& journey) { return "Hull " + percentText(journey.hull); }

std::string windText(const BellState& bells) {
    return "Wind  " + std::to_string(static_cast<int>(bells.wind * 100 + 0.5)) + "%";
}

std::string wholeText(double value) { return std::to_string(std::llround(value)); }
// Rounding up keeps a countdown at "1" until the time has fully run out: 0.2 gives 1.
std::string wholeAbove(double value) { return std::to_string(static_cast<int>(std::ceil(value))); }

std::string mooringPlaceName(int place) {
    // The place is an index into SiteAnchorTable, so a negative "no place" must be sorted out by
    // the caller. Reed Bend gets its name here and not from the table.
    assert(RainHouse <= place && place <= ReedBend);
    return place == ReedBend ? "Reed Bend" : SiteAnchorTable[place].name;
}

std::string helmTargetText(const JourneyState& journey, Vec3 target) {
    return bearingDistanceText(target - journey.shipPos, journey.heading, false);
}

std::string walkerTargetText(const JourneyState& journey, Vec3 target) {
    return bearingDistanceText(target - journey.playerPos, journey.yaw, true);
}

std::string fromSternFootText(const JourneyState& journey, Vec3 target) {
    // Somebody coming down the stern stair faces aft, hence the half turn added to the heading.
    return bearingDistanceText(target - sternStairFoot(journey), journey.heading + Pi, true);
}

std::string nearTargetCue(Vec3 offset, double heading) {
    if (horizontalLength(offset) < 1.7) return "Centred";
    // Splits the offset into a part along the heading and a part to its right. At heading 0 these
    // are z and x, so x = 3, z = 12 gives "W  12 m    X  3 m".
    const double s = sinExact(heading), c = cosExact(heading);
    const double ahead = s * offset.x + c * offset.z, aside = c * offset.x - s * offset.z;
    std::string cue;
    if (std::abs(ahead) > 0.85) cue = (ahead > 0 ? "W  " : "S  ") + distanceText(std::abs(ahead));
    if (std::abs(aside) > 0.85)
        cue += (cue.empty() ? "" : "    ") + ((aside > 0 ? "X  " : "Z  ") + distanceText(std::abs(aside)));
    return cue;
}

std::string siteApproachHint(const JourneyState& journey, int place) {
    // The cosine is not negative while the hall lies within 90 degrees of the advised heading, and
    // it needs no wrapping of the difference.
    const bool asAdvised = cosExact(journey.heading - mooringPlaceHeading(place)) >= 0;
    if (place == RainHouse)
        return asAdvised ? "Walk down the stern stair. The shaded hall is straight ahead."
                         : "Follow the stern stair, then circle the hall to the amber bell beyond the bow.";
    if (place == WindSteps)
        return asAdvised ? "The port door below deck opens onto the gallery ramp."
                         : "The starboard door below deck faces the gallery. Follow the jade lamps.";
    return "Follow the covered crossing to the far bank.";
}

std::string courierCountdownText(int place, double watch) {
    return mooringPlaceName(place) + " courier leaves in " + wholeAbove(courierScheduleWindow(place, watch)) +
           " s";
}

Vec3 sternStairFoot(const JourneyState& journey) {
    return hallToWorld(journey, vimanaPoseFrame(journey), {0, journey.support.sternFoot, SternStairFoot});
}

Vec3 sideStairFoot(const JourneyState& journey, const VimanaSupport& support, int side) {
    const double height = side < 0 ? support.portFoot : support.starboardFoot;
    // The side, -1 or 1, mirrors the foot across the hall's centre line, and its sign also picks
    // the support height.
    return hallToWorld(journey, vimanaPoseFrame(journey), {side * SideStairFoot, height, DoorZ});
}

std::string wayUpText(const JourneyState& journey, const WayUp& way) {
    std::string name = way.name;
    name[0] = static_cast<char>(std::toupper(name[0]));
    return name + "    " + walkerTargetText(journey, way.foot);
}

std::string walkerWayText(const JourneyState& journey, Vec3 target) {
    const Vec3 feet = journey.playerPos;
    const int place = mooringPlaceWithin(feet, 122);
    // Only a site with raised floors needs a detour, so the place is checked before it is used to
    // look up a way down. Without a named way the text falls through to the target itself.
    if (place >= 0 && place != ReedBend && !groundLeadsTo(feet, target))
        if (const WayUp way = shortestWayDown(place, feet, target); way.name)
            return std::string("over the ") + way.name + "   " + walkerTargetText(journey, way.foot);
    return walkerTargetText(journey, target);
}

std::string wayToBellText(const JourneyState& journey, int place, const char* name) {
    const SiteAnchor& site = SiteAnchorTable[place];
    const Vec3 feet = journey.playerPos, bell = site.position + site.bellOffset;
    // Somebody already on a ramp or steps is sent to its top first; otherwise the ground test
    // below could turn them back halfway.
    if (const WayUp way = wayBeingClimbed(place, feet); way.floor)
        return way.floor + ("    " + walkerTargetText(journey, way.top));
    // The inner brackets build a std::string first, since two plain character pointers cannot be
    // added.
    if (groundLeadsTo(feet, bell)) return name + ("    " + walkerTargetText(journey, bell));
    return wayUpText(journey, nearestWayUp(place, feet));
}

bool beforeLookoutStair(Vec3 local) {
    return std::abs(local.x - LookoutStairX) <= 1.1 && local.z >= InnerStairsZ;
}
bool beforeLowerStair(Vec3 local) {
    return std::abs(local.x - LowerStairX) <= 1.1 && local.z >= InnerStairsZ;
}

bool passWindPending(const BellState& bells) { return bells.bells == 1 && !bells.rested; }

bool wickPending(const JourneyState& journey) {
    return journey.ferry.mission == Errand::done && journey.lamp == LampStage::atPost;
}

// A note on show goes first: the errand's message counts only once noteSeconds has run out.
bool familyTalks(const JourneyState& journey) {
    return journey.ferry.message != ErrandMessage::none && journey.ferry.messageSeconds > 0 &&
           journey.noteSeconds <= 0;
}
