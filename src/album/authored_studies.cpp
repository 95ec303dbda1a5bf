/*
 * Turns tables of named views, and some written out here, into one growing list of studies, each
 * with a name, a view and a time. The two public functions append to the list they are given, so
 * its order is the order of their calls and loops. The starting journey is passed as const and
 * copied before anything is changed, so one group of studies cannot disturb the next. Within a
 * group that reuses one copy, what an earlier step has set still holds in the later ones, and
 * there the order of the lines matters.
 */
#include "album/authored_studies.h"

#include "album/study_data_flight.h"
#include "album/study_data_ghat.h"
#include "album/study_data_living.h"
#include "album/study_data_passes.h"
#include "album/study_data_sites.h"
#include "album/study_data_story.h"
#include "world/layout/sites.h"
#include "world/surface/surface.h"
#include "world/terrain/landforms.h"

namespace {

// The hall hangs still in the air, with the player at its helm or on its deck.
JourneyState heldAt(const JourneyState& start, Vec3 position) {
    // Works on a copy, so the caller's start stays as it was. The heading is handed back to
    // hoverAt unchanged: only the place is new, and a caller who wants another heading sets it
    // afterwards, as appendTwinFallsDay does.
    JourneyState journey = start;
    hoverAt(journey, position, journey.heading);
    journey.hold = true;
    return journey;
}

constexpr Vec3 HighOverValley{420, 1501, -762};

// Several tables share a maker, so a change to addWindStepsStudy, for one, shows in both
// OverWindSteps and WindDescent. The tables stay apart because their place in this sequence is
// their place in the list.
void appendErrandStudies(Studies& studies, const JourneyState& start) {
    addEach(studies, start, RainWheel, addErrandPropStudy);
    addEach(studies, start, FamilyMoments, addFerryErrandStudy);
    addEach(studies, start, FerryScenes, addFerryBoatStudy);
    addEach(studies, start, OverWindSteps, addWindStepsStudy);
    addEach(studies, start, WindStepsWalks, addWindStepsWalkStudy);
    addEach(studies, start, WindDescent, addWindStepsStudy);
    addEach(studies, start, FerryAtHome, addFerryBoatStudy);
    addEach(studies, start, ChannelBank, addRainHouseErrandStudy);
    addEach(studies, start, Saplings, addWindStepsFerryStudy);

    // The line is cast over the ferry's bow and tied.
    constexpr std::pair<const char*, double> BowLine[] = {
        {"loose-bow", -1}, {"take-bow", 0.267}, {"turn-bow", 0.712}, {"cast-bow", 1.148}, {"belay", 2.596}};
    // The times count from 653. A row at -1 is at 652 with the errand still at arrived; the others
    // are done. For those the maker takes the second off again, so cast-bow, at 654.148, gets
    // mooredAt 653 just as the others do, and the five views belong to one continuous action.
    for (const auto& [name, second] : BowLine)
        addWindStepsErrandStudy(studies, start,
                                {name,
                                 {10.594, 0, -18.128},
                                 Pi / 2,
                                 -0.27,
                                 653 + second,
                                 second < 0 ? Errand::arrived : Errand::done,
                                 second,
                                 false,
                                 false,
                                 false});
    addEach(studies, start, CapstanMoments, addWindStepsErrandStudy);
}

// On the way out of the start, once more from outside and once in mid-stride.
void appendStartWalk(Studies& studies, const JourneyState& start) {
    appendStateStudy(studies, "flyover", start, 3.6);
    appendStateStudy(studies, "overbank", start, 8.9);
    // The first two views use the start itself. From here one copy is carried on, so the outside
    // view set for mantle is also on for mantle-run.
    JourneyState journey = start;
    journey.pitch = -0.087;
    journey.outsideView = true;
    journey.outsideViewFade = 1;
    appendStateStudy(studies, "mantle", journey, 14);
    journey.playerPos += 9.32 * directionFromYaw(journey.yaw);
    // The height must be read after the step of 9.32 along the yaw, because it belongs to the new
    // spot. With the old height the player would float or sink wherever the ground slopes.
    journey.playerPos.y = walkableHeightAt(journey.playerPos);
    journey.pitch = 0.121;
    journey.stepPhase = 4.56;
    journey.strideWeight = 0.91;
    appendStateStudy(studies, "mantle-run", journey, 17);
}

void appendMassStudies(Studies& studies) {
    // Both points of this view are turned about the bend pivot before use, while the rows of
    // RockMasses go to the maker as they stand.
    addMassStudyPair(studies, {"two-spires", rotateAboutBendPivot({2592, 1787, -1078}),
                               rotateAboutBendPivot({0, 861, -1113}), 42});
    for (const TimedView& view : RockMasses) addMassStudyPair(studies, view);
}

// The broken hall: torn, then bound with rope, then with a new coil, then sound again. Each is seen by the
// walker at the repair bench, from the helm and from outside.
void appendRepairStudies(Studies& studies, const JourneyState& start) {
    // One row is one state of the hall and up to three views of it. A null helm means that the row
    // has the bench view only, and its outside name is then never read. The four rows so make 3 +
    // 3 + 1 + 3 = 10 studies.
    struct Repair {
        int hull;
        bool spare, emergency, bandage;
        const char *bench, *helm, *outside;
    };
    constexpr Repair Repairs[] = {
        {0, true, true, false, "broken", "grounded", "torn"},
        {58, false, false, true, "binding", "limping", "bound"},
        {100, false, false, false, "fitting", nullptr, nullptr},
        {100, false, false, false, "running", "aligned", "bronze"},
    };
    for (const Repair& repair : Repairs) {
        JourneyState journey = start;
        journey.hull = repair.hull;
        journey.spare = repair.spare;
        journey.emergency = repair.emergency;
        journey.bandage = repair.bandage;
        // Taken once the repair is set, and shared by the three views below: they move the player
        // but not the hall, so the frame stays right for all of them.
        const VimanaPoseFrame frame = vimanaPoseFrame(journey);

        JourneyState atBench = journey;
        atBench.playerPos = hallToWorld(journey, frame, {1.851, 0.46, -4.067});
        atBench.place = WalkZone::lowerRoom;
        atBench.yaw = 0.592;
        atBench.pitch = -0.595;
        // Fitting and running have the same hull, spare, emergency and bandage. What sets the
        // fitting view apart is this cue and note, which belong to the moment when the coil has
        // just gone in.
        if (!repair.helm) {
            atBench.actionCue = 0.381;
            showNote(atBench, Note::coilFitted, 3.3);
        }
        appendStateStudy(studies, repair.bench, atBench, 464);
        if (!repair.helm) continue;

        JourneyState atHelm = journey;
        atHelm.playerPos = journey.shipPos;
        atHelm.yaw = journey.heading;
        atHelm.pitch = -0.218;
        atHelm.pilot = atHelm.aboard = true;
        atHelm.place = WalkZone::outside;
        appendStateStudy(studies, repair.helm, atHelm, 464);

        // Starts from the helm view and puts the player back where the journey began, off the
        // hall. The camera is then placed in the hall's own coordinates, so it keeps its angle on
        // the hall wherever the start has it. This view is at 57, the other two at 464.
        JourneyState ashore = atHelm;
        ashore.playerPos = start.playerPos;
        ashore.pilot = ashore.aboard = false;
        studies.push_back({repair.outside,
                           aimStudyCamera(hallToWorld(journey, frame, {7.74, 1.454, -11.39}),
                                          hallToWorld(journey, frame, {1.711, 1.841, -4.051})),
                           0, 57, true, ashore});
    }
}

using NamedTime = std::pair<const char*, double>;

void appendHeldStudies(Studies& studies, const JourneyState& start) {
    JourneyState journey = heldAt(start, HighOverValley);
    journey.pilot = true;
    journey.pitch = -0.071;
    // Only the first row names its type. That is enough for the compiler to work out the type of
    // the whole list; with bare braces throughout, the loop would not compile.
    for (const auto& [name, time] : {NamedTime{"grip", 48}, {"helm-night", 344}, {"helm-rain", 517}})
        appendStateStudy(studies, name, journey, time);
    // The same copy goes on, now without a pilot and looking further down. Night is at 344 in both
    // loops, so helm-night and hold-night differ only in pilot and pitch.
    journey.pilot = false;
    journey.pitch = -0.231;
    for (const auto& [name, time] :
         {NamedTime{"hold", 47}, {"hold-dusk", 181}, {"hold-night", 344}, {"hold-rain", 503}})
        appendStateStudy(studies, name, journey, time);
}

// The hall before the twin falls, all through a day.
void appendTwinFallsDay(Studies& studies, const JourneyState& start) {
    JourneyState journey = heldAt(start, {2097.525, 417.686, -1290.499});
    // Yaw and heading are set together, so that the player looks where the hall points.
    journey.yaw = journey.heading = -1.216;
    journey.pitch = -0.071;
    journey.pilot = false;
    constexpr NamedTime Day[] = {{"twin-day", 693},        {"twin-fall", 200},    {"twin-storm", 245},
                                 {"twin-strike", 378.446}, {"twin-echo", 378.91}, {"twin-quiet", 379.722},
                                 {"twin-far", 400.1693},   {"twin-night", 365},   {"twin-wash", 467},
                                 {"twin-rain", 515},       {"twin-after", 598}};
    for (const auto& [name, time] : Day) {
        // The rows are not in order of time, so the ash is worked out afresh for each and never
        // carried over. There is none at 200, before the fall begins to settle, a full load at
        // 365, and none again at 598.
        journey.ashLoad = settledAsh(time);
        appendStateStudy(studies, name, journey, time);
    }
    journey.pilot = true;
    // Set by hand, since settledAsh(238) would already be a little above 0.
    journey.ashLoad = 0;
    appendStateStudy(studies, "twin-eye", journey, 238);
}

void appendReedBendStudies(Studies& studies, const JourneyState& start) {
    constexpr NamedTime Weathers[] = {
        {"reed-tempest", 243}, {"reed-strike", 241.7986}, {"reed-shadow", 242.971}, {"reed-clear", 14},
        {"reed-dusk", 182},    {"reed-night", 344},       {"reed-rain", 523},       {"reed-morning", 609}};
    for (const auto& [name, time] : Weathers) appendStateStudy(studies, name, start, time);

    // Takes a direction of length 1, not a point to look at, and stores it unchanged. These
    // studies carry an empty state and false where those with a journey have true, so nothing of
    // the start enters them.
    const auto addShore = [&](const char* name, Vec3 eye, Vec3 dir) {
        studies.push_back({name, {eye, dir}, 0, 17, false, {}});
    };
    constexpr Vec3 upRiver{-0.9376718347623, 0.009843341036323, 0.3473825541544};
    addShore("shore-left", {2398.557967183, 124.17, -1415.795706755},
             {-0.9320545786745, 0.1097320817602, 0.345301509705});
    addShore("shore-water", {2390.737812509, 124.0893252603, -1414.589542011}, upRiver);
    addShore("shore-gate", {2386.542634169, 124.6327785616, -1406.545281229}, upRiver);
    appendStudy(studies, "shore-rock", {2376.8, 122.78, -1422.6}, {2366, 120.5, -1421.1}, 0, 17, 0);
    appendStudy(studies, "shore-sweep", {2411, 123.7, -1438}, {2373, 121, -1464}, 0, 17, 0);
}

// Each bell hangs still, is struck, and is answered.
void appendBellStudies(Studies& studies, const JourneyState& start) {
    struct Stroke {
        const char* name;
        int rung;
        double echoSeconds;
    };
    constexpr Stroke Strokes[] = {{"still", 0, 0}, {"strike", 1, 5.127}, {"return", 1, 4.405}};
    // Relies on the site numbers running without a gap from RainHouse to FoldCamp. Each number
    // also goes into the names, as in bronze-1-strike, so renumbering the sites would rename the
    // studies.
    for (int site = RainHouse; site <= FoldCamp; ++site)
        for (const Stroke& stroke : Strokes) {
            const Vec3 bell = siteAnchorPoint(site, SiteAnchorTable[site].bellOffset);
            // The eye stands to one side of the bell, and at FoldCamp on the other side. The
            // offset is added in world axes; only the bell's own place is worked out from the
            // site.
            const Vec3 eye = bell + Vec3{site == FoldCamp ? -0.97 : 1.138, EyeHeight, -1.356};
            // The count of bells is the site's number, plus one once this bell is struck: site 1
            // has 1 while still, then 2 in both later views.
            appendFixtureStudy(studies, start, "bronze-" + std::to_string(site) + "-" + stroke.name, eye,
                               bell + 1.842 * WorldUp, site + stroke.rung, 0, 1);
            if (stroke.rung == 0) continue;
            // The reference is to the study just appended, so nothing may be appended between that
            // call and these lines. From strike to return, echoSeconds goes down from 5.127 to
            // 4.405. The still view has left the loop body already and keeps the echo it was
            // given.
            BellState& bells = studies.back().state.bellState;
            bells.echo = BellEcho::rung;
            bells.echoSeconds = stroke.echoSeconds;
        }
}

void appendSiteBellStudy(Studies& studies, const JourneyState& start, const SiteBellView& view) {
    // Eye and target are offsets from the site, and both go through siteAnchorPoint. Rows of
    // SiteBellView therefore never hold world coordinates.
    const auto& [name, site, eye, target] = view.view;
    appendFixtureStudy(studies, start, name, siteAnchorPoint(site, eye), siteAnchorPoint(site, target),
                       view.bells, view.front, view.wind);
}

}  // namespace

void appendStoryStudies(Studies& studies, const JourneyState& start) {
    addEach(studies, start, FlightRigs, addRigStudies);
    appendErrandStudies(studies, start);
    addEach(studies, start, HoverDeck, addHoverDeckStudy);
    addEach(studies, start, SeamViews, addSeamStudy);
    addEach(studies, start, Flocks, addFlockStudy);
    addEach(studies, start, Beasts, addAnimalStudy);
    appendStateStudy(studies, "wild-trail", start, 7.2);
    addEach(studies, start, Boats, addScheduledBoatStudy);
    appendStartWalk(studies, start);
    // Stems, falls and drops are made from their row alone, without the journey, which is why they
    // do not go through addEach.
    for (const StemView& view : TreeStems) addPlaceStemStudy(studies, view);
    for (const TimedView& view : FallsAndSky) addDropStudy(studies, view);
    addEach(studies, start, HighAbove, addHeldHallStudy);
    appendMassStudies(studies);
    addEach(studies, start, PalmRim, addHeldHallStudy);
    for (const TimedView& view : Drops) addDropStudy(studies, view);
    addEach(studies, start, LookoutMoments, addHallPoseStudy);

    // The room maker takes the hall's place and support from its base, so the hall must be in the
    // air before the call. The support is cleared along with landed, or the floor would be worked
    // out for a hall that still rests on the ground. The player's place need not be set, as the
    // maker replaces it.
    JourneyState inside = start;
    inside.shipPos = HighOverValley;
    inside.landed = false;
    inside.support = {};
    inside.hold = true;
    addEach(studies, inside, Rooms, addHallInteriorStudy);
    appendRepairStudies(studies, start);
    addEach(studies, inside, RoomsInWeather, addHallInteriorStudy);
    appendHeldStudies(studies, start);
    appendTwinFallsDay(studies, start);
    addEach(studies, inside, BedInStorm, addHallInteriorStudy);
    appendReedBendStudies(studies, start);
}

void appendPlaceStudies(Studies& studies, const JourneyState& start) {
    for (const StudyView& view : GhatViews) addGhatStudy(studies, view);
    // The weather is the outer loop, so all the fair views come before all the front ones. Each
    // pass appears twice with the same eye and target, for example as fair-x and front-x, with the
    // wind from the matching column.
    for (const double front : {0.0, 1.0})
        for (const PassView& view : PassViews)
            appendFixtureStudy(studies, start, (front > 0 ? "front-" : "fair-") + std::string(view.name),
                               view.eye, view.target, 1, front, front > 0 ? view.frontWind : view.fairWind);
    for (const SiteBellView& view : LanternAnswers) appendSiteBellStudy(studies, start, view);
    appendBellStudies(studies, start);
    for (const SiteView& view : SiteArrivals) addSiteStudyPair(studies, view);
    for (const SiteBellView& view : LitChart) appendSiteBellStudy(studies, start, view);
    for (const SiteView& view : SiteWalks) addSiteStudyPair(studies, view);
    // The eye is an offset from the site, but the target is a point in the world.
    addGreyStudy(studies, "wind-reveal", siteAnchorPoint(WindSteps, {-27, 2.512, 26.66}), {-4438, 839, 384},
                 0);
    addGreyStudies(studies, WindStepsRim);
    for (const SiteView& view : SiteCorners) addSiteStudyPair(studies, view);
    addGreyStudies(studies, CampAndFallStream);
    addGreyStudies(studies, FanTable);
    addGreyStudies(studies, GlidesAndDocks);
    addGreyStudies(studies, BarAndBraid);
    addGreyStudies(studies, LongFold);
}
