/*
 * Places the ears of the journey's player and turns a source's position into a gain for each ear.
 * listenerOf is taken first; the panning functions then compare a source with its position and its
 * right-hand direction.
 */
#include "audio/listener.h"

#include <algorithm>
#include <cmath>

#include "foundation/shaping.h"
#include "journey/shown_weights.h"
#include "journey/whereabouts.h"
#include "vimana/hall.h"
#include "world/surface/surface.h"

Listener listenerOf(const JourneyState& journey) {
    Listener listener;
    if (journey.aboard && journey.pilot)
        listener.position = hallToWorld(journey, vimanaPoseFrame(journey), HelmEye);
    else
        listener.position =
            journey.aboard ? journey.playerPos + EyeHeight * WorldUp : playerHeadPosition(journey);
    // The orbit turns the head only while aboard. A turn of zero puts the right ear towards +x, a
    // quarter turn towards -z.
    const double turn = journey.yaw + (journey.aboard ? journey.orbit : 0);
    listener.right = {std::cos(turn), 0, -std::sin(turn)};
    listener.speed = journey.aboard ? vectorLength(journey.shipVel) : 0;
    listener.airSide = journey.aboard ? dot(normalize3(journey.shipVel), listener.right) : 0.132;
    listener.shelter = shelterFactor(journey);
    return listener;
}

Ears panVoice(double side, double gain) {
    // The two squared gains add up to twice gain squared for each side, so a passing sound keeps
    // its power. The factor 0.91 leaves the far ear sqrt(0.09), or 0.3 of the gain.
    const double c = 0.91 * std::clamp(side, -1.0, 1.0);
    return {gain * std::sqrt(1 - c), gain * std::sqrt(1 + c)};
}

Ears panStereoSource(const Listener& listener, Vec3 source, double gain, double reference) {
    const Vec3 way = source - listener.position;
    return panVoice(dot(normalize3(way), listener.right), gain / (vectorLength(way) / reference + 1));
}

Ears panBoatEngine(const Listener& listener, Vec3 boat, double gain) {
    const double distance = vectorLength(boat - listener.position);
    // The fade by range comes on top of the fall with distance in panStereoSource.
    return panStereoSource(listener, boat, ramp(distance, 340, -286) * gain, 32);
}
