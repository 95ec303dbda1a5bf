/*
 * Keeps two meshes in step with the journey: the hall's access parts, rebuilt only when its
 * support changes, and the moving things, rebuilt at each call. Both are built in memory, checked
 * against a limit and then sent to the card. The scene remembers which support the access mesh was
 * built for, and it also holds the builder and the one pair of buffers that the moving mesh uses
 * again and again.
 */
#include "render/dynamic_meshes.h"

#include <cmath>
#include <ostream>

#include "diagnostics/guard/resource_guard.h"
#include "foundation/run_log.h"
#include "moving/moving_meshes.h"
#include "render/renderer.h"
#include "render/scene.h"
#include "vimana/hall.h"

namespace {

constexpr std::size_t AccessBudget = 0x80000;  // bytes

// Only open exits reach down to the ground.
bool looksAlike(const VimanaSupport& a, const VimanaSupport& b) {
    // The foot of a closed exit is ignored, so a change there causes no rebuild. For an open one,
    // a difference below a millionth passes as equal.
    const auto sameExit = [](bool openA, bool openB, double footA, double footB) {
        return openA == openB && (!openA || std::abs(footA - footB) < 1e-6);
    };
    return sameExit(a.gangway, b.gangway, a.sternFoot, b.sternFoot) &&
           sameExit(a.port, b.port, a.portFoot, b.portFoot) &&
           sameExit(a.starboard, b.starboard, a.starboardFoot, b.starboardFoot);
}

}  // namespace

void refreshVimanaAccessMesh(Renderer& renderer, const JourneyState& journey) {
    Scene& scene = *renderer.scene;
    // Away from the ground the default support stands in, so taking off rebuilds the mesh once if
    // the last support differed from it.
    const VimanaSupport support = journey.landed ? journey.support : VimanaSupport{};
    if (looksAlike(support, scene.accessSupport)) return;
    MeshBuilder mesh;
    buildVimanaAccess(mesh, support);
    const std::size_t bytes = builtBytes(mesh);
    runLog() << "access stern=" << support.gangway << " port=" << support.port
             << " starboard=" << support.starboard << " foot=" << support.sternFoot << " bytes=" << bytes
             << std::endl;
    if (bytes > AccessBudget || bytes + scene.meshes.hull.bytes > HallBudget) {
        stopForGuard(*renderer.guard, "Vimana access exceeds budget.");
    }
    scene.meshes.access = transferWhole(renderer, mesh);
    // Set together with the new mesh, because the next call compares against it to decide whether
    // that mesh still fits.
    scene.accessSupport = support;
}

void uploadMovingMeshes(Renderer& renderer, const JourneyState& journey, const CameraPose& pose,
                        double weatherTime) {
    MeshBuilder& mesh = renderer.scene->movingMesh;
    GpuMesh& moving = renderer.scene->moving;
    // Zeroed first, so that an empty build can return early without leaving the last frame's
    // counts to be drawn.
    moving.indexCount = moving.ground = 0;
    if (!moving.vertices) {
        const std::size_t vertexBytes = MovingVertexLimit * sizeof(MeshVertex),
                          indexBytes = MovingIndexLimit * 4;
        moving.vertices = renderer.gpu->createBuffer(BufferUse::Vertices, vertexBytes);
        moving.indices = renderer.gpu->createBuffer(BufferUse::Indices, indexBytes);
        moving.wideIndices = true;
        moving.bytes = static_cast<std::uint32_t>(vertexBytes + indexBytes);
        // Reserved once; clear() keeps the room, so later frames fill the vectors up to the limits
        // without allocating.
        mesh.vertices.reserve(MovingVertexLimit);
        mesh.indices.reserve(MovingIndexLimit);
    }
    mesh.vertices.clear();
    mesh.indices.clear();
    const std::size_t solid = buildMovingMeshes(mesh, journey, pose, weatherTime, renderer.sceneHeight);
    // The buffers were made for exactly these limits, so this test has to come before the updates,
    // which write as much as was built.
    if (mesh.vertices.size() > MovingVertexLimit || mesh.indices.size() > MovingIndexLimit) {
        stopForGuard(*renderer.guard, "Moving mesh exceeds its reserved space.");
    }
    if (mesh.indices.empty()) return;
    renderer.gpu->updateBuffer(moving.vertices, 0, mesh.vertices.data(),
                               mesh.vertices.size() * sizeof(MeshVertex));
    renderer.gpu->updateBuffer(moving.indices, 0, mesh.indices.data(), mesh.indices.size() * 4);
    moving.indexCount = static_cast<std::uint32_t>(mesh.indices.size());
    moving.ground = static_cast<std::uint32_t>(solid);
}
