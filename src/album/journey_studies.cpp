/*
 * Builds single moments of a journey and appends them as studies. Each public maker copies its
 * base, sets the hall, then the player, then the errand or lamp, and ends by appending one or more
 * views. The picture is either the player's own or a free camera aimed at a bird, beast, boat or
 * landing stage. Positions that hang on others come last: the support needs the hall's place and
 * heading, and a player on board needs the hall's frame. What a maker does not set stays as the
 * base has it, so the base is part of the result.
 */
#include "album/journey_studies.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "foundation/shaping.h"
#include "journey/beasts.h"
#include "journey/birds.h"
#include "journey/boats.h"
#include "journey/errand.h"
#include "journey/lamp.h"
#include "journey/landing.h"
#include "journey/whereabouts.h"
#include "world/layout/errand_spots.h"
#include "world/layout/sites.h"
#include "world/surface/surface.h"
#include "world/weather/seam.h"

namespace {

// The flag and its fade are set together, so a still picture never catches the change of view
// halfway.
void showOutside(JourneyState& journey, bool outside) {
    journey.outsideView = outside;
    journey.outsideViewFade = outside ? 1 : 0;
}

// The support is worked out from the place and heading, so both come first. Landed, pilot and the
// player are left alone; callers who need them set them themselves.
void moorAt(JourneyState& journey, int site, double heading) {
    journey.shipPos = SiteAnchorTable[site].position;
    journey.heading = heading;
    journey.support = hallGroundSupport(journey.shipPos, heading).support;
}

// The hall always lies here with heading 0. The offset's height is only a starting value: it is
// replaced by the walkable height at that spot, so rows may give 0.
void standAtWindSteps(JourneyState& journey, Vec3 local) {
    moorAt(journey, WindSteps, 0);
    journey.homePlace = WindSteps;
    journey.playerPos = siteAnchorPoint(WindSteps, local);
    journey.playerPos.y = walkableHeightAt(journey.playerPos);
}

// The hall hangs still, and the player stands on its lookout.
void standOnLookout(JourneyState& journey, Vec3 hall, double heading, Vec3 local) {
    // The player is placed after the hall, because the frame is built from the hall's new place
    // and heading. The view direction is not set, so callers follow up with turnTo.
    journey.shipPos = hall;
    journey.heading = heading;
    journey.aboard = journey.landed = false;
    journey.support = {};
    journey.hold = true;
    journey.playerPos = hallToWorld(journey, vimanaPoseFrame(journey), local);
    journey.place = WalkZone::lookout;
}

void turnTo(JourneyState& journey, double yaw, double pitch) {
    journey.yaw = yaw;
    journey.pitch = pitch;
}

// A free camera that looks at a prepared journey.
void appendPreparedStudy(Studies& studies, const char* name, Vec3 eye, Vec3 target, double time,
                         const JourneyState& journey) {
    // The last value is the distance from eye to target. The clock inside the journey is not
    // touched, so callers whose subject depends on it set watch first.
    studies.push_back(
        {name, aimStudyCamera(eye, target), 0, time, true, journey, vectorLength(target - eye)});
}

// The player's own view of it, with the clock as it stands.
void appendOwnView(Studies& studies, std::string name, const JourneyState& journey, double time) {
    // The view is computed here and then stored, so the journey must be finished before the call.
    // Later changes to it do not reach the study.
    studies.push_back({std::move(name), computeViewPose(journey), 0, time, true, journey});
}

// The hall lands beside the ferry: at Rain House before the crossing, at Wind Steps after it.
int landBesideFerry(JourneyState& journey, Errand mission, double time) {
    // The site is returned because the free cameras of both ferry makers start from its landing
    // stage. With adrift itself the hall is already at Wind Steps.
    const int site = mission < Errand::adrift ? RainHouse : WindSteps;
    moorAt(journey, site, SiteAnchorTable[site].yaw);
    journey.playerPos = journey.shipPos;
    journey.yaw = journey.heading;
    journey.pilot = journey.aboard = journey.landed = true;
    journey.ferry.mission = mission;
    // Both clocks get the same time, so no time has passed between the ferry's last step and this
    // moment.
    journey.watch = journey.ferry.lastWatch = time;
    return site;
}

// The errand is done, and the ferry lies at its mooring.
FerryState& bringFerryHome(JourneyState& journey) {
    // Returns the ferry inside the given journey, not a copy, so callers can fill in the rest
    // through it. It is valid only as long as that journey is.
    journey.ferry.mission = Errand::done;
    journey.ferry.screenPull = 1;
    journey.ferry.ferryTime = Berthed;
    return journey.ferry;
}

// The channel of the Rain House: dry until its grate is up; the ferry still waits for a coil.
void setChannel(JourneyState& journey, bool runs) {
    journey.ferry.sinceWaiting = runs ? 8 : 0;
    journey.ferry.screenPull = runs ? 1 : 0;
}
// There is one coil: either the hall has it as a spare or it was given away. Setting both here
// keeps them from contradicting each other.
void setGift(JourneyState& journey, bool donated) {
    journey.ferry.donated = donated;
    journey.spare = !donated;
}

}  // namespace

// A product of two ramps. The first rises from 212 to 354; the second has its edges swapped and so
// falls from 462 to 529. Between 354 and 462 both are 1. At 283, midway up the first, the load is
// one half.
double settledAsh(double time) { return smoothStep(212, 354, time) * smoothStep(529, 462, time); }

void addVehicleViewStudies(Studies& studies, const JourneyState& base, const VehicleView& view) {
    JourneyState journey = base;
    hoverAt(journey, view.position, view.heading);
    journey.shipVel = view.speed * directionFromYaw(view.heading);
    turnTo(journey, view.heading, view.pitch);
    journey.bank = view.bank;
    journey.orbit = view.orbit;
    journey.landed = view.landed;
    // Done after hoverAt, so that the row has the last word on whether the hall rests on the
    // ground.
    if (view.landed) journey.support = hallGroundSupport(view.position, view.heading).support;
    // False comes first, so each row appends its chase view before its helm view. Only pilot
    // differs between them.
    for (const bool pilot : {false, true}) {
        journey.pilot = pilot;
        appendOwnView(studies, view.name + std::string(pilot ? "-helm" : "-chase"), journey, DayTime);
    }
}

void addRigStudies(Studies& studies, const JourneyState& base, const RigView& view) {
    JourneyState journey = base;
    hoverAt(journey, view.position, view.heading);
    journey.shipVel = view.velocity;
    turnTo(journey, view.yaw, view.pitch);
    journey.bank = view.bank;
    journey.orbit = view.orbit;
    journey.pilot = false;
    BellState& bells = journey.bellState;
    bells.bells = view.bells;
    bells.wind = view.wind;
    bells.front = view.front;
    bells.airTime = view.airTime;
    // The limit itself does not count: an airTime of 95 is not yet rested.
    bells.rested = view.airTime > 95;
    appendOwnView(studies, "rig-" + std::string(view.name), journey, view.time);

    // Rows with one of these four names get a second study that differs only in pitch. The names
    // are compared by their letters, so renaming a row in the table quietly drops its tilted view.
    constexpr std::pair<std::string_view, double> Tilted[] = {
        {"fan", -0.411}, {"table", -0.411}, {"fold", -0.242}, {"crown", -0.219}};
    for (const auto& [name, pitch] : Tilted)
        if (name == view.name) {
            journey.pitch = pitch;
            appendOwnView(studies, "tilt-" + std::string(name), journey, view.time);
        }
}

void addSeamStudy(Studies& studies, const JourneyState& base, const SeamView& view) {
    JourneyState journey = base;
    // The centre is added to the eye alone, since it cancels out of the direction. From and to
    // must differ, or there is no direction to look in.
    const Vec3 eye = view.from + SeamCentre, way = view.to - view.from;
    // Yaw is measured from the z axis towards x, and pitch from the horizontal. A way of {0, 10,
    // 10} gives yaw 0 and pitch Pi / 4.
    const double heading = atan2Exact(way.x, way.z);
    hoverAt(journey, eye, heading);
    journey.pilot = view.pilot;
    turnTo(journey, heading, atan2Exact(way.y, horizontalLength(way)));
    journey.watch = view.time;
    if (view.ownView) {
        appendStateStudy(studies, view.name, journey, view.time);
        return;
    }
    // Keeps hall and player behind the free camera. Even when it looks straight down, the 11
    // downwards win back only 11 of the 30 steps behind it.
    journey.playerPos = journey.shipPos = eye - 30 * normalize3(way) - 11 * WorldUp;
    appendPreparedStudy(studies, view.name, eye, eye + way, view.time, journey);
}

void addFlockStudy(Studies& studies, const JourneyState& base, const FlockView& view) {
    JourneyState journey = base;
    journey.watch = view.time;
    // The weather is sampled at the same time as the bird, so the two agree. The offsets are added
    // in world axes and do not turn with the bird.
    const Vec3 bird = flockBirdPose(view.flock, 0, view.time, sampleWeatherSchedule(view.time)).position;
    appendPreparedStudy(studies, view.name, bird + view.eye, bird + view.target, view.time, journey);
}

void addAnimalStudy(Studies& studies, const JourneyState& base, const AnimalView& view) {
    JourneyState journey = base;
    journey.watch = view.time;
    // The pose is taken with the base's player, because the eye that later becomes the player's
    // place is itself worked out from this pose.
    const PlaceAnimalPose animal = placeAnimalPose(view.animal, view.time, base.playerPos);
    const Vec3 ahead = directionFromYaw(animal.heading);
    // The row's x, y and z are right of the beast, up, and ahead of it. An eye of {0, 1, 3} is 3
    // in front and 1 above, and looks back at it.
    const Vec3 eye =
        animal.position + view.eye.x * rightOf(ahead) + view.eye.y * WorldUp + view.eye.z * ahead;
    journey.playerPos = eye - EyeHeight * WorldUp;
    appendPreparedStudy(studies, view.name, eye, animal.position + 0.456 * WorldUp, view.time, journey);
}

void addScheduledBoatStudy(Studies& studies, const JourneyState& base, const ScheduledBoatView& view) {
    JourneyState journey = base;
    journey.watch = view.time;
    // The name is compared by its letters; comparing the bare pointers would not be reliable.
    if (view.name == std::string_view("hail")) {  // the boat answers Oyla's lamp
        journey.ferry.mission = Errand::done;
        journey.lamp = LampStage::burning;
        journey.kindled = 1;
    }
    const Vec3 boat = scheduledMoverPose(view.boat, view.time, journey.shipPos).position;
    appendPreparedStudy(studies, view.name, boat + view.eye, boat + view.target, view.time, journey);
}

void addHeldHallStudy(Studies& studies, const JourneyState& base, const HeldHallView& view) {
    JourneyState journey = base;
    hoverAt(journey, view.position, view.heading);
    turnTo(journey, view.heading, view.pitch);
    journey.pilot = view.pilot;
    journey.hold = true;
    appendStateStudy(studies, view.name, journey, view.time);
}

void addHoverDeckStudy(Studies& studies, const JourneyState& base, const HoverDeckView& view) {
    JourneyState journey = base;
    standOnLookout(journey, {213.283, 1586.206, -604.182}, -1.216, {view.x, 5.5, -3.878});
    turnTo(journey, view.yaw, view.pitch);
    // The player braces only beyond -3; exactly -3 does not count.
    journey.brace = view.x < -3 ? 1 : 0;
    appendStateStudy(studies, view.name, journey, view.time);
}

void addHallPoseStudy(Studies& studies, const JourneyState& base, const HallPoseView& view) {
    JourneyState journey = base;
    const Vec3 steps = SiteAnchorTable[WindSteps].position;
    // The hall is right above the site, but the height is that of the row in the world, not one
    // above the ground.
    standOnLookout(journey, {steps.x, view.height, steps.z}, 0, {view.x, 5.5, -3.813});
    turnTo(journey, view.yaw, view.pitch);
    showOutside(journey, view.outside);
    journey.brace = view.x <= -3.046 ? 1 : 0;
    if (view.lampTime >= -1) {  // the family is home and gave its lamp
        FerryState& ferry = bringFerryHome(journey);
        ferry.crossing = Crossing::lowPass;
        ferry.mooredAt = 1;
        // A lampTime of -0.5 leaves the lamp unlit, with kindled held at 0. A lampTime of 298
        // makes it burn since 298.
        journey.lamp = view.lampTime < 0 ? LampStage::onLookout : LampStage::burning;
        journey.kindled = std::max(view.lampTime, 0.0);
        const double burning = view.time - view.lampTime;
        // The note shows only while the cue still runs. With time 300 and lampTime 298, 2 seconds
        // are gone and ActionCueTime - 2 are left. A lampTime of 0 burns without a note.
        if (view.lampTime > 0 && burning < ActionCueTime) {
            journey.note = Note::lampBurns;
            journey.actionCue = ActionCueTime - burning;
        }
    }
    appendStateStudy(studies, view.name, journey, view.time);
}

void addHallInteriorStudy(Studies& studies, const JourneyState& base, const HallInteriorView& view) {
    JourneyState journey = base;
    // Only x and z of the row place the player; the height comes from the floor of the zone. The
    // hall itself stays where the base has it.
    const double floor = vimanaZoneFloorHeight(view.zone, view.local, vimanaSupportForWalker(base), false);
    journey.place = view.zone;
    journey.playerPos = hallToWorld(journey, vimanaPoseFrame(journey), {view.local.x, floor, view.local.z});
    // The turn is relative to the hall: 0 looks along its heading.
    turnTo(journey, journey.heading + view.turn, view.pitch);
    journey.shut = journey.stored = view.shut;
    journey.shutters = view.shut ? 1 : 0;
    journey.spare = !view.shut;
    showOutside(journey, view.outside);
    appendStateStudy(studies, view.name, journey, view.time);
}

void addErrandPropStudy(Studies& studies, const JourneyState& base, const ErrandPropView& view) {
    JourneyState journey = base;
    moorAt(journey, FoldCamp, -Pi / 2);
    journey.homePlace = FoldCamp;
    journey.spare = false;
    showOutside(journey, view.outside);
    journey.wheelAngle = view.wheelAngle;
    // A wheel at angle 0 is at rest; any other angle counts as being wound.
    journey.winding = view.wheelAngle != 0;
    journey.playerPos = {-2689.292, 107.332, -3910.484};
    turnTo(journey, -1.104, -0.373);
    appendStateStudy(studies, view.name, journey, view.time);
}

void addWindStepsFerryStudy(Studies& studies, const JourneyState& base, const WindStepsFerryView& view) {
    JourneyState journey = base;
    standAtWindSteps(journey, view.local);
    turnTo(journey, view.yaw, view.pitch);
    FerryState& ferry = bringFerryHome(journey);
    ferry.crossing = Crossing::lowPass;
    ferry.diverted = view.diverted;
    // Counted from 417: at 500 the ferry has 83 behind it.
    ferry.sinceWaiting = view.time - 417;
    ferry.lastWatch = view.time;
    ferry.mooredAt = view.mooredAt;
    showOutside(journey, view.outside);
    appendStateStudy(studies, view.name, journey, view.time);
}

void addWindStepsErrandStudy(Studies& studies, const JourneyState& base, const WindStepsErrandView& view) {
    JourneyState journey = base;
    standAtWindSteps(journey, view.local);
    turnTo(journey, view.yaw, view.pitch);
    const bool done = view.mission == Errand::done;
    FerryState& ferry = journey.ferry;
    ferry.mission = view.mission;
    ferry.crossing = Crossing::highPass;
    ferry.sinceWaiting = 81;
    ferry.screenPull = 1;
    ferry.lastWatch = view.time;
    ferry.diverted = view.diverted;
    ferry.coilPaid = view.coilPaid;
    journey.spare = !view.coilPaid;
    // Until it arrives, the ferry's time is counted on from CatchLine, so second 2 is CatchLine +
    // 2. After that it is fixed at Berthed.
    ferry.ferryTime = view.mission >= Errand::arrived ? Berthed : view.second + CatchLine;
    ferry.mooredAt = done ? view.time - view.second : 0;
    // What is left of the cue, held at 0 once it has run out. While hauling in, it runs faster:
    // second 0.38 uses up 0.5 of it.
    if (done) journey.actionCue = std::max(ActionCueTime - view.second, 0.0);
    if (view.mission == Errand::hauledIn)
        journey.actionCue = std::max(ActionCueTime - view.second / 0.76, 0.0);
    showOutside(journey, view.outside);
    appendStateStudy(studies, view.name, journey, view.time);
}

void addWindStepsStudy(Studies& studies, const JourneyState& base, const WindStepsView& view) {
    JourneyState journey = base;
    hoverAt(journey, siteAnchorPoint(WindSteps, view.height * WorldUp), 0);
    // A height of 0 lands the hall and gives it support; from 0.1 on it still hovers.
    journey.landed = view.height < 0.1;
    if (journey.landed) journey.support = hallGroundSupport(journey.shipPos, 0).support;
    journey.pilot = false;
    journey.orbit = 0;
    turnTo(journey, 0, view.pitch);
    journey.hull = 72;
    journey.homePlace = WindSteps;
    FerryState& ferry = bringFerryHome(journey);
    ferry.sinceWaiting = 8;
    ferry.lastWatch = view.time;
    ferry.diverted = true;
    appendStateStudy(studies, view.name, journey, view.time);
}

void addWindStepsWalkStudy(Studies& studies, const JourneyState& base, const WindStepsWalkView& view) {
    JourneyState journey = base;
    standAtWindSteps(journey, {view.dx, 0, view.dz});
    turnTo(journey, view.yaw, view.pitch);
    // Goes with donated below: the coil is the ferry's, so the hall has no spare.
    journey.spare = false;
    showOutside(journey, view.outside);
    FerryState& ferry = bringFerryHome(journey);
    ferry.sinceWaiting = 8;
    ferry.lastWatch = view.time;
    ferry.donated = true;
    appendStateStudy(studies, view.name, journey, view.time);
}

void addFerryBoatStudy(Studies& studies, const JourneyState& base, const FerryBoatView& view) {
    JourneyState journey = base;
    const int site = landBesideFerry(journey, view.mission, view.time);
    journey.ferry.diverted = view.diverted;
    const bool runs = view.mission >= Errand::channelRuns;
    setChannel(journey, runs);
    // From ready on the coil is given, unless the ferry was diverted; then the hall keeps it.
    setGift(journey, view.mission >= Errand::ready && !view.diverted);
    // Before adrift the ferry's time stays as the base has it.
    if (view.mission >= Errand::adrift)
        journey.ferry.ferryTime = view.mission == Errand::adrift ? CatchLine : Berthed;
    const Vec3 stage = StageAnchors[site];
    appendPreparedStudy(studies, view.name, stage + view.eye, stage + view.target, view.time, journey);
}

void addFerryErrandStudy(Studies& studies, const JourneyState& base, const FerryErrandView& view) {
    JourneyState journey = base;
    const int site = landBesideFerry(journey, view.mission, view.time);
    FerryState& ferry = journey.ferry;
    ferry.donated = view.donated;
    ferry.diverted = view.diverted;
    // The messages start with 6.3 and 5.7 less the seconds already gone: second 2 of asked passes
    // 4.3.
    if (view.mission == Errand::asked) showMessage(ferry, ErrandMessage::familyCalls, 6.3 - view.second);
    if (view.mission == Errand::ready) showMessage(ferry, ErrandMessage::coilGiven, 5.7 - view.second);
    if (view.mission == Errand::done) ferry.mooredAt = view.time - view.second;
    if (view.mission >= Errand::adrift) ferry.ferryTime = Berthed;
    const Vec3 stage = StageAnchors[site];
    appendPreparedStudy(studies, view.name, stage + view.eye, stage + view.target, view.time, journey);
}

void addRainHouseErrandStudy(Studies& studies, const JourneyState& base, const RainHouseErrandView& view) {
    JourneyState journey = base;
    moorAt(journey, RainHouse, Pi / 2);
    journey.homePlace = RainHouse;
    showOutside(journey, view.outside);
    journey.playerPos = {-1469.508, 1316, view.z};
    turnTo(journey, -0.018, view.pitch);
    journey.ferry.lastWatch = view.time;
    journey.ferry.mission = view.mission;
    journey.ashLoad = settledAsh(view.time);
    // Only at ready itself, not at later stages.
    const bool given = view.mission == Errand::ready;
    setChannel(journey, view.mission >= Errand::channelRuns);
    setGift(journey, given);
    if (given) {
        journey.actionCue = view.cue;
        // The message is given 4.91 more than the cue, so a cue of 0.5 passes 5.41.
        showMessage(journey.ferry, ErrandMessage::coilGiven, view.cue + 4.91);
    }
    appendStateStudy(studies, view.name, journey, view.time);
}
