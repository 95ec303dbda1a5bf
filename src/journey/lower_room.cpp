/*
 * Answers the keys below deck, runs the rest they can start, and puts hall and player back at a
 * berth after a tow. lowerRoomActions takes the keys first and then advances the rest, so a rest
 * begun in a call already moves on in it. A restProgress above 0 means that a rest is under way,
 * and it blocks the locker and the bench. A coil is either in hand (spare) or in the locker
 * (stored). Resting, binding with rope and towing all push the journey's clock forward.
 */
#include "journey/lower_room.h"

#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "journey/landing.h"
#include "journey/rules.h"
#include "journey/whereabouts.h"
#include "vimana/hall.h"
#include "world/layout/sites.h"
#include "world/layout/start_anchor.h"
#include "world/surface/surface.h"
#include "world/weather/weather.h"

namespace {

constexpr double NoteSeconds = 3.3;

void toggleShutters(JourneyState& journey) {
    const bool inRoom = !journey.aboard && journey.place == WalkZone::lowerRoom;
    if (!inRoom || std::abs(toVimanaLocal(journey).x) > LowerRoomHalfWidth)
        return showNote(journey, Note::shuttersOutOfReach, NoteSeconds);
    journey.shut = !journey.shut;
    countAction(journey);
    showNote(journey, journey.shut ? Note::shuttersFastened : Note::shuttersRaised, 2.5);
}

void beginRest(JourneyState& journey) {
    // Giving the order to shut is not enough: shutters must also have reached 1. A waiting bell or
    // a hold forbids rest too, and all these cases share one note.
    const bool allowed = walkerAtDaybedNotCorner(journey) && journey.shut && journey.shutters >= 1 &&
                         journey.bellState.waiting == 0 && !journey.hold;
    if (!allowed) return showNote(journey, Note::tooFarFromBed, NoteSeconds);
    if (journey.restProgress > 0) return;
    // Just above zero, because zero means that nobody is resting.
    journey.restProgress = 0.001;
    journey.restLength = timeToNextWakeMark(sampleWeatherSchedule(journey.watch).phase);
    journey.noteSeconds = 0;
    countAction(journey);
}

void moveCoil(JourneyState& journey) {
    if (!journey.spare && !journey.stored) return showNote(journey, Note::noCoil, NoteSeconds);
    countAction(journey);
    // The note is chosen before the coil moves, as the branches below change the flag it reads.
    showNote(journey, journey.spare ? Note::coilStowed : Note::coilTaken, NoteSeconds);
    if (journey.spare) {
        journey.spare = journey.stored;
        journey.stored = true;
    } else {
        journey.spare = true;
        journey.stored = false;
    }
}

void finishRepair(JourneyState& journey, Note note, double seconds) {
    ++journey.repairs;
    journey.emergency = false;
    countAction(journey);
    showNote(journey, note, seconds);
}

// The coil is tried before the rope. With I, a coil in the locker stops the repair and one in hand
// is used up; rope serves only if there is neither. K at the bench sets withRope and passes over
// both coil cases.
void repairHull(JourneyState& journey, bool withRope) {
    if (journey.hull == 100) return showNote(journey, Note::hullIsSound, NoteSeconds);
    if (!withRope && journey.stored) return showNote(journey, Note::coilIsInLocker, NoteSeconds);
    if (!withRope && journey.spare) {
        journey.spare = false;
        journey.hull = 100;
        journey.bandage = false;
        return finishRepair(journey, Note::coilFitted, 4);
    }
    // Rope raises a hull of 40 to 58 for 83 seconds of the clock. This test also keeps it from
    // pulling a hull of 80 down to 58.
    if (journey.hull >= BoundHull) return showNote(journey, Note::ropeMendsNoFurther, NoteSeconds);
    journey.hull = BoundHull;
    journey.watch += BindingTime;
    journey.bandage = true;
    finishRepair(journey, Note::hullBound, 5);
}

void advanceRest(JourneyState& journey, double h) {
    constexpr double length = 4;  // played seconds; the journey's clock runs on to the wake mark
    if (journey.restProgress <= 0) return;
    // Leaving the bed or raising the shutters ends the rest early. It is then not counted, but the
    // time already passed stays on the clock.
    bool over = !walkerAtDaybedNotCorner(journey) || !journey.shut;
    if (!over) {
        const double before = journey.restProgress;
        journey.restProgress = std::min(before + h, length);
        // Each call adds the difference between two points of one eased curve, so the sum doesn't
        // depend on the size of h. A restLength of 204 adds about 200 over the whole rest, half of
        // it by second 2. A rest shorter than 4 adds nothing.
        journey.watch += (smoothstep01(journey.restProgress / length) - smoothstep01(before / length)) *
                         std::max(journey.restLength - length, 0.0);
        over = journey.restProgress >= length;
        if (over) {
            ++journey.rests;
            showNote(journey, Note::rested, 4);
        }
    }
    if (over) journey.restProgress = journey.restLength = 0;
}

}  // namespace

void lowerRoomActions(JourneyState& journey, ControlInput& input, double h) {
    if (input.pressedT) toggleShutters(journey);
    if (input.pressedN) beginRest(journey);

    const bool inRoom = !journey.aboard && journey.place == WalkZone::lowerRoom;
    const bool withRope = input.pressedK && walkerAtRepairCorner(journey);
    // A rest begun just above has already set restProgress, so the same call cannot also work the
    // locker or the bench.
    if (inRoom && (input.pressedI || withRope) && journey.restProgress == 0) {
        const bool atLocker = walkerAtCoilLocker(journey), atBench = walkerAtRepairCorner(journey);
        if (atLocker)
            moveCoil(journey);
        else if (atBench)
            repairHull(journey, withRope);
        else if (walkerAtDaybed(journey))
            showNote(journey, Note::tooFarFromBed, NoteSeconds);
        if (atLocker || atBench || walkerAtDaybed(journey)) input.pressedR = false;
    }
    advanceRest(journey, h);
}

double timeToNextWakeMark(double phase) {
    // The marks must stay in rising order, as the first that fits is taken. One within 2 seconds
    // is passed over: phase 223 skips 224 and gives 501 - 223 = 278.
    for (const double mark : {224.0, 501.0, 581.0, WeatherCycle})
        if (phase + 2 < mark) return mark - phase;
    // Reached only at the very end of the cycle; the rest then runs on to the first mark of the
    // next one.
    return 224 + WeatherCycle - phase;
}

void standOnDeck(JourneyState& journey, double pitch) {
    journey.place = WalkZone::deck;
    // The place follows from the hall's present pose, so position, heading and support must be set
    // before this is called.
    journey.playerPos =
        hallToWorld(journey, vimanaPoseFrame(journey), {0, vimanaDeckFloorHeight(0, BehindSeat), BehindSeat});
    journey.yaw = journey.heading + Pi;
    journey.pitch = pitch;
    journey.moveLatch = true;
}

void towHome(JourneyState& journey) {
    // Writes the surface height into the berth as well, so the hall is later set down at the
    // height that was surveyed.
    const auto surveyAt = [](Vec3& position, double heading) {
        position.y = topSurfaceHeightAt(position);
        return hallGroundSupport(position, heading).support;
    };
    Vec3 berth = mooringPlacePosition(journey.homePlace);
    VimanaSupport support = surveyAt(berth, mooringPlaceHeading(journey.homePlace));
    // If no exit opens at the home berth, home itself moves to ReedBend and stays there. ReedBend
    // is the last resort: its support is used whatever the survey says.
    if (journey.homePlace != ReedBend && !support.found) {
        journey.homePlace = ReedBend;
        berth = startAnchor.ship;
        support = surveyAt(berth, startAnchor.heading);
    }
    journey.support = support;
    journey.shipPos = berth;
    journey.shipVel = {};
    journey.heading = mooringPlaceHeading(journey.homePlace);
    journey.bank = journey.orbit = 0;
    journey.landed = true;
    journey.aboard = false;
    journey.pilot = true;
    journey.hold = false;
    journey.emergencyTimer = 0;
    journey.transfer = {};
    journey.outsideView = false;
    journey.outsideViewFade = 0;

    // Comes after the hall's new pose is complete; earlier, the player would be placed by the
    // wreck's old one.
    standOnDeck(journey, -0.245);
    journey.watch += TowTime;
    ++journey.tows;
    journey.shake = 0.61;
    journey.stageOverride = -1;
    showNote(journey, Note::towedHome, 9);
}
