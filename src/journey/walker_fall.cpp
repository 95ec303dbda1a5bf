/*
 * Carries a fall from beginWalkerFall through repeated calls of stepWalkerFall, with drop set
 * while it lasts. fallValueA holds the elapsed time, fallValueB the vertical speed and
 * fallVelocity the drift. Touching steep ground can turn the fall into a slide, which writes new
 * speeds into the same fields; otherwise the landing is judged and the walker stays or goes to the
 * deck.
 */
#include <algorithm>
#include <cmath>

#include "journey/lower_room.h"
#include "journey/rules.h"
#include "journey/walker.h"
#include "journey/whereabouts.h"
#include "world/places/walkable.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"

namespace {

constexpr double Gravity = 13.1;
constexpr double LongestFall = 3.2, DeepestFall = 7.3;  // seconds, metres: worse ones need help

// On a steep slope the fall goes on as a slide.
bool keepsSliding(JourneyState& journey, double surface, double h) {
    constexpr double feeler = 0.58, steep = 1.415, fastest = 6.8;
    const double speed = horizontalLength(journey.fallVelocity);
    if (speed <= 1) return false;
    const Vec3 ahead = normalize3(journey.fallVelocity);
    // Drop per metre over the feeler's length: 0.87 m lower at 0.58 m ahead gives 1.5 and slides
    // on, 0.58 m lower gives 1 and stops.
    const double slope = (surface - topSurfaceHeightAt(journey.playerPos + feeler * ahead)) / feeler;
    if (slope <= steep || !isWalkable(journey.playerPos)) return false;

    const double faster = std::min(speed + Gravity * h * slope / (slope * slope + 1), fastest);
    journey.fallVelocity = faster * ahead;
    // Vertical speed follows the slope, so the next step stays near the surface: 4 m/s on a slope
    // of 1.5 gives -6.
    journey.fallValueB = -faster * slope;
    return true;
}

bool standsSafely(const JourneyState& journey) {
    const Vec3 feet = journey.playerPos;
    const VimanaSupport support = vimanaSupportForWalker(journey);
    if (!canBoard(support)) return false;  // nobody is locked out of their hall
    if (!isWalkable(feet) || waterSignedDistance(feet) <= 0.04) return false;
    // A fall lands on the top surface, which need not be the walkable one; a gap of 5 mm or more
    // is refused.
    if (std::abs(feet.y - walkableHeightAt(feet)) >= 0.005) return false;
    return horizontalLength(feet - journey.shipPos) > 20 ||
           inHullWalkRegion(WalkZone::outside, toVimanaLocal(journey), support);
}

}  // namespace

void beginWalkerFall(JourneyState& journey, Vec3 direction) {
    journey.drop = true;
    journey.fallStartHeight = journey.playerPos.y;
    journey.fallValueA = journey.fallValueB = 0;
    journey.fallVelocity = 2.95 * normalize3(direction);
    journey.place = WalkZone::outside;
    showNote(journey, Note::slipped, 3);
}

void stepWalkerFall(JourneyState& journey, double h) {
    journey.fallValueA += h;
    journey.fallValueB -= Gravity * h;
    const Vec3 to = journey.playerPos + h * journey.fallVelocity + journey.fallValueB * h * WorldUp;
    const double surface = topSurfaceHeightAt(to);
    const bool touched = to.y <= surface, inTime = journey.fallValueA < LongestFall;
    const bool shallow = journey.fallStartHeight - surface < DeepestFall;
    // Stored before keepsSliding runs, because that measures the slope from playerPos.
    journey.playerPos = {to.x, std::max(surface, to.y), to.z};
    // Running out of time ends a slide too, and a drop of 7.5 m is never tried as one.
    if (inTime && (!touched || (shallow && keepsSliding(journey, surface, h)))) return;

    journey.drop = false;
    journey.fallValueA = journey.fallValueB = 0;
    journey.fallVelocity = {};
    if (touched && shallow && standsSafely(journey)) {
        journey.watch += SlideTime;
        journey.shake = 0.34;
        journey.moveLatch = true;
        return showNote(journey, Note::slid, 3);
    }
    standOnDeck(journey, -0.22);
    ++journey.falls;
    journey.shake = 0.97;
    journey.watch += FallTime;
    showNote(journey, Note::wokeOnDeck, 7);
}
