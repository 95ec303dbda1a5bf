// The gardens of the authored places.
#include <gtest/gtest.h>

#include "world/layout/grid.h"
#include "world/layout/site_beds.h"
#include "world/layout/sites.h"
#include "world/vegetation/groves.h"
#include "world/vegetation/tile_planting.h"

namespace {

TEST(SitePlanting, TheGroveOfTheWindStepsIsFixed) {
    const std::span<const GroveTree> trees = windStepsTreeList();
    ASSERT_EQ(trees.size(), 20u);
    EXPECT_NEAR(trees[0].x, -4897.884, 1e-3);
    EXPECT_NEAR(trees[0].y, 718.044, 1e-3);
    EXPECT_NEAR(trees[0].z, -1189.287, 1e-3);
    EXPECT_NEAR(trees[0].height, 12.455, 1e-3);
}

bool isBladeRoot(const MeshVertex& vertex) {
    // The top four bits of the colour hold a number from 0 to 15, and 0 and 12 are the two that
    // pass. Materials before LeafCard are no plants here.
    return vertex.material >= LeafCard && (vertex.colour >> 28) % 12 == 0;
}

TEST(SitePlanting, NothingGrowsThroughFloors) {
    for (const int site : {RainHouse, WindSteps, FoldCamp}) {
        const SiteAnchor& anchor = SiteAnchorTable[site];
        int roots = 0;
        // The four points are one TileSize apart, so they fall into the four tiles around the
        // anchor.
        for (const Vec3 corner : {Vec3{-1, 0, -1}, Vec3{-1, 0, 1}, Vec3{1, 0, -1}, Vec3{1, 0, 1}}) {
            const Vec3 origin = tileKeyAt(anchor.position + TileSize / 2 * corner).origin();
            MeshBuilder mesh;
            dressAuthoredSiteTile(mesh, origin, 48);
            for (const MeshVertex& vertex : mesh.vertices) {
                if (!isBladeRoot(vertex)) continue;
                ++roots;
                // Vertices are relative to their tile, while the floors are relative to the site;
                // this takes the root from one to the other.
                const Vec3 root = origin + Vec3{vertex.x, vertex.y, vertex.z} - anchor.position;
                for (const Rect& floor : siteKeepClear(site))
                    EXPECT_FALSE(contains(floor, root.x, root.z))
                        << anchor.name << ' ' << root.x << ' ' << root.z;
            }
        }
        // Without enough roots the check against the floors would mean little.
        EXPECT_GT(roots, 5000) << anchor.name;
    }
}

}  // namespace
