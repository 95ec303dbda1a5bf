// What moves or lights up before the pilot: a needle that points the way, bars for what the hull still bears,
// and two lanterns that repeat a boat's answer. The dials of speed and height stand in vimana/gauges.cpp.
#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "journey/boats.h"
#include "journey/destination.h"
#include "journey/errand.h"
#include "journey/rules.h"
#include "moving/hall_parts.h"
#include "vimana/gauges.h"
#include "world/layout/sites.h"

namespace {

constexpr Vec3 DialCentre{0, 3.582, 5.91}, DialUp = hall::GaugePlane::Up;
constexpr Vec3 DialOut = hall::GaugePlane::Normal;  // towards the pilot

struct Pointer {
    Vec3 centre, along, across;
    Vec3 at(double ahead, double aside = 0) const { return centre + ahead * along + aside * across; }
};

// As a compass card: only where the target lies counts, not how high.
Vec3 dialDirectionTo(const JourneyState& journey, Vec3 target) {
    // The offset is turned by the heading so that the bow is up on the dial. At heading 0 a target
    // along +z gives DialUp; after a quarter turn, with c = 0 and s = 1, a target along +x does.
    const Vec3 way = target - journey.shipPos;
    // Almost above the target the horizontal offset has no useful direction, and at zero length it
    // could not be normalised, so the pointer rests upright.
    if (horizontalLength(way) < 0.5) return DialUp;
    const double c = cosExact(journey.heading), s = sinExact(journey.heading);
    return normalize3((c * way.x - s * way.z) * Vec3{1, 0, 0} + (s * way.x + c * way.z) * DialUp);
}

// Lift moves a pointer off the dial towards the pilot. Needle, arrow and mark use 0.004, 0.007 and
// 0.016, so they lie in separate layers where they cross.
Pointer pointerTo(const JourneyState& journey, Vec3 target, double lift) {
    const Vec3 along = dialDirectionTo(journey, target);
    return {DialCentre + lift * DialOut, along, cross(along, DialOut)};
}

void addNeedle(MeshBuilder& mesh, const JourneyState& journey, bool besideRoute) {
    const FerryState& ferry = journey.ferry;
    const Pointer needle = pointerTo(journey, mooringPlacePosition(storyStage(journey)), 0.004);
    const bool warns =
        besideRoute && (!ferry.donated || highPassWouldDivert(ferry, journey.watch, journey.shipPos, true));
    for (const double side : {-0.019, 0.019})
        addFlatTriangle(mesh, needle.at(-0.012), needle.at(0.042, side), needle.at(0.083),
                        {warns ? 0xFF5916u : 0xFFBF50u, SmallLamp});
}

void addRouteArrow(MeshBuilder& mesh, const JourneyState& journey) {
    const Pointer arrow = pointerTo(journey, tealForkTarget(journey.shipPos, journey.ferry.crossing), 0.007);
    // Tremble is added to both outer ends with the same sign, so they sway together instead of
    // opening and closing. It is nil up to a horizontal speed of 2 and full from 127.
    const double tremble =
        0.004 * sinExact(5.7 * journey.watch) * ramp(horizontalLength(journey.shipVel), 2, 125);
    for (const int k : {-1, 1}) {
        addQuad(mesh, arrow.at(0), arrow.at(0, 0.009 * k), arrow.at(0.049, 0.011 * k), arrow.at(0.06),
                {0x2AD9C3, SmallLamp});
        addQuad(mesh, arrow.at(0.059), arrow.at(0.049, 0.011 * k), arrow.at(0.099, 0.027 * k + tremble),
                arrow.at(0.093, 0.017 * k + tremble), {0x47FFF2, SmallLamp});
    }
}

void addFerryMark(MeshBuilder& mesh, const JourneyState& journey) {
    const FerryState& ferry = journey.ferry;
    const Pointer mark = pointerTo(journey, ferryPosition(ferry), 0.016);
    addQuad(mesh, mark.at(0.107, -0.016), mark.at(0.121), mark.at(0.107, 0.016), mark.at(0.092),
            {ferry.diverted ? 0xFF6F31u : 0xFFF3CAu, SmallLamp});
}

}  // namespace

// Two beats in a cycle of 3.6: the first is gone by 0.66, the second runs from 0.91 to 1.63. A
// time of 4.6 wraps to 1.0 and falls in the second. Negative times are held at 0, where the pulse
// is nil, so nothing lights before its start.
double doublePulse(double time) {
    const double x = std::fmod(std::max(time, 0.0), 3.6);
    return smoothstep01(x / 0.19) * ramp(x, 0.66, -0.27) + ramp(x, 0.91, 0.19) * ramp(x, 1.63, -0.29);
}

void buildHelmDial(MeshBuilder& mesh, const JourneyState& journey) {
    const FerryState& ferry = journey.ferry;
    const bool leading = ferry.mission == Errand::ready || ferry.mission == Errand::crossing;
    // While the route is undecided, needle and arrow are both drawn; once the streamers are
    // followed, the arrow replaces the needle. A stageOverride of 0 or more brings the needle back
    // and takes the arrow away, but the ferry mark stays.
    const bool byStory = leading && journey.stageOverride < 0;
    const bool choosing = byStory && ferry.crossing == Crossing::undecided;
    const bool onLowPass = byStory && followsStreamers(journey);
    if (!onLowPass) addNeedle(mesh, journey, choosing);
    if (choosing || onLowPass) addRouteArrow(mesh, journey);
    if (leading) addFerryMark(mesh, journey);
    addOrientedBox(mesh, DialCentre + 0.012 * DialOut, {0.009, 0.008, 0.005}, {0xE9AF63, SmallFitting});
}

void buildReserveGauge(MeshBuilder& mesh, int hull) {
    addOrientedBox(mesh, {0, 3.387, 5.898}, {0.08, 0.032, 0.003}, {0x39252A, SmallFitting});
    const std::uint32_t colour = hull < HoldHull ? 0xFF2B0D : hull < BoostHull ? 0xFF9126 : 0x4ECFC2;
    for (int bar = 0; bar < 5; ++bar) {
        // A bar lights when hull is above its lower bound: 40 lights two bars, 41 lights three.
        // Below HoldHull the first bar stays lit even at hull 0, where the comparison alone would
        // leave it dark.
        const bool alarm = bar == 0 && hull < HoldHull, lit = alarm || bar * 20 < hull;
        addOrientedBox(mesh, {(bar - 2) * 0.03, 3.387, 5.894}, {0.009, 0.021, 0.002},
                       {lit ? colour : 0x72493Au, alarm ? AlarmLamp
                                                  : lit ? SmallLamp
                                                        : SmallFitting});
    }
}

void buildReplyLanterns(MeshBuilder& mesh, double watch, double reply) {
    // The pulse fades as a whole between 6.84 and 9 after the reply, so the third double beat,
    // begun at 7.2, is already weaker.
    const double since = watch - reply, beat = doublePulse(since) * ramp(since, 9, -2.16);
    for (const int side : {-1, 1}) {
        const double x = 1.155 * side;
        const auto box = [&](double y, Vec3 half, Finish finish) {
            addOrientedBox(mesh, {x, y, 6.013}, half, finish);
        };
        addBeam(mesh, {x, 3.453, 6.013}, {x, 3.666, 6.013}, 0.014, {0x945421, SmallFitting});
        box(3.654, {0.058, 0.024, 0.043}, {0xE59B40, SmallFitting});
        box(3.716, {0.032, 0.042 + 0.019 * beat, 0.034}, {beat > 0.42 ? 0xFFED88u : 0xE38320u, SmallLamp});
        box(3.768, {0.054, 0.011, 0.051}, {0x905E25, SmallFitting});
        // Side shifts the phase by one radian either way, so the two lanterns' tags do not sway in
        // step. The swing goes into the lower edge alone.
        const double swing = 0.025 * sinExact(side + 3 * watch);
        for (const int tag : {-1, 1}) {  // of paper
            const double top = x + 0.018 * tag, bottom = x + 0.037 * tag, z = 5.966;
            addQuad(mesh, {top - 0.015, 3.636, z}, {top + 0.015, 3.636, z},
                    {bottom + 0.00825, 3.504, z + swing}, {bottom - 0.00825, 3.504, z + swing},
                    {0xFFEAD0, SmallFitting});
        }
    }
}
