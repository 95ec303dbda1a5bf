// The planted beds of the four authored places, and what lies about there: scree, leaves and petals.
#include <cmath>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/layout/grid.h"
#include "world/layout/reed_bend.h"
#include "world/layout/road.h"
#include "world/layout/site_beds.h"
#include "world/layout/sites.h"
#include "world/layout/start_anchor.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"
#include "world/vegetation/great_trees.h"
#include "world/vegetation/groves.h"
#include "world/vegetation/keep_clear.h"
#include "world/vegetation/plant_parts.h"
#include "world/vegetation/small_plants.h"
#include "world/vegetation/stones.h"
#include "world/vegetation/tile_planting.h"

namespace {

// Reed Bend is measured from the ghat; the other places have an entry in the table.
Vec3 placeCentre(int place) { return place == ReedBend ? GhatOrigin : SiteAnchorTable[place].position; }

// A candidate of a bed that may grow there.
struct BedPlant {
    // Already mixed; small numbers added to it give the separate draws of one plant.
    std::uint64_t key;
    int number;
    Vec3 root;  // in the mesh
    double size;
    double fertile, patch;  // two noises, 0..1
};

std::uint32_t bedColour(int place, double fertile) {
    // Two places have a fixed shade. At the others fertile ground decides: below about 0.17 the
    // first colour, up to about 0.56 the second, above that the third.
    const double green = place == WindSteps ? 0.267 : place == FoldCamp ? 0.793 : 0.339 + 0.53 * fertile;
    return green < 0.43 ? 0xB89648 : green < 0.638 ? 0x818333 : 0x55743E;
}

// Three blades that the wind has bent the same way all over the valley.
void addBedTuft(MeshBuilder& mesh, const BedPlant& plant, std::uint32_t colour) {
    const std::uint64_t key = plant.key;
    const double length = (0.93 + 0.319 * hashToUnit(key + 7)) * plant.size, lean = 0.66 + 0.43 * plant.patch;
    const double heading = 2 * Pi * hashToUnit(key + 8), breadth = 0.72 + 0.56 * hashToUnit(key + 9);
    for (int k = 0; k < 3; ++k) {
        const std::uint64_t bladeKey = key + static_cast<std::uint64_t>(k);
        // The golden angle in radians turns each blade away from those before it.
        const Vec3 out = directionFromYaw(heading + 2.39996 * k);
        const double blade = (0.814 + 0.32 * hashToUnit(bladeKey + 21)) * length;
        // The frond leans by the same world direction whatever the heading, and `out` only spreads
        // the three a little. The first blade alone carries stems, with blossom on each eleventh
        // plant. It is fine on each fourth, and only there does the bow show. The zero in the
        // colour leaves the top byte free for addFrondBlade.
        addFrondBlade(mesh,
                      {.root = plant.root + 0.106 * plant.size * out,
                       .frond = blade * (Vec3{0.37 * lean, 1 + 0.023 * lean, 0.163 * lean} + 0.17 * out),
                       .width = blade * breadth * rightOf(out),
                       .normal = 0.33 * out + 0.61 * WorldUp,
                       .colour = scaleColourRGB(colour, 0.761 + 0.47 * hashToUnit(bladeKey + 13), 0),
                       .style = k != 0                   ? 4
                                : plant.number % 11 == 0 ? 5
                                                         : 6,
                       .ramp = 0.603,
                       .bow = blade * Vec3{-0.13357, 0.081 - 0.008303, -0.058843},
                       .fine = k == 0 && plant.number % 4 == 0});
    }
}

void plantBed(TileDetailTarget& tile, int place, const SiteBed& bed, std::uint64_t bedKey) {
    const Vec3 centre = placeCentre(place);
    // Beds at Reed Bend are given in the ghat's own axes and have to be turned into the world; the
    // others are plain offsets.
    const Vec3 middle =
        place == ReedBend ? ghatLocalToWorld({bed.x, 0, bed.z}) : centre + Vec3{bed.x, 0, bed.z};
    for (int i = 0; i < bed.count; ++i) {
        const std::uint64_t key = splitMix64(bedKey + 77 * static_cast<std::uint64_t>(i));
        // The root spreads plants evenly over the area. Without it they would crowd in the middle;
        // with it half of them lie beyond 0.707 of the radius.
        const double fromMiddle = std::sqrt(hashToUnit(key + 1));
        const Vec3 out = directionFromYaw(6.2831 * hashToUnit(key));
        const Vec3 point = middle + fromMiddle * Vec3{bed.rx * out.x, 0, bed.rz * out.z};
        // The keys don't depend on the tile, so neighbouring tiles work out the same candidates
        // and this test shares them out.
        if (!onTile(tile.origin, point) || waterSignedDistance(point) < 0.094 ||
            insideLodgeFootprint(point) || mooringPlantExclusion(point))
            continue;
        // The margin grows with the bed's plants: a size of 1 asks for 0.676.
        if (place != ReedBend && authoredBedExclusion(place, point - centre, 0.316 + 0.36 * bed.size))
            continue;

        const double fertile = blendedNoise3(point), patch = tuftPatch(point);
        // Poor ground keeps about one candidate in five, so a bed thins out there and doesn't end
        // at a line.
        if (fertile < 0.336 && hashToUnit(key + 2) > 0.19) continue;
        if (place == ReedBend && placementClearance(point) < 0.82) continue;
        const double ground = groundHeightAt(point);
        // Drops candidates whose ground lies far above or below the place, as beside a steep bank.
        if (std::abs(ground - centre.y) > 7.9) continue;

        const double lush = ramp(0.357 * patch + 0.643 * fertile, 0.16, 0.72);
        // Plants shrink towards the rim: to 0.885 of their size halfway out and to 0.541 at the
        // edge.
        const double size = (0.625 + 0.51 * lush + 0.258 * hashToUnit(key + 3)) *
                            (1 - 0.459 * fromMiddle * fromMiddle) * bed.size;
        const Vec3 foot{point.x, ground, point.z};
        // The foot is in the world and the root relative to the tile, sunk a little into the
        // ground.
        const BedPlant plant{key, i, foot - 0.047 * WorldUp - tile.origin, size, fertile, patch};
        // Must be taken before the plant is added, since clearGhatStructures gets it to tell the
        // new part of the mesh from the old.
        const MeshMark before(tile.builder);
        if (i % 47 == 3 && fertile > 0.41)
            addShrubCluster(tile.builder, plant.root, 0.76 * size, key);
        else
            addBedTuft(tile.builder, plant, bedColour(place, fertile));
        if (place == ReedBend) clearGhatStructures(tile, foot, before);
    }
}

void plantSiteBeds(TileDetailTarget& tile, int place) {
    const Vec3 offset = tile.origin + TileMiddle - placeCentre(place);
    // Skips all beds of a place that is far from the tile.
    if (std::abs(offset.x) > 228 || std::abs(offset.z) > 228) return;
    std::int64_t number = 0;
    for (const SiteBed& bed : siteBeds(place))
        plantBed(tile, place, bed, splitMix64(latticeKey(place, number++) + 47586221));
}

// Small stones that broke off the boulders in the south of the Wind Steps.
void scatterScree(MeshBuilder& mesh, Vec3 origin) {
    for (const SiteBoulder& boulder : siteBoulders(WindSteps)) {
        if (boulder.z > -29) continue;
        // The key comes from the boulder's position in steps of 1/17, so moving a boulder deals
        // its stones anew.
        const std::uint64_t boulderKey =
            splitMix64(latticeKey(std::llround(17 * boulder.x), std::llround(17 * boulder.z)) + 10242659);
        for (std::uint64_t i = 0; i < 57; ++i) {
            const std::uint64_t key = splitMix64(boulderKey + 73 * i);
            const double dx = (2 * hashToUnit(key) - 1) * 3.26 * boulder.rx;
            const double dz = (2 * hashToUnit(key + 1) - 1) * (boulder.rz + 0.841);
            // Leaves out the boulder's own rectangle, where stones would be buried in it.
            if (std::abs(dx) < boulder.rx && std::abs(dz) < boulder.rz) continue;
            // The strip of stones is slanted: one that lies 2 further along x is moved by 0.938
            // along z.
            Vec3 point =
                SiteAnchorTable[WindSteps].position + Vec3{boulder.x + dx, 0, boulder.z + dz + 0.469 * dx};
            if (!onTile(origin, point) || mooringPlantExclusion(point)) continue;

            // The square makes most stones small, within 0.038 to 0.214.
            const double ground = groundHeightAt(point), u = hashToUnit(key + 2),
                         size = 0.038 + 0.176 * u * u;
            const auto rise = [&](Vec3 step) { return std::abs(groundHeightAt(point + step) - ground); };
            // Compares the ground one stone's size away along x and z, and skips slopes steeper
            // than about 0.26.
            if (rise({size, 0, 0}) > 0.26 * size || rise({0, 0, size}) > 0.26 * size) continue;
            point.y = ground;
            addSmallRock(mesh, point - origin, size, key,
                         i % 7 < 2    ? 0xAC9274
                         : i % 3 == 0 ? 0x77726E
                                      : 0x625951);
        }
    }
}

// Needles and cones under the grove of the Wind Steps.
void scatterGroveLitter(MeshBuilder& mesh, Vec3 origin) {
    for (const GroveTree& tree : windStepsTreeList()) {
        const Vec3 foot{tree.x, tree.y, tree.z};
        if (horizontalLength(foot - SiteAnchorTable[WindSteps].position) > 111) continue;
        for (int i = 0; i < 71; ++i) {
            const std::uint64_t key = splitMix64(tree.seed + 33 * static_cast<std::uint64_t>(i));
            const double u = hashToUnit(key);
            const Vec3 out = directionFromYaw(2.4 * i);
            // Starts outside the trunk, and the square gathers litter near it. For a tree 10 high
            // the last piece lies at most 2.97 beyond the starting distance.
            Vec3 point = foot + (1.32 * groveTrunkRadius(tree) + 0.297 * u * u * tree.height) * out;
            if (!onTile(origin, point) || mooringPlantExclusion(point)) continue;
            const double ground = groundHeightAt(point), size = hashToUnit(key + 1);
            // A rise of 0.057 over 0.219 is again a slope of about 0.26.
            if (std::abs(groundHeightAt(point + 0.219 * out) - ground) > 0.057) continue;
            point.y = ground;
            // Of 71 pieces, the nine with a number divisible by 8 are cones in the form of small
            // rocks, the rest flat litter.
            if (i % 8 != 0)
                scatterDecoration(mesh, point - origin + 0.006 * WorldUp, key, 0.062 + 0.137 * size,
                                  i % 3 != 0 ? 0x936335 : 0x675539);
            else
                addSmallRock(mesh, point - origin, 0.054 + 0.117 * size, key,
                             i % 3 != 0 ? 0x826454 : 0xA88465);
        }
    }
}

void scatterGreatTreeLitter(MeshBuilder& mesh, Vec3 origin) {
    // Trees up to 12 beyond the tile count too, because their litter can fall across its edge.
    constexpr Rect reach{-12, TileSize + 12, -12, TileSize + 12};
    for (const GreatTreeRecord& tree : greatTreeTable()) {
        if (!contains(reach, tree.x - origin.x, tree.z - origin.z)) continue;
        // Rounded to whole units, so a small shift of a tree keeps its litter's key.
        const std::uint64_t key =
            splitMix64(latticeKey(std::llround(tree.x), std::llround(tree.z)) + 6803843);
        scatterDecorations(mesh, origin, {tree.x, tree.groundY, tree.z}, 0.284 * tree.height, key, 176,
                           !tree.stout);
    }
}

void scatterGhatLitter(MeshBuilder& mesh, Vec3 origin) {
    if (horizontalLength(origin + TileMiddle - GhatOrigin) >= 219) return;
    // Seeds are fixed numbers, so tiles that share a patch get the same litter and no seam between
    // them.
    scatterDecorations(mesh, origin, startTreeAnchor(0), 7.16, 18624, 291, true);
    scatterDecorations(mesh, origin, ghatLocalToWorld({7.51, 0, -21.77}), 6.23, 91621, 198, false);
}

}  // namespace

void dressAuthoredSiteTile(MeshBuilder& mesh, Vec3 origin, int segments) {
    // Tiles with fewer than 48 segments stay bare, as do worlds that were not authored.
    if (segments < 48 || !isAuthoredWorld()) return;
    TileDetailTarget tile{mesh, origin};
    // Each place is offered to the tile, and plantSiteBeds turns away those out of reach.
    for (const int place : {ReedBend, RainHouse, WindSteps, FoldCamp}) plantSiteBeds(tile, place);
    if (isWindStepsTile(origin)) {
        scatterScree(mesh, origin);
        scatterGroveLitter(mesh, origin);
    }
    scatterGreatTreeLitter(mesh, origin);
    scatterGhatLitter(mesh, origin);
}
