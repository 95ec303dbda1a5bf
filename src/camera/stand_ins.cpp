// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include "camera/view_pose.h"
#include "foundation/maths.h"

CameraPose computeViewPose(const JourneyState& journey) {
    const Vec3 ahead = directionFromYaw(viewYaw(journey));
    const Vec3 look = ahead * cosExact(journey.pitch) + WorldUp * sinExact(journey.pitch);
    const Vec3 eye =
        journey.aboard ? journey.shipPos + 9.0 * WorldUp - 24.0 * ahead : journey.playerPos + 1.6 * WorldUp;
    return {eye, look};
}
