// The glow in the air around lamps at night, wider and brighter in rain.
#include <algorithm>

#include "foundation/seed.h"
#include "foundation/shaping.h"
#include "journey/rain_wheel.h"
#include "journey/shown_weights.h"
#include "moving/sprites.h"
#include "vimana/hall.h"
#include "world/layout/errand_spots.h"
#include "world/layout/lamps.h"
#include "world/layout/reed_bend.h"

namespace {

struct Halos {
    const MovingFrameContext& context;
    const WeatherSample& weather;
    // Both axes are worked out once and shared by the halos of a frame. The order of the members
    // matters: up needs right, and both need context. A view straight up or down would leave right
    // without a direction.
    Vec3 right = normalize3(cross(WorldUp, context.camera.dir));
    Vec3 up = cross(context.camera.dir, right);

    void addLampHalo(Vec3 point, double size, double alpha) const {
        const Vec3 way = context.fromEye(point);
        // ahead is the cosine of the angle off the view axis: the halo starts at 0.6, about 53
        // degrees, and is full from 0.7.
        const double distance = vectorLength(way), ahead = dot(context.camera.dir, way) / distance;
        if (ahead < 0.6 || distance > 151) return;
        const double half = (1 + 0.013 * distance) * size;
        // The sprite is drawn nearer the eye than the lamp, by at most 0.166, so that the lamp's
        // own body does not cut into the glow.
        const Vec3 centre = way - std::min(0.41 * half, 0.166) * normalize3(way);
        const double seen = ramp(ahead, 0.6, 0.1);  // or haze would fill corners without a lamp
        // Distance brings the halo to nothing at 148, before the cut at 151, so it does not vanish
        // with a jump.
        const double shown = seen * ramp(distance, 148, -81) * weather.night * (1 + 0.43 * weather.rain);
        addBillboardQuad(context.mesh, centre - half * up, centre + half * up, half * right, 0xFF933B,
                         shown * alpha, LampHalo);
    }
    void addHallLampHalo(Vec3 local, double size, double alpha) const {
        addLampHalo(hallToWorld(context.journey, context.hall, local), size, alpha);
    }
};

void addGhatHalos(const Halos& halos) {
    for (const Vec3& lamp : GhatLamps) halos.addLampHalo(lamp, 0.68, 0.239);
    for (const Vec3& lamp : GhatPots) halos.addLampHalo(ghatLocalToWorld(lamp), 0.37, 0.323);
}

void addRainHouseHalos(const Halos& halos) {
    const bool wheelStands = channelProgress(halos.context.journey.ferry) < 0.991;
    if (wheelStands) halos.addLampHalo(stageSpotA1 + Vec3{0, 2.21, -0.23}, 0.397, 0.18);
    for (const double side : {-1.02, 1.02})
        halos.addLampHalo({stageSpotA1.x + side, 1317.723, -296.798}, 0.399, 0.21);
}

void addHallHalos(const Halos& halos) {
    const JourneyState& journey = halos.context.journey;
    // They glow from the flame, not from the middle of the glass.
    halos.addHallLampHalo(LookoutLamp + 0.008 * WorldUp, 0.474, 0.393);
    for (const Vec3& lamp : DeckLanterns) halos.addHallLampHalo(lamp - 0.002 * WorldUp, 0.739, 0.38);
    if (!journey.landed || !journey.support.gangway) return;
    const double foot = journey.support.sternFoot;
    // q runs from the stair's foot at 0 to the deck at 1, and height and length both follow it. As
    // the foot's height comes from the landing support, the lamps keep to the slope of the stair.
    for (const double side : {-0.845, 0.845}) {
        for (const double q : {0.032, 0.978})
            halos.addHallLampHalo(
                {side, (MainDeck - foot) * q + foot + 0.979, SternStairLength * q + SternStairFoot}, 0.615,
                0.421);
    }
}

}  // namespace

void buildLampHalos(const MovingFrameContext& context, const WeatherSample& weather) {
    if (weather.night < 0.09) return;
    const Halos halos{context, weather};
    // A reach of 171 leaves 20 beyond the 151 at which a halo ends, for lamps that stand away from
    // the place measured.
    const auto near = [&](Vec3 place, double reach) { return vectorLength(context.fromEye(place)) < reach; };
    if (isAuthoredWorld()) {
        if (horizontalLength(context.fromEye(GhatOrigin)) < 171) addGhatHalos(halos);
        halos.addLampHalo(RainWheelDrum + 1.924 * WorldUp, 0.426, 0.143);
        if (near(stageSpotA1, 121)) addRainHouseHalos(halos);
    }
    if (near(context.journey.shipPos, 171)) addHallHalos(halos);
}
