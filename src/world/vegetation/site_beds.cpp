/*
 * Hands out the planting tables of the sites, 0 for Rain House, 1 for Wind Steps and 2 for Fold
 * Camp, and measures how far a point lies from the rectangles that plants must leave free.
 */
#include "world/vegetation/site_beds.h"

#include <algorithm>
#include <cmath>

#include "world/vegetation/site_beds_data.h"

std::span<const SiteBoulder> siteBoulders(int site) {
    if (site == 1) return windStepsBoulders;
    if (site == 2) return foldCampBoulders;
    return {};
}

std::span<const SiteStem> siteStems(int site) {
    if (site == 1) return windStepsStemRings;
    if (site == 2) return foldCampStemRings;
    return {};
}

std::span<const Rect> siteKeepClear(int site) {
    if (site == 0) return rainHouseKeepClear;
    if (site == 1) return windStepsKeepClear;
    return foldCampKeepClear;
}

// Beds are entries 4 to 9 of the table and borders 10 to 13, so its order must not change.
std::span<const Rect> rainHouseBeds() { return siteKeepClear(0).subspan(4, 6); }
std::span<const Rect> rainHouseBorders() { return siteKeepClear(0).subspan(10, 4); }

// Zero inside the rectangle. From a square of 0 to 2 on both axes, the point (5, 6) is 3 and 4
// away, so 5.
double gardenRectDistance(const Rect& rect, Vec3 point) {
    const double dx = std::max({rect.x0 - point.x, point.x - rect.x1, 0.0});
    const double dz = std::max({rect.z0 - point.z, point.z - rect.z1, 0.0});
    return std::sqrt(dx * dx + dz * dz);
}

double nearestPlantingSiteDistance(int site, Vec3 point) {
    // Also the greatest distance ever returned.
    double nearest = 100;
    for (const Rect& rect : siteKeepClear(site == 1 ? 1 : 2))
        nearest = std::min(nearest, gardenRectDistance(rect, point));
    return nearest;
}
