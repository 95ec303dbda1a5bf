/*
 * Fills one frame's mesh with whatever moves, starting with the player. Solid parts go in first
 * and sprites last, and the index count between them is returned so that a caller can tell the two
 * apart. The world's own objects are added only when isAuthoredWorld() is true.
 */
#include "moving/moving_meshes.h"

#include "foundation/seed.h"
#include "journey/whereabouts.h"
#include "moving/members.h"
#include "vimana/hall.h"

namespace {

// The body where the eye is outside it, else the hands: never both, and neither while the eye moves between.
void buildPlayer(const MovingFrameContext& context) {
    const JourneyState& journey = context.journey;
    const bool atBrace = walkerAtDoorBrace(journey);
    if (journey.brace > 0.001 && atBrace) buildBracingArms(context);
    if (journey.aboard) {
        if (journey.pilot && vectorLength(context.hallPoint(HelmEye)) <= 0.18) buildFirstPersonHands(context);
        return;
    }
    const double distance = vectorLength(context.fromEye(playerHeadPosition(journey)));
    // Between 0.56 and 0.735 from the head neither test passes, which gives the gap between hands
    // and body; at the brace that gap reaches to 1.36.
    const bool outside = distance > (atBrace ? 1.36 : 0.735) && distance < 5.3;
    if (outside && journey.outsideViewFade > 0.091 && journey.transfer.kind == 0)
        buildPlayerBody(context);
    else if (distance < 0.56)
        buildFirstPersonHands(context);
}

}  // namespace

std::size_t buildMovingMeshes(MeshBuilder& mesh, const JourneyState& journey, const CameraPose& pose,
                              double weatherTime, int pictureRows) {
    MovingFrameContext context = buildMovingFrameContext(mesh, journey, pose);
    context.pictureRows = pictureRows;
    buildPlayer(context);
    buildVimanaNearParts(context);
    buildLamp(context);
    if (isAuthoredWorld()) {
        buildWorldObjects(context);
        buildWickWheel(context);
        buildScheduledVessels(context);
        buildPlaceAnimals(context);
        buildFlocks(context);
    }
    // A new solid part has to be built above here, or it would be counted among the sprites.
    const std::size_t solid = mesh.indices.size();
    buildWeatherParticles(context, weatherTime);
    return solid;
}
