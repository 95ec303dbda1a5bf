// Stages 3 to 7: which tiles are seen, their ground, its light, their trunks and leaves.
#include <algorithm>
#include <cmath>

#include "foundation/shaping.h"
#include "render/frame/distant_tiles.h"
#include "render/frame/passes.h"
#include "render/renderer.h"
#include "render/scene.h"
#include "world/layout/great_hand.h"
#include "world/layout/grid.h"
#include "world/rock/rock_body.h"

namespace {

// A box stays when it reaches past all planes of the view.
bool boxSeen(const CullFrame& camera, Vec3 centre, Vec3 half, double margin) {
    // The planes pass through the eye, so `centre` is measured from there. `extent` is how far the
    // box reaches along `n`. The normals need not have length 1, and so the margin is scaled by
    // their length to stay in metres. With n = (0, 2, 0), half.y = 3 and a margin of 0.75, the
    // extent is 6 and the limit -1.5: a box whose centre lies at y = -3.75 just stays.
    return std::ranges::all_of(camera.planes(), [&](Vec3 n) {
        const double extent = std::abs(n.x) * half.x + std::abs(n.y) * half.y + std::abs(n.z) * half.z;
        return dot(n, centre) + extent >= -margin * vectorLength(n);
    });
}

// High above the valley only the land inside the opening of the great hand shows.
bool hiddenByFirmament(const Frame& frame, const TileKey& key, const GpuMesh& mesh) {
    // Unless all three conditions for the great hand hold, the tile is kept.
    if (!frame.firmament || frame.view.eye.y <= LandEndsFrom || frame.constants.upperSky.y != 1) return false;
    const Vec3 p = key.origin() + mesh.centre + Vec3{0, 0, HandNorth};
    // Turns the tile's middle into the axes of the hollow: u runs along it, v across. Height plays
    // no part.
    const double u = HandCosine * p.x + HandSine * p.z, v = HandCosine * p.z - HandSine * p.x;
    // The clamp finds the nearest point on the middle line of the hollow, so `along` is 0 beside
    // the line and counts from its end beyond it. For a line from -10 to 10, u = 6 gives 0 and u =
    // 14 gives 4.
    const double along = u - std::clamp(u, HollowMiddle - HollowHalfLength, HollowMiddle + HollowHalfLength),
                 reach = mesh.radius + HollowRadius;
    // Both sides are squares, which saves a root. The tile is hidden when its whole bounding
    // circle lies outside the rounded opening.
    return along * along + v * v > reach * reach;
}

// The sign of `share` tells the two states of a changing tile apart: positive for what comes,
// negative for what goes.
void listTile(Frame& frame, const TileKey& key, GpuMesh& mesh, const TileDrawState& draw, double share) {
    if (!draw.drawn) return;
    const Vec3 centre = frame.offsetOf(key) + mesh.centre;
    if (!frame.camera.sees(centre, mesh.radius)) return;
    // A tile with water or blended parts gets 25 metres of slack at the edge of the view, a dry
    // one 0.75.
    const bool dry = mesh.water == 0 && mesh.blended == 0;
    if (!boxSeen(frame.camera, centre, mesh.halfExtents, dry ? 0.75 : 25)) return;
    if (hiddenByFirmament(frame, key, mesh)) {
        ++frame.renderer.counters.tilesUnderFirmament;
        return;
    }
    // The entry points into the stream tables, so these must not change until the last pass has
    // used the list.
    frame.visible.push_back({horizontalLength(centre), key, &mesh, &draw, share});
}

// Fills frame.visible, which the land, trunk and leaf passes then walk through. A tile in the
// middle of a change is entered twice: at a share of 0.3, once with its new state as 0.3 and once
// with its former state as -0.3.
void listVisibleTiles(Frame& frame) {
    constexpr double least = 1e-6;  // 0 has no sign
    StreamTables& stream = frame.scene.stream;
    frame.visible.reserve(stream.listed.size());
    for (auto* tile : stream.listed) {
        auto& [key, mesh] = *tile;
        const double share = std::max(mesh.share, least);
        listTile(frame, key, mesh, mesh.draw, share);
        if (share < 1) listTile(frame, key, mesh, mesh.before, -share);
    }
    // Tiles that leave the stream have no new state and are entered once, as going.
    for (auto& [key, mesh] : stream.leaving)
        listTile(frame, key, mesh, mesh.draw, -std::max(mesh.share, least));
    // Sorted once both loops are done: drawLand goes from near to far and splits the list at an
    // index.
    std::sort(frame.visible.begin(), frame.visible.end());
}

// Rock is stored first and lit on the screen: what is covered later isn't lit, nor are the pixels beside
// small triangles.
bool storesStone(const Frame& frame) { return frame.renderer.materialGridEnabled && frame.view.atmosphere; }

// drawLand calls this a second time after its depth tests, so it has to set the whole state again:
// targets, programs and culling. Clearing must stay outside, or the second call would wipe out
// ground that is already there.
void beginLand(Frame& frame) {
    Gpu& gpu = frame.gpu;
    const SceneTargets& targets = frame.scene.targets;
    const Programs& programs = frame.scene.programs;
    if (storesStone(frame)) {
        beginPass(gpu, {&targets.stone(), &targets.slopes}, &targets.depth, DepthMode::GreaterEqual);
        gpu.setPrograms(programs.geology, &programs.stoneField);
    } else {
        beginScene(frame);
        gpu.setPrograms(programs.geology, &programs.bedrock);
    }
    gpu.setCull(CullMode::Back);
}

// Only stored stone fades. Where rock is lit at once, new ground stands at once.
void drawTileGround(Frame& frame, const VisibleTile& tile) {
    if (tile.share < 0 && !storesStone(frame)) return;
    // The trunks of level 1 come later in drawTrunks; drawing the whole mesh here would draw them
    // twice.
    const bool groundOnly = tile.key.level == 1 || tile.rangeSlot >= 0 || tile.sharedTable >= 0;
    drawTile(frame, tile, groundOnly ? MeshPart::Ground : MeshPart::Whole);
}

// Squared, from the eye to the nearest point of the tile's box.
double boxDistance2(const Frame& frame, const VisibleTile& tile) {
    // On each axis the distance is 0 while the eye is between the two faces. With c = (-50, 5, 60)
    // and h = (20, 10, 20) the parts are 30, 0 and 40, which gives 2500, or 50 metres.
    const Vec3 c = frame.offsetOf(tile.key) + tile.mesh->centre, &h = tile.mesh->halfExtents;
    const auto beyond = [](double centre, double half) { return std::max(std::abs(centre) - half, 0.0); };
    const double x = beyond(c.x, h.x), y = beyond(c.y, h.y), z = beyond(c.z, h.z);
    return x * x + y * y + z * z;
}

}  // namespace

// Has to run before the other land passes, as they read the list made here. The list is filled
// even without atmosphere, because drawLand still needs it then.
void prepareLeaves(Frame& frame) {
    listVisibleTiles(frame);
    if (!frame.view.atmosphere) return;
    // No colour target: this lays down just the depth of the near leaves, against which drawCanopy
    // later compares. Greater depth is nearer.
    beginPass(frame.gpu, {}, &frame.scene.targets.depth, DepthMode::GreaterEqual);
    frame.gpu.setPrograms(frame.scene.programs.leaves, &frame.scene.programs.leafMask);
    drawVisibleLeaves(frame, LeafPass::Depth, LeafRuns::Close);
    frame.gpu.setPixelProgram(&frame.scene.programs.distantMask);
    drawVisibleLeaves(frame, LeafPass::Depth, LeafRuns::Distant);
}

// Draws ground from near to far until the first tile that is worth a depth test. That tile and all
// after it wait until the tests have run against the depth of what stands so far.
void drawLand(Frame& frame) {
    Gpu& gpu = frame.gpu;
    const bool stored = storesStone(frame);
    beginLand(frame);
    if (stored) gpu.clearColour(0, 0, 0, -1, 1);
    ++(stored ? frame.renderer.counters.landDeferred : frame.renderer.counters.landDirect);

    const PictureLimits& limits = frame.renderer.picture;
    // Measured to the middle of a tile. With the hall already in the depth map, tiles from 407
    // metres on are put to the test.
    const double far =
        frame.hallDrawn || limits.testsNearTiles ? 407 : 1220 + 295 * ramp(frame.view.eye.y, 840, -630);
    RangeTable table;
    std::size_t deferred = frame.visible.size();  // from here on every tile waits for the depth tests
    for (std::size_t i = 0; i < frame.visible.size(); ++i) {
        VisibleTile& tile = frame.visible[i];
        const Vec3 offset = frame.offsetOf(tile.key);
        const bool measured = frame.renderer.wholeFold && insideFoldFootprint(tile.key.centre());
        // Ring tiles would enter with all their joins at once.
        const bool whole =
            tile.share == 1 && (tile.key.level == 1 || (tile.key.level == 8 && tile.draw->coverage == 0));
        // Level 1 may be reduced even while it fades; coarser tiles must be whole and the
        // picture's limits must allow it.
        const bool reducible = tile.key.level == 1 || (limits.coarseGround && whole);
        if (reducible && frame.view.atmosphere && !measured) chooseReduction(frame, tile, offset);
        // addRangeTableEntry stays last in the chain, so that a tile which fails another condition
        // takes no entry.
        const bool tested = frame.scene.testDistantTiles && tile.distance >= far && whole &&
                            addRangeTableEntry(frame, table, tile, offset);
        // The minimum keeps the first tested tile. If tile 40 of 100 is the first, 40 to 99 wait,
        // tested or not, and the order from near to far holds.
        if (tested) deferred = std::min(deferred, i);
        if (i < deferred) drawTileGround(frame, tile);
    }
    if (table.count > 0) {
        // The targets are let go before the tests run, and beginLand binds them again.
        gpu.setTargets({});
        dispatchDepthTests(frame, table);
        beginLand(frame);
    }
    // Starts where the first loop stopped drawing, so no entry is drawn twice. Without a tested
    // tile the loop is empty.
    for (std::size_t i = deferred; i < frame.visible.size(); ++i) drawTileGround(frame, frame.visible[i]);
}

void lightStone(Frame& frame) {
    if (!storesStone(frame)) return;
    const SceneTargets& targets = frame.scene.targets;
    const double afar = FinestFromAfar / pixelAt(frame, 1);
    // One near tile is enough to send the whole screen through lightStone. An empty list counts as
    // high.
    const bool high = std::all_of(frame.visible.begin(), frame.visible.end(), [&](const VisibleTile& tile) {
        return boxDistance2(frame, tile) > afar * afar;
    });
    frame.renderer.counters.landHigh += high;
    Gpu& gpu = frame.gpu;
    beginPass(gpu, {frame.colour}, &targets.depth, DepthMode::LessReadOnly);  // nothing is done for the sky
    // The same depth is tested and read as a texture here, which works because the pass doesn't
    // write to it.
    gpu.setTexture(Slot::frontZ, targets.depth);
    gpu.setTexture(Slot::stoneMap, targets.stone());
    gpu.setTexture(Slot::slopeMap, targets.slopes);
    drawScreen(frame, high ? frame.scene.programs.highStone : frame.scene.programs.lightStone);
}

void drawTrunks(Frame& frame) {
    if (!frame.view.atmosphere) return;
    beginScene(frame);
    if (frame.renderer.picture.simplified) frame.gpu.setCull(CullMode::Back);  // turnOutwards
    frame.gpu.setPrograms(frame.scene.programs.terrain, &frame.scene.programs.shadeGrown);
    for (const VisibleTile& tile : frame.visible) {
        const GpuMesh& mesh = *tile.mesh;
        if (tile.key.level != 1 || mesh.trunks() == 0) continue;
        const Vec3 offset = frame.offsetOf(tile.key);
        // Depth along the view of the nearest point of the bounding sphere. If a pixel is too
        // coarse for trunks even there, the whole tile is left out.
        const double nearest = dot(offset + mesh.centre, frame.view.forward) - mesh.radius;
        if (pixelAt(frame, nearest) > 1.3) {
            frame.renderer.counters.trunksSkipped += mesh.trunks() / 3;
            continue;
        }
        // Solids are drawn apart from each other where the mesh has them, unless the tile is in a
        // range table; then drawTile takes all trunks together.
        if (mesh.solids.empty() || tile.rangeSlot >= 0) {
            drawTile(frame, tile, MeshPart::Trunks);
        } else {
            drawSolids(frame, mesh, frame.modelOf(tile), SmallestTrunk);
        }
    }
}

// Leaves beyond TreeShadeReach are drawn and lit at once, with their own depth. Nearer ones
// already have their depth from prepareLeaves and are lit afterwards where they are still in
// front.
void drawCanopy(Frame& frame) {
    if (!frame.view.atmosphere) return;
    Gpu& gpu = frame.gpu;
    const Programs& programs = frame.scene.programs;
    beginScene(frame);
    gpu.setPrograms(programs.leaves, &programs.leafColour);
    drawVisibleLeaves(frame, LeafPass::Far);
    // Equal depth needs the same vertex program, the same runs and the same offsets as in
    // prepareLeaves; a difference would make leaves vanish. Where ground or a trunk has since come
    // in front, the leaf fails the test.
    gpu.setDepth(DepthMode::EqualReadOnly);
    gpu.setPixelProgram(&programs.leafVisible);
    drawVisibleLeaves(frame, LeafPass::Visible, LeafRuns::Close);
    gpu.setPixelProgram(&programs.distantVisible);
    drawVisibleLeaves(frame, LeafPass::Visible, LeafRuns::Distant);
}
