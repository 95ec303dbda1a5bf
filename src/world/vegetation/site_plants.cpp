/*
 * Grows the gardens of Wind Steps and Fold Camp into a mesh whose origin is the site's centre.
 * Trees and boulders come one per call, and in a near mesh each is ringed by small companions.
 * SitePlanting carries a running number that goes into their seeds, so near and far meshes must
 * make the same calls in the same order to match. scatterSitePlants then fills the space between
 * with candidates that have to pass the garden map, the keep-clear rectangles and the slope.
 * Places stay relative to the centre, which is added for queries about the world.
 */
#include "world/vegetation/site_plants.h"

#include <cmath>

#include "foundation/noise.h"
#include "world/layout/channel.h"
#include "world/layout/sites.h"
#include "world/surface/surface.h"
#include "world/vegetation/garden_map.h"
#include "world/vegetation/keep_clear.h"
#include "world/vegetation/small_plants.h"
#include "world/vegetation/stones.h"
#include "world/vegetation/trees.h"

namespace {

// The ground at a place of a site, above the site's centre.
double siteGround(int site, Vec3 place) {
    // The height is looked up in world coordinates; the y of the place is ignored.
    const Vec3 centre = SiteAnchorTable[site].position;
    return groundHeightAt(centre + Vec3{place.x, 0, place.z}) - centre.y;
}

// Flowers and shrubs on a golden spiral around a tree.
void addStemCompanions(MeshBuilder& mesh, int site, const SiteStem& stem, double ground, std::uint64_t seed) {
    const Vec3 centre = SiteAnchorTable[site].position;
    for (int i = 0; i < 20; ++i) {
        const std::uint64_t key = splitMix64(seed + 133 * static_cast<std::uint64_t>(i));
        // The start angle comes from the tree's seed and not from the plant's key, otherwise the
        // even turn from plant to plant would be lost. The radius runs from 0.92 to 2.53.
        Vec3 place = Vec3{stem.x, 0, stem.z} +
                     (0.92 + 1.61 * hashToUnit(key)) * directionFromYaw(hashToUnit(seed) + 2.399963 * i);
        if (nearestPlantingSiteDistance(site, place) < 0.655 || mooringPlantExclusion(centre + place))
            continue;
        place.y = siteGround(site, place) - 0.062;
        // Keeps companions off ledges and drops more than 0.67 away from the level of the tree's
        // foot.
        if (std::abs(place.y - ground) > 0.67) continue;
        // Five of the twenty are shrubs, the others flowers.
        if (i % 4 != 0)
            addFlowerCluster(mesh, place, key, 0.411 + 0.524 * hashToUnit(key + 4),
                             stem.accentFronds && site == WindSteps);
        else
            addShrubCluster(mesh, place, 0.434 + 0.417 * hashToUnit(key + 5), key);
    }
}

}  // namespace

void ringMooringStems(SitePlanting& planting, const SiteStem& stem) {
    // A copy, taken before the count goes up: the first call has number 0, while mesh still refers
    // to the caller's builder. Binding by reference would shift every seed by one.
    const auto [mesh, site, near, number] = planting;
    ++planting.calls;
    const std::uint64_t seed = splitMix64(latticeKey(site, number) + 1822803);
    const double ground = siteGround(site, {stem.x, 0, stem.z});
    // The lean grows with the height, and a far tree is not built rich whatever its entry says.
    const TreeSpec tree{.builder = mesh,
                        .origin = SiteAnchorTable[site].position,
                        .base = {stem.x, ground, stem.z},
                        .lean = stem.height * stem.lean * directionFromYaw(stem.yaw),
                        .height = stem.height,
                        .trunkRadius = stem.height * (stem.highland ? 0.033 : 0.037),
                        .yaw = stem.yaw,
                        .seed = seed,
                        .barkColour = site == WindSteps ? 0x4A3931u : 0x5A402Au,
                        .leafColour = stem.leafColour,
                        .highland = stem.highland,
                        .rich = near && stem.rich,
                        .accentFronds = stem.accentFronds};
    if (!near) return buildTreeModelLow(tree, 24);
    buildTreeModel(tree, true);
    addStemCompanions(mesh, site, stem, ground, seed);
}

void ringMooringBoulders(SitePlanting& planting, const SiteBoulder& boulder) {
    const auto [mesh, site, near, number] = planting;
    ++planting.calls;
    // The added constant differs from that of the trees, which keeps the two series of seeds
    // apart.
    const std::uint64_t seed = splitMix64(latticeKey(site, number) + 1822916);
    const Vec3 place{boulder.x, 0, boulder.z};
    // Sunk by a twelfth of its height so that no gap shows on uneven ground.
    addBoulder(mesh, place + (siteGround(site, place) - 0.083 * boulder.height) * WorldUp,
               {boulder.rx, boulder.height, boulder.rz}, seed, site == WindSteps ? 0x595759 : 0x986344);
    if (!near) return;
    for (int i = 0; i < 8; ++i) {
        const std::uint64_t key = splitMix64(seed + 571 * static_cast<std::uint64_t>(i));
        // The ring is a circle of 0.77 to 1.34 times rx, even where rz differs, so some stones may
        // touch the boulder.
        Vec3 stone = place + (0.773 + 0.57 * hashToUnit(key + 6)) * boulder.rx *
                                 directionFromYaw(hashToUnit(key) + 2.39996 * i);
        if (nearestPlantingSiteDistance(site, stone) < 0.53) continue;
        stone.y = siteGround(site, stone) - 0.056;
        const double size = 0.106 + 0.291 * hashToUnit(key + 4);
        addBoulder(mesh, stone, size * Vec3{1, 0.591, 0.773}, key, site == WindSteps ? 0x786D64 : 0x98694F);
    }
}

namespace {

// At the Fold Camp a third of them lines the two banks of the channel.
Vec3 scatterCandidate(int site, int number, std::uint64_t key) {
    // Wind Steps takes x from -54 to 42 and z from -29 to 35.
    const double u = hashToUnit(key), v = hashToUnit(key + 3);
    if (site == WindSteps) return {96 * u - 54, 0, 64 * v - 29};
    // The two strips lie 6 to 18 metres either side of z 38: number 0 falls between z 44 and 56,
    // number 3 between 20 and 32.
    if (number % 3 == 0) return {53 * u - 26, 0, 38 + (number % 2 == 0 ? 1 : -1) * (6 + 12 * v)};
    return {80 * v - 40, 0, 110 * u - 19};
}

void addScatteredPlant(MeshBuilder& mesh, int site, int number, std::uint64_t key, Vec3 root, double size,
                       double fromFloors) {
    // A number such as 22 that is too near the floors for a shrub fails the next two tests as well
    // and becomes stems.
    if (number % 21 == 1 && fromFloors > 0.98) {
        addShrubCluster(mesh, root, 1.23 * size, key);
    } else if (number % 7 == 0) {
        // At Wind Steps multiples of 7 are red, except those of 21.
        addFlowerCluster(mesh, root, key, (1.15 + 0.54 * hashToUnit(key + 6)) * size,
                         site == WindSteps && number % 3 != 0);
    } else if (number % 14 == 3) {
        const double stone = 0.09 + 0.263 * hashToUnit(key + 7);
        addBoulder(mesh, root, stone * Vec3{1, 0.483, 0.683}, key, site == WindSteps ? 0x77736C : 0xA97958);
    } else {
        addStemCluster(mesh, root, size, key, false);
    }
}

}  // namespace

void scatterSitePlants(MeshBuilder& mesh, int site) {
    const Vec3 centre = SiteAnchorTable[site].position;
    // The tests that need no ground height come first, since most of the cost lies in looking up
    // the ground.
    for (int i = 0; i < 3350; ++i) {
        const std::uint64_t key = splitMix64(latticeKey(site, i) + 1511036);
        const Vec3 place = scatterCandidate(site, i, key);
        const double fromFloors = nearestPlantingSiteDistance(site, place);
        if (fromFloors < 0.43 || mooringPlantExclusion(centre + place)) continue;
        const GardenCell garden = gardenSiteCell(site, place);
        // The threshold lies between 0.372 and 1.199. With planting 0.6, bed 1 and contact 0 the
        // sum is 0.919, which about two candidates in three pass; below 0.372 nothing grows.
        if (0.372 + 0.827 * hashToUnit(key + 5) >
            garden.planting + 0.319 * garden.bed + 0.14 * garden.contact)
            continue;

        const double ground = siteGround(site, place);
        bool onBank = false;
        // Covers both strips of scatterCandidate, z 20 to 56, with a little to spare.
        if (site == FoldCamp && 19 < place.z && place.z < 62) {
            const Vec3 point = centre + place;
            // Ground is relative to the centre and the water level is not, so the centre's height
            // is added back.
            const double above = ground + centre.y - channelWaterLevel(channelCoordinate(point.x, point.z));
            if (above < -0.164) continue;
            // Up to a metre above the water and away from the middle of the site, the warm and
            // larger stems replace the usual mixture.
            onBank = above < 1.012 && std::abs(place.x) > 3.84;
        }
        const auto rise = [&](Vec3 step) { return std::abs(siteGround(site, place + step) - ground); };
        // The steps are about 0.37 metres long, so a slope of some 41 degrees is the limit.
        if (std::abs(ground) > (site == WindSteps ? 3.16 : 3.72) || rise({0.36, 0, 0.06}) > 0.319 ||
            rise({0.04, 0, 0.37}) > 0.319)
            continue;

        const Vec3 root = place + (ground - 0.052) * WorldUp;
        const double size = 0.19 + 0.367 * hashToUnit(key + 1) + 0.18 * garden.bed;
        if (onBank)
            addStemCluster(mesh, root, (1.24 + 0.81 * hashToUnit(key + 7)) * size, key, true);
        else
            addScatteredPlant(mesh, site, i, key, root, size, fromFloors);
    }
}
