// The two landing stages where the white ferry lies, each with four lamp posts under white flags.
#include "moving/cloth_and_rope.h"
#include "moving/outdoor_palette.h"
#include "moving/world_objects.h"
#include "world/layout/errand_spots.h"
#include "world/layout/lamps.h"

namespace {

// The arm leans inward from the corner, as the factors 0.853 and 0.92 shorten both sides, and a
// leg drops from its end to the stage.
void addMooringCleat(MeshBuilder& mesh, Vec3 stage, Vec3 corner) {
    const Vec3 cleat = stage + Vec3{0.853 * corner.x, 0.726, 0.92 * corner.z};
    addBeam(mesh, stage + corner + 0.15 * WorldUp, cleat, 0.094, {DarkWood, BoatPaint});
    addBeam(mesh, cleat, {cleat.x, stage.y + 0.036, cleat.z}, 0.069, {DarkWood, BoatPaint});
    addSmoothFrustum(mesh, cleat - 0.084 * WorldUp, 0.128, 0.102, 0.132, 8, {Brass, BoatMetal});
}

// Distance is that of the stage, so its posts change detail together. Beyond 171 a post is just
// timber, pole and lamp; base and flag come inside that, the stacked bands and the cleat inside
// 66.
void addLampPost(const MovingFrameContext& context, Vec3 stage, Vec3 corner, double distance, bool torn) {
    MeshBuilder& mesh = context.mesh;
    const auto at = [&](double height) { return stage + corner + height * WorldUp; };
    addOrientedBox(mesh, at(1.338), {0.143, 1.53, 0.15}, {WarmWood, BoatPaint});
    addBeam(mesh, at(4.433), at(2.64), 0.046, {Brass, BoatMetal});
    addSmoothFrustum(mesh, at(2.67), 0.177, 0.201, 0.312, 7, {0xFFBB62, BoatLamp});
    if (distance > 171) return;

    addSmoothFrustum(mesh, at(0), 0.384, 0.24, 0.373, 8, {0x7F563C, Matte});
    addSmoothFrustum(mesh, at(0.363), 0.266, 0.244, 0.098, 8, {Brass, BoatMetal});
    addSmoothFrustum(mesh, at(3), 0.333, 0.063, 0.239, 8, {Brass, BoatMetal});
    addWavingFlag(mesh, at(4.39), {1, 0, 0.34}, context.watch + 0.16 * corner.x, 1.42, 0.76, Cream, torn);
    if (distance > 66) return;
    // The bands are 0.06 high and set 0.085 apart, so 0.025 of the post shows between them.
    for (int k = 0; k < 4; ++k)
        addSmoothFrustum(mesh, at(0.93 + 0.085 * k), 0.206, 0.206, 0.06, 7, {0xAD8052, BoatPaint});
    addMooringCleat(mesh, stage, corner);
}

}  // namespace

void buildLandingStages(const MovingFrameContext& context) {
    for (std::size_t i = 0; i < StageAnchors.size(); ++i) {
        const Vec3 stage = context.fromEye(StageAnchors[i]);
        const double distance = vectorLength(stage);
        if (distance > 560) continue;
        MeshBuilder& mesh = context.mesh;
        addOrientedBox(mesh, stage - 0.228 * WorldUp, {5.65, 0.234, 2.762}, {0x635354, Matte});
        addOrientedBox(mesh, stage - 0.136 * WorldUp, {5.735, 0.071, 2.807}, {Brass, BoatMetal});
        // Seen through the gaps, and from afar in the place of all planks.
        addOrientedBox(mesh, stage + 0.0175 * WorldUp, {5.5, 0.012, 2.71}, {0x7A4C34, BoatPaint});
        // 29 planks set 0.38 apart and 0.366 wide leave gaps of 0.014. Their tops reach 0.03, a
        // hair above the board below at 0.0295, so the planks win where both are drawn. Beyond 150
        // the loop ends at once.
        for (int plank = -14; distance <= 150 && plank <= 14; ++plank)
            addOrientedBox(mesh, stage + Vec3{0.38 * plank, 0.016, 0}, {0.183, 0.014, 2.719},
                           {plank % 2 ? 0x99664Au : 0x845439u, BoatPaint});
        const bool torn = i == 1 && context.journey.ferry.diverted;
        // The lamp's own height is dropped, so the posts stand at stage level whatever y
        // StageLamps holds.
        for (const Vec3& lamp : StageLamps) addLampPost(context, stage, {lamp.x, 0, lamp.z}, distance, torn);
    }
}
