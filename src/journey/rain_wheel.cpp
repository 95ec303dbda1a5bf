/*
 * Winds a spare coil by counting the walker's way round a drum. A press in useRainWheel takes the
 * wire, ties it off after two turns or lets it go before that; in between, windRainWheel adds up
 * the angle of each move. The flag winding and the signed wheelAngle carry the state, and coilDay
 * remembers which filling of the drum has been used.
 */
#include "journey/rain_wheel.h"

#include <algorithm>
#include <cmath>

#include "foundation/seed.h"
#include "journey/hall_zones.h"
#include "world/weather/weather.h"

namespace {

void stopWinding(JourneyState& journey) {
    journey.wheelAngle = 0;
    journey.winding = false;
}

void letGo(JourneyState& journey) {
    stopWinding(journey);
    showNote(journey, Note::wireUnwound, 2.32);
}

void tieOff(JourneyState& journey) {
    stopWinding(journey);
    journey.spare = true;
    // Marks this filling as used, so drumIsFull stays false until the day number rises.
    journey.coilDay = coilDayAt(journey.watch);
    countAction(journey);
    showNote(journey, Note::coilWound, 4.24);
}

void takeWire(JourneyState& journey) {
    if (journey.spare || journey.stored) return showNote(journey, Note::oneCoilFits, 3.14);
    if (!drumIsFull(journey)) return showNote(journey, Note::wheelNeedsRain, 3.48);
    journey.winding = true;
    journey.wheelAngle = 0;
    journey.noteSeconds = 0;
    countAction(journey);
}

}  // namespace

void useRainWheel(JourneyState& journey, ControlInput& input) {
    if (!input.pressedI || journey.aboard || journey.transfer.kind != 0 ||
        journey.place != WalkZone::outside || !isAuthoredWorld())
        return;
    // No reach test is needed here, since windRainWheel drops the wire once the walker strays too
    // far.
    if (journey.winding)
        std::abs(journey.wheelAngle) >= TwoTurns ? tieOff(journey) : letGo(journey);
    else if (withinRainWheelReach(journey.playerPos, RainWheelReach))
        takeWire(journey);
}

void windRainWheel(JourneyState& journey, Vec3 before) {
    // Call this only while winding: it doesn't check, and out of reach it shows the note
    // regardless. Holding on reaches to 3.24 but taking the wire only to 2.64, so a small step
    // back doesn't lose it.
    if (journey.drop || !withinRainWheelReach(journey.playerPos, WireReach)) return letGo(journey);
    // Once two turns are full the angle is frozen, and walking back no longer unwinds it.
    if (std::abs(journey.wheelAngle) >= TwoTurns) return;
    const Vec3 o = before - RainWheelDrum, p = journey.playerPos - RainWheelDrum;
    // The signed angle between the old and new place, seen from the drum; turning back subtracts.
    // A quarter circle gives Pi / 2 either way, so eight in one direction make the two turns.
    const double swept = atan2Exact(p.x * o.z - p.z * o.x, p.x * o.x + p.z * o.z);
    journey.wheelAngle = std::clamp(journey.wheelAngle + swept, -TwoTurns, TwoTurns);
    if (std::abs(journey.wheelAngle) >= TwoTurns) countAction(journey);
}

bool withinRainWheelReach(Vec3 point, double radius) {
    return std::abs(point.y - RainWheelDrum.y) < 0.29 && horizontalLength(point - RainWheelDrum) <= radius;
}

// A day begins 488 seconds into the weather cycle. Rounding down matters before the first one:
// watch 487 gives day -1 and 488 gives day 0, where a bare cast would give 0 for both.
int coilDayAt(double watch) { return static_cast<int>(std::floor((watch - 488) / WeatherCycle)); }

bool drumIsFull(const JourneyState& journey) { return journey.coilDay < coilDayAt(journey.watch); }
