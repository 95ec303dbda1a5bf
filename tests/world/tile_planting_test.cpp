/*
 * Runs planting functions on empty meshes, or builds whole terrain tiles, and then counts or
 * measures the vertices that come out. Vertices are relative to their tile, so a check of a place
 * adds the tile's origin back first. The first two tests lay two differently placed grids of tiles
 * over the same ground: a plant lost at a border or planted twice makes the totals differ.
 * WorldSeed is shared state, so the one test that changes it sets DefaultSeed again at its end.
 */
#include "world/vegetation/tile_planting.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <set>

#include "foundation/seed.h"
#include "world/layout/grid.h"
#include "world/layout/reed_bend.h"
#include "world/layout/regions.h"
#include "world/layout/road.h"
#include "world/layout/sites.h"
#include "world/layout/start_anchor.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"
#include "world/tiles/tile_mesh.h"
#include "world/vegetation/great_trees.h"

namespace {

// Tiles may lie anywhere: together they always hold the same stones, each of them once.
TEST(TilePlanting, TilesShareNothingAndMissNothing) {
    using Place = std::array<long, 3>;  // millimetres
    // Covers 4 x 4 tiles of 256 m, so 1024 m a side. The multiset keeps a tip as often as it was
    // built; a plain set would hide repeats.
    const auto stonesAroundStart = [](Vec3 firstTile) {
        std::multiset<Place> stones;
        for (int tileX = 0; tileX < 4; ++tileX) {
            for (int tileZ = 0; tileZ < 4; ++tileZ) {
                MeshBuilder mesh;
                const Vec3 origin = firstTile + TileSize * Vec3{1.0 * tileX, 0, 1.0 * tileZ};
                TileDetailTarget tile{mesh, origin};
                dressStartArea(tile);
                for (const MeshVertex& vertex : mesh.vertices) {
                    if (vertex.colour != 0x8B7563 && vertex.colour != 0xA99578) continue;  // tips of pebbles
                    const Vec3 tip = origin + Vec3{vertex.x, vertex.y, vertex.z};
                    // Rounding lets a tip built from two different origins land on the same key;
                    // the raw sums could differ in their last digits.
                    stones.insert(
                        {std::lround(1000 * tip.x), std::lround(1000 * tip.y), std::lround(1000 * tip.z)});
                }
            }
        }
        return stones;
    };
    const std::multiset<Place> stones = stonesAroundStart({1792, 0, -2048});
    EXPECT_GT(stones.size(), 300u);
    EXPECT_EQ(std::set<Place>(stones.begin(), stones.end()).size(), stones.size());
    // The second grid starts 115 m and 130 m further on, which is no multiple of the tile size, so
    // its borders cut the ground elsewhere. The counts agree only while the stones lie inside both
    // grids.
    EXPECT_EQ(stones.size(), stonesAroundStart({1792 + 115, 0, -2048 + 130}).size());
}

TEST(TilePlanting, EveryPlantStandsOnOneTile) {
    struct Case {
        const char* name;
        Vec3 centre;
        void (*plant)(TileDetailTarget&);
    };
    const auto siteTile = [](TileDetailTarget& tile) {
        dressAuthoredSiteTile(tile.builder, tile.origin, 48);
    };
    for (const Case& c : {
             Case{"beds of the Rain House", SiteAnchorTable[RainHouse].position, siteTile},
             Case{"beds of the Fold Camp", SiteAnchorTable[FoldCamp].position, siteTile},
             Case{"beds of Reed Bend", GhatOrigin, siteTile},
             Case{"path at the start", startAnchor.player, plantStartPathVerges},
             Case{"garden at the start", startAnchor.player, buildStartAreaGarden},
             Case{"riverside road", {1700, 0, -1200}, plantRiverRoadVerges},
         }) {
        // Around the place, on one of two grids of tiles: the larger one would repeat a plant more often.
        const auto countPlants = [&](Vec3 corner, int tiles) {
            std::size_t vertices = 0;
            for (int tileX = 0; tileX < tiles; ++tileX) {
                for (int tileZ = 0; tileZ < tiles; ++tileZ) {
                    MeshBuilder mesh;
                    TileDetailTarget tile{mesh, corner + TileSize * Vec3{1.0 * tileX, 0, 1.0 * tileZ}};
                    c.plant(tile);
                    // Both grids enclose this circle of 250 m: the first reaches 384 m each way,
                    // the second from 300 m and 290 m before the centre to 724 m and 734 m after
                    // it. Plants further out may be in one grid only.
                    for (const MeshVertex& vertex : mesh.vertices)
                        vertices +=
                            horizontalLength(tile.origin + Vec3{vertex.x, 0, vertex.z} - c.centre) < 250;
                }
            }
            return vertices;
        };
        const std::size_t plants = countPlants(c.centre - Vec3{384, c.centre.y, 384}, 3);
        EXPECT_GT(plants, 4000u) << c.name;
        EXPECT_EQ(plants, countPlants(c.centre - Vec3{300, c.centre.y, 290}, 4)) << c.name;
    }
}

TEST(TilePlanting, WildLandHasNoGardens) {
    WorldSeed = 42;
    const auto verticesOf = [](Vec3 point, void (*plant)(TileDetailTarget&)) {
        MeshBuilder mesh;
        TileDetailTarget tile{mesh, tileKeyAt(point).origin()};
        plant(tile);
        return mesh.vertices.size();
    };
    const auto garden = [](TileDetailTarget& tile) {
        dressAuthoredSiteTile(tile.builder, tile.origin, 48);
        laySiteFlagstonePaths(tile.builder, tile.origin, 48);
        buildStartAreaGarden(tile);
    };
    for (const SiteAnchor& anchor : SiteAnchorTable) EXPECT_EQ(verticesOf(anchor.position, garden), 0u);
    EXPECT_EQ(verticesOf(GhatOrigin, garden), 0u);
    // Verges and banks still grow in this world, so the zeros above do not come from planting
    // nothing at all.
    EXPECT_GT(verticesOf({1700, 0, -1200}, plantRiverRoadVerges), 5000u);
    EXPECT_GT(verticesOf(nearestRegionOfKind(0, Meadow).floor, plantRegionFeatureBanks), 1000u);
    // EXPECT macros carry on after a failure, so this line is reached; an ASSERT above could leave
    // world 42 to later tests.
    WorldSeed = DefaultSeed;
}

// One steps over the roots of the great trees.
bool isGreatTreeRoot(Vec3 bark) {
    return std::ranges::any_of(greatTreeTable(), [&](const GreatTreeRecord& tree) {
        // Distance in units of the tree's own girth: for a girth of 4 m, bark between 6.8 m and 20
        // m away counts as root. Nearer bark is not excused, so the trunk itself is still tested.
        const double girths = horizontalLength(bark - Vec3{tree.x, 0, tree.z}) / greatTreeGirth(tree);
        return 1.7 < girths && girths < 5;
    });
}

TEST(TilePlanting, NoTreeStandsInTheWay) {
    for (const Vec3 origin : {Vec3{2304, 0, -1536}, Vec3{2048, 0, -1536}, Vec3{2304, 0, -1792}}) {
        // The origins divide without remainder, such as -1536 / 256 = -6. The cast cuts towards
        // zero, so a negative origin off the grid would name the wrong tile.
        const MeshBuilder mesh = buildTerrainTile({{static_cast<std::int64_t>(origin.x / TileSize),
                                                    static_cast<std::int64_t>(origin.z / TileSize), 1},
                                                   48})
                                     .mesh;
        for (const MeshVertex& vertex : mesh.vertices) {
            if (vertex.material != Bark) continue;
            const Vec3 bark = origin + Vec3{vertex.x, vertex.y, vertex.z};
            const double above = bark.y - groundHeightAt(bark);
            // Looks only at the height of a walker's body; lower bark and high branches are passed
            // over.
            if (above < 0.5 || above > 2 || isGreatTreeRoot(bark)) continue;
            const Vec3 local = worldToGhatLocal(bark);
            EXPECT_GT(placementClearance(bark), 1.5) << "a path";
            EXPECT_GT(horizontalLength(bark - startAnchor.ship), 9) << "the berth";
            EXPECT_FALSE(contains(GhatStair, local.x, local.z)) << "the ghat";
        }
    }
}

TEST(TilePlanting, NoTreeStandsInTheRiverAboveTheFalls) {
    const Vec3 origin{768, 0, -1536};
    int trunks = 0;
    for (const MeshVertex& vertex : buildTerrainTile({{3, -6, 1}, 48}).mesh.vertices) {
        if (vertex.material != Bark) continue;
        const Vec3 bark = origin + Vec3{vertex.x, vertex.y, vertex.z};
        const double above = bark.y - groundHeightAt(bark);
        // Keeps bark near the ground, since crowns may hang over the water. The counter below
        // counts vertices, not trees.
        if (above > 1) continue;
        ++trunks;
        EXPECT_GT(waterSignedDistance(bark), 0) << bark.x << " " << bark.z;
    }
    EXPECT_GT(trunks, 100);
}

TEST(TilePlanting, BanksStopAtTheirBudget) {
    struct Case {
        const char* name;
        int segments;
        std::size_t filler;  // vertices that the tile already has
        std::size_t least, most;
    };
    for (const Case& c : {
             Case{"fine", 48, 0, 10000, 32512},
             Case{"coarse, large stones only", 24, 0, 500, 4608},
             Case{"full", 48, 7667712 / sizeof(MeshVertex), 0, 0},
         }) {
        const Vec3 origin{2304, 0, -1536};
        // This tile only supplies ground heights. The rocks go into a separate mesh, so the tile's
        // own plants and stones do not use up the budget.
        const MeshBuilder ground = buildTerrainTile({{9, -6, 1}, c.segments}).mesh;
        MeshBuilder mesh;
        // The filler only takes up room and is subtracted again below; in the third case it leaves
        // no place for a single rock.
        mesh.vertices.resize(c.filler);
        buildRiverbankRocks(mesh, origin, c.segments, initTileHeightSampler(ground, origin, c.segments));
        EXPECT_GE(mesh.vertices.size() - c.filler, c.least) << c.name;
        EXPECT_LE(mesh.vertices.size() - c.filler, c.most) << c.name;
    }
}

}  // namespace
