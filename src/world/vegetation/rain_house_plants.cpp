// The garden of the Rain House: its raised beds, and plants and stones over the ground between them.
#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "world/layout/errand_spots.h"
#include "world/layout/rain_house.h"
#include "world/layout/sites.h"
#include "world/surface/surface.h"
#include "world/vegetation/garden_map.h"
#include "world/vegetation/plant_parts.h"
#include "world/vegetation/site_plants.h"
#include "world/vegetation/small_plants.h"
#include "world/vegetation/stones.h"

namespace {

constexpr double BedSoil = 0.475;  // above the site's centre

void addBedTuft(MeshBuilder& mesh, Vec3 root, double size, std::uint64_t key) {
    static constexpr std::uint32_t greens[] = {0x427146, 0x4A703A, 0x7F9B3B, 0x53782F, 0x354F39};
    const double heading = 2 * Pi * hashToUnit(key + 6);
    // The blades stand about a third of a turn apart. The middle one is steeper and up to 1.63
    // times as long; it isn't fine, so the bow shows on the other two alone. The greens have an
    // empty top byte, which addFrondBlade fills.
    for (int j = 0; j < 3; ++j) {
        const Vec3 out = directionFromYaw(heading + 2.12 * j);
        const bool upright = j == 1;
        const double length = upright ? (1.17 + 0.46 * hashToUnit(key + 12)) * size : size;
        addFrondBlade(mesh, {.root = root,
                             .frond = length * ((upright ? 0.21 : 0.704) * out + WorldUp),
                             .width = -0.71 * length * rightOf(out),
                             .normal = 0.58 * out + 0.62 * WorldUp,
                             .colour = greens[key % std::size(greens)],
                             .style = upright ? 5 : 3,
                             .ramp = 0.69,
                             .bow = 0.157 * length * WorldUp,
                             .fine = !upright});
    }
}

// Floors, walks and beds that the scatter leaves free.
bool isBuiltUp(Vec3 place) {
    static constexpr Rect built[] = {{-15, 15, -8, 8},
                                     {-23.81, -14.19, 3.05, 5.65},
                                     {26.23, 32.97, -9.97, 9.97},
                                     {13.32, 31.18, -2.78, 2.78},
                                     {-39.06, -34.94, -10.115, -7.06}};
    const auto onAny = [&](std::span<const Rect> rects, double margin) {
        return std::ranges::any_of(
            rects, [&](const Rect& rect) { return contains(rect, place.x, place.z, margin); });
    };
    // The stage is given in the world, so the position goes back there first. Its area is kept
    // free in the authored world only.
    const Vec3 fromStage = place + SiteAnchorTable[RainHouse].position - StageAnchors[0];
    const bool onStage = isAuthoredWorld() && std::abs(fromStage.x) < 5.8 && std::abs(fromStage.z) < 2.9;
    return place.x > 29.5 || onStage || (-44.9 < place.x && place.x < -20 && std::abs(place.z) < 9.07) ||
           onAny(built, 0) || onAny(rainHouseBeds(), 0.144) || onAny(rainHouseBorders(), 0.12) ||
           insideDeckPolygon(place.x, place.z);
}

}  // namespace

void scatterGardenBed(MeshBuilder& mesh, const Rect& bed, std::uint64_t seed, double plantsPerSquareMetre) {
    // Keeps roots 0.17 away from each edge of the bed.
    const double width = bed.x1 - bed.x0 - 0.34, depth = bed.z1 - bed.z0 - 0.34;
    // Rounded down: a bed of 2 by 1 with 10 plants to the square metre has 1.66 by 0.66 to plant,
    // which gives 10.
    const int count = static_cast<int>(width * depth * plantsPerSquareMetre);
    for (int i = 0; i < count; ++i) {
        const std::uint64_t key = splitMix64(seed + 87 * static_cast<std::uint64_t>(i));
        const Vec3 root{bed.x0 + 0.17 + width * hashToUnit(key + 1), BedSoil,
                        bed.z0 + 0.17 + depth * hashToUnit(key + 2)};
        const double size = 0.217 + 0.329 * hashToUnit(key + 4);
        // The first test that fits wins, so plant 21 becomes a shrub although 21 is divisible by 3
        // too.
        if (i % 7 == 0)
            addShrubCluster(mesh, root, 1.3 * size, key + 71);
        else if (i % 3 == 0)
            addStemCluster(mesh, root, size, key + 77, false);
        else
            addBedTuft(mesh, root, size, key);
    }
}

void scatterRainHousePlants(MeshBuilder& mesh) {
    const Vec3 centre = SiteAnchorTable[RainHouse].position;
    // Candidates are spread over x from -49 to 34 and z from -25.5 to about 21.9, around the
    // centre. The keys hold no seed of the world, so the same candidates come up each time.
    for (int i = 0; i < 1800; ++i) {
        const std::uint64_t key = splitMix64(latticeKey(0, i) + 0x255992D38221CCA8);
        const Vec3 place{83 * hashToUnit(key) - 49, 0, 47.43 * hashToUnit(key + 2) - 25.5};
        const GardenCell garden = gardenMapCell(place);
        // The threshold runs from 0.396 to 0.906: ground with a planting of 0.651 keeps about half
        // of its candidates, and below 0.396 none.
        if (0.396 + 0.51 * hashToUnit(key + 3) > garden.planting || isBuiltUp(place)) continue;

        const double ground = groundHeightAt(centre + place);
        const auto rise = [&](Vec3 step) { return std::abs(groundHeightAt(centre + place + step) - ground); };
        // The mesh is built around the site's centre, while the ground is sampled in the world, so
        // heights are taken relative to the centre.
        const double above = ground - centre.y;
        // Leaves out ground far above or below the house, and slopes that rise or fall more than
        // 0.38 within 0.43.
        if (std::abs(above) > 5.64 || rise({0.43, 0, 0}) > 0.38 || rise({0, 0, 0.43}) > 0.38) continue;
        if (i % 7 == 0) {
            const double size = 0.14 + 0.864 * hashToUnit(key + 7);
            // Sunk by a share of its size, so that a large boulder sits deeper than a small one.
            addBoulder(mesh, place + (above - 0.092 * size) * WorldUp, size * Vec3{0.786, 0.356, 0.621}, key,
                       0x736D62);
            continue;
        }
        // Plants grow larger where the garden map shows a bed.
        const double size = 0.176 + 0.22 * hashToUnit(key + 4) + 0.143 * garden.bed;
        if (i % 5 == 1)
            addShrubCluster(mesh, place + (above - 0.047) * WorldUp, size, key);
        else
            addStemCluster(mesh, place + (above - 0.054) * WorldUp, size, key, false);
    }
}
