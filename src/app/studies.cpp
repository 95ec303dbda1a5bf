/*
 * Works through game.studies one at a time, as photographs or as timing samples. showCurrentStudy
 * points the frame at the study and hands over its pose, time and light, so it has to run before
 * beginStudySample and finishStudyFrame, which both follow frame.study. finishStudyFrame then
 * either counts one timed frame or writes the picture with its log lines, and moves
 * game.loop.studyIndex on. After the last study it asks the game to quit.
 */
#include <algorithm>
#include <filesystem>
#include <ostream>

#include "app/frame_steps.h"
#include "foundation/run_log.h"
#include "world/rock/rock_body.h"
#include "world/rock/rock_column.h"
#include "world/surface/surface.h"
#include "world/weather/sky_light.h"

namespace {

constexpr int ProfileFrames = 48;  // timed of each study

// The second study of a name gets a file of its own, "...-2.png".
std::string photographPath(const Game& game, const StudyRecord& study) {
    if (!game.options.glassFolder) {
        const auto shown = game.studies.begin() + game.loop.studyIndex;
        // Counts only the studies ahead of this one: the third study called "top" finds two and
        // becomes "-top-3.png", while the first gets no number.
        const auto before = std::ranges::count(game.studies.begin(), shown, study.name, &StudyRecord::name);
        const std::string number = before == 0 ? "" : "-" + std::to_string(before + 1);
        return game.options.baseName + "-" + study.name + number + ".png";
    }
    std::filesystem::create_directories(GlassFolder);
    // The index modulo 16 keeps to sixteen names, so study 16 gets frame-0.png again.
    return std::string(GlassFolder) + "frame-" + std::to_string(game.loop.studyIndex % 16) + ".png";
}

void logFixture(const StudyRecord& study) {
    const JourneyState& state = study.state;
    const Vec3 player = state.playerPos;
    runLog() << "fixture " << study.name << " speed=" << horizontalLength(state.shipVel)
             << " agl=" << vimanaHeightAboveGround(state) << " landed=" << state.landed
             << " heading=" << state.heading << " orbit=" << state.orbit << " ship=" << player.x << ","
             << player.y << "," << player.z << std::endl;
}

// Where the lens stands: above which surface, and never inside rock or earth.
void logLens(const Game& game, const StudyRecord& study) {
    const Vec3 eye = study.pose.eye;
    const double support = topSurfaceHeightAt(eye);
    // Inside the fold footprint the rock column decides whether the eye is buried; elsewhere it is
    // buried when the ground lies higher than the eye.
    const bool interior =
        insideFoldFootprint(eye) ? rockColumnInside(rockColumnAt(eye)) : groundHeightAt(eye) > eye.y;
    runLog() << "lens " << study.name << " support=" << support << " clearance=" << eye.y - support
             << " interior=" << interior << " native=" << game.renderer.sceneWidth << "x"
             << game.renderer.sceneHeight << " atmosphere=" << !game.renderer.atmosphereOff() << std::endl;
}

void photographStudy(Game& game, const LoopFrame& frame) {
    const StudyRecord& study = *frame.study;
    const auto [eye, dir, roll, fov] = study.pose;
    const std::string path = photographPath(game, study);
    runLog() << "study " << study.name << " eye " << eye.x << " " << eye.y << " " << eye.z << " dir " << dir.x
             << " " << dir.y << " " << dir.z << " roll=" << roll << " light=" << game.renderer.studyLight
             << " time=" << frame.lightTime << std::endl;
    if (study.fixture) logFixture(study);
    logLens(game, study);
    writePhotoPngNow(*game.renderer.gpu, backBuffer(game.renderer), path);
}

// True once the study has all its samples.
bool countProfileFrame(Game& game, const StudyRecord& study) {
    // Returns false for 47 frames. The 48th clears the counter, so the next study starts from
    // zero, and logs the time since the game started, not since this study did.
    if (++game.loop.profileFrames < ProfileFrames) return false;
    game.loop.profileFrames = 0;
    runLog() << "profile " << study.name << " frames=" << ProfileFrames
             << " total_s=" << nowSeconds() - game.startTime << std::endl;
    return true;
}

}  // namespace

void showCurrentStudy(Game& game, LoopFrame& frame) {
    frame.study = &game.studies[game.loop.studyIndex];
    frame.pose = frame.study->pose;
    frame.lightTime = frame.study->time;
    game.renderer.studyLight = frame.study->light;
}

void beginStudySample(Game& game, const LoopFrame& frame) {
    beginProfileSample(game.profile, *game.renderer.gpu, frame.study->name, game.loop.frame,
                       game.loop.profileFrames);
}

void finishStudyFrame(Game& game, const LoopFrame& frame) {
    if (game.options.profile) {
        // Leaving early keeps the index, so the same study is shown again until its samples are
        // complete.
        if (!countProfileFrame(game, *frame.study)) return;
    } else {
        photographStudy(game, frame);
        game.guard.lastProgress = nowSeconds();  // the album takes hours
    }
    planTilesAnew(game);
    // The index now equals the size and names no study, so the quit request must take effect
    // before showCurrentStudy runs again.
    if (++game.loop.studyIndex == game.studies.size()) game.keys.quitRequested = true;
}
