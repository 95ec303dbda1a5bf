// Flagstones on the ground of two sites: the winding path at the Wind Steps and the path by the Rain House.
#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "world/layout/grid.h"
#include "world/layout/rain_house.h"
#include "world/layout/sites.h"
#include "world/vegetation/garden_map.h"
#include "world/vegetation/stones.h"
#include "world/vegetation/tile_planting.h"

namespace {

// Does the tile lie around the site?
bool isSiteTile(Vec3 tileOrigin, int site) {
    // Measured from the tile's middle on each axis, so several tiles around a site can pass.
    const Vec3 offset = tileOrigin + TileMiddle - SiteAnchorTable[site].position;
    return std::abs(offset.x) < 178 && std::abs(offset.z) < 178;
}

std::uint32_t windStepsColour(std::uint64_t hash) {
    static constexpr std::uint32_t colours[] = {0x806D61, 0x9C7961, 0x805F52, 0x977959, 0x6B5B52, 0x846D5E};
    return colours[hash % std::size(colours)];
}

// Lays 17 courses along x, each 0.53 long at a spacing of 0.561, which leaves joints of about
// 0.03.
void layWindStepsPath(TileDetailTarget& tile) {
    const auto lay = [&](double x, double z, double halfLength, double halfWidth, std::uint32_t colour,
                         std::uint64_t seed) {
        placeFlagstoneOnGround(tile, {SiteAnchorTable[WindSteps].position + Vec3{x, 0, z}, halfLength,
                                      halfWidth, colour, seed, 0});
    };
    for (int i = 0; i < 17; ++i) {
        const std::uint64_t key = splitMix64(latticeKey(i, 0) + 0x5823888E422CEFBA);
        const double x = 2.61 + 0.561 * i;
        const double z = windStepsPathZ(x);
        const double width = 0.672 + 0.173 * hashToUnit(key + 2);
        // Courses 1, 4, 5, 9, 11 and 13 are split into two stones.
        if (i % 4 == 1 || i % 7 == 4) {
            for (const int side : {-1, 1}) {
                const std::uint64_t stone = key + static_cast<std::uint64_t>(side);
                // Each half reaches from 0.027 to 0.985 of the width, so the pair keeps a narrow
                // joint and stays within the outline of a whole stone.
                lay(x, z + 0.506 * side * width, 0.267, 0.479 * width, windStepsColour(splitMix64(stone)),
                    stone);
            }
        } else {
            lay(x, z, 0.265, width, windStepsColour(splitMix64(key)), key);
        }
        // Edging stones, 0.048 clear of the course. The side of smaller z has them all along, the
        // other only for the first 12 courses, and courses 2 and 11 have none.
        for (const int side : {-1, 1})
            if ((side < 0 || i < 12) && i % 9 != 2)
                lay(x, z + side * (width + 0.179), 0.259, 0.131, i % 3 != 0 ? 0x524844 : 0x786150,
                    key + static_cast<std::uint64_t>(39 * side));
    }
    for (int j = 0; j < 5; ++j) {  // the steps up to the walk
        const std::uint64_t key = splitMix64(latticeKey(j, 0) + 0x582F91AC049BE41B);
        lay(10.663 + 0.298 * j, -16.722 + 0.567 * j, 0.663, 0.255, windStepsColour(key), key);
    }
}

// Two rows of stones, in two stretches with the berth's walk between them.
void layRainHousePath(TileDetailTarget& tile) {
    static constexpr std::uint32_t colours[] = {0xB79472, 0x967156, 0xB58964, 0xCBAD87, 0xAA8B69};
    struct Stretch {
        double from, to;
        std::uint64_t salt;
    };
    // The salts differ because j starts at 0 in both stretches; with the same salt they would
    // repeat the same stones.
    for (const Stretch& stretch : {Stretch{-8.72, 2.465, 10677031}, Stretch{6.24, 15.52, 10497813}}) {
        for (const int side : {-1, 1}) {
            double z = stretch.from;
            // Stops when no more than 0.104 is left, too little for a stone. The count is only a
            // guard: even the narrowest stones, 0.642, fill the longer stretch with 18.
            for (int j = 0; j < 25 && stretch.to > z + 0.104; ++j) {
                const std::uint64_t key = splitMix64(latticeKey(j, side) + stretch.salt);
                const double halfLength = 0.34 + 0.16 * hashToUnit(key + 1);
                // The last stone is cut to end where the stretch does.
                const double width = std::min(0.642 + 0.413 * hashToUnit(key), stretch.to - z);
                // Adding halfLength keeps the inner edge 0.611 from the path's middle whatever the
                // stone's length, so only the outer edges are ragged.
                const Vec3 place{side * (halfLength + 0.611) + StagePathX, 0, z + width / 2};
                // Taking 0.012 off each side leaves a joint of 0.024 between neighbours, while z
                // still advances by the full width.
                placeFlagstoneOnGround(
                    tile, {SiteAnchorTable[RainHouse].position + place, halfLength, width / 2 - 0.012,
                           colours[splitMix64(key + 2) % std::size(colours)], key, 0});
                z += width;
            }
        }
    }
}

}  // namespace

void laySiteFlagstonePaths(MeshBuilder& mesh, Vec3 origin, int segments) {
    // Coarser tiles go without the stones.
    if (segments < 24 || !isAuthoredWorld()) return;
    TileDetailTarget tile{mesh, origin};
    if (isSiteTile(origin, WindSteps)) layWindStepsPath(tile);
    if (isSiteTile(origin, RainHouse)) layRainHousePath(tile);
}
