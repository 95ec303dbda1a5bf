// What furnishes the hall of the Rain House: counters, racks of map tubes, the wooden map table.
// Metres from the site.
#include <array>

#include "foundation/maths.h"
#include "world/layout/colliders.h"
#include "world/places/colliders_data.h"
#include "world/places/palette.h"
#include "world/places/site_meshes.h"

using namespace places;

namespace {

// The relief's cloth and the box in addTableBody have their x written out, so moving the table
// along x means moving those numbers too.
constexpr Vec3 TableMiddle{-28, 0, -5.11};

struct Rack {
    Vec3 foot, along;
};
constexpr Rack Racks[] = {
    {{-43, 0, -4}, {0, 0, 1}}, {{-43, 0, 0}, {0, 0, 1}}, {{-43, 0, 4}, {0, 0, 1}},  {{-41, 0, 6}, {1, 0, 0}},
    {{-37, 0, 6}, {1, 0, 0}},  {{-33, 0, 6}, {1, 0, 0}}, {{-41, 0, -6}, {1, 0, 0}}, {{-33, 0, -6}, {1, 0, 0}},
};

// A pierced panel with a star-like opening, one of 8 x 4 in a rack.
void addRackCell(MeshBuilder& mesh, const Rack& rack, int column, int row) {
    // Half the panel's thickness, so front and back lie 0.108 apart.
    const Vec3 across = 0.054 * cross(rack.along, WorldUp);
    // Columns are centred on the rack's foot. The outer ones end at 3.5 x 0.4025 + 0.20125 = 1.61,
    // right at the inner faces of the posts, and the rows fill 1.551 to 3.371, between the boards.
    const Vec3 centre =
        rack.foot + (column - 3.5) * 0.4025 * rack.along + ((row + 0.5) * 0.455 + 1.551) * WorldUp;
    const Vec3 u = 0.20125 * rack.along, v = 0.2275 * WorldUp;
    // Goes round the cell from the middle of its lower edge: even points are middles of edges, odd
    // ones corners. The loop relies on that to choose how far a point is drawn in.
    const std::array<Vec3, 8> rim{-v, u - v, u, u + v, v, v - u, -u, -u - v};
    // Corners are drawn in further than the edges' middles, at 0.842, which gives the opening its
    // star shape. The two values alternate like a chessboard.
    const double cornerScale = (column + row) % 2 != 0 ? 0.525 : 0.379;
    const std::uint32_t frame = (column + 2 * row) % 3 == 0 ? 0xA89174 : 0xB69E7B;
    const Vec3 front = centre + across, back = centre - across;
    for (int k = 0; k < 8; ++k) {
        const int next = (k + 1) % 8;
        const Vec3 a = rim[k], b = rim[next];
        const Vec3 innerA = (k % 2 != 0 ? cornerScale : 0.842) * a;
        const Vec3 innerB = (next % 2 != 0 ? cornerScale : 0.842) * b;
        addQuad(mesh, front + a, front + b, front + innerB, front + innerA, {frame, RoughStone});
        // The points run the other way round than in front, so this face looks out of the back.
        // The next quad joins the two along the opening, lighter on the half towards +u.
        addQuad(mesh, back + b, back + a, back + innerA, back + innerB, {frame, RoughStone});
        addQuad(mesh, back + innerA, front + innerA, front + innerB, back + innerB,
                {k < 4 ? 0x8D765Eu : 0x615B53u, Paint});
    }
}

void addRack(MeshBuilder& mesh, const Rack& rack, bool near) {
    // The boards are long in x; racks along z are turned a quarter. `along` must therefore lie on
    // an axis.
    const double yaw = std::abs(rack.along.x) > 0.5 ? 0 : Pi / 2;
    const auto addBoard = [&](double height, Vec3 half, Finish finish) {
        addOrientedBox(mesh, rack.foot + height * WorldUp, half, finish, yaw);
    };
    addBoard(1.372, {1.801, 0.135, 0.1365}, {Basalt, Paint});
    addBoard(1.527, {1.801, 0.028, 0.1655}, {HoneyStone, RoughStone});
    addBoard(3.505, {1.801, 0.0625, 0.1335}, {DarkWood, Timber});
    addBoard(3.406, {1.801, 0.0395, 0.1605}, {PaleStone, RoughStone});
    for (const double side : {-1.0, 1.0})
        addOrientedBox(mesh, rack.foot + 1.692 * side * rack.along + 2.45 * WorldUp, {0.082, 0.95, 0.082},
                       {0x756153, RoughStone});
    // Close by, 32 pierced panels fill the frame; otherwise seven plain bars over much the same
    // height take their place, at far less cost.
    if (near) {
        for (int column = 0; column < 8; ++column)
            for (int row = 0; row < 4; ++row) addRackCell(mesh, rack, column, row);
        return;
    }
    for (int u = -3; u <= 3; ++u)
        addOrientedBox(mesh, rack.foot + 0.461 * u * rack.along + 2.46 * WorldUp, {0.112, 0.912, 0.112},
                       {0x847361, RoughStone});
}

void addCounter(MeshBuilder& mesh, Rect plan, bool near) {
    const Vec3 half = halfOf(plan);
    // `share` scales the plan, so the layers stay centred and keep their proportions. Heights are
    // those of a layer's middle: the broad slab ends at 1.237, the near cover at 1.244.
    const auto addLayer = [&](double height, double share, double halfHeight, Finish finish) {
        addOrientedBox(mesh, middleOf(plan, height), {share * half.x, halfHeight, share * half.z}, finish);
    };
    addLayer(0.964, 0.821, 0.22, {0x60554C, RoughStone});
    addLayer(1.172, 1, 0.065, {0x9A8262, Paint});
    if (!near) return;
    addLayer(1.109, 0.967, 0.025, {DarkWood, Timber});
    addLayer(1.239, 0.987, 0.005, {HoneyStone, Paint});
}

void addTableBody(MeshBuilder& mesh, bool near) {
    addOrientedBox(mesh, TableMiddle + 1.584 * WorldUp, {1.5, 0.079, 0.48}, {0x79452C, Timber});
    for (const double dx : {-1.34, 1.34})
        for (const double dz : {-0.33, 0.33})
            addOrientedBox(mesh, TableMiddle + Vec3{dx, 1.128, dz}, {0.071, 0.392, 0.071},
                           {DarkWood, Timber});
    if (!near) return;
    // Cloth and box both start at 1.66, 3 mm inside the table top that ends at 1.663, so no gap
    // shows under them.
    addOrientedBox(mesh, {-28.35, 1.681, TableMiddle.z}, {0.82, 0.021, 0.367},
                   {Teal, Cloth});  // under the relief
    addOrientedBox(mesh, {-27.023, 1.735, TableMiddle.z}, {0.38, 0.075, 0.352}, {0xA47942, Timber});
    // The brass bands are slightly larger than the box they clasp, 7 mm proud at its sides and 16
    // mm above, so the box does not hide them.
    for (const double x : {-27.332, -26.714})
        addOrientedBox(mesh, {x, 1.744, TableMiddle.z}, {0.023, 0.082, 0.359}, BrassTrim);
}

}  // namespace

void addRainHouseHallFurnishings(MeshBuilder& mesh, bool near) {
    for (const Rack& rack : Racks) addRack(mesh, rack, near);
    // Counters take their plans from the collider table, so what is drawn follows what blocks the
    // way.
    for (const ColliderBox& counter : rainHouseCounters) addCounter(mesh, planOf(counter), near);
    addTableBody(mesh, near);
}
