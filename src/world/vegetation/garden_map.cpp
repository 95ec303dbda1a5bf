/*
 * Paints the garden texture, one layer per site, with the rows shared out to parallel jobs. Each
 * texel becomes a point in the site's frame; Rain House goes through gardenMapCell, the other
 * sites through gardenSiteCell, and both mix distances to beds, paths, trees or stones with value
 * noise. In the authored world applyGardenSiteShapes then changes that cell, so it has to run
 * before the bytes are written. texelPoint and gardenSiteCell both read GardenBounds, so the
 * texels and the fading border move together.
 */
#include "world/vegetation/garden_map.h"

#include <cmath>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "foundation/parallel.h"
#include "foundation/shaping.h"
#include "world/layout/errand_spots.h"
#include "world/layout/rain_house.h"
#include "world/layout/site_beds.h"
#include "world/layout/sites.h"

namespace {

constexpr int Columns = 512, Rows = 320;

double length(double x, double z) { return std::sqrt(x * x + z * z); }

double nearestOf(std::span<const Rect> rects, Vec3 point) {
    double nearest = 100;
    for (const Rect& rect : rects) nearest = std::min(nearest, gardenRectDistance(rect, point));
    return nearest;
}

constexpr Rect RainHousePaths[] = {
    {-45.1, -23.5, -7.64, 7.72}, EastSteps,         SouthSteps,       WalkRamp, {-22.25, -14, -1.74, 1.74},
    {14, 30.5, -2.1, 2.1},       {27.2, 32, -9, 9}, {-14, 14, -7, 7},
};

}  // namespace

double windStepsPathZ(double x) {
    return -17.81 - 0.275 * sinExact(0.521 * (x - 2.2)) + 0.073 * sinExact(1.276 * x);
}

GardenCell gardenMapCell(Vec3 point) {
    const double x = point.x, z = point.z;
    // Each factor falls to 0 one metre inside the first entry of GardenBounds (x from -55 to 39, z
    // from -31 to 27), so the outermost texels of the layer come out empty.
    const double fade =
        smoothStep(39, 33, x) * smoothStep(-55, -49, x) * smoothStep(-31, -25, z) * smoothStep(27, 21, z);
    if (fade <= 0) return {};

    const double path = nearestOf(RainHousePaths, point);
    const double bed = nearestOf(rainHouseBeds(), point);
    const double edge = nearestOf(rainHouseBorders(), point);
    const double planted = std::min(edge, bed), any = std::min(planted, path);

    const double m = sampleValueNoise2D(x + 0.41 * z, z - 0.29 * x, 5.71, 723);
    const double t = sampleValueNoise2D(x, z, 1.66, 724), o = sampleValueNoise2D(z, x, 0.52, 725);

    const double offPath = smoothStep(0.36, 3.26, 0.513 * t + path);
    const double thicket =
        smoothStep(-0.496, 0.437, 0.225 * smoothStep(6, 17, std::abs(z)) + 0.383 * t + m + 0.32 * o);
    // In the order of GardenCell. Bed and contact need no clamp, as the weights of their fades add
    // up to 0.997 and 0.605 at most before the outer fade.
    return {
        fade * clamp01(0.87 * offPath * thicket + 0.376 * smoothStep(2.6, 0.01, edge) +
                       0.33 * smoothStep(2.23, 0, bed)),
        fade * clamp01(0.247 * smoothStep(0.3, 8.41, path) + 0.39 + 0.277 * m + 0.168 * t + 0.111 * o),
        fade *
            (0.124 * smoothStep(0.71, 0, any) + 0.873 * smoothStep(2.17, 0.14, 0.272 * o + edge - 0.33 * m)),
        fade * (0.145 * smoothStep(2.31, 0.03, planted) + 0.46 * smoothStep(0.52, 0.04, any)),
    };
}

namespace {

// Indexed by site, as x0, x1, z0, z1, so there must be an entry for each site that siteCount()
// reports.
constexpr Rect GardenBounds[] = {{-56, 40, -32, 28}, {-66, 72, -78, 48}, {-56, 56, -42, 112}};

// The southern garden of Wind Steps: planted in rows, with a path through it.
struct RowGarden {
    double mask = 0, rows = 0, path = 0;
};
RowGarden rowGardenAt(double x, double z, double n, double r, double t) {
    // The mask below is 0 from here on anyway, so leaving early makes no seam.
    if (z >= -13) return {};
    const double ellipse = length((x - 8) / 63, (z + 38) * 0.03125);
    const double mask = smoothStep(-13, -31, z) * smoothStep(1.082, 0.483, ellipse + t);
    // std::remainder gives the signed distance to the nearest row, at most 4.355 either way: 10
    // becomes 1.29 and 5 becomes -3.71. Its absolute value therefore fades alike on both sides of
    // a row, which std::fmod would not give.
    const double acrossRows =
        std::remainder(1.6 * sinExact(0.25 * x) + (z - 0.253 * x) + 2.73 * n + 0.321 * r, 8.71);
    return {mask, mask * smoothStep(3.8, 0.24, std::abs(acrossRows)),
            mask * smoothStep(3.9, 0.52, std::abs(x + 2.66 + 0.116 * z + 2.76 * n))};
}

}  // namespace

// All four channels are scaled by one weight, which falls to 0 at the border of the layer and
// outside the planted ellipses. A site other than Wind Steps gets the Fold Camp shapes, so Rain
// House must not come here.
GardenCell gardenSiteCell(int site, Vec3 point) {
    const double x = point.x, z = point.z;
    const Rect& bounds = GardenBounds[site];
    const double border = std::min({x - bounds.x0, bounds.x1 - x, z - bounds.z0, bounds.z1 - z});
    if (border < 0.44) return {};

    const double built = nearestPlantingSiteDistance(site, point);
    double tree = 60, boulder = 60;  // in radii; in metres
    // Divided by the height, so a taller stem marks a wider ring: 3 metres from a stem of height 6
    // gives 0.5. With no stems the value stays 60 and the ring is 0.
    for (const SiteStem& stem : siteStems(site))
        tree = std::min(tree, length(x - stem.x, z - stem.z) / stem.height);
    for (const SiteBoulder& stone : siteBoulders(site))
        boulder = std::min(boulder, length(x - stone.x, z - stone.z) - 0.65 * stone.rx);

    // The factor 0.32 draws the patches out about three times as long, along z in Wind Steps and
    // along x in Fold Camp.
    const double a = site == WindSteps ? sampleValueNoise2D(x + 0.282 * z, 0.32 * z, 3.7, 16131)
                                       : sampleValueNoise2D(z + 0.07 * x, 0.32 * x, 3.7, 16131);
    const double n = sampleValueNoise2D(x, z, 7.23, 16132), r = sampleValueNoise2D(x, z, 1.27, 16133);
    const double t = 0.092 * a + 0.13 * n + 0.027 * r;

    const double core =
        site == WindSteps ? length((x + 9) / 54, (z + 1) / 41) : length((0.107 * z + x) / 51, (z - 33) / 73);
    const RowGarden south = site == WindSteps ? rowGardenAt(x, z, n, r, t) : RowGarden{};
    const double inside = std::max(south.mask, smoothStep(1.049, 0.548, core + t));
    const double weight = smoothStep(0.44, 15, border) * inside;

    const double treeRing = smoothStep(0.962, 0.16, 0.086 * r + tree);
    const double stoneRing = smoothStep(2.38, 0.26, 0.474 * a + boulder);
    const double band = site == WindSteps
                            ? 0.32 * stoneRing
                            : smoothStep(19, 8.71, std::abs((z + 0.07 * x) - 38) + 0.87 * n + 1.17 * r);
    const double thicket = smoothStep(
        -0.414, 0.578, 0.541 * a + 0.53 * n + 0.41 * r + 0.59 * treeRing + 0.29 * stoneRing + 0.71 * band);
    const double free = smoothStep(0.03, 1.07, 0.348 * r + built);
    const double soil = 0.35 * n + 0.41 + 0.193 * r + 0.24 * a + 0.19 * stoneRing + 0.21 * treeRing;
    const double bed = 0.83 * band + 0.26 * treeRing + 0.15 * stoneRing + 0.069 * r;
    const double contact = 0.36 * smoothStep(0.67, 0, built) + 0.673 * smoothStep(0.44, 0.012, tree) +
                           0.49 * smoothStep(0.776, -0.15, boulder);
    // Soil and bed are clamped before rows and path act on them, so the path still shows in
    // saturated soil: 1.2 becomes 1 and then 0.829, where a single clamp at the end would give 1.
    return {
        weight * clamp01(free * thicket * (1 - 0.879 * south.path - 0.51 * south.rows)),
        weight * clamp01(0.253 * south.rows + clamp01(soil) - 0.171 * south.path),
        weight * clamp01(0.419 * south.path + clamp01(bed) + 0.291 * south.rows),
        weight * clamp01(contact + 0.371 * south.rows),
    };
}

// Structures and paths of the default world, pressed into the garden
namespace {

struct Footprint {
    int site;
    Vec3 centre;  // world
    double halfX, halfZ;
};
constexpr Footprint StageFootprints[] = {
    {RainHouse, StageAnchors[0], 5.565, 2.699}, {RainHouse, stageSpotA1, 0.898, 0.407},
    {RainHouse, stageSpotA2, 1.115, 0.479},     {WindSteps, StageAnchors[1], 5.565, 2.699},
    {WindSteps, stageSpotB1, 1.041, 0.53},      {WindSteps, stageSpotB2, 0.241, 0.3},
    {WindSteps, stageSpotB3, 2.38, 0.487},      {WindSteps, stageSpotB4, 1.098, 0.103},
};

// 0 inside a box. Takes world coordinates, while pathDistance wants the site's frame. The
// mooring's box comes first, so a site without an entry in StageFootprints still gets a distance.
double structureDistance(int site, Vec3 world) {
    const auto distance = [&](const Footprint& box) {
        return length(std::max(std::abs(world.x - box.centre.x) - box.halfX, 0.0),
                      std::max(std::abs(world.z - box.centre.z) - box.halfZ, 0.0));
    };
    double nearest = distance({site, mooringPoint(site), 5.04, 2.21});
    for (const Footprint& box : StageFootprints)
        if (box.site == site) nearest = std::min(nearest, distance(box));
    return nearest;
}

// From the middle line of the site's paths.
double pathDistance(int site, double x, double z) {
    // 0 inside the stretch. Combined with the sideways offset by length(), it rounds off the ends
    // of a path.
    const auto beyond = [](double value, double from, double to) {
        return std::max({from - value, value - to, 0.0});
    };
    if (site == RainHouse) return length(x - StagePathX, beyond(z, -9.11, 15.91));
    if (site == FoldCamp)
        return length(x - (0.769 * sinExact(0.31 * z) + 19.64 - 0.109 * z), beyond(z, -19.79, 11.635));
    return std::min(length(z - windStepsPathZ(x), beyond(x, 2.42, 13.08)),
                    length(x - 11.207 - 0.487 * (z + 15.51), beyond(z, -17.28, -14.21)));
}

void applyGardenSiteShapes(GardenCell& cell, int site, Vec3 point) {
    const double structure = structureDistance(site, SiteAnchorTable[site].position + point);
    const double path = pathDistance(site, point.x, point.z);
    // The fades below are 0 from here on as long as the noise stays within -1..1: the widest ends
    // at 2.16 + 0.236.
    if (std::min(path, structure) > 3.12) return;

    const double noise = sampleValueNoise2D(point.x, point.z, 0.673, 18177);
    const double besideStructure = smoothStep(1.377, -0.12, 0.139 * noise + structure);
    const double offset = 0.236 * noise + path;
    const double onPath = smoothStep(2.16, 0.54, offset);
    const double verge = smoothStep(0.71, 1.18, offset) * smoothStep(2.11, 1.1, offset);
    const double kerb = site == FoldCamp ? smoothStep(0.34, 0.058, std::abs(0.656 - offset)) : 0;

    cell.planting *= 1 - 0.949 * std::max(besideStructure, onPath);
    // Blends towards the tone of the path. With ground 0.6, no noise and onPath 1 the result is
    // 0.6 - 0.408 * 0.898 = 0.234.
    cell.ground += (0.109 * noise + 0.192 - cell.ground) * 0.898 * onPath;
    cell.contact = clamp01(cell.contact + 0.622 * besideStructure + 0.098 * verge + 0.182 * kerb);
    cell.bed = clamp01(cell.bed + 0.278 * besideStructure + 0.167 * verge + 0.417 * kerb);
}

// The middle of a texel in the site's frame. Fold Camp's garden is long in z: its rows run along x.
Vec3 texelPoint(int site, int column, int row) {
    // The half picks the middle of a texel. For Fold Camp the columns run along z, giving texels
    // of 0.30 by 0.35 metres instead of 0.22 by 0.48; whatever samples that layer has to swap the
    // axes in the same way.
    const double u = (column + 0.5) / Columns, v = (row + 0.5) / Rows;
    const Rect& bounds = GardenBounds[site];
    const double width = bounds.x1 - bounds.x0, depth = bounds.z1 - bounds.z0;
    if (site == FoldCamp) return {v * width + bounds.x0, 0, u * depth + bounds.z0};
    return {u * width + bounds.x0, 0, v * depth + bounds.z0};
}

}  // namespace

PaintedTexture buildGardenMap() {
    const bool authored = isAuthoredWorld();
    const int sites = siteCount();
    PaintedTexture map{{.width = Columns, .height = Rows, .layers = sites, .kind = TextureKind::Array},
                       std::vector<std::uint8_t>(4u * Columns * Rows * static_cast<std::size_t>(sites))};
    inParallel(sites * Rows, [&](int first, int last) {
        std::uint8_t* texel = &map.bytes[4u * Columns * static_cast<std::size_t>(first)];
        for (int line = first; line < last; ++line)
            for (int column = 0; column < Columns; ++column, texel += 4) {
                const int site = line / Rows;
                const Vec3 point = texelPoint(site, column, line % Rows);
                GardenCell cell = site == RainHouse ? gardenMapCell(point) : gardenSiteCell(site, point);
                if (authored) applyGardenSiteShapes(cell, site, point);
                texel[0] = unitToByte(cell.planting);
                texel[1] = unitToByte(cell.ground);
                texel[2] = unitToByte(cell.bed);
                texel[3] = unitToByte(cell.contact);
            }
    });
    return map;
}
