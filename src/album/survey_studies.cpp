/*
 * Builds a long list of named camera views by appending to one shared Studies list.
 * appendSurveyStudies binds that list and the starting journey state into a Survey and passes it
 * to the group functions in turn, so their call order there is the order of the list. The groups
 * mix coordinates written out here, tables from the study_data headers, and points computed from
 * the road, the river and the ground. Views made here go through Survey, while the tables and the
 * hall's views go to the list through helpers of the album.
 */
#include "album/survey_studies.h"

#include <algorithm>
#include <string>

#include "album/journey_studies.h"
#include "album/study_data_falls.h"
#include "album/study_data_far.h"
#include "album/study_data_fold.h"
#include "album/study_data_hall.h"
#include "album/study_data_rain_house.h"
#include "journey/start_planning.h"
#include "world/layout/road.h"
#include "world/layout/sites.h"
#include "world/surface/surface.h"
#include "world/terrain/landforms.h"

namespace {

// BankShot and OppositeShot in the header write out this same point as their target. Move them
// together, or the face series and the two shots stop aiming at one place.
constexpr Vec3 FaceCentre{0, 1300, -45};

// One list with what all its parts need.
struct Survey {
    // Both members are references, so a Survey must not outlive the list and the state it was made
    // from. The const methods can still append, because const does not reach through a reference.
    Studies& studies;
    const JourneyState& start;

    void add(const std::string& name, Vec3 eye, Vec3 target, int light = 0, double time = DayTime,
             double roll = 0) const {
        appendStudy(studies, name, eye, target, light, time, roll);
    }
    // Takes the roll from the shot. Unlike the overload above, it has no default for light, so the
    // caller has to choose one.
    void add(const std::string& name, const SurveyShot& shot, int light, double time = DayTime) const {
        add(name, shot.eye, shot.target, light, time, shot.roll);
    }
    // The player's first look, without the journey.
    void addFirstLook(const std::string& name, int light, double time) const {
        // The pose comes from the start state as it was handed in. Light and time therefore change
        // the picture but not the eye or its direction.
        studies.push_back({name, computeViewPose(start), light, time, false, {}});
    }
};

// Puts nothing between stem and number, so a stem brings its own dash: "road-" with 925 gives
// "road-925", "river-sun" with 9 gives "river-sun9".
std::string numbered(const char* stem, int number) { return stem + std::to_string(number); }

void appendHallStudies(const Survey& survey) {
    const Vec3 landed = siteAnchorPoint(RainHouse, {0, 0.008, 0});
    // "flyby" and "return-bank" are a mirrored pair: their eyes differ in the sign of x, and of
    // the four numbers that follow, three change sign while -0.22 stays. Change one and the other
    // has to follow.
    const VehicleView views[] = {
        {"tied", survey.start.shipPos, survey.start.heading, 0, -0.16, 0, 0, true},
        {"skim", startRecord.ship + 14 * WorldUp, survey.start.heading, 0, 0.126, 0, 34, false},
        {"ascent", {1627, 468, -1214}, -1.74, -0.32, 0.179, 0.322, 112, false},
        {"flyby", BankShot.eye, -0.372, -0.49, -0.22, -0.632, 139, false},
        {"return-bank", OppositeShot.eye, 0.372, 0.49, -0.22, 0.632, 139, false},
        {"turn", {-1047, 1629, -573}, -0.64, 0.383, -0.47, -0.251, 69, false},
        {"flared", {-1400.6666666666667, 1373, -356}, -0.606, 0, -0.754, 0, 12, false},
        {"low", {-1450.6666666666667, 1338, -288}, -Pi / 2, 0, -1, 0, 6, false},
        {"end", landed, -Pi / 2, 0, -0.16, 0, 0, true},
        {"out", landed, Pi / 2, 0, -0.086, 0, 0, true},
        {"lookback", landed, -Pi / 2, 0, -0.086, Pi, 0, true},
    };
    addEach(survey.studies, survey.start, views, addVehicleViewStudies);

    // Each portrait enters the list three times, told apart by the suffix. The light passed on is
    // the variant's, not the view's own; the details below keep theirs.
    constexpr std::pair<const char*, int> Variants[] = {
        {"", AsInPlay}, {"-grey", GreyForm}, {"-shape", HallAlone}};
    for (const auto& [suffix, light] : Variants)
        for (const StudyView& view : HallPortraits)
            addHallFrameStudy(survey.studies, survey.start, view.name + std::string(suffix), view, light);
    for (const StudyView& view : HallDetails)
        addHallFrameStudy(survey.studies, survey.start, view.name, view, view.light);
}

void appendAtlas(const Survey& survey) {
    // The kinds are written out, so a new RegionKind gets no atlas studies until it is added here.
    for (const RegionKind kind : {Meadow, Pass, Steps, High, Low})
        addRangeStudies(survey.studies, "atlas-" + std::string(regionKindName(kind)),
                        nearestRegionOfKind(0, kind), false);
}

void appendSunSeries(const Survey& survey) {
    survey.add("bank-reverse", BankShot, EastForm);
    survey.add("opposite-reverse", OppositeShot, EastForm);
    survey.add("river-reverse", riverShot(), EastForm);
    // The hour goes in as the light, not as the time: "river-sun9" has light 9 and is taken at
    // DayTime like the others. Both ends count, so eleven hours with five views make 55 studies.
    for (int hour = 9; hour <= 19; ++hour) {
        survey.add(numbered("river-sun", hour), riverShot(), hour);
        survey.add(numbered("bank-sun", hour), BankShot, hour);
        survey.add(numbered("opposite-sun", hour), OppositeShot, hour);
        survey.add(numbered("crest-sun", hour), {1430, 1250, -1448}, {0, 1130, 31}, hour);
        survey.add(numbered("ground-sun", hour), startRecord.start + EyeHeight * WorldUp, {0, 871, -682},
                   hour);
    }
}

// Metres ahead of the start, to its right and above the ground.
struct StartView {
    const char* name;
    // The third number is the height here, while in world points it is the second. "edge-block"
    // has its eye 3.81 ahead, 1.34 to the right and 1.6 up; appendStartViews turns such triples
    // into world points.
    Vec3 eye, target;
};
constexpr StartView FirstSteps[] = {
    {"first-step", {1, 0, 1.6}, {8, 0, 0.31}},
    {"edge-block", {3.81, 1.34, 1.6}, {5.37, 2.41, 0.19}},
    {"road-down", {2, 0, 1.6}, {2.93, 0.12, 0.14}},
    {"foot-turn", {8, 0, 1.6}, {23, 4.7, 0.51}},
};
// Apart from FirstSteps because the branch and road studies stand between the two in the list.
constexpr StartView AlongTheStrip[] = {
    {"roots", {5, -2.7, 1.6}, {7.6, -6.4, 1.18}},      {"bough", {6, -0.3, 1.6}, {8, -6.4, 6.77}},
    {"wildflowers", {3, 0.62, 1.6}, {5.8, 2.1, 0.3}},  {"corridor", {7, 0, 1.6}, {33, 0, 1.36}},
    {"reverse-path", {24, 1.4, 1.6}, {4, -1.7, 3.52}}, {"under-tree", {11, -5.81, 1.6}, {8, -6.4, 8.8}},
    {"first-climb", {32, 1, 16}, {7, 1.75, 4.9}},      {"grove", {34, -11, 38}, {2, -6, 0.18}},
    {"thicket", {27, 2, 3}, {34, 18.1, 4.5}},          {"guide", {19, 0, 1.6}, {31, 0, 2.1}},
};

// Leaves light, time and roll at the defaults of Survey::add, so these views have light 0 and
// DayTime.
void appendStartViews(const Survey& survey, std::span<const StartView> views) {
    const auto ground = [](Vec3 p) { return startLocalGroundPoint(p.x, p.y, p.z); };
    for (const StartView& view : views) survey.add(view.name, ground(view.eye), ground(view.target));
}

void appendStartStudies(const Survey& survey) {
    appendStartViews(survey, FirstSteps);
    // The eyes stand at 0, 0.25, 0.5 and 0.75 of the path and look 0.28 further on. The last would
    // look to 1.03, so the target is held at 1.0, the end of the path.
    for (int i = 0; i < 4; ++i)
        survey.add(numbered("branch-", i), aboveGround(startRiverPathPoint(0.25 * i), EyeHeight),
                   aboveGround(startRiverPathPoint(std::min(0.25 * i + 0.28, 1.0)), 0.29));
    // Looks along the road towards smaller x: "road-925" aims at the road point for 913.
    for (const int x : {925, 1105, 1413, 1807, 1887, 2023, 2249, 2307, 2362, 2507})
        survey.add(numbered("road-", x), aboveGround(roadPointAt(x), EyeHeight),
                   aboveGround(roadPointAt(x - 12), 0.67));
    appendStartViews(survey, AlongTheStrip);

    // Ten moments a thirtieth apart, from DayTime to DayTime + 0.3. The divisor has to be 30.0:
    // with whole numbers i / 30 would be 0 for all ten.
    for (int i = 0; i < 10; ++i) survey.addFirstLook(numbered("dawn-time-", i), 0, DayTime + i / 30.0);
    const Vec3 gaze = computeViewPose(survey.start).dir;
    for (int i = 0; i < 10; ++i) {
        // The eye advances 0.12 for each thirtieth of time, a pace of 3.6 per unit of time. Adding
        // the same gaze to the moved eye keeps the direction of the first look throughout.
        const Vec3 eye = startLocalGroundPoint(4 + 0.12 * i, 0, EyeHeight);
        survey.add(numbered("walk-time-", i), eye, eye + gaze, 0, DayTime + i / 30.0);
    }

    survey.add("chin-grey", {876, 1200, -861}, {95, 1155, -354}, GreyForm);
    // Eye and target are those of the "ground-sun" series, repeated here in GreyForm and in light
    // 0 so that the pictures can be laid side by side.
    const SurveyShot fromStart{startRecord.start + EyeHeight * WorldUp, {0, 871, -682}};
    survey.add("trail-grey", fromStart, GreyForm);
    survey.addFirstLook("trail-live-grey", GreyForm, DayTime);
    survey.add("trail-match", fromStart, 0);
}

void appendFoldStudies(const Survey& survey) {
    appendStudies(survey.studies, ThroatAndCrags);
    // The range views send both eye and target through the same rotation, which keeps their
    // distances and angles to each other. Before it, the two eyes mirror each other in x. The
    // target of "sternum" is given without the rotation.
    const Vec3 north = rotateAboutBendPivot({0, 747, -2400});
    survey.add("range-east", rotateAboutBendPivot({2940, 2320, -2438}), north, GreyForm);
    survey.add("range-west", rotateAboutBendPivot({-2940, 2320, -2438}), north, GreyForm);
    survey.add("sternum", rotateAboutBendPivot({157, 1726, -2190}), {0, 1119, -288}, GreyForm);
    appendStudies(survey.studies, RiverPortraits);
}

// From the road down to the water; past the island to its northern channel.
void appendRiverWalks(const Survey& survey) {
    for (const int x : {380, 801, 1156, 1280, 1470, 1850, 2300, 2780, 3280}) {
        // Picks the x of the water to look at: 380 looks on to 461, 801 back to 739, 1850 back to
        // 1779. The three stops by the island, 1156, 1280 and 1470, share 1280 and aim at the side
        // channel instead of the river's centre. The limits of byIsland belong to that branch, so
        // change them together.
        const double ahead = x < 700 ? x + 81 : x < 1000 ? x - 62 : x < 1550 ? 1280 : x - 71;
        const RiverSection water = riverCourseAt(ahead);
        const bool byIsland = x >= 1001 && x <= 1549;
        const double z = byIsland ? riverSideChannelCentre(water, 1) : water.centreZ;
        survey.add(numbered("walk-", x), aboveGround(roadPointAt(x), EyeHeight), {ahead, water.level + 3, z});
    }
    // Two views from one eye, 44 to either side along the road: 431 looks to 387 for "upper" and
    // to 475 for "lower".
    for (const int x : {431, 663, 739, 783, 831, 907, 1007, 1098, 1241}) {
        const Vec3 eye = aboveGround(roadPointAt(x), EyeHeight);
        survey.add(numbered("upper-", x), eye, aboveGround(roadPointAt(x - 44), 2.3));
        survey.add(numbered("lower-", x), eye, aboveGround(roadPointAt(x + 44), 2.3));
    }
}

void appendFaceSeries(const Survey& survey) {
    appendStudies(survey.studies, FaceDetails);
    for (const int d : {720, 1120, 1750}) {
        // The factor 1.0 makes a double of d, since braces refuse to narrow an int variable.
        survey.add(numbered("east-", d), {d * 1.0, 1312, -52}, FaceCentre, GreyForm);
        survey.add(numbered("west-", d), {-d * 1.0, 1312, -52}, FaceCentre, GreyForm);
        // The eye rises with the distance, to 1813.4 at 720 and 2555 at 1750, so that it looks
        // down on the face at nearly the same slope from near and far.
        survey.add(numbered("front-", d), {0, 0.72 * d + 1295, -d * 1.0}, FaceCentre, GreyForm);
    }
    survey.add("black-east", {1320, 1310, -61}, FaceCentre, BlackForm);
    survey.add("black-west", {-1320, 1310, -61}, FaceCentre, BlackForm);
    // The number in these names is the light itself. Just the bank views are rolled, by the same
    // -0.19 as BankShot.
    for (const int light : {3, 4, 5, 0}) {
        survey.add(numbered("rail-", light), {77, 1870, -656}, FaceCentre, light);
        survey.add(numbered("bank-", light), {744, 1670, -544}, FaceCentre, light, DayTime, -0.19);
        survey.add(numbered("far-side-", light), {-735, 1650, -320}, FaceCentre, light);
    }
}

void appendFallsStudies(const Survey& survey) {
    appendStudies(survey.studies, ValleySides);
    for (int i = 0; i < 8; ++i) {
        // The ring's centre is not the target, so the distance to the target changes from view to
        // view. Time moves on by 6 with each step, up to DayTime + 42 for "orbit-7".
        const Vec3 eye = Vec3{1330, 886, -637} + 581 * ringDirection(i, 8);
        survey.add(numbered("orbit-", i), eye, {1168, 858, -814}, 0, DayTime + 6 * i);
    }
    survey.add("source", {973, 1521, -1667}, {603, 897, riverCourseAt(603).centreZ});
    appendStudies(survey.studies, TwinFalls);
}

void appendWaterStudies(const Survey& survey) {
    for (const int x : {1662, 1749, 1793, 1837, 2297, 2411, 2789, 3308}) {
        // Eye and target both follow the side channel: "current-1662" floats 2.25 above the water
        // there and looks at 1626, close to the surface. Taking the level at both places keeps the
        // target on the water where the river falls.
        const RiverSection here = riverCourseAt(x), ahead = riverCourseAt(x - 36);
        const Vec3 eye{x * 1.0, here.level + 2.25, riverSideChannelCentre(here, 1)};
        survey.add(numbered("current-", x), eye,
                   {x - 36.0, ahead.level + 0.4, riverSideChannelCentre(ahead, 1)});
        // From 16 higher, down to a point 2.5 short of the edge of the bank.
        survey.add(numbered("gravel-", x), eye + 16 * WorldUp,
                   {x - 4.0, here.level, here.centreZ + riverBankHalfWidth(here, 1) - 2.5});
    }
    // The cameras stand still in both series, so what differs between neighbours comes from the
    // time.
    for (int i = 0; i < 10; ++i) {
        const double time = DayTime + i / 30.0;
        survey.add(numbered("current-time-", i), riverShot(), 0, time);
        survey.add(numbered("plunge-time-", i), {1425, 461, -1476}, {1097, 522, -1366}, 0, time);
    }

    appendStudies(survey.studies, BelowTheFalls);
    const RiverSection upper = riverCourseAt(939), lower = riverCourseAt(1189);
    survey.add("wind-pruned", aboveGround({939, 0, upper.centreZ + 128}, 3.6), {1011, 651, -1264});
    survey.add("ferns", aboveGround({1189, 0, lower.centreZ + lower.halfWidth + 8}, EyeHeight),
               {1151, 367, -1266});
    const Vec3 summit = aboveGround({155, 0, 488}, EyeHeight);
    survey.add("top", summit, {1184, 556, -1076});
    survey.add("retreat", summit, {0, 1275, -136}, GreyForm);
    survey.add("retreat-lit", summit, {0, 1275, -136});
    appendStudies(survey.studies, FromTheTerraces);
}

void appendRainHouseStudies(const Survey& survey) {
    for (const StudyView& view : RainHouseApproach) addBerthStudy(survey.studies, view);
    appendStudies(survey.studies, RainHouseRockEast);
    Vec3 low = aboveGround({-1023, 0, -908}, 67);
    // Keeps the eye at 714 or higher where the ground lies low: ground at 600 would give 667 and
    // is raised to 714, ground at 700 keeps its 767.
    low.y = std::max(low.y, 714.0);
    survey.add("col-low", low, {SiteAnchorTable[RainHouse].position.x, 1092, -288}, GreyForm);
    appendStudies(survey.studies, RainHouseRock);
}

void appendFarStudies(const Survey& survey) {
    constexpr std::pair<const char*, Vec3> Benches[] = {
        {"sun-bench", {-1267, 1272, -705}},    {"saddle-bench", {-1120, 1290, -1270}},
        {"west-bench", {-1044, 1354, -440}},   {"high-bench", {-1350, 1540, -1016}},
        {"shoulder-bench", {1284, 1257, 164}}, {"bend-bench", {1413, 1293, -1505}},
    };
    for (const auto& [name, eye] : Benches) {
        survey.add(name, eye, {0, 1158, -157}, GreyForm);
        // One side has to be a std::string, as two character pointers can't be added.
        survey.add(name + std::string("-lit"), eye, {0, 1158, -157});
    }

    appendStudies(survey.studies, ValleyFromAfar);
    survey.add("storm-below", {2912, 403, riverCourseAt(2912).centreZ}, {2914, 781, 482});
    Vec3 inStorm{-2033, 847, -783};
    // At least 11 above the surface, and not below 847: a surface at 800 leaves 847, one at 850
    // gives 861.
    inStorm.y = std::max(topSurfaceHeightAt(inStorm) + 11, inStorm.y);
    survey.add("storm-inside", inStorm, {-2219, 964, -3699});
    // These three times are absolute, not counted from DayTime as elsewhere.
    survey.add("rv-early", riverShot(), 0, 0);
    survey.add("rv-late", riverShot(), 0, 154);
    survey.add("rv-far", riverShot(), 0, 948);

    for (int i = 0; i < 12; ++i) {
        // Eye and target shift together, so the direction holds while the camera travels 1.25 per
        // 0.025 of time, which is 50 per unit of time.
        const double z = -1.25 * i;
        survey.add(numbered("air-run-", i), {-1676, 1925, -653 + z}, {-1316, 1210, -6266 + z}, 0,
                   DayTime + 0.025 * i);
    }
    appendStudies(survey.studies, OuterLands);
}

void appendFacePortraits(const Survey& survey) {
    appendStudies(survey.studies, FacePortraits);
    appendStudies(survey.studies, FacePlates);
    // The plates once more in GreyForm. Their roll has to be passed on by hand, or the pair would
    // not match.
    for (const StudyView& view : FacePlates)
        survey.add(view.name + std::string("-grey"), view.eye, view.target, GreyForm, DayTime, view.roll);
    appendStudies(survey.studies, HeadAndSummit);
}

}  // namespace

// A function, unlike the other two shots, because the eye is asked of the road on each call.
SurveyShot riverShot() { return {roadReferenceEye(), {0, 880, -702}}; }

void appendSurveyStudies(Studies& studies, const JourneyState& start) {
    const Survey survey{studies, start};
    appendHallStudies(survey);
    appendAtlas(survey);
    appendSunSeries(survey);
    appendFacePortraits(survey);
    appendStartStudies(survey);
    appendFoldStudies(survey);
    appendRiverWalks(survey);
    appendFaceSeries(survey);
    appendFallsStudies(survey);
    appendWaterStudies(survey);
    appendRainHouseStudies(survey);
    appendFarStudies(survey);
}
