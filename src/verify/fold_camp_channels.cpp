// The two descending channels below Fold Camp: what is drawn, what the ground leaves free and what is
// answered when somebody asks for water are one and the same, cell by cell.
#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <ostream>

#include "foundation/run_log.h"
#include "verify/suites.h"
#include "world/layout/channel.h"
#include "world/layout/grid.h"
#include "world/layout/sites.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"
#include "world/tiles/tile_plan.h"
#include "world/water/tile_water.h"

namespace {

// Compares the drawn channel water, the ground and the water queries, and counts where they
// disagree. For each channel tile in a fixed block the water mesh is built and its faces are
// sorted into half cells; then each half cell near the channel is tested against the ground's
// depth there. A separate walk along the channel checks its slope, depth and division into two
// arms. Both passes add to one set of findings, from which the last function makes four reports.
constexpr int Cells = 96;                            // along a tile
constexpr double DeckHeight = 107.332, Same = 1e-4;  // metres

// Some counters gather several kinds of failure. missing takes absent tile requests, wet halves
// without an agreeing face or level, and a top surface that is not the water; inversion takes
// faces turned over, faces outside their tile and halves covered twice.
struct ChannelFindings {
    int tiles = 0, checked = 0, wet = 0, missing = 0, inversion = 0, mismatches = 0;
    int deck = 0, roofErrors = 0;
    int rises = 0, dry = 0, splitMetres = 0;
    double levelError = 0;
};

// The level as it was authored: straight between the stations of the lattice.
double authoredLevel(double g) {
    // At 2.25 cells the result is the level of station 2 plus a quarter of the step to station 3.
    // Rounding down, not towards zero, keeps this right before the offset: -0.25 lies in cell -1
    // with a share of 0.75.
    const double cells = (g - ChannelOffset) / LatticePitch, cell = std::floor(cells);
    const auto levelAt = [](double k) { return channelStationAt(ChannelOffset + k * LatticePitch).level; };
    return levelAt(cell) + (cells - cell) * (levelAt(cell + 1) - levelAt(cell));
}

// How many water faces lie on each half of each cell.
using FaceCounts = std::array<std::uint8_t, 2 * Cells * Cells>;
std::size_t halfIndex(int row, int column, bool upper) {
    // Row 1, column 2, upper half gives 2 * (96 + 2) + 1 = 197.
    return 2 * static_cast<std::size_t>(Cells * row + column) + upper;
}

void countFaces(const TileKey& tile, FaceCounts& faces, ChannelFindings& found) {
    const Vec3 origin = tile.origin();
    MeshBuilder mesh;
    buildTileWaterMesh(mesh, origin);
    for (std::size_t i = 0; i < mesh.indices.size(); i += 3) {
        if (mesh.vertices[mesh.indices[i]].material != ChannelWater) continue;
        const auto corner = [&](int k) {
            const MeshVertex& v = mesh.vertices[mesh.indices[i + k]];
            return Vec3{v.x, v.y, v.z};
        };
        const Vec3 u = corner(0), v = corner(1), w = corner(2), c = (1.0 / 3) * (u + v + w);
        // This is the upward part of the face's cross product, so a face that looks down or has no
        // area in plan counts as inverted.
        found.inversion += (v.z - u.z) * (w.x - u.x) - (w.z - u.z) * (v.x - u.x) <= 0;
        // Mesh corners are relative to the tile, while the channel is asked in world coordinates,
        // so the origin is added back.
        const double g = channelCoordinate(c.x + origin.x, c.z + origin.z);
        found.levelError = std::max(found.levelError, std::abs(c.y - authoredLevel(g)));

        const double x = c.x / LatticePitch, z = c.z / LatticePitch;
        const int column = static_cast<int>(std::floor(x)), row = static_cast<int>(std::floor(z));
        // A face outside the tile has no slot in the array; it is counted as an error instead of
        // being written out of bounds.
        if (column < 0 || column >= Cells || row < 0 || row >= Cells)
            ++found.inversion;
        else
            ++faces[halfIndex(row, column, x - column + z - row > 1)];
    }
}

void checkWetHalf(Vec3 p, double g, double level, int faces, ChannelFindings& found) {
    ++found.wet;
    // A face must be drawn and the channel queries must agree with it, allowing 4 m past either
    // end and 3.5 m beyond the cross section.
    const bool answered = faces > 0 && insideChannelBox(p.x, p.z) && g >= ChannelStart - 4 &&
                          g <= ChannelEnd + 4 &&
                          channelCrossSectionDistance(channelStationAt(g), p.z) <= 3.5 &&
                          std::abs(channelWaterLevel(g) - level) <= Same;
    found.missing += !answered;

    const Vec3 camp = p - SiteAnchorTable[FoldCamp].position;
    const double top = topSurfaceHeightAt(p);
    // Under the deck the topmost surface is the deck itself, so the water is tested by its
    // clearance of at least 2.83 m. Elsewhere the topmost surface has to be the water.
    if (contains({-2.37, 2.37, 23, 53}, camp.x, camp.z)) {
        ++found.deck;
        found.roofErrors +=
            !(std::abs(top - DeckHeight) <= Same && std::abs(walkableHeightAt(p) - DeckHeight) <= Same &&
              DeckHeight - level >= 2.83);
    } else {
        found.missing += std::abs(top - level) > Same;
    }
    found.mismatches += waterSignedDistance(p) >= 0;
}

void checkCell(Vec3 origin, int row, int column, const FaceCounts& faces, ChannelFindings& found) {
    const Vec3 corner = origin + LatticePitch * Vec3{double(column), 0, double(row)};
    const ChannelStation station = channelStationAt(channelCoordinate(corner.x, corner.z));
    if (channelCrossSectionDistance(station, corner.z + LatticePitch / 2) > 12) return;
    found.checked += 2;
    for (const bool upper : {false, true}) {
        // The centres of the two halves lie at one third and two thirds of the pitch on both axes,
        // the same split that countFaces uses.
        const double third = (upper ? 2 : 1) * LatticePitch / 3;
        const Vec3 p = corner + Vec3{third, 0, third};
        const double g = channelCoordinate(p.x, p.z), level = authoredLevel(g);
        const int drawn = faces[halfIndex(row, column, upper)];
        found.inversion += drawn > 1;
        const double depth = level - groundHeightAt(p);
        // Within 1 mm of the shoreline neither test applies, since rounding could decide wet or
        // dry there.
        if (depth > 0.001) checkWetHalf(p, g, level, drawn, found);
        if (depth < -0.001) found.mismatches += waterSignedDistance(p) <= 0;
    }
}

bool planned(std::int64_t x, std::int64_t z) {
    // The same block of tiles that checkTiles sweeps; the two ranges must change together, or
    // checkProfile would accept water on tiles that were not examined.
    return -13 <= x && x <= -8 && -20 <= z && z <= -14 && tileOnDescendingChannel(x, z);
}

void checkTiles(ChannelFindings& found) {
    const TilePlan plan = planTileRequests({-2688, 106.6, -3968}, {});
    for (int z = -20; z <= -14; ++z)
        for (int x = -13; x <= -8; ++x) {
            if (!tileOnDescendingChannel(x, z)) continue;
            ++found.tiles;
            const auto request = plan.find({x, z, 1});
            found.missing += request == plan.end() || request->second < (isFullDetailTile(x, z) ? 96 : 48);
            FaceCounts faces{};
            // The faces have to be counted before the cells are checked, and into a fresh array
            // for each tile.
            countFaces({x, z}, faces, found);
            for (int row = 0; row < Cells; ++row)
                for (int column = 0; column < Cells; ++column)
                    checkCell(TileKey{x, z}.origin(), row, column, faces, found);
        }
}

// Both arms run downhill, deep enough, on tiles that know of them.
void checkProfile(ChannelFindings& found) {
    // Higher than the levels to come, so that the first station is not taken for a rise.
    double previous = 100000;
    for (double g = ChannelStart; g <= ChannelEnd; ++g) {
        const ChannelStation station = channelStationAt(g);
        found.rises += station.level > previous + 1e-6;
        previous = station.level;
        // Counts a metre where the arm's near bank lies beyond the main channel's far bank: centre
        // 20 with half width 8 begins at 12, clear of a main bank at 7.
        found.splitMetres += station.armHalfWidth > 0 &&
                             station.armCentreZ - station.armHalfWidth > station.centreZ + station.halfWidth;
        for (const auto& [width, z] :
             {std::pair{station.halfWidth, station.centreZ}, {station.armHalfWidth, station.armCentreZ}}) {
            // Where an arm is narrower than this, or absent with a width of 0, its centre is not
            // required to be deep.
            if (width < 6) continue;
            const Vec3 p{channelX(g, z), station.level, z};
            found.dry += authoredLevel(g) - groundHeightAt(p) < 0.31 || waterSignedDistance(p) >= 0 ||
                         !planned(tileIndexAt(p.x), tileIndexAt(p.z));
        }
    }
}

}  // namespace

void verifyFoldCampChannels(VerifyContext& context) {
    ChannelFindings found;
    checkTiles(found);
    checkProfile(found);
    runLog() << "Braid tiles=" << found.tiles << " triangles checked=" << found.checked
             << " wet=" << found.wet << " missing=" << found.missing << " level error=" << found.levelError
             << " inversion=" << found.inversion << " mismatches=" << found.mismatches
             << " deck=" << found.deck << " roof errors=" << found.roofErrors
             << " upstream rises=" << found.rises << " dry=" << found.dry << " split_m=" << found.splitMetres
             << std::endl;
    reportCheck(context, found.rises == 0 && found.dry == 0 && found.splitMetres >= 400,
                "Fold Camp follows two continuous descending channels");
    // The lower bounds on wet and checked keep a sweep that found no water, or no dry ground, from
    // passing with zero errors.
    reportCheck(context,
                found.mismatches == 0 && found.missing == 0 && found.wet > 8500 && found.checked > found.wet,
                "Fold Camp physical shoreline and loaded water faces");
    reportCheck(context, found.deck >= 19 && found.roofErrors == 0,
                "Fold Camp deck and active channel contact checked independently");
    reportCheck(context, found.inversion == 0 && found.levelError < 1e-4,
                "Fold Camp water topology and rendered height");
}
