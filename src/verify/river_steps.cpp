// The sixteen steps that lead from the ghat into the river.
#include <algorithm>
#include <ostream>

#include "foundation/run_log.h"
#include "journey/start_planning.h"
#include "verify/suites.h"
#include "world/layout/reed_bend.h"
#include "world/layout/river.h"
#include "world/places/walkable.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"

void verifyRiverSteps(VerifyContext& context) {
    constexpr int bands = 19, samples = 6;
    // The planned ship must stand on the ghat's origin to within 1e-5, or the stair tested below
    // would not be the one beside it.
    bool sound = vectorLength(startRecord.ship - GhatOrigin) <= 1e-5;
    int wet = 0;
    double freeboard = 1000000;
    for (int step = 0; step < GhatTreads; ++step)
        for (int band = 0; band < bands; ++band)
            for (int sample = 0; sample < samples; ++sample) {
                // Samples lie at cell centres, clear of a tread's edges: of six, the first is
                // 0.5/6, about 0.083 of the depth, in from the x1 side and the last 0.917. Each
                // further step moves one full depth towards lower local x.
                const Vec3 p = ghatLocalToWorld(
                    {GhatStair.x1 - ((sample + 0.5) / samples + step) * GhatTreadDepth, ghatTreadTop(step),
                     GhatStair.z0 + (band + 0.5) / bands * GhatPavingWidth});
                sound = sound && clearOfLodge(p) && groundHeightAt(p) < p.y - 0.004 &&
                        std::abs(walkableHeightAt(p) - p.y) < 1e-5;
                // Dry points have passed the stone tests above and have no freeboard to measure.
                if (waterSignedDistance(p) >= 0) continue;
                ++wet;
                freeboard = std::min(freeboard, p.y - riverSurfaceHeight(riverCourseAt(p.x), p.z));
                sound = sound && freeboard > 0.005 && std::abs(topSurfaceHeightAt(p) - p.y) < 1e-5;
            }
    runLog() << "ghat wet samples=" << wet << " minimum freeboard_m=" << freeboard << std::endl;
    // Without a wet sample, freeboard would keep its huge start value and prove nothing, so at
    // least one is required.
    reportCheck(context, sound && wet > 0, "all sixteen river steps clear stone, roots and live water");
}
