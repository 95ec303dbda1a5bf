// The moored ferry's bow rope: it winds itself round the post while a hand holds its end.
#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "journey/mooring_rope.h"
#include "journey/shown_weights.h"
#include "moving/cloth_and_rope.h"
#include "moving/outdoor_palette.h"
#include "moving/wind_steps_props.h"
#include "world/layout/errand_spots.h"

namespace {

constexpr Vec3 MooredBow = StageAnchors[1] + Vec3{-5.069, 1.77, -0.034};

void addWoundRope(const MovingFrameContext& context, double wound) {
    MeshBuilder& mesh = context.mesh;
    // A full coil has 54 rings. Wound to 0.51 it needs 28, since 27.54 rounds up, and the last
    // ring is clamped to 0.51, so the coil grows smoothly instead of a ring at a time.
    const int rings = std::max(1, static_cast<int>(std::ceil(54 * wound)));
    // Taken before any vertex is added: joinRows counts its rows from here in a mesh that may
    // already hold other parts.
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    for (int k = 0; k <= rings; ++k) {
        const double x = std::min(k / 54.0, wound);
        const Vec3 centre = context.fromEye(coilHelixPoint(x));
        const Vec3 radial = directionFromYaw(coilHelixAngle(x));
        for (int j = 0; j < 6; ++j) {
            const double twist = 2 * Pi * (j / 6.0 + 4.25 * x);
            const Vec3 normal = cosExact(twist) * radial + sinExact(twist) * WorldUp;
            addVertex(mesh, centre + 0.041 * normal, normal, {j % 3 ? 0xE2B26Bu : 0x9D6034u, Canvas});
        }
    }
    joinRows(mesh, first, rings + 1, 6, true);
}

void addWhipping(MeshBuilder& mesh, Vec3 end) {
    addSmoothFrustum(mesh, end - 0.042 * WorldUp, 0.058, 0.057, 0.092, 7, {Red, BoatPaint});
    addSmoothFrustum(mesh, end - 0.053 * WorldUp, 0.063, 0.062, 0.023, 7, {Brass, BoatMetal});
    for (const int i : {-1, 0, 1}) {
        const Vec3 d = directionFromYaw(2.36 * i);
        addBeam(mesh, end + 0.026 * d - 0.034 * WorldUp, end + 0.052 * d - (0.147 - 0.041 * i) * WorldUp,
                0.016, {i == 0 ? Red : Brass, Canvas});
    }
}

}  // namespace

// Near by, the rope is three pieces end to end: bow to the helix's start, the wound part, and the
// free rope on to the whipped end. They meet because neighbours use the same helix points.
void buildMooringRopeCoil(const MovingFrameContext& context) {
    const FerryState& ferry = context.journey.ferry;
    if (ferry.mission < Errand::arrived) return;
    const double sinceMoored = ropeWindingTime(ferry);
    // Until the errand is done the clock is held at 0, so the rope hangs slack; afterwards the sag
    // at the bow shrinks from 0.574 to 0.166 by time 0.32.
    const double time = ferry.mission == Errand::done ? sinceMoored : 0;
    const double wound = coilWound(time), taut = smoothstep01(time / 0.32);

    MeshBuilder& mesh = context.mesh;
    const Vec3 bow = context.fromEye(MooredBow), top = context.fromEye(coilHelixPoint(0));
    // Beyond 49 one coarse rope of 4 pieces stands in for the whole arrangement.
    if (vectorLength(context.fromEye(stageSpotB2)) > 49) {
        addSaggingRope(mesh, bow, top, 0.47 - 0.34 * wound, 0.039, Brass, 4);
        return;
    }
    addSaggingRope(mesh, bow, top, 0.574 - 0.408 * taut, 0.038, 0xE6BA71, 10);
    if (wound > 1e-5) addWoundRope(context, wound);
    const Vec3 end = context.fromEye(coilTakeUpPoint(time));
    addSaggingRope(mesh, context.fromEye(coilHelixPoint(wound)), end, 0.082 * (1 - taut) + 0.027, 0.033,
                   0xDAA45F, 5);
    addWhipping(mesh, end);
}
