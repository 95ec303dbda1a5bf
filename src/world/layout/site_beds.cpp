/*
 * Picks each place's garden tables and measures distances in plan to the ground that stays free.
 * The lookups end in a default, so an unexpected number gets another place's table or an empty
 * span. The Rain House beds and borders are slices of its keep-clear table.
 */
#include "world/layout/site_beds.h"

#include <algorithm>
#include <cmath>

#include "world/layout/site_beds_data.h"
#include "world/layout/sites.h"

std::span<const SiteBed> siteBeds(int place) {
    if (place == RainHouse) return rainHousePlantBeds;
    if (place == WindSteps) return windStepsBeds;
    if (place == FoldCamp) return foldCampBeds;
    return reedBendBeds;
}

std::span<const SiteBoulder> siteBoulders(int site) {
    if (site == WindSteps) return windStepsBoulders;
    if (site == FoldCamp) return foldCampBoulders;
    return {};
}

std::span<const SiteStem> siteStems(int site) {
    if (site == WindSteps) return windStepsStemRings;
    if (site == FoldCamp) return foldCampStemRings;
    return {};
}

std::span<const Rect> siteKeepClear(int site) {
    if (site == RainHouse) return rainHouseKeepClear;
    if (site == WindSteps) return windStepsKeepClear;
    return foldCampKeepClear;
}

// Rows 4 to 9 are the beds and rows 10 to 13 the borders, so the table must keep its order and at
// least 14 rows.
std::span<const Rect> rainHouseBeds() { return siteKeepClear(RainHouse).subspan(4, 6); }
std::span<const Rect> rainHouseBorders() { return siteKeepClear(RainHouse).subspan(10, 4); }

double gardenRectDistance(const Rect& rect, Vec3 point) {
    const double dx = std::max({rect.x0 - point.x, point.x - rect.x1, 0.0});
    const double dz = std::max({rect.z0 - point.z, point.z - rect.z1, 0.0});
    return std::sqrt(dx * dx + dz * dz);
}

double nearestPlantingSiteDistance(int site, Vec3 point) {
    // The start value is also the cap: with the nearest rectangle 130 m away the result is 100.
    double nearest = 100;
    for (const Rect& rect : siteKeepClear(site == WindSteps ? WindSteps : FoldCamp))
        nearest = std::min(nearest, gardenRectDistance(rect, point));
    return nearest;
}
