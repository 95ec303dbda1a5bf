// What stands in the way at the mooring sites: upright boxes for the walker, the hull and the camera,
// in metres from the site's position.
#pragma once

#include <vector>

#include "world/layout/colliders.h"

const std::vector<ColliderBox>& rainHouseObstacleBoxes();

struct SiteColliderSet {
    std::vector<ColliderBox> obstacles;  // solid for all
    std::vector<ColliderBox> decks;      // solid for the hull; a walker climbs them by ramps and steps
};
const SiteColliderSet& siteColliderSet(int site);  // of Wind Steps or Fold Camp
