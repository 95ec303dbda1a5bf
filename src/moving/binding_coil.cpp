// The coil below deck that holds the hall in the air: it breaks, is bound up, and is replaced.
#include <cmath>

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "journey/rules.h"
#include "moving/hall_parts.h"
#include "vimana/hall.h"

namespace {

// The wire is drawn between points 0 and 72, with 24 points to a round, so it makes three rounds.
// Break is a point number too, and the gap, the scorching and the bulge are all measured from it.
constexpr int Turns = 72, Break = 31;  // points of the helix; the middle of the break

struct CoilState {
    bool low, whole;
    double lift;    // of a coil that is being set in, metres
    double bulge;   // of the break
    double tremor;  // about 1

    // Each round climbs 0.017. Near the break the wire leaves its radius of 0.164, outwards before
    // Break and inwards by 0.41 as much from it on, so the two ends spring apart: a broken of
    // 0.068 gives 0.232 on one side and about 0.136 on the other. With bulge at 0 it is an even
    // helix, and tremor has no effect.
    Vec3 point(int n) const {
        const double broken = ramp(std::abs(n - Break), 9, -6) * bulge;
        return CoilDrum + (lift + 0.008 + n * 0.017 / 24 + broken * tremor) * WorldUp +
               (0.164 + broken * (n < Break ? 1 : -0.41)) * directionFromYaw(n * Pi / 12);
    }
};

void addCoilDrum(MeshBuilder& mesh, bool low, bool bound) {
    const auto disc = [&](double height, double bottom, double top, double thickness, int sides,
                          Finish finish) {
        addFacetedFrustum(mesh, CoilDrum + height * WorldUp, bottom, top, thickness, sides, finish);
    };
    disc(-0.018, 0.068, 0.061, 0.063, 14, {0x23646A, SmallFitting});
    disc(0.046, 0.059, 0.045, 0.015, 14, {0xEDAF58, SmallFitting});
    // A bandage decides the lamp's colour before low does, and it also keeps the alarm material
    // away.
    disc(0.061, 0.033, 0.029, 0.019, 12,
         {bound ? 0xEA8028u
          : low ? 0xC6401Cu
                : 0x53F3CEu,
          low && !bound ? AlarmLamp : SmallLamp});
    for (int i = 0; i < 6; ++i) {
        const Vec3 out = directionFromYaw(i * Pi / 3);
        addBeam(mesh, CoilDrum + 0.151 * out, CoilDrum + 0.062 * out, 0.007, {0xEE9C37, SmallFitting});
        addFacetedFrustum(mesh, CoilDrum + 0.123 * out, 0.029, 0.021, 0.031, 7, {0xA56029, SmallFitting});
    }
}

void addWire(MeshBuilder& mesh, const CoilState& coil) {
    // A gap of g leaves out the beams with m from 1 - g to g - 1. For g = 3 those are the beams
    // ending at points 30 to 34, so the wire stops at point 29 and goes on from 34. A gap of 0
    // leaves out none.
    const int gap = coil.whole ? 0 : coil.low ? 3 : 2;
    Vec3 last = coil.point(0);
    for (int n = 1; n <= Turns; ++n) {
        const Vec3 next = coil.point(n);
        const int m = n - Break - 1;
        std::uint32_t colour = m >= -7 && m <= 16 ? 0xCC4F25 : 0xFB9D41;
        if (!coil.whole && std::abs(m) <= 9) colour = 0x4B2922;  // scorched
        if (std::abs(m) >= gap) addBeam(mesh, next, last, 0.0076, {colour, SmallFitting});
        // It moves on even when no beam was drawn; otherwise the first beam after the gap would
        // bridge it.
        last = next;
    }
    if (coil.whole) return;
    // These are the two loose ends that the gap leaves: points 29 and 34 for a gap of 3, points 30
    // and 33 for 2.
    for (const int end : {Break + 1 - gap, Break + gap})
        addFacetedFrustum(mesh, coil.point(end) - 0.009 * WorldUp, 0.009, 0.012, 0.021, 6,
                          {0xF44212, AlarmLamp});
}

void addTies(MeshBuilder& mesh, double lift) {
    for (int k = 0; k < 4; ++k) {
        const double angle = k * Pi / 2 + 0.392;
        const Vec3 out = directionFromYaw(angle), centre = CoilDrum + 0.021 * WorldUp;
        const Vec3 inner = centre + 0.115 * out, outer = centre + 0.207 * out;
        // The feet stay on the drum and only the top follows the lift. Unlifted, it stands at
        // 0.021 + 0.043 = 0.064, just over the wire's highest point at 0.059.
        const Vec3 over = 0.5 * (inner + outer) + (lift + 0.043) * WorldUp;
        for (const double g : {-0.014, 0.014}) {
            // The sign changes between the inner and the outer foot, so the two straps of a tie
            // cross at the top.
            const Vec3 aside = g * rightOf(out);
            addBeam(mesh, inner + aside, over, 0.006, {0xFFD088, SmallFitting});
            addBeam(mesh, over, outer - aside, 0.006, {0xE4A05C, SmallFitting});
        }
    }
}

}  // namespace

void buildBindingCoil(MeshBuilder& mesh, const JourneyState& journey) {
    const bool beingSet = journey.note == Note::coilFitted || journey.note == Note::hullBound;
    const bool low = journey.hull < BoostHull, whole = journey.hull >= 94;
    // The lift follows the cue and is 0 when the cue is 0; a cue of 0.2405, half of 0.481, gives
    // half the height, 0.084. Outside the two notes the coil sits on its drum.
    const CoilState coil{low, whole, beingSet ? 0.168 * smoothstep01(journey.actionCue / 0.481) : 0,
                         whole ? 0
                         : low ? 0.068
                               : 0.024,
                         1 + 0.1 * sinExact(15 * journey.watch)};
    addCoilDrum(mesh, low, journey.bandage);
    addWire(mesh, coil);
    if (journey.bandage) addTies(mesh, coil.lift);
}
