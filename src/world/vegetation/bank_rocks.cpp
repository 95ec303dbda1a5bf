// Stones, tufts and trees exactly where water meets land: along the river's middle reach and the descending
// channel at Fold Camp.
#include <algorithm>
#include <optional>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "world/layout/channel.h"
#include "world/layout/grid.h"
#include "world/layout/river.h"
#include "world/layout/sites.h"
#include "world/surface/water_distance.h"
#include "world/vegetation/bank_tile.h"
#include "world/vegetation/small_plants.h"
#include "world/vegetation/stones.h"
#include "world/vegetation/tile_planting.h"
#include "world/vegetation/trees.h"

namespace {

double bankLineZ(const RiverSection& river, int side) {
    return river.centreZ + side * riverBankHalfWidth(river, side);
}

struct BankStation {
    BankFrame bank;  // at the edge of the water
    std::uint64_t key;
    double stoneScale, tuftScale;
};

// Where the finished ground rises out of the water.
Vec3 findWaterEdge(const BankTile& tile, const RiverSection& river, Vec3 bankLine, int side) {
    // Halves the 9.9 m between the two offsets eight times, down to about 4 cm; the first guess is
    // at -0.25 m. This takes for granted that the low end is wet and the high end dry. Where the
    // ground is all dry or all wet, the search runs to one of the limits, and findBankStation then
    // drops the place if its height is more than 0.35 m from the water's.
    double towardsWater = -5.2, towardsLand = 4.7;
    const auto at = [&](double offset) { return bankLine + Vec3{0, 0, side * offset}; };
    for (int halving = 0; halving < 8; ++halving) {
        const double middle = (towardsWater + towardsLand) / 2;
        const Vec3 point = at(middle);
        const bool dry = tile.groundAt(point) > riverSurfaceHeight(river, point.z);
        (dry ? towardsLand : towardsWater) = middle;
    }
    Vec3 edge = at((towardsWater + towardsLand) / 2);
    edge.y = tile.groundAt(edge);
    return edge;
}

// One every 10 m on each side of the river; none where the bank is bare, steep or walled.
std::optional<BankStation> findBankStation(const BankTile& tile, int number, int side) {
    // Made from number and side alone, so neighbouring tiles draw the same random values for a
    // station near their border. Small additions to the key give further independent values.
    const std::uint64_t key = splitMix64(latticeKey(number, side) + 3071340);
    const double x = 10 * number + 9.67 * hashToUnit(key);
    const RiverSection river = riverCourseAt(x);
    const double bankZ = bankLineZ(river, side);
    if (bankZ < tile.origin.z - 9 || bankZ > tile.origin.z + TileSize + 9) return {};
    const double presence =
        0.541 + 0.31 * sampleValueNoise2D(x, bankZ, 22, 811) + 0.17 * sampleValueNoise2D(x, bankZ, 38, 305);
    // With both noises at 0, presence is 0.541 and about 67 of 100 stations pass. The same value
    // scales the tufts, here by 1.32 * 0.541 + 0.29 = 1.0, so they are larger where stations are
    // more frequent.
    if (hashToUnit(key + 1) > presence + 0.129) return {};
    const Vec3 edge = findWaterEdge(tile, river, {x, 0, bankZ}, side);
    if (std::abs(edge.y - riverSurfaceHeight(river, edge.z)) > 0.35) return {};

    const double slope = bankLineZ(riverCourseAt(x + 0.5), side) - bankLineZ(riverCourseAt(x - 0.5), side);
    // The square keeps large stones rare: the scale runs from 0.851 to 2.286, but u = 0.5 gives
    // only 1.21.
    const double u = hashToUnit(key + 3);
    return BankStation{bankFrame(edge, {1, 0, slope}, side), key, 1.435 * u * u + 0.851,
                       1.32 * presence + 0.29};
}

struct BankItem {
    double along, size, inland;
};

// Large stones sit in the edge, smaller ones lie around them.
BankItem riverItem(int number, std::uint64_t key, double stoneScale) {
    const double r = 7.6 * hashToUnit(key) - 1.2, a = hashToUnit(key + 2), b = hashToUnit(key + 3);
    // The inland offset is between -0.907 and -0.377 times the size, so it is negative for every b
    // and grows with the stone. A size of 0.96 with b = 0.5 gives -0.62 m.
    const auto inEdge = [&](double along, double size) {
        return BankItem{along, size, ((b - 0.5) * 0.53 - 0.642) * size};
    };
    if (number == 0) return inEdge(0, 0.96 * stoneScale);
    if (number <= 3) return inEdge(0.908 * number + 0.631 * r, (0.21 * a + 0.35) * stoneScale);
    const double size = number <= 7 ? 0.18 * a + 0.113 : 0.104 * a * a + 0.024;
    return {r, size * stoneScale, 3.8 * b - 1.44};
}

void addRiverItem(const BankTile& tile, int number, std::uint64_t key, double size, Vec3 point,
                  double tuftScale) {
    static constexpr std::uint32_t stones[] = {0x706455, 0x735E4D, 0xA99C8B, 0x685950,
                                               0x847966, 0x736860, 0x927A60};
    const std::uint32_t colour = stones[key / 16 % std::size(stones)];
    const double above = point.y - riverSurfaceHeight(riverCourseAt(point.x), point.z);
    const Vec3 foot = point - tile.origin;
    // The first four stones have to lie close to the water line: one of size 1 is dropped unless
    // the ground there is between 0.73 m under and 0.38 m over the water.
    if (number <= 3 ? above < -0.73 * size || above > 0.38 * size : above < -0.9 * size || above > 1.91)
        return;
    // Items 0 to 7 are boulders, 8 to 28 small rocks and the rest tufts, which also need ground a
    // little over the water. A tile with fewer than 48 segments asks for 4 items per station and
    // so gets the edge stones alone.
    if (number <= 7) {
        const Vec3 shape{1.11, 0.29 * hashToUnit(key + 5) + 0.58, 0.289 * hashToUnit(key + 2) + 0.528};
        addBoulder(tile.mesh, foot - 0.031 * size * WorldUp, size * shape, key, colour);
    } else if (number <= 28) {
        addSmallRock(tile.mesh, foot, size, key, colour);
    } else if (0.035 < above && above < 1.2) {
        addPlantTuft(tile.mesh, foot - 0.039 * WorldUp, (0.624 * hashToUnit(key + 1) + 0.351) * tuftScale,
                     key, 0.282 * hashToUnit(key + 2) + 0.582, 6, 3);
    }
}

// False when the tile's budget is used up.
bool dressBankStation(const BankTile& tile, const BankStation& station, int items) {
    for (int i = 0; i < items; ++i) {
        const std::uint64_t key = splitMix64(station.key + 787 * static_cast<std::uint64_t>(i));
        const BankItem item = riverItem(i, key, station.stoneScale);
        Vec3 point = station.bank.point + item.along * station.bank.along + item.inland * station.bank.inland;
        // Tested before the budget, so an item that falls outside the tile cannot end the work for
        // want of room.
        if (!onTile(tile.origin, point)) continue;
        if (!tile.hasRoom(4608)) return false;
        point.y = tile.groundAt(point);
        addRiverItem(tile, i, key, item.size, point, station.tuftScale);
    }
    return true;
}

// Trees, boulders and tufts along one stretch of a channel's edge.
struct ChannelRow {
    double station;  // its middle
    int edge;        // 1: the main arm, 2: the second one; the sign is the side
    double size;     // of the trees
    double spread;   // metres along the edge
};
// The order matters: rows are dressed from first to last, and the one that runs out of room ends
// the work for the tile.
constexpr ChannelRow ChannelRows[] = {
    {174, 2, 8.1, 27},   {127, 2, 6.7, 23},   {84, 2, 7.8, 21},   {56, 2, 5.7, 17},    {228, 2, 9, 21},
    {23, 2, 8.7, 38},    {-41, 2, 4.4, 28},   {299, 2, 10.7, 34}, {103, -2, 3.3, 16},  {159, -2, 4.4, 27},
    {213, -2, 6.6, 28},  {264, -2, 5.8, 24},  {-26, -2, 5.8, 18}, {-46, 1, 4.2, 14},   {63, 1, 6.6, 22},
    {137, 1, 7.9, 36},   {207, 1, 8.3, 20},   {259, 1, 5, 19},    {-88, 1, 4.5, 24},   {-126, 1, 6.9, 29},
    {-49, -1, 5.3, 16},  {-85, -1, 9.1, 34},  {65, -1, 7.1, 27},  {105, -1, 8.8, 30},  {176, -1, 7.6, 24},
    {-162, -1, 9.8, 33}, {-202, -1, 7.3, 26}, {-262, 1, 10, 31},  {-329, -1, 7.3, 29}, {-393, 1, 11.2, 41},
    {364, 1, 9.5, 27},   {316, -1, 7.2, 31},
};

// The bank line of the row's edge, at a station of the channel.
Vec3 channelEdge(double station, int edge) {
    const ChannelStation at = channelStationAt(station);
    const int side = edge > 0 ? 1 : -1;
    const double z =
        std::abs(edge) < 2 ? at.centreZ + side * at.halfWidth : at.armCentreZ + side * at.armHalfWidth;
    return {channelX(station, z), 0, z};
}

// The camp's berths, walks and lookout stay free; `size` is what the item needs around it.
bool inFoldCamp(Vec3 point, double size) {
    // Four areas around the site's anchor, each widened by `size`: a circle, a rectangle, a strip
    // along x, and on the side of negative x a band about z = 60 that widens with distance. For a
    // size of 0 at x = -100 the band reaches 0.109 * 100 + 10 = 20.9 m to each side.
    const Vec3 p = point - SiteAnchorTable[FoldCamp].position;
    return horizontalLength({p.x, 0, p.z - 38}) < size + 33 ||
           (14 - size < p.z && p.z < size + 89 && std::abs(p.x) < size + 33) ||
           (-72 - size < p.x && p.x < size + 201 && std::abs(p.z) < size + 20) ||
           (p.x < 0 && std::abs(p.z - 60) < 0.109 * std::abs(p.x) + size + 10);
}

double channelItemInland(int number, double v) {
    // Trees 0 to 3 get 3.8 to 12.1 m, trees 4 to 9 get 1.8 to 7.9 m, boulders stay between -0.22
    // and 0.49 m, and tufts get 0.36 to 4.07 m. The limits 9 and 14 have to match those in
    // addChannelItem, which picks the kind of item by the same number.
    if (number <= 3) return 8.3 * v + 3.8;
    if (number <= 9) return 6.1 * v + 1.8;
    if (number <= 14) return 0.714 * (v - 0.31);
    return 3.71 * v + 0.36;
}

// A point by the channel, with the random values that all its items share.
struct ChannelItem {
    int number;
    std::uint64_t key;
    Vec3 point;
    double above;    // metres over the water
    double u, v, m;  // 0..1
};

void addChannelItem(const BankTile& tile, const ChannelItem& item, double treeSize) {
    const auto& [number, key, point, above, u, v, m] = item;
    const Vec3 foot = point - tile.origin;
    if (number <= 9) {
        if (above < 0.378 || waterSignedDistance(point) < 1.18) return;
        // In a row of size 8 the first four trees get sizes from 5.0 to 9.5, the other six from
        // 1.8 to 4.1.
        const double size = number <= 3 ? 0.567 * m + 0.621 : 0.283 * m + 0.225;
        plantTree(tile.mesh, tile.origin, {point, treeSize * size, key, false, number < 4 ? 24 : 12});
    } else if (number <= 14) {
        if (above >= 0.9) return;
        const double size = 1.21 * m + 0.47;
        addBoulder(tile.mesh, foot - 0.13 * WorldUp, size * Vec3{1.27, 0.21 * v + 0.33, 0.96}, key,
                   number % 3 != 0 ? 0x977452 : 0x915E4C);
    } else if (0.021 < above && above < 2.42) {
        addPlantTuft(tile.mesh, foot - 0.027 * WorldUp, 0.964 * m + 0.343, key, 0.319 * u + 0.446,
                     number % 9 != 0 ? 6 : 5, 3);
    }
}

// False when the tile's budget is used up.
bool dressChannelRow(const BankTile& tile, const ChannelRow& row) {
    const Vec3 edge = channelEdge(row.station, row.edge), inTile = edge - tile.origin;
    // With the widest spread in the table an item lies up to 41 * 1.19 / 2 = 24.4 m along the
    // edge, and at most 13.4 m inland, so a margin of 40 m takes in the rows that could reach the
    // tile.
    constexpr Rect reach{-40, TileSize + 40, -40, TileSize + 40};
    if (!contains(reach, inTile.x, inTile.z)) return true;

    const double slope =
        (channelEdge(row.station + 2, row.edge).z - channelEdge(row.station - 2, row.edge).z) / 4;
    const BankFrame bank = bankFrame(edge, {1 - slope, 0, slope}, row.edge > 0 ? 1 : -1);
    // The stations in the table are whole numbers, so the cast loses nothing. Two rows with the
    // same station and edge would get the same random values.
    const std::uint64_t rowKey =
        splitMix64(latticeKey(static_cast<std::int64_t>(row.station), row.edge) + 764784);
    for (int i = 0; i < 56; ++i) {
        const std::uint64_t key = splitMix64(rowKey + 131 * static_cast<std::uint64_t>(i));
        const double u = hashToUnit(key), v = hashToUnit(key + 7), m = hashToUnit(key + 98);
        const double along = (u - 0.5) * row.spread * (i <= 3 ? 0.89 : 1.19);
        const double inland = 1.25 * sinExact(0.83 * m + 0.413 * along) + channelItemInland(i, v);
        Vec3 point = bank.point + along * bank.along + inland * bank.inland;
        if (!onTile(tile.origin, point) || inFoldCamp(point, i > 9 ? 2.1 : 0.89 * row.size)) continue;

        point.y = tile.groundAt(point);
        const double above = point.y - channelWaterLevel(channelCoordinate(point.x, point.z));
        if (above < -0.16 || above > 7.4) continue;
        // Trees have the lowest item numbers, so when room runs out within a row, its tufts are
        // the first to be missing.
        if (!tile.hasRoom(17501)) return false;
        addChannelItem(tile, {i, key, point, above, u, v, m}, row.size);
    }
    return true;
}

}  // namespace

void buildRiverbankRocks(MeshBuilder& mesh, Vec3 origin, int segments, const TileHeightSampler& heights) {
    const double x0 = origin.x, z0 = origin.z;
    if (segments < 24 || x0 + TileSize < 1880 || x0 > 2720 || z0 > -1120 || z0 + TileSize < -1820) return;
    const std::size_t growth = sizeof(MeshVertex) * (segments >= 48 ? 32512 : 4608);
    const BankTile tile{mesh, heights, origin, std::min<std::size_t>(builtBytes(mesh) + growth, 7667712)};

    // Stations 188 to 271 stand for x from 1880 to 2720. The extra ones at both ends are there
    // because stones may reach over the border: for x0 = 2048 the loop runs from 203 to 231, while
    // the tile itself spans 204.8 to 230.4.
    const int first = std::max(188, static_cast<int>(x0 / 10) - 1);
    const int end = std::min(272, static_cast<int>((x0 + TileSize) / 10) + 2);
    for (int number = first; number < end; ++number) {
        for (const int side : {-1, 1}) {
            const std::optional<BankStation> station = findBankStation(tile, number, side);
            if (station && !dressBankStation(tile, *station, segments < 48 ? 4 : 36)) return;
        }
    }
}

void buildFoldCampTileDetail(MeshBuilder& mesh, const TileHeightSampler& heights, Vec3 origin) {
    if (horizontalLength(origin + TileMiddle - Vec3{-2688, 0, -3930}) > 604) return;
    const BankTile tile{mesh, heights, origin, std::min<std::size_t>(builtBytes(mesh) + 304128, 7192576)};
    // Slightly more than the 17501 that each item asks for, so the rows are not walked when not
    // even one item would fit.
    if (!tile.hasRoom(18001)) return;
    for (const ChannelRow& row : ChannelRows)
        if (!dressChannelRow(tile, row)) return;
}
