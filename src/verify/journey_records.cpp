// A save carries a journey exactly, and nothing but a sound save replaces one.
#include <cmath>
#include <ostream>

#include "camera/view_pose.h"
#include "foundation/maths.h"
#include "foundation/run_log.h"
#include "foundation/seed.h"
#include "journey/tick.h"
#include "journey/whereabouts.h"
#include "saves/save_text.h"
#include "verify/scripted_walks.h"
#include "verify/suites.h"
#include "vimana/hall.h"
#include "world/layout/regions.h"
#include "world/layout/sites.h"

namespace {

// Plays scripted journeys and saves them at chosen moments. Each save is parsed back and compared
// by text and by view, then both journeys are moved on by one tick and compared again, and damaged
// copies of the text are tried. The opening and three moorings supply the moments, and Records
// gathers the outcome of them all. Separately, saves that are cut, lengthened, from another seed
// or in an impossible state are offered to a live journey, which must stay as it was.
constexpr ControlInput Neutral{}, Walk{.thrustAxis = 1}, Act{.pressedE = true}, Sink{.liftAxis = -1};

void tick(JourneyState& journey, ControlInput input, double seconds = ScriptTick) {
    tickJourney(journey, input, seconds);
}

// The tolerances for eye and direction only allow for rounding; the roll must match exactly.
bool sameView(const JourneyState& a, const JourneyState& b) {
    const CameraPose one = computeViewPose(a), other = computeViewPose(b);
    return vectorLength(one.eye - other.eye) < 1e-9 && vectorLength(one.dir - other.dir) < 1e-12 &&
           one.roll == other.roll;
}

struct Records {
    int made = 0, parsed = 0;     // journeys
    int tried = 0, rejected = 0;  // damaged copies
    bool exact = true;            // the same text and the same view
    bool next = true;             // ... also a moment later
    bool carried = true;          // the journeys themselves went as they should

    void recordJourneySave(JourneyState journey, double clock, const ControlInput& control);
    void playOpening();
    void playMooring(int side);

  private:
    void tryDamagedCopies(std::string text, const JourneyState& journey, double clock);
};

// The journey is taken by value, so the extra tick here does not move the caller's scripted walk
// on.
void Records::recordJourneySave(JourneyState journey, double clock, const ControlInput& control) {
    constexpr double moment = 1.0 / 38;
    const std::string text = formatJourneySave(journey, clock);
    SavedJourney saved;
    ++made;
    if (!parseJourneySave(text, saved)) {
        runLog() << "invalid roundtrip " << text << std::endl;
        exact = false;
        return;
    }
    ++parsed;
    // Formatting the parsed journey again compares all that the save holds in one go, while the
    // view is computed from the state and would show a loss that the text does not.
    exact = exact && saved.clock == clock && formatJourneySave(saved.journey, clock) == text &&
            sameView(journey, saved.journey);
    // Both get the same input and the same duration, so a difference afterwards comes from state
    // that the save did not carry.
    tick(journey, control, moment);
    tick(saved.journey, control, moment);
    next = next && formatJourneySave(saved.journey, saved.clock) == formatJourneySave(journey, clock);
    // The text dates from before the tick and the journey from after it. A damaged copy that was
    // accepted would therefore set the target back and show as a change.
    tryDamagedCopies(text, journey, clock);
}

void Records::tryDamagedCopies(std::string text, const JourneyState& journey, double clock) {
    const std::string before = formatJourneySave(journey, clock);
    SavedJourney target{journey, clock};
    for (std::size_t i = 0; i < text.size(); i += 7) {
        // Flipping the lowest bit turns a '4' into a '5', for example, and flipping it again
        // restores the text, so each copy has a single damaged character. Every seventh character
        // is tried: 100 characters give 15 copies.
        text[i] ^= 1;
        ++tried;
        rejected += !parseJourneySave(text, target) && formatJourneySave(target.journey, clock) == before;
        text[i] ^= 1;
    }
}

// Aboard, through the hall from room to room, into the seat and into the air.
void Records::playOpening() {
    JourneyState journey;
    resetJourneyAtStart(journey);
    const auto walkTo = [&](double x, double z) { return steerPlayerToPoint(journey, x, z); };
    // The argument is worked out before the call, so the legs of a later expect still run after an
    // earlier failure. Within one expect the && stops at the first leg that fails.
    const auto expect = [&](bool held) { carried = carried && held; };
    const auto inSideDoor = [&] {
        return journey.place == WalkZone::portStair || journey.place == WalkZone::starboardStair;
    };

    recordJourneySave(journey, 0, Walk);
    for (int i = 0; i < 745; ++i) {
        tick(journey, Walk);
        if (i == 258 || i == 322 || i == 504) recordJourneySave(journey, i + 10, Walk);
    }
    expect(atHelmSeat(journey) && walkTo(LowerStairX, BehindSeat) && walkTo(LowerStairX, 0.489));
    recordJourneySave(journey, 13, Walk);
    expect(journey.place == WalkZone::lowerStair && walkTo(LowerStairX, -4.38) && walkerAtDaybed(journey));
    recordJourneySave(journey, 14, Walk);
    expect(walkTo(LowerStairX, DoorZ) && walkTo(-3.87, DoorZ));
    recordJourneySave(journey, 15, Walk);
    expect(inSideDoor() && walkTo(3.9, DoorZ));
    recordJourneySave(journey, 16, Walk);
    expect(inSideDoor() && walkDeckRoute(journey, 1, true));
    recordJourneySave(journey, 17, Act);

    tick(journey, Act);
    // While a transfer is under way there is no save: formatJourneySave returns an empty text. The
    // neutral ticks that follow let the transfer finish before the next record.
    expect(journey.transfer.kind >= 1 && formatJourneySave(journey, 17).empty());
    for (int i = 0; i < 68; ++i) tick(journey, Neutral);
    expect(journey.aboard && journey.landed);

    ControlInput rise{.liftAxis = 1};
    recordJourneySave(journey, 20, rise);
    // Both flags are set by hand so that the saves in flight have to carry them; the last expect
    // checks that they are still set.
    journey.mute = journey.pilot = true;
    for (int i = 0; i < 240; ++i) {
        // The turn begins late, so the records at 9 and 35 show a plain climb and the one at 225 a
        // banked turn. That one also takes the changed input for its extra tick.
        if (i == 151) rise = {.thrustAxis = 1, .turnAxis = -1, .liftAxis = 1, .seatTurn = 0.02};
        tick(journey, rise);
        if (i == 9 || i == 35 || i == 225) recordJourneySave(journey, 20 + i / 60.0, rise);
    }
    expect(journey.mute && journey.pilot && journey.orbit > 0.2 && journey.bank < -0.1 &&
           vimanaHeightAboveGround(journey) > 45);
}

// Down from the air and ashore: at the Rain House (side 0), and where the next lands west and east have room.
void Records::playMooring(int side) {
    Vec3 mooring = SiteAnchorTable[RainHouse].position + 0.008 * WorldUp;
    double heading = SiteAnchorTable[RainHouse].yaw;
    if (side != 0) {
        const RegionRecord region = nearestRegionOfKind(side, Opening);
        mooring = region.floor;
        // Brings the heading into the range from -Pi to Pi: an inbound of 4 becomes about -2.28.
        heading = std::remainder(region.inbound, 2 * Pi);
    }
    JourneyState journey;
    hoverAt(journey, mooring + 23 * WorldUp, heading);

    recordJourneySave(journey, side + 600, Sink);
    for (int i = 0; i < 380; ++i) {
        tick(journey, Sink);
        if (i == 90) recordJourneySave(journey, side + 621, Sink);
    }
    // Taken before the walker leaves the seat, so it judges the landing alone: on the ground, with
    // support, and within 0.045 of the mooring.
    const bool moored =
        journey.landed && journey.support.found && vectorLength(journey.shipPos - mooring) < 0.045;
    recordJourneySave(journey, side + 633, Act);
    // The order is the script itself: leave the seat, then walk past the foot of the stern stair.
    // Each call moves the journey, and a failed one ends the chain.
    const bool ashore = journey.landed && journey.aboard && pressUseAndSettle(journey) &&
                        atHelmSeat(journey) && steerPlayerToPoint(journey, 0, SternStairFoot - 1.1) &&
                        !journey.aboard && journey.place == WalkZone::outside &&
                        horizontalLength(journey.playerPos - journey.shipPos) > 12;
    carried = carried && moored && ashore;
    recordJourneySave(journey, side + 639, Walk);
}

// A sound save, but of the world of another seed.
std::string inAnotherWorld(std::string text) {
    constexpr std::size_t seedBegins = 14;
    // The last field is cut off and sealSave is applied to the changed text, so the seed is what
    // makes this save unfit. Flipping the lowest bit always gives a different number.
    text.resize(text.rfind(' '));
    text.replace(seedBegins, std::to_string(WorldSeed).size(), std::to_string(WorldSeed ^ 1));
    return sealSave(text);
}

bool declinesBadSaves() {
    constexpr double clock = 40;
    SavedJourney live{{}, clock};
    resetJourneyAtStart(live.journey);
    const JourneyState start = live.journey;
    const std::string reference = formatJourneySave(start, clock);
    bool declined = true;
    const auto expectDeclined = [&](const std::string& text) {
        // All attempts share one live journey. After the first failure the && skips the parsing,
        // so the result stays false.
        declined =
            declined && !parseJourneySave(text, live) && formatJourneySave(live.journey, clock) == reference;
    };
    expectDeclined(reference.substr(0, reference.size() - 1));
    expectDeclined(reference + std::string(1692, '0'));
    expectDeclined(inAnotherWorld(reference));

    using Change = void (*)(JourneyState&);
    for (const Change change : {Change{[](JourneyState& j) { j.playerPos.y += 0.14; }},
                                Change{[](JourneyState& j) { j.support.height += 0.15; }},
                                Change{[](JourneyState& j) { j.place = WalkZone::lowerRoom; }},
                                Change{[](JourneyState& j) { j.support.starboardFoot += 0.2; }},
                                Change{[](JourneyState& j) { j.support.port = !j.support.port; }},
                                Change{[](JourneyState& j) { j.bellState.bells = 4; }},
                                Change{[](JourneyState& j) { j.bellState.wind = 1.01; }},
                                Change{[](JourneyState& j) { j.bellState = {.bells = 1, .waiting = 0.47}; }},
                                Change{[](JourneyState& j) { j.bellState = {.bells = 2, .wind = 0.15}; }},
                                Change{[](JourneyState& j) { j.bellState.home = true; }}}) {
        // Every change starts from a fresh copy of the start, so each save has one impossibility
        // and is not refused for an earlier one.
        JourneyState impossible = start;
        change(impossible);
        expectDeclined(formatJourneySave(impossible, clock));
    }
    return declined;
}

}  // namespace

void verifyJourneyRecords(VerifyContext& context) {
    Records records;
    records.playOpening();
    for (const int side : {0, -1, 1}) records.playMooring(side);
    const bool declined = declinesBadSaves();

    runLog() << "journey records=" << records.parsed << "/" << records.made
             << " rejected=" << records.rejected << "/" << records.tried << " carried=" << records.carried
             << " next=" << records.next << " exact=" << records.exact << std::endl;
    // The opening makes 13 records and each of the three moorings 4, which gives the 25. A new or
    // dropped record has to change this number too.
    reportCheck(context,
                records.carried && records.parsed == records.made && records.made == 25 && records.next &&
                    records.exact,
                "same camera, gait, weather and next tick on both decks, the three stairs, opening route and "
                "three moorings");
    reportCheck(context, records.rejected == records.tried && records.tried > 250 && declined,
                "decline damaged, mismatched or ungrounded saves without replacing a journey");
}
