/*
 * Builds study records from an eye and a target, and thins the list in place to the names that a
 * mode wants.
 */
#include "camera/study.h"

#include <utility>

void appendStudy(std::vector<StudyRecord>& studies, std::string name, Vec3 eye, Vec3 target,
                 std::int32_t light, double time, double roll) {
    StudyRecord study{std::move(name), aimStudyCamera(eye, target), light, time, false, {}};
    study.pose.roll = roll;
    studies.push_back(std::move(study));
}

void keepPreviewStudies(std::vector<StudyRecord>& studies) {
    std::erase_if(studies, [](const StudyRecord& study) {
        return study.name != "river-grey" && study.name != "bank-grey" && study.name != "opposite-grey";
    });
}

void keepCompareStudies(std::vector<StudyRecord>& studies) {
    std::erase_if(
        studies, [](const StudyRecord& study) { return study.name != "river-grey" && study.name != "bank"; });
}

void keepShotStudy(std::vector<StudyRecord>& studies, const std::string& runId) {
    // This drops the five characters of the prefix without checking them; a shorter runId makes
    // substr throw.
    const std::string wanted = runId.substr(5);
    std::erase_if(studies, [&](const StudyRecord& study) { return study.name != wanted; });
}
