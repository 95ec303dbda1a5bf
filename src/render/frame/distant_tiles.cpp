/*
 * Lightens the drawing of distant tiles in two ways: coarser ground, and a test on the card
 * against the depth already drawn. For each tile chooseReduction has to run first, because
 * addRangeTableEntry counts the ground that sharedTable selects. The entries gather in a
 * RangeTable, where each tile keeps its slot number, and dispatchDepthTests then sends them all at
 * once.
 */
#include "render/frame/distant_tiles.h"

#include <algorithm>

#include "render/renderer.h"
#include "render/scene.h"

namespace {

constexpr double ReducedFrom = 1780;                  // metres
constexpr double BoxMargin = 0.5, NearestCorner = 1;  // metres

std::uint32_t drawnGround(const Frame& frame, const VisibleTile& tile) {
    return tile.sharedTable >= 0 ? frame.scene.meshes.tables[tile.sharedTable].count : tile.mesh->ground;
}

// In small pictures the land may err by three pixels wherever it lies.
int pickCoarseTable(const GpuMesh& mesh, double pixel) {
    // Tried from the coarsest table down, so the first that fits saves the most. With 0.5 metres
    // to a pixel the land may err by 1.5: an errorBy8 of 2 is refused, an errorBy4 of 1.2
    // accepted.
    const double allowed = 3 * pixel;
    const bool full = mesh.segments == 96;
    if (allowed >= mesh.errorBy8) return By8Of96;
    if (allowed >= mesh.errorBy4) return full ? By4Of96 : By4Of48;
    if (allowed >= mesh.errorBy2) return full ? By2Of96 : By2Of48;
    return -1;
}

int pickTable(const GpuMesh& mesh, double distance, double pixel) {
    // At 1080 lines a tile 2000 metres away has pixels of about 2.13 metres, which allows an error
    // of 2.56. Every fourth point is considered only above 5.31, there from about 4980 metres.
    if (distance < ReducedFrom || pixel < 1.98) return -1;
    const double allowed = 1.2 * pixel;
    if (mesh.segments == 96 && pixel > 5.31 && allowed >= mesh.errorBy4) return By4Of96;
    if (allowed >= mesh.errorBy2 && (mesh.segments == 96 || pixel > 4.32)) {
        return mesh.segments == 96 ? By2Of96 : By2Of48;
    }
    return -1;
}

}  // namespace

void chooseReduction(Frame& frame, VisibleTile& tile, Vec3 offset) {
    const GpuMesh& mesh = *tile.mesh;
    // Measured to the near side of the tile's sphere. Inside the sphere it is negative, and so is
    // the allowed error, which keeps the full mesh.
    const double distance = vectorLength(offset + mesh.centre) - mesh.radius;
    const double pixel = distance * 1.151 / frame.renderer.sceneHeight;
    tile.sharedTable =
        frame.renderer.picture.coarseGround ? pickCoarseTable(mesh, pixel) : pickTable(mesh, distance, pixel);
    RenderCounters& counters = frame.renderer.counters;
    counters.groundTriangles += mesh.ground / 3;
    counters.groundSaved += (mesh.ground - drawnGround(frame, tile)) / 3;
    ++(tile.sharedTable >= 0 ? counters.reducedTiles : counters.fullTiles);
}

bool addRangeTableEntry(const Frame& frame, RangeTable& table, VisibleTile& tile, Vec3 offset) {
    const GpuMesh& mesh = *tile.mesh;
    const double nearby = vectorLength(offset + mesh.centre) - mesh.radius;
    const std::uint32_t ground = drawnGround(frame, tile),
                        trunks = mesh.solids.empty()
                                     ? mesh.trunks()
                                     : countLarger(mesh.solids, SmallestTrunk * pixelAt(frame, nearby));
    // Cheap refusals come before the corners are transformed. A tile with few indices costs less
    // to draw than to test.
    if (table.count == static_cast<int>(table.ranges.size()) ||
        ground + trunks < frame.renderer.picture.worthATest)
        return false;

    const Vec3 centre = offset + mesh.centre, half = mesh.halfExtents + Vec3{BoxMargin, BoxMargin, BoxMargin};
    double left = 1e9, right = -1e9, low = 1e9, high = -1e9, nearest = -1e9;
    for (int corner = 0; corner < 8; ++corner) {
        // The three bits of corner pick the signs: 5 is binary 101 and gives +x, -y, +z.
        const Vec3 p = centre + Vec3{corner & 1 ? half.x : -half.x, corner & 2 ? half.y : -half.y,
                                     corner & 4 ? half.z : -half.z};
        const auto [x, y, z, w] = transform(p, frame.view.viewProjection);
        // Close to the eye or behind it, dividing by w gives no usable rectangle, so one such
        // corner rules out the test.
        if (w < NearestCorner) return false;
        left = std::min(left, x / w);
        right = std::max(right, x / w);
        low = std::min(low, y / w);
        high = std::max(high, y / w);
        // The largest z / w is kept as the nearest, since depth here grows towards the eye. The
        // small increase further down therefore errs towards drawing the tile.
        nearest = std::max(nearest, z / w);
    }
    const int width = frame.renderer.sceneWidth, height = frame.renderer.sceneHeight;
    const auto block = [](double pixel, int margin, int size) {
        // Two pixels of margin widen the rectangle, and the clamp keeps it in the picture. A left
        // edge of -0.5 at width 1920 is pixel 480, less 2 is 478, then divided into blocks.
        return static_cast<std::uint32_t>(std::clamp(static_cast<int>(pixel) + margin, 0, size - 1) /
                                          DepthBlock);
    };
    table.ranges[table.count] = {block((left + 1) * width / 2, -2, width),
                                 block((1 - high) * height / 2, -2, height),
                                 block((right + 1) * width / 2, 2, width),
                                 block((1 - low) * height / 2, 2, height),
                                 static_cast<float>(nearest * 1.0007 + 1e-7),
                                 ground,
                                 mesh.trunkStart(),
                                 trunks};
    // The slot ties the tile to its entry, so entries must not be reordered afterwards.
    tile.rangeSlot = table.count++;
    return true;
}

void dispatchDepthTests(Frame& frame, const RangeTable& table) {
    Gpu& gpu = frame.gpu;
    const Scene& scene = frame.scene;
    frame.renderer.counters.depthTests += static_cast<std::uint32_t>(table.count);
    ++frame.renderer.counters.depthDispatches;
    gpu.setConstants(2, table.ranges.data(), sizeof table.ranges);
    const TextureShape blocks = shapeOf(scene.targets.blockDepth);
    gpu.setTexture(Slot::frontZ, scene.targets.depth);
    // The first pass reduces the scene's depth to blocks, and the second reads them, so their
    // order is fixed. Each input is unbound after use so that it can be written again later.
    gpu.dispatch(scene.programs.farDepth, &scene.targets.blockDepth, nullptr,
                 static_cast<std::uint32_t>(blocks.width), static_cast<std::uint32_t>(blocks.height));
    gpu.unsetTexture(Slot::frontZ);
    gpu.setTexture(Slot::ridgeZ, scene.targets.blockDepth);
    // One step for each filled entry; the unused rest of the table is sent along but not tested.
    gpu.dispatch(scene.programs.testRange, nullptr, &scene.drawArguments,
                 static_cast<std::uint32_t>(table.count));
    gpu.unsetTexture(Slot::ridgeZ);
    gpu.setConstants(2, &frame.colours, sizeof frame.colours);  // the table took their slot
}
