/*
 * Adds the hall's changing parts to the frame's mesh when the eye is near enough to see them.
 * Builders append vertices in the hall's own frame, and one pass at the end turns everything added
 * since the start into metres from the eye. The veil comes after that pass because it places
 * itself.
 */
#include "moving/hall_parts.h"

#include "journey/shown_weights.h"
#include "moving/members.h"
#include "vimana/hall.h"
#include "world/layout/sites.h"

namespace {

// From the hall's frame to metres from the eye.
void carryToWorld(const MovingFrameContext& context, std::size_t first) {
    // Positions are turned and shifted, normals only turned; colour and material pass through.
    // Vertices before `first` belong to other parts and stay as they are.
    const VimanaPoseFrame& hall = context.hall;
    const auto turn = [&](Vec3 v) { return v.x * hall.right + v.y * hall.up + v.z * hall.forward; };
    const Vec3 origin = context.hallPoint({});
    const auto f = [](double value) { return static_cast<float>(value); };
    for (std::size_t i = first; i < context.mesh.vertices.size(); ++i) {
        MeshVertex& vertex = context.mesh.vertices[i];
        const Vec3 p = origin + turn({vertex.x, vertex.y, vertex.z});
        const Vec3 n = turn({vertex.nx, vertex.ny, vertex.nz});
        vertex = {f(p.x), f(p.y), f(p.z), f(n.x), f(n.y), f(n.z), vertex.colour, vertex.material};
    }
}

bool standsAtWindSteps(const JourneyState& journey) {
    return journey.landed && horizontalLength(journey.shipPos - SiteAnchorTable[WindSteps].position) < 81;
}

}  // namespace

void buildVimanaNearParts(const MovingFrameContext& context) {
    const JourneyState& journey = context.journey;
    MeshBuilder& mesh = context.mesh;
    if (vectorLength(context.fromEye(journey.shipPos)) > 18) return;
    // Must be taken before the first builder runs, or its vertices would be left in the hall's
    // frame.
    const std::size_t first = mesh.vertices.size();
    const Vec3 eye = worldToHall(journey, context.hall, context.camera.eye);
    const auto near = [&](Vec3 spot, double reach) { return vectorLength(eye - spot) < reach; };
    if (near({0, 3.387, 5.942}, 5.2)) {
        buildHelmDial(mesh, journey);
        buildReserveGauge(mesh, journey.hull);
    }
    if (journey.replyTime > 0) buildReplyLanterns(mesh, context.watch, journey.replyTime);
    if (near(CoilDrum, 5.6)) buildBindingCoil(mesh, journey);

    const bool home = journey.ferry.mission == Errand::done, visiting = home && standsAtWindSteps(journey);
    const double since = timeSinceFerryMoored(journey.ferry, context.watch);
    // During the visit the things appear only after 14, while the blind is coming down; away from
    // Wind Steps there is no wait.
    if (home && (!visiting || since > 14) && near({0, 1, -5.91}, 8.2))
        buildGuestDressing(mesh, journey.ferry, since);
    const double drop = visiting ? sternBlindDrop(since) : 0;
    if (drop > 0.002) buildSternBlind(mesh, drop);
    carryToWorld(context, first);
    // Before carryToWorld the veil would be moved twice, and its normals, which hold places on the
    // paper, would be turned.
    if (drop > 0.002) buildSternVeil(context, drop, since);
}
