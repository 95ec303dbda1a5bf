/*
 * Turns an eye and a target into a study record at the end of a list, and trims a finished list by
 * exact name, erasing in place what a filter does not want.
 */
#include "album/study.h"

#include <utility>

void appendStudy(Studies& studies, std::string name, Vec3 eye, Vec3 target, std::int32_t light, double time,
                 double roll) {
    StudyRecord study{std::move(name),           aimStudyCamera(eye, target), light, time, false, {},
                      vectorLength(target - eye)};
    study.pose.roll = roll;
    studies.push_back(std::move(study));
}

void keepPreviewStudies(Studies& studies) {
    std::erase_if(studies, [](const StudyRecord& study) {
        return study.name != "river-grey" && study.name != "bank-grey" && study.name != "opposite-grey";
    });
}

void keepCompareStudies(Studies& studies) {
    std::erase_if(
        studies, [](const StudyRecord& study) { return study.name != "river-grey" && study.name != "bank"; });
}

void keepShotStudy(Studies& studies, const std::string& runId) {
    // Drops the five characters of "shot-", so "shot-river-grey" leaves "river-grey"; an id of
    // fewer than five characters makes substr throw std::out_of_range.
    const std::string wanted = runId.substr(5);
    std::erase_if(studies, [&](const StudyRecord& study) { return study.name != wanted; });
}
