// Stages 1 and 2: what is close to the eye, once for its shadow and once in colour.
#include <cmath>
#include <ostream>

#include "foundation/run_log.h"
#include "journey/hall_zones.h"
#include "render/dynamic_meshes.h"
#include "render/frame/kept_shadow.h"
#include "render/frame/passes.h"
#include "render/renderer.h"
#include "render/scene.h"
#include "world/layout/errand_spots.h"
#include "world/layout/grid.h"
#include "world/weather/sky_light.h"

namespace {

constexpr double NearTiles = 407;  // metres to the middle of a tile that casts near shadows

// Height is left out, so the same tiles stay near when the eye rises.
double tileDistance(const Frame& frame, const TileKey& key) {
    return horizontalLength(key.centre() - frame.view.eye);
}

// The tile's box reaches into the slab of ground that the shadow map covers.
bool castsIntoSlab(const Frame& frame, const TileKey& key, const GpuMesh& mesh) {
    // From the middle of the map, not from the eye. Across each axis of the map the box may lie
    // outside by its own extent and 0.3 metres: with a map 60 metres wide and an extent of 20, a
    // middle 50 metres off still counts, one at 51 doesn't.
    const Vec3 c = frame.offsetOf(key) + mesh.centre - frame.view.lightTarget;
    const auto reaches = [&](Vec3 axis) {
        const Vec3& h = mesh.halfExtents;
        const double extent = std::abs(axis.x) * h.x + std::abs(axis.y) * h.y + std::abs(axis.z) * h.z;
        return std::abs(dot(c, axis)) <= extent + frame.view.lightWidth / 2 + 0.3;
    };
    return reaches(frame.lightSlab.right) && reaches(frame.lightSlab.up) &&
           frame.lightSlab.sees(frame.offsetOf(key) + mesh.centre, mesh.radius);
}

// What stands beside, behind or below the view, with the sun above, casts its shadow away from it.
std::vector<Vec3> shadedSides(const Frame& frame) {
    // The normals point into the view and a shadow runs against `light`. For a plane (1, 0, 0) and
    // light (0.6, 0.8, 0), a caster at x = -2 throws its shadow to still smaller x, so it can't
    // enter the view across that side.
    std::vector<Vec3> sides;
    for (const Vec3& plane : frame.camera.planes()) {
        if (dot(plane, frame.view.light) >= 0) sides.push_back(plane);
    }
    return sides;
}

// Walks through the stream's own list, since frame.visible is filled later, in prepareLeaves, and
// holds just what the camera sees. A tile out of view may still cast a shadow into it.
template <typename Draw>
void forNearTiles(Frame& frame, Draw draw) {
    for (auto* tile : frame.scene.stream.listed) {
        auto& [key, mesh] = *tile;
        if (key.level == 1 && mesh.draw.drawn && tileDistance(frame, key) <= NearTiles) draw(key, mesh);
    }
}

// The counts go to 0 first, so that a picture without atmosphere doesn't draw the moving things of
// an earlier one.
void buildMoving(Frame& frame) {
    frame.scene.moving.indexCount = frame.scene.moving.ground = 0;
    if (!frame.view.atmosphere) return;
    uploadMovingMeshes(frame.renderer, frame.journey, frame.pose, frame.lightTime);
}

// On foot among the posts, drawStructures draws the moving things before hall and sites, with
// their depth first.
bool nearAnchorPosts(const Frame& frame) {
    const JourneyState& journey = frame.journey;
    const Vec3 eye = frame.view.eye;
    return !journey.aboard && journey.place == WalkZone::outside &&
           (vectorLength(stageSpotA1 - eye) < 30 || vectorLength(StageAnchors[1] - eye) < 18);
}

// From below deck, and high in the air, the hall fills most of the picture: it comes before the land.
bool hallComesFirst(const Frame& frame) {
    const JourneyState& journey = frame.journey;
    if (!frame.view.atmosphere) return false;
    if (!journey.aboard && journey.place == WalkZone::lowerRoom) return true;
    return (journey.aboard || journey.place != WalkZone::outside) && frame.view.heightAboveGround > 410;
}

// Once for each scene. Pictures without atmosphere don't use up the one entry.
void logRaster(Frame& frame) {
    if (frame.scene.rasterLogged || !frame.view.atmosphere) return;
    frame.scene.rasterLogged = true;
    runLog() << "world_raster width=" << frame.renderer.sceneWidth << " height=" << frame.renderer.sceneHeight
             << " native_grid=" << frame.view.fullQuality << " direct_cloud=" << frame.view.fullQuality
             << " light_maps=" << NearShadowPixels << "," << MountainShadowPixels << std::endl;
}

}  // namespace

// Brings the moving meshes and the hall's place up to date before anything casts a shadow, then
// draws the near map, either whole or as a piece of a kept one.
void drawShadowPass(Frame& frame) {
    const VimanaPoseFrame pose = vimanaPoseFrame(frame.journey);
    refreshVimanaAccessMesh(frame.renderer, frame.journey);
    buildMoving(frame);
    // Relative to the eye, like the offsets of tiles and sites.
    frame.hallModel =
        axesMatrix(pose.right, pose.up, pose.forward, frame.journey.shipPos - frame.view.eye + pose.offset);
    GpuTexture& map = frame.scene.nearShadow;
    const int pixels = frame.view.lightPixels;
    if (shapeOf(map).width != pixels) map = frame.gpu.createTarget(pixels, pixels, GpuFormat::Depth16);
    if (keepsShadow(frame.renderer, frame.journey, frame.view)) return drawKeptShadow(frame);
    // An empty view has width 0, which no kept map may have: the next kept picture makes a whole
    // map at once.
    frame.scene.keptShadow.shownView = {};  // drawn over
    // Just for a map that serves this one picture. A kept map must still hold these casters when
    // the eye has turned.
    frame.lightSlab.shaded = shadedSides(frame);
    drawCasters(frame, map, 0, 1);
}

// With one piece everything is drawn. Otherwise sites, hall, ghat and site leaves have the numbers
// 0 to 3, and tiles are spread over the pieces by their key.
void drawCasters(Frame& frame, const GpuTexture& map, int piece, int pieces) {
    Gpu& gpu = frame.gpu;
    const Programs& programs = frame.scene.programs;
    const auto isDue = [&](std::int64_t caster) { return caster % pieces == piece; };
    // By its place, so that none misses its turn when another leaves the list: neighbours come one by one.
    const auto tileIsDue = [&](const TileKey& key, int first) {
        // A remainder can be negative in C++, hence the added `pieces`. With 10 pieces and the key
        // x = -7, z = 2 the remainder is -1: the ground (first = 0) gets 9 and falls to piece 9,
        // the leaves (first = 5) get 14 and fall to piece 4.
        return isDue(first + (key.x + 3 * key.z) % pieces + pieces);
    };
    beginPass(gpu, {}, &map, DepthMode::LessEqual);
    // The later pieces add to the same map, so piece 0 must come first.
    if (piece == 0) gpu.clearDepth(1);
    gpu.setPrograms(programs.shadowVS, nullptr);
    if (isDue(0)) drawSites(frame, 226, Variant::Shadow);
    if (isDue(1)) drawHall(frame, Variant::Shadow);
    if (isDue(2)) drawGhat(frame, Variant::Shadow);
    if (pieces == 1) drawMovingThings(frame);  // a kept map would leave their shadows behind
    if (frame.renderer.picture.simplified) gpu.setCull(CullMode::Back);
    forNearTiles(frame, [&](const TileKey& key, GpuMesh& mesh) {
        if (!tileIsDue(key, 0) || !castsIntoSlab(frame, key, mesh)) return;
        const Matrix model = translationMatrix(frame.offsetOf(key));
        if (mesh.solids.empty()) return drawMesh(frame.renderer, mesh, model, 1, MeshPart::Whole);
        drawMesh(frame.renderer, mesh, model, 1, MeshPart::Ground);
        drawSolidCasters(frame, mesh, model);
    });
    // Leaves cast from both sides.
    gpu.setCull(CullMode::None);
    if (!frame.view.atmosphere) return;
    gpu.setPrograms(programs.leafDepth, &programs.leafShadow);
    if (isDue(3)) drawSiteLeaves(frame, LeafPass::Shadow);
    forNearTiles(frame, [&](const TileKey& key, GpuMesh& mesh) {
        if (!tileIsDue(key, 5)) return;
        drawLeaves(frame, mesh, frame.offsetOf(key), frame.lightSlab, LeafPass::Shadow);
    });
}

// The first colour pass. It binds the shadow maps, then draws sites and ghat, and the hall if it
// should stand in front of the land; the flags it sets tell later passes what is done.
void drawStructures(Frame& frame) {
    Gpu& gpu = frame.gpu;
    const Programs& programs = frame.scene.programs;
    const TerrainShadows& shadows = frame.scene.shadows;
    logRaster(frame);
    beginScene(frame);
    gpu.setTexture(Slot::shadowMap, frame.scene.nearShadow);
    // Also where nothing is read from it: a processor's driver compiles every program anew when a slot's
    // format changes.
    gpu.setTexture(Slot::priorShadowMap,
                   frame.constants.strata.w > 0 ? frame.scene.keptShadow.prior : frame.scene.nearShadow);
    if (frame.constants.daylight.w > 0) {
        // Without a change under way, both slots hold the current map.
        const int previous = frame.constants.phase.z > 0 ? shadows.previous : shadows.current;
        gpu.setTexture(Slot::terrainDepth, shadows.patches[shadows.current].depth);
        gpu.setTexture(Slot::previousDepth, shadows.patches[previous].depth);
    }
    gpu.setPrograms(programs.terrain, &programs.shade);

    const bool outline = frame.renderer.studyLight == HallAlone;
    if (frame.view.atmosphere && frame.scene.moving.ground > 0 && nearAnchorPosts(frame)) {
        drawDepthFirst(frame, true, programs.shade, [&] { drawMovingThings(frame); });
        frame.movingDrawn = true;
    }
    if (hallComesFirst(frame)) {
        drawHall(frame, Variant::Colour);
        frame.hallDrawn = true;
    }
    drawSites(frame, 5760, Variant::Colour);
    if (outline) {
        // Takes the colour of the sites away but leaves their depth, so whatever stands before the
        // hall still cuts into its outline.
        gpu.clearColour(1, 1, 1, 1);
        drawHall(frame, Variant::Colour);
        frame.finished = true;
        return;
    }
    // hallComesFirst is false without atmosphere, so the hall isn't drawn twice.
    if (!frame.view.atmosphere) drawHall(frame, Variant::Colour);
    drawGhat(frame, Variant::Colour);
}
