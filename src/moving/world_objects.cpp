/*
 * Adds several groups of objects to one shared mesh, then marks the plain materials among them as
 * outdoor ones.
 */
#include "moving/world_objects.h"

#include "moving/members.h"

void buildWorldObjects(const MovingFrameContext& context) {
    // Taken before building, so that vertices already in the mesh are left alone.
    const std::size_t first = context.mesh.vertices.size();
    buildKites(context);
    buildLandingStages(context);
    buildRainHouseErrandProps(context);
    buildWindStepsErrandProps(context);
    buildWhiteFerry(context);

    // Plain materials are shaded as things that stand outdoors.
    for (std::size_t i = first; i < context.mesh.vertices.size(); ++i) {
        float& material = context.mesh.vertices[i].material;
        if (material < FirstJewel) material += Outdoors;
    }
}
