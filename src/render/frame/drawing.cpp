/*
 * Issues the GPU calls that draw tiles, the hall, the ghat, moving things and full-screen passes.
 * A pass starts with beginPass, which fixes targets, viewport, depth test, culling and blending;
 * the draw functions then bind a model matrix and a mesh and choose ranges of its indices. Model
 * matrices place things in metres from the eye, so culling tests and drawing share one origin.
 * State stays on the Gpu from one call to the next, so drawHall and drawDepthFirst put back what
 * later draws expect.
 */
#include "render/frame/drawing.h"

#include <algorithm>
#include <cmath>

#include "foundation/seed.h"
#include "render/renderer.h"
#include "render/scene.h"
#include "world/layout/reed_bend.h"
#include "world/weather/sky_light.h"

namespace {

constexpr std::uint32_t SquareIndices = 216;  // of one 256 m square of a block

// Two draws beyond the water, or one when there is none.
void drawSolidSections(Renderer& renderer, const GpuMesh& mesh) {
    Gpu& gpu = *renderer.gpu;
    // Indices lie in the order ground, water, blended, trunks, leaves. Everything before `end` is
    // free of leaves, so without water and blended parts the ground and trunks touch and one draw
    // covers both.
    const std::uint32_t end = mesh.indexCount - mesh.leaves;
    if (renderer.atmosphereOff()) {
        gpu.drawIndexed(0, mesh.ground);
    } else if (mesh.water == 0 && mesh.blended == 0) {
        gpu.drawIndexed(0, end);
    } else {
        gpu.drawIndexed(0, mesh.ground);
        gpu.drawIndexed(mesh.trunkStart(), end - mesh.trunkStart());
    }
}

void drawWhole(Renderer& renderer, const GpuMesh& mesh, const TileDrawState& draw, int level) {
    Gpu& gpu = *renderer.gpu;
    if (level == 1) {
        drawSolidSections(renderer, mesh);
    } else if (level == 0) {
        // At level 0 the join mask picks a ready list of indices; the range comes from the shared
        // tables and not from the counts of the mesh.
        const auto [start, count] = joinIndexTables().lists[draw.joinMask];
        gpu.drawIndexed(static_cast<std::uint32_t>(start), static_cast<std::uint32_t>(count));
    } else {
        // Each open run of squares is one draw: first 3 and count 2 give 432 indices from index
        // 648.
        forEachOpenRun(draw.coverage, [&](int first, int count) {
            gpu.drawIndexed(SquareIndices * first, SquareIndices * count);
        });
    }
}

}  // namespace

bool CullFrame::sees(Vec3 centre, double radius) const {
    if (halfWidth > 0) {
        // Only the two axes across the light are tested, not the depth along it, because a caster
        // anywhere along the rays can still throw its shadow into the square.
        return std::abs(dot(centre - target, right)) <= radius + halfWidth &&
               std::abs(dot(centre - target, up)) <= radius + halfWidth &&
               std::ranges::all_of(shaded, [&](Vec3 normal) {
                   // The planes pass through the eye and their normals need not have length 1, so
                   // the radius is scaled by that length.
                   return dot(normal, centre) >= -radius * vectorLength(normal);
               });
    }
    const double depth = dot(centre, forward);
    // A sphere touches a slanted side while it is within radius * sqrt(1 + half * half) of it,
    // measured across. The fixed factors spare the root: 1.44 is enough for a sideHalf up to about
    // 1.03, and 1.17 for a tanHalf up to about 0.6.
    return depth >= -radius && std::abs(dot(centre, right)) <= depth * sideHalf + 1.44 * radius &&
           std::abs(dot(centre, up)) <= depth * tanHalf + 1.17 * radius;
}

std::array<Vec3, 5> CullFrame::planes() const {
    // The normals are not of unit length, and there is no far plane. With sideHalf 1, a point 10 m
    // ahead and 4 m to the right gives 6 and 14 for the two sides: both positive, so it lies
    // between them.
    return {forward, sideHalf * forward - right, sideHalf * forward + right, tanHalf * forward - up,
            tanHalf * forward + up};
}

void beginPass(Gpu& gpu, std::initializer_list<const GpuTexture*> colours, const GpuTexture* depth,
               DepthMode mode) {
    // The first colour target sets the viewport, or the depth target when there is no colour;
    // `depth` may therefore be null only if a colour is given.
    const TextureShape shape = shapeOf(colours.size() > 0 ? **colours.begin() : *depth);
    gpu.setTargets(colours, depth);
    gpu.setViewport(0, 0, static_cast<float>(shape.width), static_cast<float>(shape.height));
    gpu.setDepth(mode);
    gpu.setCull(CullMode::None);
    gpu.setBlend(BlendMode::None);
}

void beginScene(Frame& frame) {
    // GreaterEqual fits the projection of the camera, where depth is 1 at the eye and falls with
    // distance.
    beginPass(frame.gpu, {frame.colour}, &frame.scene.targets.depth, DepthMode::GreaterEqual);
}

void setModel(Gpu& gpu, const Matrix& model) {
    const GpuMatrix constants = toGpu(model);
    gpu.setConstants(1, constants.data(), sizeof constants);
}

void bindMesh(Gpu& gpu, const GpuMesh& mesh) {
    gpu.setVertices(mesh.vertices);
    gpu.setIndices(mesh.indices, mesh.wideIndices);
}

namespace {

void drawPart(Renderer& renderer, const GpuMesh& mesh, const TileDrawState& draw, int level, MeshPart part) {
    Gpu& gpu = *renderer.gpu;
    const std::uint32_t leafStart = mesh.indexCount - mesh.leaves;
    switch (part) {
        case MeshPart::Whole:
            return drawWhole(renderer, mesh, draw, level);
        case MeshPart::Ground:
            return gpu.drawIndexed(0, mesh.ground);
        case MeshPart::Trunks:
            return gpu.drawIndexed(mesh.trunkStart(), mesh.trunks());
        case MeshPart::Water:
            return gpu.drawIndexed(mesh.ground, mesh.water);
        case MeshPart::Blended:
            return gpu.drawIndexed(mesh.ground + mesh.water, mesh.blended);
        case MeshPart::Leaves:
            return gpu.drawIndexed(leafStart, mesh.leaves);
        // The leaves that only near eyes see stand last in the buffer, so far leaves are the same
        // range cut short: 300 leaf indices with 120 near ones draw the first 180.
        case MeshPart::FarLeaves:
            return gpu.drawIndexed(leafStart, mesh.leaves - mesh.nearLeaves);
    }
}

}  // namespace

void drawMesh(Renderer& renderer, const GpuMesh& mesh, const Matrix& model, int level, MeshPart part) {
    if (mesh.indexCount == 0) return;
    setModel(*renderer.gpu, model);
    bindMesh(*renderer.gpu, mesh);
    // Uses the mesh's own draw state, whereas drawTile takes the state that the visible tile
    // carries.
    drawPart(renderer, mesh, mesh.draw, level, part);
}

void drawTile(Frame& frame, const VisibleTile& tile, MeshPart part) {
    if (tile.mesh->indexCount == 0) return;
    Gpu& gpu = frame.gpu;
    setModel(gpu, frame.modelOf(tile));
    bindMesh(gpu, *tile.mesh);
    const bool ground = part == MeshPart::Ground, reduced = ground && tile.sharedTable >= 0;
    const StaticMeshes::Shared* table = reduced ? &frame.scene.meshes.tables[tile.sharedTable] : nullptr;
    // Must follow bindMesh, which would set the tile's full indices again. The vertices stay those
    // of the tile; the reduced table holds narrow indices.
    if (table) gpu.setIndices(table->indices, false);
    if (tile.rangeSlot >= 0 && (ground || part == MeshPart::Trunks)) {
        // Each slot holds two sets of draw arguments, the ground first and the trunks DrawBytes
        // behind it. The indirect draw goes before the table's own count, but still reads the
        // reduced indices bound above.
        const auto entry = static_cast<std::size_t>(TileDrawBytes * tile.rangeSlot);
        gpu.drawIndirect(frame.scene.drawArguments, ground ? entry : entry + DrawBytes);
    } else if (table) {
        gpu.drawIndexed(0, table->count);
    } else {
        drawPart(frame.renderer, *tile.mesh, *tile.draw, tile.key.level, part);
    }
}

namespace {

// Draws the runs of which `wanted` tells so; it is given the middle of each, from the eye.
template <typename Wanted>
void drawRuns(Frame& frame, const GpuMesh& mesh, const Matrix& model, Wanted wanted) {
    setModel(frame.gpu, model);
    bindMesh(frame.gpu, mesh);
    std::uint32_t first = 0, count = 0;  // neighbouring runs become one draw
    for (const SizedRun& run : mesh.solids) {
        const auto [x, y, z, w] = transform(run.centre, model);
        if (!wanted(run, Vec3{x, y, z})) continue;
        // Runs at 0 (36 indices), 36 (24) and 90 (12) become the draws 0 to 60 and 90 to 102. A
        // run that is passed over leaves a gap, which ends the draw in the same way. The last draw
        // is issued after the loop.
        if (first + count != run.first) {
            frame.gpu.drawIndexed(first, count);
            first = run.first;
            count = 0;
        }
        count += run.count;
    }
    frame.gpu.drawIndexed(first, count);
}

}  // namespace

void drawSolids(Frame& frame, const GpuMesh& mesh, const Matrix& model, double pixels) {
    const double size = pixels * pixelAt(frame, 1);
    drawRuns(frame, mesh, model, [&](const SizedRun& run, Vec3 centre) {
        // The distance is taken to the near side of the run. With the eye inside its sphere that
        // is negative, so size never hides it there.
        return run.size > size * (vectorLength(centre) - run.radius) && frame.camera.sees(centre, run.radius);
    });
}

void drawSolidCasters(Frame& frame, const GpuMesh& mesh, const Matrix& model) {
    constexpr double smallest = 0.13;  // metres
    drawRuns(frame, mesh, model, [&](const SizedRun& run, Vec3 centre) {
        // Size counts in metres here, not in pixels, as the map is seen from the light and not
        // from the eye.
        return run.size > smallest && frame.lightSlab.sees(centre, run.radius);
    });
}

void drawBuilt(Frame& frame, const GpuMesh& mesh, const Matrix& model, Variant variant) {
    constexpr double smallest = 1;  // pixels
    // A mesh without sorted runs cannot be culled piece by piece; level 1 draws its solid sections
    // whole.
    if (mesh.solids.empty()) return drawMesh(frame.renderer, mesh, model, 1, MeshPart::Whole);
    if (variant == Variant::Shadow) return drawSolidCasters(frame, mesh, model);
    drawSolids(frame, mesh, model, smallest);
}

void drawDepthFirst(Frame& frame, bool twice, const GpuProgram& pixels, const std::function<void()>& draw) {
    if (!twice) return draw();
    // Without a pixel program the first run writes depth alone. The second passes only where depth
    // is equal, so `draw` must issue the same geometry both times. Without `twice`, the pixel
    // program already bound by the caller is used.
    frame.gpu.setPixelProgram(nullptr);
    draw();
    frame.gpu.setDepth(DepthMode::EqualReadOnly);
    frame.gpu.setPixelProgram(&pixels);
    draw();
    frame.gpu.setDepth(DepthMode::GreaterEqual);
}

void drawHall(Frame& frame, Variant variant) {
    constexpr double reach = 3240, radius = 30;  // of the whole hall with its stairs
    constexpr double depthFirst = 17.5;
    const Vec3 offset = frame.journey.shipPos - frame.view.eye;
    const double distance = vectorLength(offset);
    if (distance > reach || !frame.sees(offset, radius, variant == Variant::Shadow)) return;
    Gpu& gpu = frame.gpu;
    const Programs& programs = frame.scene.programs;
    const auto drawBoth = [&] {
        for (const GpuMesh* mesh : {&frame.scene.meshes.hull, &frame.scene.meshes.access}) {
            drawBuilt(frame, *mesh, frame.hallModel, variant);
        }
    };
    if (variant == Variant::Shadow) {
        gpu.setPrograms(programs.sparDepth, nullptr);
        drawBoth();
        // The shadow pass goes on with its usual vertex program, and the colour pass below gets
        // its terrain programs back.
        gpu.setPrograms(programs.shadowVS, nullptr);
        return;
    }
    const bool inside = frame.view.atmosphere && distance < depthFirst;
    gpu.setPrograms(programs.planking, &programs.lacquer);
    drawDepthFirst(frame, inside, programs.lacquer, drawBoth);
    gpu.setPrograms(programs.terrain, &programs.shade);
}

void drawGhat(Frame& frame, Variant variant) {
    if (!isAuthoredWorld() || !frame.view.atmosphere) return;
    const Vec3 offset = GhatOrigin - frame.view.eye;
    const double distance = vectorLength(offset);
    const bool shadow = variant == Variant::Shadow;
    // Shadows take the detailed mesh whatever the distance, but end at 186 m; in colour it gives
    // way to the far mesh at 137 m.
    const bool near = shadow || distance < 137;
    const GpuMesh& mesh = frame.scene.meshes.reedBend[near];
    if (distance > (shadow ? 186 : 1260) ||
        !frame.sees(ghatLocalToWorld(mesh.centre) - frame.view.eye, mesh.radius, shadow))
        return;
    const double c = std::cos(GhatYaw), s = std::sin(GhatYaw);
    const Matrix model = axesMatrix({c, 0, -s}, WorldUp, {s, 0, c}, offset);
    drawDepthFirst(frame, near && !shadow, frame.scene.programs.shade,
                   [&] { drawBuilt(frame, mesh, model, variant); });
}

void drawMovingThings(Frame& frame) {
    const GpuMesh& moving = frame.scene.moving;
    if (moving.ground == 0) return;
    // No offset is added, so these vertices are already relative to the eye.
    setModel(frame.gpu, IdentityMatrix);
    bindMesh(frame.gpu, moving);
    frame.gpu.drawIndexed(0, moving.ground);
}

void drawWeatherParticles(Frame& frame) {
    const GpuMesh& moving = frame.scene.moving;
    // One mesh holds both: the moving solids up to `ground`, the particles after it.
    if (moving.indexCount == moving.ground) return;
    Gpu& gpu = frame.gpu;
    gpu.setBlend(BlendMode::Alpha);
    gpu.setPrograms(frame.scene.programs.terrain, &frame.scene.programs.sprite);
    setModel(gpu, IdentityMatrix);
    bindMesh(gpu, moving);
    gpu.drawIndexed(moving.ground, moving.indexCount - moving.ground);
    gpu.setBlend(BlendMode::None);
}

void drawScreen(Frame& frame, const GpuProgram& pixelProgram) {
    frame.gpu.setPrograms(frame.scene.programs.screen, &pixelProgram);
    frame.gpu.draw(3);
}
