// Stones along the descending channel, and the banks on which the Fold Camp stands.
#include <algorithm>
#include <cmath>
#include <optional>

#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/layout/channel.h"
#include "world/layout/grid.h"
#include "world/layout/sites.h"
#include "world/vegetation/bank_tile.h"
#include "world/vegetation/small_plants.h"
#include "world/vegetation/stones.h"
#include "world/vegetation/tile_planting.h"

namespace {

// Decides which tile counts as the camp's, and both the clusters and the ordinary stone groups
// measure their distance to the bridge from it.
constexpr Vec3 CampBridge{-2688, 0, -3930};  // the middle of the bridge over the channel
// Ceiling on the built size of the whole mesh; the byte limits made in buildTileRouteStones are
// cut to it.
constexpr std::size_t MostBytes = 7249920;

// Negative under water. It reads point.y, so callers set that to the ground first.
double aboveWater(Vec3 point) { return point.y - channelWaterLevel(channelCoordinate(point.x, point.z)); }

// -- Groups of stones and tufts along the banks

struct StoneGroup {
    BankFrame bank;  // y: the level of the water
    std::uint64_t seed;
    double tuftScale;
};

// Stones are larger in the high reaches.
double groupSize(const StoneGroup& group) {
    // Squaring favours small groups: a draw of 0.5 adds only 0.39 of the possible 1.55.
    const double u = hashToUnit(group.seed + 3);
    return 0.91 * ramp(group.bank.point.y, 163, 248) + 0.631 + 1.55 * u * u;
}

// A place in the frame of the bank; negative `inland` lies on the water's side of the bank line.
struct GroupItem {
    double along, inland, size;
};
// The number picks the kind: 0 is the main boulder, 1 and 2 are companions of 0.38 to 0.69 its
// size, 3 and 4 small rocks, and the rest tufts, which ignore the size given here.
GroupItem groupItem(int number, std::uint64_t key, double stoneSize) {
    const double f = hashToUnit(key + 1), v = hashToUnit(key + 2), a = hashToUnit(key + 3);
    // The factor runs from -0.961 to -0.219, so a boulder sits off the bank line by a share of its
    // own size: 1.18 for size 2 and v = 0.5.
    const auto inEdge = [&](double along, double size) {
        return GroupItem{along, ((v - 0.5) * 0.742 - 0.59) * size, size};
    };
    if (number == 0) return inEdge(0, stoneSize);
    if (number <= 2) return inEdge(0.69 * hashToUnit(key + 7) + 3 * f - 1.4, (0.38 + 0.31 * f) * stoneSize);
    return {0.69 * hashToUnit(key + 7) + 7 * f - 1.4, number <= 4 ? 3.7 * v - 1.08 : 5.1 * v + 1.19,
            (0.027 + 0.136 * a * a) * stoneSize};
}

// Three boxes around the camp's anchor, whatever the height. The first two overlap between z 54
// and 58, which leaves no gap for a stone.
bool inFoldCampStructures(Vec3 point) {
    const Vec3 p = point - SiteAnchorTable[FoldCamp].position;
    const double x = std::abs(p.x);
    return (x < 3.62 && 10 < p.z && p.z < 58) || (x < 18.5 && 54 < p.z && p.z < 81) ||
           (x < 28 && std::abs(p.z) < 18.6);
}

// Places the seven items of one group. An item that fails a test is skipped and the others still
// get their turn, but running out of room ends the group.
void scatterRouteStones(const BankTile& tile, const StoneGroup& group) {
    static constexpr std::uint32_t stones[] = {0x79513D, 0x624438, 0xB68055, 0x90654C,
                                               0x6C5949, 0xB79B7D, 0x786050};
    const double stoneSize = groupSize(group);
    for (int i = 0; i < 7 && tile.hasRoom(6657); ++i) {
        const std::uint64_t key = splitMix64(group.seed + 1529 * static_cast<std::uint64_t>(i));
        const auto [along, inland, size] = groupItem(i, key, stoneSize);
        Vec3 point = group.bank.point + along * group.bank.along + inland * group.bank.inland;
        if (!onTile(tile.origin, point) || inFoldCampStructures(point)) continue;
        // Replaces the water level, which the group's frame carries, with the ground; the height
        // tests below depend on it.
        point.y = tile.groundAt(point);

        // The same draws as in groupItem, so shape follows place and size: a boulder with a larger
        // v lies nearer the bank line and is wider.
        const double above = aboveWater(point), v = hashToUnit(key + 2), a = hashToUnit(key + 3);
        const std::uint32_t colour = stones[(key >> 2) % std::size(stones)];
        const Vec3 foot = point - tile.origin;
        if (i <= 2) {
            // The limits grow with the stone: one of size 2 may stand from 1.36 below the water to
            // 2.52 above it.
            if (above < -0.68 * size || above > 1.26 * size) continue;
            addBoulder(tile.mesh, foot - 0.137 * size * WorldUp,
                       size * Vec3{1.11, 0.531 + 0.261 * a, 0.66 + 0.39 * v}, key, colour);
        } else if (i <= 4) {
            if (above < -0.55 * size || above > 1.53) continue;
            addSmallRock(tile.mesh, foot, size, key, colour);
        } else if (0.035 < above && above < 2.17) {
            // Tufts need dry ground, unlike the stones, which may stand partly in the water.
            addPlantTuft(tile.mesh, foot - 0.041 * WorldUp, (0.296 + 0.659 * a) * group.tuftScale, key,
                         0.61 + 0.29 * v, 6, 2);
        }
    }
}

// The bank of the main arm or of the second one.
struct BankLine {
    bool secondArm;
    // 1 for the bank at larger z, -1 for the one at smaller z.
    int side;

    double at(double g) const {
        const ChannelStation station = channelStationAt(g);
        return secondArm ? station.armCentreZ + side * station.armHalfWidth
                         : station.centreZ + side * station.halfWidth;
    }
};

// One for every 8 m of each bank, where the banks are not bare.
std::optional<StoneGroup> findStoneGroup(const BankTile& tile, std::int64_t number, int bank, bool atCamp) {
    const std::uint64_t key = splitMix64(latticeKey(number, bank) + 10867436);
    // A random place within the group's own 8 m: number 3 falls between 24 and 32.
    const double g = 8 * (static_cast<double>(number) + hashToUnit(key + 33));
    if (g <= -1219 || g > 888) return {};
    const ChannelStation station = channelStationAt(g);
    // Banks 0 and 1 belong to the main arm, 2 and 3 to the second; even ones lie at larger z.
    const BankLine line{bank > 1, bank % 2 == 0 ? 1 : -1};
    if (line.secondArm && station.armHalfWidth < 5) return {};
    const double z = line.at(g), x = channelX(g, z);
    // Groups just outside the tile count too, as their items can lie on it: tufts go up to 6.29
    // along and 6.29 inland.
    constexpr double reach = 12;
    if (z < tile.origin.z - reach || z >= tile.origin.z + TileSize + reach || x < tile.origin.x - reach ||
        x >= tile.origin.x + TileSize + reach)
        return {};
    if (std::abs(channelCrossSectionDistance(station, z)) > 1.61) return {};  // where the arms meet
    // Leaves the surroundings of the bridge to the clusters from campCluster.
    if (atCamp && std::abs(x - CampBridge.x) < 32 && std::abs(z - CampBridge.z) < 26) return {};

    const double presence =
        0.58 + 0.24 * sampleValueNoise2D(x, z, 73, 7121) + 0.39 * sampleValueNoise2D(x, z, 24, 7122);
    // At a presence of 0.58 a draw of 0.6 gives no group elsewhere, but does on the camp's tile,
    // where the limit is 0.83.
    if (hashToUnit(key + 1) > presence + (atCamp ? 0.25 : 0)) return {};
    // Change of the bank's z for one unit of g, taken over 4. The direction below gives x the
    // remainder: a slope of 0.25 makes (0.75, 0, 0.25).
    const double slope = (line.at(g + 2) - line.at(g - 2)) / 4;
    return StoneGroup{bankFrame({x, station.level, z}, {1 - slope, 0, slope}, line.side), key,
                      0.361 + 1.04 * presence};
}

// -- The banks at the Fold Camp

struct BankCluster {
    BankFrame bank;
    std::uint64_t key;
    // Sizes the boulders only; the plants don't use it.
    double scale;
};

// Fixes x first, then looks for the bank's z there. The station depends on z as well, so z is
// refined in four rounds, starting 9 m from the bridge's middle on the wanted bank.
BankCluster campCluster(int bank, int side, int number) {
    const std::uint64_t key = splitMix64(latticeKey(7 * number + bank, side) + 1912186);
    const double x = CampBridge.x + side * (5.27 + 6.9 * number + 1.78 * hashToUnit(key));
    double z = CampBridge.z + 9 * bank;
    for (int step = 0; step < 4; ++step) {
        const ChannelStation station = channelStationAt(channelCoordinate(x, z));
        z = station.centreZ + bank * station.halfWidth;
    }
    const double g = channelCoordinate(x, z);
    const double slope = (channelStationAt(g + 2).centreZ - channelStationAt(g - 2).centreZ) / 4;
    return {bankFrame({x, 0, z}, {1 - slope, 0, slope}, bank), key, 0.61 + 0.64 * hashToUnit(key + 1)};
}

// Number 0 is the large stone in the middle, 1 and 2 are medium, the others small.
void addClusterBoulder(const BankTile& tile, const BankCluster& cluster, int number) {
    static constexpr std::uint32_t stones[] = {0x95634A, 0x6C4E3E, 0xA8795A, 0x896351};
    const std::uint64_t key = splitMix64(cluster.key + 31 * static_cast<std::uint64_t>(number));
    const double f = hashToUnit(key), w = hashToUnit(key + 4);
    const double size = cluster.scale * (number == 0   ? 1.43
                                         : number <= 2 ? 0.468 + 0.65 * f
                                                       : 0.149 + 0.37 * f);
    // f sets size and place together, so the larger stones of a kind lie further inland, from
    // -0.61 up to 1.12.
    const double along = number == 0 ? 0 : 2.82 * w - 1.46, inland = number == 0 ? 0.052 : 1.73 * f - 0.61;
    Vec3 point = cluster.bank.point + along * cluster.bank.along + inland * cluster.bank.inland;
    point.y = tile.groundAt(point);
    if (std::abs(point.x - CampBridge.x) < 3.14 || aboveWater(point) < -0.41 * size) return;
    addBoulder(tile.mesh, point - tile.origin - 0.087 * size * WorldUp,
               size * Vec3{1.39, 0.487 + 0.342 * w, 0.71 + 0.37 * f}, key, stones[key % std::size(stones)]);
}

// Every third number is a pebble, the others are tufts. Squaring m keeps most of both small.
void addClusterPlant(const BankTile& tile, const BankCluster& cluster, int number) {
    const std::uint64_t key = splitMix64(cluster.key + 33 * static_cast<std::uint64_t>(number) + 4171);
    const double v = hashToUnit(key), m = hashToUnit(key + 8);
    Vec3 point = cluster.bank.point + (5.33 * v - 1.72) * cluster.bank.along +
                 (0.223 + 3.1 * hashToUnit(key + 2)) * cluster.bank.inland;
    if (std::abs(point.x - CampBridge.x) < 3.01) return;
    point.y = tile.groundAt(point);
    const Vec3 foot = point - tile.origin;
    if (number % 3 != 0)
        addPlantTuft(tile.mesh, foot - 0.039 * WorldUp, 0.273 + 0.91 * m * m, key, 0.517 + 0.39 * v,
                     number % 11 != 0 ? 6 : 5, 4);
    else
        addSmallRock(tile.mesh, foot, 0.037 + 0.219 * m * m, key, number % 2 != 0 ? 0x875E42 : 0xAD8055);
}

// Twenty clusters, five to each side of the bridge on each bank.
void dressFoldCampChannelBanks(const BankTile& tile) {
    for (const int bank : {1, -1}) {
        for (const int side : {1, -1}) {
            for (int number = 0; number < 5; ++number) {
                const BankCluster cluster = campCluster(bank, side, number);
                for (int i = 0; i < 5; ++i) {
                    // Gives up all remaining clusters, not just this one. Number 0, nearest the
                    // bridge, comes first on each side.
                    if (!tile.hasRoom(5657)) return;
                    addClusterBoulder(tile, cluster, i);
                }
                for (int i = 0; i < 34; ++i) {
                    if (!tile.hasRoom(2937)) return;
                    addClusterPlant(tile, cluster, i);
                }
            }
        }
    }
}

}  // namespace

void buildTileRouteStones(MeshBuilder& mesh, Vec3 origin, int segments, const TileHeightSampler& heights) {
    if (segments < 48 || !isAuthoredWorld()) return;
    const TileKey key = tileKeyAt(origin);
    if (!tileOnDescendingChannel(key.x, key.z)) return;

    // The limit counts from the mesh's size at the moment of the call. With 7200000 bytes built,
    // asking for 176128 more leaves only 49920.
    const auto allow = [&](std::size_t growth) {
        return BankTile{mesh, heights, origin, std::min(builtBytes(mesh) + growth, MostBytes)};
    };
    const bool atCamp = key == tileKeyAt(CampBridge);
    if (atCamp) dressFoldCampChannelBanks(allow(600000));
    // Taken after the camp's banks are dressed, so their bytes don't use up the share of the
    // groups.
    const BankTile tile = allow(176128);
    const auto middle =
        static_cast<std::int64_t>(std::floor((channelCoordinate(origin.x, origin.z) + TileSize) / 8));
    for (int i = 0; i < 70; ++i) {  // from the tile's middle outwards
        // Gives middle, +1, -1, +2, -2 and so on, from 34 below to 35 above; if room runs out, the
        // outermost groups go first.
        const std::int64_t number = middle + (i % 2 != 0 ? 1 : -1) * ((i + 1) / 2);
        for (int bank = 0; bank < 4; ++bank)
            if (const std::optional<StoneGroup> group = findStoneGroup(tile, number, bank, atCamp))
                scatterRouteStones(tile, *group);
    }
    buildFoldCampTileDetail(mesh, heights, origin);
}
