/*
 * Builds the upright boxes that stand in the way at the three sites. Tables give the plan
 * positions and the helpers turn them into boxes; garden trees and boulders also need the height
 * of the ground under them. Coordinates are relative to the site's position, so a world point must
 * be brought into that frame before it is tested. The sets are built on first request and then
 * kept, so the ground must be ready by then.
 */
#include "world/places/colliders.h"

#include <algorithm>
#include <initializer_list>

#include "foundation/maths.h"
#include "world/layout/colliders.h"
#include "world/layout/rain_house.h"
#include "world/layout/site_beds.h"
#include "world/layout/sites.h"
#include "world/places/colliders_data.h"
#include "world/surface/surface.h"

namespace {

using Boxes = std::vector<ColliderBox>;

void addBoxes(Boxes& boxes, std::span<const ColliderBox> table) {
    boxes.insert(boxes.end(), table.begin(), table.end());
}

void addSlabs(Boxes& boxes, std::span<const Rect> plans, double y0, double y1) {
    for (const Rect& plan : plans) boxes.push_back({plan.x0, plan.x1, plan.z0, plan.z1, y0, y1});
}

void addBox(Boxes& boxes, double x, double z, double halfX, double halfZ, double y0, double y1) {
    boxes.push_back({x - halfX, x + halfX, z - halfZ, z + halfZ, y0, y1});
}

void addPosts(Boxes& boxes, std::span<const PlanPoint> posts, double half, double y0, double y1) {
    for (const auto [x, z] : posts) addBox(boxes, x, z, half, half, y0, y1);
}

Boxes buildRainHouseBoxes() {
    Boxes boxes;
    for (const double x : HallPostColumns)
        for (const double z : HallPostRows) addBox(boxes, x, z, 0.369, 0.369, 0.75, 4.12);
    addBoxes(boxes, rainHouseBuilding);
    addSlabs(boxes, rainHouseBeds(), 0, 0.57);
    addSlabs(boxes, rainHouseBorders(), 0, 0.286);
    for (const RainHouseTree& tree : RainHouseTrees) {
        const double lean = tree.lean * tree.height;
        const double dx = lean * sinExact(tree.yaw), dz = lean * cosExact(tree.yaw);
        // One box covers the tree from foot to top. With height 5, lean 0.2 and yaw 0, dz is 1 and
        // z runs from -0.24 to 1.24 about the foot. Taking min and max with 0 keeps x0 below x1
        // whichever way the tree leans.
        boxes.push_back({tree.x + std::min(dx, 0.0) - 0.24, tree.x + std::max(dx, 0.0) + 0.24,
                         tree.z + std::min(dz, 0.0) - 0.24, tree.z + std::max(dz, 0.0) + 0.24, 0.47,
                         0.92 * tree.height + 0.48});
    }
    return boxes;
}

// A leaning tree in three blocks: base, middle and crown.
void addTree(Boxes& boxes, const SiteStem& tree, double ground) {
    struct Block {
        double lean, bottom, top;  // shares of the lean and of the height
    };
    // The heights overlap, from 0.31 to 0.36 and from 0.498 to 0.549, so no gap opens between
    // blocks. For height 10 and lean 0.1 the crown is centred 0.874 m from the foot and stands
    // 4.98 to 10.61 m above the ground.
    static constexpr Block blocks[] = {{0.078, 0, 0.36}, {0.42, 0.31, 0.549}, {0.874, 0.498, 1.061}};
    const double height = tree.height, trunk = (tree.highland ? 0.033 : 0.037) * height;
    // The base alone is sunk, by 0.231 m, so that sloping ground leaves no gap under it.
    const double half[] = {1.45 * trunk, 1.76 * trunk, 0.394 * height}, buried[] = {0.231, 0, 0};
    for (int i = 0; i < 3; ++i) {
        const auto& [share, bottom, top] = blocks[i];
        const double lean = share * (tree.lean * height);
        addBox(boxes, tree.x + lean * sinExact(tree.yaw), tree.z + lean * cosExact(tree.yaw), half[i],
               half[i], ground - buried[i] + bottom * height, ground + top * height);
    }
}

void addGarden(Boxes& boxes, int site) {
    const Vec3 anchor = SiteAnchorTable[site].position;
    // The tables hold offsets from the site, so the height is looked up in the world and then
    // brought back into the site's frame.
    const auto groundAt = [&](double x, double z) {
        return groundHeightAt(anchor + Vec3{x, 0, z}) - anchor.y;
    };
    for (const SiteStem& tree : siteStems(site)) addTree(boxes, tree, groundAt(tree.x, tree.z));
    for (const SiteBoulder& stone : siteBoulders(site)) {
        const double ground = groundAt(stone.x, stone.z);
        addBox(boxes, stone.x, stone.z, stone.rx, stone.rz, ground - 0.411, ground + stone.height);
    }
}

// Well below the berths, so that a hull coming in low meets the side of a deck instead of slipping
// under it.
constexpr double DeckBottom = -4.89;

SiteColliderSet buildWindSteps() {
    SiteColliderSet set;
    Boxes& boxes = set.obstacles;
    addPosts(boxes, windStepsStandards, 0.62, 0, 6.43);
    addGarden(boxes, WindSteps);
    addBoxes(boxes, windStepsBuilding);
    addPosts(boxes, windStepsGalleryPosts, 0.353, WindStepsDeck, 4.652);
    addPosts(boxes, windStepsRampPosts, 0.224, 0, 3.91);
    // The last four keep-clear rows must be the decks. They are kept apart from the obstacles
    // because a walker has to get onto them.
    addSlabs(set.decks, siteKeepClear(WindSteps).last(4), DeckBottom, WindStepsDeck);
    return set;
}

SiteColliderSet buildFoldCamp() {
    SiteColliderSet set;
    Boxes& boxes = set.obstacles;
    addPosts(boxes, foldCampStandards, 0.62, 0, 6.43);
    addGarden(boxes, FoldCamp);
    addBoxes(boxes, foldCampBuilding);
    for (const double x : {-2.21, 2.21})
        for (const double z : foldCampBridgeRows) addBox(boxes, x, z, 0.239, 0.239, FoldCampDeck, 4.062);
    addPosts(boxes, foldCampLodgePosts, 0.353, FoldCampDeck, 5.244);
    addPosts(boxes, foldCampWorkshopPosts, 0.353, 0, 3.63);
    addSlabs(set.decks, siteKeepClear(FoldCamp).last(4), DeckBottom, FoldCampDeck);
    return set;
}

}  // namespace

const std::vector<ColliderBox>& rainHouseObstacleBoxes() {
    static const Boxes boxes = buildRainHouseBoxes();
    return boxes;
}

// Any number but WindSteps returns Fold Camp, even that of the Rain House, which has its own
// function. The first call builds both sets, and the references stay valid until the program ends.
const SiteColliderSet& siteColliderSet(int site) {
    static const SiteColliderSet windSteps = buildWindSteps(), foldCamp = buildFoldCamp();
    return site == WindSteps ? windSteps : foldCamp;
}
