/*
 * Builds one fixed list of upright boxes for two landing stages, six things near them and four
 * moored boats, and gives callers a reference to that same array.
 */
#include "world/layout/colliders.h"

#include "world/layout/errand_spots.h"
#include "world/layout/sites.h"

const std::array<AuthoredObstacleBox, 12>& authoredColliderBoxes() {
    const auto vessel = [](int place) {
        // The point is sunk 7 m, so the top ends 1.04 m above the mooring point.
        return AuthoredObstacleBox{mooringPoint(place) - 7 * WorldUp, 5.37, 2.58, 8.04};
    };
    static const std::array<AuthoredObstacleBox, 12> boxes{{
        {StageAnchors[0], 5.6, 2.76, 4.41},
        {StageAnchors[1], 5.6, 2.76, 4.41},
        {stageSpotA1, 0.91, 0.434, 1.88},
        {stageSpotB1, 1.16, 0.656, 1.892},
        {stageSpotB2, 0.27, 0.31, 1.582},
        {stageSpotA2, 1.12, 0.49, 2.1},
        {stageSpotB3, 2.382, 0.49, 2.34},
        {stageSpotB4, 1.122, 0.143, 2.32},
        vessel(0),
        vessel(1),
        vessel(2),
        vessel(3),
    }};
    return boxes;
}
