/*
 * Keeps up to three depth maps of the terrain as the key light sees it, and draws a new one over
 * several frames when the viewer's region or the light no longer fits. drawTerrainShadowPatches
 * moves this along: it picks or starts a map, draws some tiles into it, and makes it current once
 * the list is done, often with a fade from the one before. Each map remembers the detail its
 * ground was drawn with, and rebuildCellMask compares that with the ground shown now and writes
 * the doubt into a small texture. The slots, the list of tiles and the fade live in the scene's
 * TerrainShadows, where -1 stands for no slot.
 */
#include "render/terrain_shadows.h"

#include <algorithm>
#include <cmath>
#include <ostream>

#include "diagnostics/guard/resource_guard.h"
#include "foundation/run_log.h"
#include "render/frame/drawing.h"
#include "render/renderer.h"
#include "render/scene.h"
#include "world/layout/grid.h"
#include "world/tiles/tile_indices.h"
#include "world/weather/sky_light.h"

namespace {

constexpr int TilesPerStep = 47;
// A region is 23 squares of 256 m wide. Centres lie 1152 m apart, so outside the home valley the
// eye is at most 576 m from its centre along x and along z.
constexpr double RegionSize = 5888, LightDistance = 6220, RegionPitch = 1152;
constexpr std::uint32_t IndicesPerStep = 348000;
// The first is in metres; the second is the length of the difference between two light directions.
// They absorb rounding and tiny steps of the sun, which would otherwise start a new map.
constexpr double SameCentre = 0.05, SameLight = 1e-4;
// Marks a square without a tile of level 0 or 1. It is also the lowest number of segments that
// receiverDoubt reckons with, so changing it changes the doubt as well.
constexpr std::uint8_t NoTile = 6;

// The home valley has a region of its own, and for the light of most of the day a map that stays.
const Vec3 HomeLight = normalize3(NoonLight);
constexpr int HomePatch = 2;

bool isHome(Vec3 eye) { return eye.x > -1670 && eye.x < 2690 && eye.z > -2551 && eye.z < 980; }

// In the home valley the centre stays put wherever the eye is. Elsewhere it snaps to the grid: x =
// 3000 gives 3000 / 1152 = 2.6, rounded to 3, so 3456. Small movements thus keep the same map.
Vec3 shadowRegion(Vec3 eye) {
    if (isHome(eye)) return HomeValleyCentre;
    return {std::round(eye.x / RegionPitch) * RegionPitch, 922,
            std::round(eye.z / RegionPitch) * RegionPitch};
}

bool patchFits(const ShadowPatch& patch, Vec3 centre, Vec3 light) {
    return patch.valid && vectorLength(patch.centre - centre) < SameCentre &&
           vectorLength(patch.light - light) < SameLight;
}

bool fits(const TerrainShadows& shadows, int slot, Vec3 centre, Vec3 light) {
    return slot >= 0 && patchFits(shadows.patches[slot], centre, light);
}

// Fades when another map was current and its centre is less than 3300 m away: two grid steps along
// one axis (2304 m) fade, three (3456 m) switch at once. `force` also switches at once. The mask
// has to be rebuilt, as it compares the ground with the current map.
void makeCurrent(TerrainShadows& shadows, int slot, bool force) {
    shadows.previous = shadows.current;
    const bool fades =
        !force && shadows.previous >= 0 && shadows.previous != slot &&
        vectorLength(shadows.patches[shadows.previous].centre - shadows.patches[slot].centre) < 3300;
    shadows.fade = fades ? TerrainShadowFade : 0;
    shadows.current = slot;
    shadows.rebuildDelta = true;
}

Vec3 shadowLight(const Renderer& renderer) {
    return keyLightDirection({renderer.sunStepped, renderer.sunSmooth, renderer.studyLight}, false);
}

void startPatch(Renderer& renderer, Vec3 centre, Vec3 light) {
    TerrainShadows& shadows = renderer.scene->shadows;
    const bool home = centre == HomeValleyCentre && vectorLength(light - HomeLight) < SameLight;
    // The home map has its slot to itself, if the light is that of noon too. Other maps take turns
    // in 0 and 1, avoiding the current one, which is still shown meanwhile. The previous one may
    // be overwritten, because no map is started during a fade.
    shadows.rendering = home ? HomePatch : shadows.current == 0 ? 1 : 0;
    ShadowPatch& patch = shadows.patches[shadows.rendering];
    // Stays false until the last tile is drawn, so a map given up halfway cannot pass patchFits.
    patch.valid = false;
    patch.cells.fill(NoTile);
    patch.centre = centre;
    patch.light = light;
    patch.viewProjection = lookTo(LightDistance * light, -LightDistance * light, WorldUp) *
                           orthographic(RegionSize, RegionSize, 0.1, 12440);

    const Vec3 right = normalize3(cross(light, WorldUp)), up = cross(right, light);
    shadows.tiles.clear();
    shadows.next = 0;
    for (const auto& [key, mesh] : renderer.scene->stream.resident) {
        if (!mesh.draw.drawn) continue;
        const Vec3 c = key.origin() + mesh.centre - centre;
        // Tests the tile's sphere against the box that the light sees. With a radius of 200 m, a
        // tile counts up to 2944 + 200 = 3144 m to the side. The depth of 6219 m either way stays
        // just within the projection's 0.1 to 12440, seen from 6220 m away.
        const double reach = mesh.radius + RegionSize / 2;
        if (std::abs(dot(c, right)) <= reach && std::abs(dot(c, up)) <= reach &&
            std::abs(dot(c, light)) <= mesh.radius + 6219) {
            // Keys, not pointers: a tile may be evicted before its turn comes in a later frame.
            shadows.tiles.push_back(key);
        }
    }
    renderer.gpu->setTargets({}, &patch.depth);
    renderer.gpu->clearDepth(1);
}

std::uint8_t cellValue(const TileKey& key, const GpuMesh& mesh) {
    return static_cast<std::uint8_t>(key.level == 1 ? mesh.segments : 128 + mesh.draw.joinMask);
}
// Wraps at 64 squares, for negative keys too: x = -1 gives 63. Squares 16384 m apart share a cell,
// far more than a region is wide.
std::size_t cellIndex(const TileKey& key) {
    return static_cast<std::size_t>((key.z & 63) * 64 + (key.x & 63));
}

// Must agree with the part that drawMesh is given below, or the budget counts something else.
// Tiles of level 1 cast shadows with their ground alone, without leaves.
std::uint32_t shadowIndices(const TileKey& key, const GpuMesh& mesh) {
    if (key.level == 1) return mesh.ground;
    return key.level == 0 ? static_cast<std::uint32_t>(joinIndexTables().lists[mesh.draw.joinMask].count)
                          : mesh.indexCount;
}

void bindPatch(Renderer& renderer, const ShadowPatch& patch) {
    Gpu& gpu = *renderer.gpu;
    FrameConstants constants;
    constants.lightVP = toGpu(patch.viewProjection);
    gpu.setConstants(0, &constants, sizeof constants);
    gpu.unsetTexture(Slot::terrainDepth);
    gpu.unsetTexture(Slot::previousDepth);
    beginPass(gpu, {}, &patch.depth, DepthMode::LessEqual);
    // No pixel program and no colour target: the pass writes depth and nothing else.
    gpu.setPrograms(renderer.scene->programs.shadowVS, nullptr);
}

void drawSomeTiles(Renderer& renderer) {
    TerrainShadows& shadows = renderer.scene->shadows;
    ShadowPatch& patch = shadows.patches[shadows.rendering];
    bindPatch(renderer, patch);
    ++shadows.batches;
    // Goes on where the last frame stopped. Tiles that are gone use up no part of the 47, but
    // `next` still moves past them.
    for (int drawn = 0; drawn < TilesPerStep && shadows.next < shadows.tiles.size(); ++shadows.next) {
        const TileKey& key = shadows.tiles[shadows.next];
        const auto found = renderer.scene->stream.resident.find(key);
        if (found == renderer.scene->stream.resident.end() || !found->second.draw.drawn) {
            ++shadows.skippedAfterEviction;
            continue;
        }
        const GpuMesh& mesh = found->second;
        const std::uint32_t indices = shadowIndices(key, mesh);
        // A tile larger than a whole step's budget would fit into no step, and the break below
        // would hold the map up for good.
        if (indices > IndicesPerStep) {
            stopForGuard(*renderer.guard, "A terrain shadow patch exceeded its index budget.");
        }
        // Leaves `next` where it is, so this tile is the first of the next frame.
        if (shadows.indicesThisStep + indices > IndicesPerStep) break;
        // Coarser blocks are not noted. Their squares keep NoTile here as in rebuildCellMask, and
        // so compare as equal.
        if (key.level <= 1) patch.cells[cellIndex(key)] = cellValue(key, mesh);
        drawMesh(renderer, mesh, translationMatrix(key.origin() - patch.centre), key.level,
                 key.level == 1 ? MeshPart::Ground : MeshPart::Whole);
        shadows.indicesThisStep += indices;
        ++drawn;
    }
    shadows.maxIndices = std::max(shadows.maxIndices, shadows.indicesThisStep);
}

// 0 where a map was drawn with the same ground, larger the coarser one of the two is.
std::uint8_t receiverDoubt(std::uint8_t mapped, std::uint8_t now) {
    if (mapped == now) return 0;
    const auto segments = [](std::uint8_t value) { return value >= 128 ? NoTile : value; };
    // Values from 128 on, and squares without a tile, count as 6 segments. A map drawn with 12
    // where 24 are shown now gives 1536 / 12 = 128; 24 against 48 gives 64; 6 gives 256, cut to
    // 255.
    const int coarser = std::max<int>(std::min(segments(mapped), segments(now)), NoTile);
    return static_cast<std::uint8_t>(std::min(255, 1536 / coarser));
}

}  // namespace

void createTerrainShadowMaps(Renderer& renderer) {
    TerrainShadows& shadows = renderer.scene->shadows;
    for (ShadowPatch& patch : shadows.patches) {
        patch.depth =
            renderer.gpu->createTarget(MountainShadowPixels, MountainShadowPixels, GpuFormat::Depth16);
    }
    // A texel for each cell and a byte for each of two maps: first the current one, then the one
    // fading out.
    shadows.receiverDelta = renderer.gpu->createTexture({64, 64, GpuFormat::RG8});
    runLog() << "terrain shadow D16 extent=" << RegionSize << " pixels=" << MountainShadowPixels
             << " pool_mib=54 indices_per_step=" << IndicesPerStep << " tile_limit=" << TilesPerStep
             << std::endl;
}

// False while a map is still being drawn and either none is current or the view is static, which
// wants the right one. Otherwise true, even if an older map serves for now.
bool drawTerrainShadowPatches(Renderer& renderer, Vec3 eye, bool staticView, double dt) {
    TerrainShadows& shadows = renderer.scene->shadows;
    shadows.indicesThisStep = 0;
    if (renderer.atmosphereOff()) return true;
    const Vec3 light = shadowLight(renderer), centre = shadowRegion(eye);
    // Tiles drawn under two lights would not make one map, so a changed light gives up the
    // unfinished one. A changed region does not: that map is finished first.
    if (shadows.rendering >= 0 &&
        vectorLength(shadows.patches[shadows.rendering].light - light) > SameLight) {
        shadows.rendering = -1;
        shadows.tiles.clear();
        shadows.next = 0;
    }
    if (staticView) shadows.fade = 0;
    // Both maps of a fade are in use, so no slot may be drawn into before it ends.
    if (shadows.fade > 0) {
        shadows.fade = std::max(shadows.fade - dt, 0.0);
        return true;
    }
    if (shadows.rendering < 0) {
        if (fits(shadows, shadows.current, centre, light)) return true;
        // The home map may still hold from an earlier visit, and then becomes current without
        // drawing a tile.
        if (fits(shadows, HomePatch, centre, light)) {
            makeCurrent(shadows, HomePatch, staticView);
            return true;
        }
        startPatch(renderer, centre, light);
    }
    drawSomeTiles(renderer);
    // Also true at once when no tile lies in the region: the cleared map is then complete.
    if (shadows.next == shadows.tiles.size()) {
        shadows.patches[shadows.rendering].valid = true;
        makeCurrent(shadows, shadows.rendering, staticView);
        shadows.rendering = -1;
        ++shadows.maps;
        return true;
    }
    return shadows.current >= 0 && !staticView;
}

bool shadowRegionChanged(const Renderer& renderer, Vec3 eye) {
    const TerrainShadows& shadows = renderer.scene->shadows;
    if (renderer.atmosphereOff() || !isHome(eye)) return false;
    return !fits(shadows, shadows.current, HomeValleyCentre, shadowLight(renderer));
}

// The maps keep their `valid` flags. A home map that still fits can become current again undrawn;
// the other two slots are drawn anew.
void dropTerrainShadows(Renderer& renderer) {
    TerrainShadows& shadows = renderer.scene->shadows;
    shadows.current = shadows.previous = shadows.rendering = -1;
    shadows.fade = 0;
    shadows.tiles.clear();
    shadows.next = 0;
}

void rebuildCellMask(Renderer& renderer, Vec3 eye) {
    TerrainShadows& shadows = renderer.scene->shadows;
    if (shadows.current < 0 || renderer.atmosphereOff()) return;
    const StreamTables& stream = renderer.scene->stream;
    // Outside a fade the second byte stays 0, so the previous map raises no doubt.
    const int fading = shadows.fade > 0 ? shadows.previous : -1;
    const bool stale = shadows.rebuildDelta || shadows.deltaCurrent != shadows.current ||
                       shadows.deltaPrevious != fading || shadows.deltaChanges != stream.changes ||
                       renderer.installedTiles > 0;
    if (stale) {
        std::array<std::uint8_t, 64 * 64> now;
        now.fill(NoTile);
        for (const auto& [key, mesh] : stream.resident) {
            const Vec3 middle = key.centre() - eye;
            // 8192 m either way are 64 squares, as many as the mask has across. Farther tiles
            // would wrap onto the cells of near ones.
            if (key.level > 1 || !mesh.draw.drawn || std::abs(middle.x) > 8192 || std::abs(middle.z) > 8192)
                continue;
            now[cellIndex(key)] = cellValue(key, mesh);
        }
        std::array<std::uint8_t, 2 * 64 * 64> texels{};
        std::uint32_t changed = 0;
        for (std::size_t i = 0; i < now.size(); ++i) {
            texels[2 * i] = receiverDoubt(shadows.patches[shadows.current].cells[i], now[i]);
            if (fading >= 0) texels[2 * i + 1] = receiverDoubt(shadows.patches[fading].cells[i], now[i]);
            changed += texels[2 * i] != 0;
        }
        shadows.rebuildDelta = false;
        shadows.deltaCurrent = shadows.current;
        shadows.deltaPrevious = fading;
        shadows.deltaChanges = stream.changes;
        ++shadows.receiverChecks;
        shadows.maxChangedTiles = std::max(shadows.maxChangedTiles, changed);
        renderer.gpu->updateTexture(shadows.receiverDelta, texels.data());
    }
    renderer.gpu->setTexture(Slot::receiverDelta, shadows.receiverDelta);
}

void logShadowMapStats(const Renderer& renderer) {
    const TerrainShadows& shadows = renderer.scene->shadows;
    runLog() << "shadow_maps=" << shadows.maps << " batches=" << shadows.batches
             << " max_indices=" << shadows.maxIndices
             << " skipped_after_eviction=" << shadows.skippedAfterEviction
             << " receiver_checks=" << shadows.receiverChecks
             << " max_changed_tiles=" << shadows.maxChangedTiles << std::endl;
}
