// What stands in the way at the mooring sites: upright boxes for the walker, the hull and the camera,
// in metres from the site's position.
#pragma once

#include <vector>

#include "world/places/sites.h"

const std::vector<ColliderBox>& rainHouseObstacleBoxes();
bool insideRainHouseRectangle(Vec3 point);

struct SiteColliderSet {
    std::vector<ColliderBox> obstacles;  // solid for all
    std::vector<ColliderBox> decks;      // solid for the hull; a walker climbs them by ramps and steps
};
const SiteColliderSet& siteColliderSet(int site);  // of Wind Steps or Fold Camp
int siteRectangleAt(Vec3 point, double margin);    // one of these two, or -1
