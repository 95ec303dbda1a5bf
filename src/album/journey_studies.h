// Makers of the studies that show a moment of a journey: the hall moored with the errand half done, a boat
// passing, the lamp just lit. Each prepares the moment on a copy of `base`.
#pragma once

#include "album/study_makers.h"
#include "foundation/maths.h"
#include "journey/hall_zones.h"

// The rows of the tables in study_data_*.h: what each maker needs to know. `outside`: seen from outside;
// times are those of the journey's clock.
struct VehicleView {
    const char* name;
    Vec3 position;
    double heading, bank, pitch, orbit, speed;
    bool landed;
};
struct RigView {
    const char* name;
    Vec3 position, velocity;
    double yaw, pitch, heading, bank, orbit;
    int bells;
    double wind, front, airTime, time;
};
struct SeamView {  // points from the centre of the sky seam
    const char* name;
    Vec3 from, to;
    double time;
    bool pilot, ownView;  // ownView: as the game shows it
};
struct FlockView {  // points from the leading bird
    const char* name;
    int flock;
    double time;
    Vec3 eye, target;
};
struct AnimalView {  // the eye in the beast's frame
    const char* name;
    int animal;
    double time;
    Vec3 eye;
};
struct ScheduledBoatView {  // points from the boat
    const char* name;
    int boat;
    double time;
    Vec3 eye, target;
};
struct HeldHallView {
    const char* name;
    Vec3 position;
    double heading, pitch, time;
    bool pilot;
};
struct HoverDeckView {
    const char* name;
    double x, yaw, pitch, time;  // x: on the lookout
};
struct HallPoseView {
    const char* name;
    double x, height, pitch, yaw, time;
    bool outside;
    double lampTime;  // when it was kindled; below 0: it hangs unlit; below -1: not there
};
struct HallInteriorView {
    const char* name;
    WalkZone zone;
    Vec3 local;
    double turn, pitch;
    bool outside, shut;
    double time;
};
struct ErrandPropView {
    const char* name;
    double time, wheelAngle;
    bool outside;
};
struct WindStepsFerryView {
    const char* name;
    Vec3 local;
    double yaw, pitch, time;
    bool outside, diverted;
    double mooredAt;
};
struct WindStepsErrandView {
    const char* name;
    Vec3 local;
    double yaw, pitch, time;
    Errand mission;
    double second;  // since the mission's state began
    bool outside, diverted, coilPaid;
};
struct WindStepsView {
    const char* name;
    double height, pitch, time;
};
struct WindStepsWalkView {
    const char* name;
    double dx, dz, yaw, pitch, time;
    bool outside;
};
struct FerryBoatView {  // points from the ferry's landing stage
    const char* name;
    Errand mission;
    Vec3 eye, target;
    double time;
    bool diverted;
};
struct FerryErrandView {  // points from the ferry's landing stage
    const char* name;
    Errand mission;
    double time, second;
    Vec3 eye, target;
    bool donated, diverted;
};
struct RainHouseErrandView {
    const char* name;
    Errand mission;
    double z, pitch;
    bool outside;
    double time, cue;
};

void addVehicleViewStudies(Studies& studies, const JourneyState& base, const VehicleView& view);  // two
void addRigStudies(Studies& studies, const JourneyState& base, const RigView& view);  // one or two
void addSeamStudy(Studies& studies, const JourneyState& base, const SeamView& view);
void addFlockStudy(Studies& studies, const JourneyState& base, const FlockView& view);
void addAnimalStudy(Studies& studies, const JourneyState& base, const AnimalView& view);
void addScheduledBoatStudy(Studies& studies, const JourneyState& base, const ScheduledBoatView& view);
void addHeldHallStudy(Studies& studies, const JourneyState& base, const HeldHallView& view);
void addHoverDeckStudy(Studies& studies, const JourneyState& base, const HoverDeckView& view);
void addHallPoseStudy(Studies& studies, const JourneyState& base, const HallPoseView& view);
void addHallInteriorStudy(Studies& studies, const JourneyState& base, const HallInteriorView& view);
void addErrandPropStudy(Studies& studies, const JourneyState& base, const ErrandPropView& view);
void addWindStepsFerryStudy(Studies& studies, const JourneyState& base, const WindStepsFerryView& view);
void addWindStepsErrandStudy(Studies& studies, const JourneyState& base, const WindStepsErrandView& view);
void addWindStepsStudy(Studies& studies, const JourneyState& base, const WindStepsView& view);
void addWindStepsWalkStudy(Studies& studies, const JourneyState& base, const WindStepsWalkView& view);
void addFerryBoatStudy(Studies& studies, const JourneyState& base, const FerryBoatView& view);
void addFerryErrandStudy(Studies& studies, const JourneyState& base, const FerryErrandView& view);
void addRainHouseErrandStudy(Studies& studies, const JourneyState& base, const RainHouseErrandView& view);

template <class View, std::size_t Count>
void addEach(Studies& studies, const JourneyState& base, const View (&views)[Count],
             void (*add)(Studies&, const JourneyState&, const View&)) {
    for (const View& view : views) add(studies, base, view);
}

// Ash that has settled on the player by `time`.
double settledAsh(double time);
