/*
 * Shapes a rope being wound round a post purely from the time since it was taken, keeping nothing
 * between calls. coilWound turns time into progress, the helix turns progress into a point, and
 * the free end hangs off the point reached so far.
 */
#include "journey/mooring_rope.h"

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "world/layout/errand_spots.h"

double actionWindow(double time) { return smoothstep01(time / 0.213) * ramp(time, 1.519, -0.327); }

double coilWound(double time) { return ramp(time, 0.173, 1.176); }

// Full progress sweeps 20.86 radians, which is 3.32 turns.
double coilHelixAngle(double progress) { return 2.911 + 20.860175219836226 * progress; }

Vec3 coilHelixPoint(double progress) {
    const double radius = 0.224 + 0.006 * sinExact(43.982297150257104 * progress);
    return stageSpotB2 + (1.036 - 0.367 * progress) * WorldUp +
           radius * directionFromYaw(coilHelixAngle(progress));
}

Vec3 coilTakeUpPoint(double time) {
    const double wound = coilWound(time), taken = smoothstep01(time / 0.32);
    // As the end is taken up, it draws in from 0.237 to 0.168 beyond the helix, and its drop
    // shrinks from 0.722 to 0.115. The action window lifts it further while the hand is there.
    return coilHelixPoint(wound) + (0.237 - 0.069 * taken) * directionFromYaw(coilHelixAngle(wound)) +
           (0.176 * actionWindow(time) - (0.722 - 0.607 * taken)) * WorldUp;
}
