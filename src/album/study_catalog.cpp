/*
 * Gathers the catalogue by letting one helper after another append to the same list, so the order
 * of the calls is the order of the studies. Story and place studies join only in the authored
 * world, and the blind list ends after the river studies.
 */
#include "album/authored_studies.h"
#include "album/journey_studies.h"
#include "album/survey_studies.h"
#include "foundation/seed.h"
#include "journey/start_planning.h"

namespace {

void appendTrail(Studies& studies, const JourneyState& start) {
    // The reach stays 0, since this pose comes from the journey and not from a target.
    studies.push_back({"trail", computeViewPose(start), 0, DayTime, false, {}});
    const Vec3 eye = startRecord.start + 15 * directionFromYaw(startRecord.heading) + 1.75 * WorldUp;
    appendStudy(studies, "trail-walk", eye, {1400, 396, -1108}, 0, DayTime, 0);
}

void appendRiverStudies(Studies& studies) {
    const auto add = [&](const char* name, const SurveyShot& shot, int light) {
        appendStudy(studies, name, shot.eye, shot.target, light, DayTime, shot.roll);
    };
    // Taken once, so that "river-grey" and "river" share exactly the same viewpoint.
    const SurveyShot river = riverShot();
    add("bank", BankShot, AsInPlay);
    appendStudy(studies, "return", {724, 1280, -870}, {1974, 251, -1345}, 0, DayTime, 0);
    appendStudy(studies, "gap", {1922, 768, -1375}, {60, 1164, -11}, 0, DayTime, 0);
    add("river-grey", river, GreyForm);
    add("river", river, AsInPlay);
    add("bank-grey", BankShot, GreyForm);
    add("opposite-grey", OppositeShot, GreyForm);
    add("opposite", OppositeShot, AsInPlay);
    addRangeStudies(studies, "discovery-east", nearestRegionOfKind(1, Opening), true);
    addRangeStudies(studies, "discovery-west", nearestRegionOfKind(-1, Opening), true);
}

}  // namespace

Studies buildStudyCatalog(const JourneyState& start, bool blind) {
    const bool authored = isAuthoredWorld();
    Studies studies;
    // Room in advance: up to 1100 studies can be appended without moving the records already
    // stored.
    studies.reserve(1100);
    appendTrail(studies, start);
    if (authored) appendStoryStudies(studies, start);
    appendRiverStudies(studies);
    if (blind) return studies;
    if (authored) appendPlaceStudies(studies, start);
    appendSurveyStudies(studies, start);
    return studies;
}
