/*
 * Turns table rows, journey states and regions into named studies, appended to a list that the
 * caller owns. Points given relative to a site, the ghat or the hall are first brought into world
 * coordinates; then appendStudy makes the record, while appendStateStudy builds its own from the
 * pose of a journey. Heights that depend on the terrain come from groundHeightAt, so those views
 * follow the ground if it changes. Twins and families are appended in a fixed order, which is also
 * their order in the list.
 */
#include "album/study_makers.h"

#include <algorithm>
#include <utility>

#include "journey/start_planning.h"
#include "world/layout/reed_bend.h"
#include "world/layout/sites.h"
#include "world/layout/tarn.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"
#include "world/vegetation/great_trees.h"

namespace {

// Both twins of a grey study use this time, so that they differ in light alone; fixture studies
// use it too.
constexpr double GreyTime = 47;

// One region and the list that its views go to.
struct RangeFamily {
    // The references must outlive the family, which is meant for the length of one call. The
    // region has to stay declared before focus and ahead, because their initialisers read it and
    // members are initialised in order of declaration.
    Studies& studies;
    const std::string& name;
    const RegionRecord& region;
    const Vec3 focus = region.floor, ahead = directionFromYaw(region.inbound);

    // An empty suffix gives the view the bare name of the family.
    void add(const char* suffix, Vec3 eye, Vec3 target, int light, double roll = 0) const {
        appendStudy(studies, name + suffix, eye, target, light, DayTime, roll);
    }
};

bool isMassif(const RegionRecord& region) { return region.kind == High || region.kind == Low; }

// At least so far above the ground, and so high.
Vec3 raised(Vec3 point, double rise, double lowest = -1e9) {
    // The largest of three heights wins, so a point is lifted but never lowered. At y 100 over
    // ground at 50, a rise of 68 gives 118; over ground at 20 it stays at 100.
    point.y = std::max({point.y, lowest, groundHeightAt(point) + rise});
    return point;
}

// Without a massif the target is simply a point ahead of the focus and a little above it. For a
// massif the negative rise puts it below the surface at the profile point: 97 under the ground at
// a heightScale of 1, 48.5 at 0.5.
Vec3 rimPoint(const RangeFamily& family) {
    const RegionRecord& region = family.region;
    if (!isMassif(region)) return family.focus + 401 * family.ahead + 32 * WorldUp;
    return aboveGround(profilePoint(region), -97 * region.heightScale);
}

// Expects a region with a tarn; addRangeStudies calls it for Meadow only.
void addTarnStudies(const RangeFamily& family) {
    const TarnSite tarn = seededRegionFeature(family.region);
    const Vec3 lake = tarn.position, ahead = family.ahead;
    Vec3 shore = lake - tarn.halfLength * ahead;
    // Walks backwards from the near end of the lake until the eye stands at least 7 clear of the
    // water. The step limit ends the walk even where that distance is never reached.
    for (int step = 0; step < 146 && waterSignedDistance(shore) < 7; ++step) shore += -ahead;
    family.add("-shore", aboveGround(shore, EyeHeight), lake + 4 * WorldUp, 0);
    family.add("-water", lake - 192 * ahead + 276 * rightOf(ahead) + 368 * WorldUp, lake, 0);
    family.add("-landing", family.focus - 1185 * ahead + 401 * WorldUp, family.focus + 172 * ahead, 0);
}

// The four side views are mirrored in pairs: a negative aside lies to the left of the axis, and
// the roll changes sign with it.
void addMassifStudies(const RangeFamily& family, Vec3 rim) {
    const RegionRecord& region = family.region;
    const Vec3 axis = directionFromYaw(region.frameAngle);
    const auto beside = [&](double ahead, double aside, double aboveRim, double aboveFloor) {
        const Vec3 point = region.centre + (region.reach + ahead) * axis + aside * rightOf(axis);
        // The eye keeps both its height over the rim and its clearance over the ground, whichever
        // asks for more.
        return raised(point, aboveFloor, rim.y + aboveRim);
    };
    const double s = region.heightScale;
    family.add("-other", beside(-421, -831, 254 * s, 83), rim, GreyForm, 0.11);
    family.add("-west", beside(-366, -649, 395 * s, 144), rim, GreyForm, 0.12);
    family.add("-near", beside(-421, 831, 254 * s, 83), rim, GreyForm, -0.11);
    family.add("-east", beside(-366, 649, 395 * s, 144), rim, GreyForm, -0.12);
    family.add("-head", beside(-1476, 0, 352, 107), rim, GreyForm);
}

}  // namespace

// The offset is added along the world axes, without any turning. The site must be a valid row of
// SiteAnchorTable.
Vec3 siteAnchorPoint(int site, Vec3 offset) { return SiteAnchorTable[site].position + offset; }

// The rise counts from the ground at the shifted point, not from the ground at the start.
Vec3 startLocalGroundPoint(double forward, double side, double rise) {
    const Vec3 ahead = directionFromYaw(startRecord.heading);
    return aboveGround(startRecord.start + forward * ahead + side * rightOf(ahead), rise);
}

// The y passed in is dropped, so callers may leave it at 0.
Vec3 aboveGround(Vec3 point, double rise) { return {point.x, groundHeightAt(point) + rise, point.z}; }

void appendStudies(Studies& studies, std::span<const StudyView> views) {
    for (const StudyView& view : views)
        appendStudy(studies, view.name, view.eye, view.target, view.light, view.time, view.roll);
}

void appendStateStudy(Studies& studies, std::string name, JourneyState state, double time) {
    // The watch must be set before the pose is computed, or the view would belong to another
    // moment than the stored time.
    state.watch = time;
    studies.push_back({std::move(name), computeViewPose(state), 0, time, true, state});
}

void appendFixtureStudy(Studies& studies, const JourneyState& base, std::string name, Vec3 eye, Vec3 target,
                        int bells, double front, double wind) {
    appendStudy(studies, std::move(name), eye, target, 0, GreyTime, 0);
    // Patches the record just appended, so nothing may be appended in between. The base is copied
    // first and then overwritten in its three bell fields; the caller's journey stays as it was.
    StudyRecord& study = studies.back();
    study.fixture = true;
    study.state = base;
    study.state.bellState.bells = bells;
    study.state.bellState.front = front;
    study.state.bellState.wind = wind;
}

void addGreyStudy(Studies& studies, const std::string& name, Vec3 eye, Vec3 target, double roll) {
    appendStudy(studies, name + "-grey", eye, target, GreyForm, GreyTime, roll);
    appendStudy(studies, name, eye, target, 0, GreyTime, roll);
}

// Only the roll is taken over from a row; its light and time give way to those of the twins.
void addGreyStudies(Studies& studies, std::span<const StudyView> views) {
    for (const StudyView& view : views) addGreyStudy(studies, view.name, view.eye, view.target, view.roll);
}

void addMassStudyPair(Studies& studies, const TimedView& view) {
    appendStudy(studies, view.name, view.eye, view.target, 0, view.time, 0);
    appendStudy(studies, view.name + std::string("-mass"), view.eye, view.target, GreyForm, view.time, 0);
}

void addGhatStudy(Studies& studies, const StudyView& view) {
    addGreyStudy(studies, view.name, ghatLocalToWorld(view.eye), ghatLocalToWorld(view.target), 0);
}

void addSiteStudyPair(Studies& studies, const SiteView& view) {
    addGreyStudy(studies, view.name, siteAnchorPoint(view.site, view.eye),
                 siteAnchorPoint(view.site, view.target), 0);
}

void addBerthStudy(Studies& studies, const StudyView& view) {
    appendStudy(studies, view.name, siteAnchorPoint(RainHouse, view.eye),
                siteAnchorPoint(RainHouse, view.target), 0, DayTime, 0);
}

void addHallFrameStudy(Studies& studies, const JourneyState& journey, const std::string& name,
                       const StudyView& view, std::int32_t light) {
    // One frame serves both eye and target, so they stay fixed to each other in the hall. The
    // light comes from the parameter, not from the row.
    const VimanaPoseFrame frame = vimanaPoseFrame(journey);
    appendStudy(studies, name, hallToWorld(journey, frame, view.eye),
                hallToWorld(journey, frame, view.target), light, view.time, 0);
}

void addPlaceStemStudy(Studies& studies, const StemView& view) {
    const GreatTreeRecord& tree = greatTreeTable()[view.tree];
    appendStudy(studies, view.name, aboveGround({tree.x + view.dx, 0, tree.z + view.dz}, view.rise),
                greatTreeStemPoint(tree, view.fraction), 0, view.time, 0);
}

void addDropStudy(Studies& studies, const TimedView& view) {
    appendStudy(studies, view.name, view.eye, view.target, 0, view.time, 0);
}

// Opening and Wild regions add nothing. Otherwise a full family has five views, with three more
// for a Meadow or five more for a massif.
void addRangeStudies(Studies& studies, const std::string& name, const RegionRecord& region, bool discovery) {
    if (region.kind == Opening || region.kind == Wild) return;
    const RangeFamily family{studies, name, region};
    const Vec3 focus = family.focus, ahead = family.ahead;
    const int light = discovery ? AsInPlay : GreyForm;

    // Lifted where needed to clear the ground by 68; the lit view further down reuses this eye.
    const Vec3 approach = raised(focus - 427 * ahead + 75 * rightOf(ahead) + 144 * WorldUp, 68);
    const Vec3 floor = aboveGround(focus + 30 * ahead, EyeHeight), rim = rimPoint(family);
    family.add("", approach, focus + 54 * ahead, light);
    family.add("-rim", floor, rim, light);
    if (discovery) return;

    const Vec3 far = focus - 1744 * ahead + 1366 * rightOf(ahead) + 1034 * WorldUp;
    family.add("-range", raised(far, 330), focus + 308 * ahead - 167 * WorldUp, GreyForm);
    family.add("-light", approach, focus + 55 * ahead, 0);
    family.add("-rim-light", floor, rim, 0);
    if (region.kind == Meadow) addTarnStudies(family);
    if (isMassif(region)) addMassifStudies(family, rim);
}
