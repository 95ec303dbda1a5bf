// The leaves of tiles and sites come in bounded runs, so that most of them need not be drawn.
#include <algorithm>

#include "render/frame/drawing.h"
#include "render/renderer.h"
#include "render/scene.h"
#include "world/vegetation/leaf_balls.h"

namespace {

constexpr double NearLeafReach = 205;  // plants that only near eyes see

void countLeaves(RenderCounters& counters, LeafPass pass, bool nearOnly, bool drawn, std::uint32_t indices) {
    if (pass == LeafPass::Depth) return;  // they come once more
    std::uint64_t& counter = nearOnly ? (drawn ? counters.nearLeavesDrawn : counters.nearLeavesSkipped)
                                      : (drawn ? counters.leavesDrawn : counters.leavesCulled);
    counter += indices / 3;
}

void drawUndivided(Renderer& renderer, const GpuMesh& mesh, const Matrix& model, bool meshNear,
                   LeafPass pass) {
    countLeaves(renderer.counters, pass, false, true, mesh.leaves - mesh.nearLeaves);
    countLeaves(renderer.counters, pass, true, meshNear, mesh.nearLeaves);
    if (!meshNear && mesh.leaves == mesh.nearLeaves) return;
    drawMesh(renderer, mesh, model, 1, meshNear ? MeshPart::Leaves : MeshPart::FarLeaves);
}

// Crowns hide most of themselves: where the depth of their leaves comes first, only what is visible is lit.
// And the land stays out of the slope map behind them, by which treeShade tells them from ground.
bool inLeafPass(LeafPass pass, double nearest) {
    const bool atOnce = nearest > TreeShadeReach;
    return pass == LeafPass::Shadow || (pass == LeafPass::Far) == atOnce;
}

}  // namespace

void drawLeaves(Frame& frame, const GpuMesh& mesh, Vec3 offset, const CullFrame& cull, LeafPass pass,
                LeafRuns runs, double share) {
    if (mesh.leaves == 0 || !inLeafPass(pass, vectorLength(offset + mesh.centre) - mesh.radius)) return;
    Renderer& renderer = frame.renderer;
    const bool meshNear = mesh.nearLeaves > 0 &&
                          vectorLength(offset + mesh.nearLeafCentre) < mesh.nearLeafRadius + NearLeafReach;
    const Matrix model = sharedMatrix(offset, share);
    if (mesh.ranges.empty()) {
        if (runs != LeafRuns::Distant) drawUndivided(renderer, mesh, model, meshNear, pass);
        return;
    }

    Gpu& gpu = *renderer.gpu;
    bool bound = false;
    std::uint32_t first = 0, count = 0;  // neighbouring ranges become one draw
    const auto flush = [&] {
        if (count == 0) return;
        if (!bound) {
            setModel(gpu, model);
            bindMesh(gpu, mesh);
            bound = true;
        }
        gpu.drawIndexed(first, count);
        count = 0;
    };
    for (const DetailRange& range : mesh.ranges) {
        const Vec3 centre = offset + range.centre;
        const bool nearOnly = range.group & 1;
        const double nearest = vectorLength(centre) - (nearOnly ? 0 : range.radius);
        const bool distant = !nearOnly && nearest > MostCardReach;
        if (runs != LeafRuns::All && distant != (runs == LeafRuns::Distant)) continue;
        if (mesh.thinned) {
            const int wanted = thinnessAt(nearest, pixelAt(frame, nearest));
            if (thinness(range) != std::max(wanted, mesh.thickestLeaves)) continue;
        }
        const bool drawn = cull.sees(centre, range.radius) &&
                           (!nearOnly || (meshNear && vectorLength(centre) <= range.radius + NearLeafReach));
        countLeaves(renderer.counters, pass, nearOnly, drawn, range.count);
        if (!drawn) continue;
        if (count == 0 || range.first != first + count) {
            flush();
            first = range.first;
        }
        count += range.count;
    }
    flush();
}

void drawVisibleLeaves(Frame& frame, LeafPass pass, LeafRuns runs) {
    drawSiteLeaves(frame, pass, runs);
    for (const VisibleTile& tile : frame.visible) {
        if (tile.key.level == 1)
            drawLeaves(frame, *tile.mesh, frame.offsetOf(tile.key), frame.camera, pass, runs, tile.share);
    }
}
