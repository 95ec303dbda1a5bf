// The leaves of tiles and sites come in bounded runs, so that most of them need not be drawn.
#include "render/frame/drawing.h"
#include "render/renderer.h"
#include "render/scene.h"

namespace {

constexpr double NearLeafReach = 205;  // plants that only near eyes see
constexpr double NearRangeReach = 38;  // runs that the depth pass draws first
constexpr double TileReach = 414;

void countLeaves(RenderCounters& counters, bool nearOnly, bool drawn, std::uint32_t indices) {
    std::uint64_t& counter = nearOnly ? (drawn ? counters.nearLeavesDrawn : counters.nearLeavesSkipped)
                                      : (drawn ? counters.leavesDrawn : counters.leavesCulled);
    counter += indices / 3;
}

void drawUndivided(Renderer& renderer, const GpuMesh& mesh, const Matrix& model, bool meshNear) {
    countLeaves(renderer.counters, false, true, mesh.leaves - mesh.nearLeaves);
    countLeaves(renderer.counters, true, meshNear, mesh.nearLeaves);
    if (!meshNear && mesh.leaves == mesh.nearLeaves) return;
    drawMesh(renderer, mesh, model, 1, meshNear ? MeshPart::Leaves : MeshPart::FarLeaves);
}

}  // namespace

void drawLeaves(Renderer& renderer, const GpuMesh& mesh, Vec3 offset, const CullFrame& cull, LeafMode mode,
                double share) {
    if (mesh.leaves == 0) return;
    const bool wantsNear = mode == LeafMode::NearDepth || mode == LeafMode::NearColour;
    if (wantsNear && mesh.ranges.empty()) return;
    const bool meshNear = mesh.nearLeaves > 0 &&
                          vectorLength(offset + mesh.nearLeafCentre) < mesh.nearLeafRadius + NearLeafReach;
    if (mesh.ranges.empty()) return drawUndivided(renderer, mesh, sharedMatrix(offset, share), meshNear);

    Gpu& gpu = *renderer.gpu;
    bool bound = false;
    std::uint32_t first = 0, count = 0;  // neighbouring ranges become one draw
    const auto flush = [&] {
        if (count == 0) return;
        if (!bound) {
            setModel(gpu, sharedMatrix(offset, share));
            bindMesh(gpu, mesh);
            bound = true;
        }
        gpu.drawIndexed(first, count);
        count = 0;
    };
    for (const DetailRange& range : mesh.ranges) {
        const Vec3 centre = offset + range.centre;
        const double distance = vectorLength(centre);
        const bool near = distance <= range.radius + NearRangeReach;
        if (mode != LeafMode::All && near != wantsNear) continue;
        const bool nearOnly = range.group == 1;
        const bool drawn = cull.sees(centre, range.radius) &&
                           (!nearOnly || (meshNear && distance <= range.radius + NearLeafReach));
        if (mode != LeafMode::NearDepth) countLeaves(renderer.counters, nearOnly, drawn, range.count);
        if (!drawn) continue;
        if (count == 0 || range.first != first + count) {
            flush();
            first = range.first;
        }
        count += range.count;
    }
    flush();
}

void drawTileVegetation(Frame& frame, LeafMode mode) {
    for (const VisibleTile& tile : frame.visible) {
        if (tile.key.level != 1) continue;
        const bool far = tile.distance > TileReach;
        if (far && (mode == LeafMode::NearDepth || mode == LeafMode::NearColour)) continue;
        drawLeaves(frame.renderer, *tile.mesh, frame.offsetOf(tile.key), frame.camera,
                   far ? LeafMode::All : mode, tile.share);
    }
}
