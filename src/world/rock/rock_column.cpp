#include "world/rock/rock_column.h"

#include <stdexcept>

#include "world/rock/rock_body.h"
#include "world/rock/rock_index.h"

namespace {

// A face at the point counts as below it.
constexpr double HeightTolerance = 0.0000001;

// Which side of the edge from `from` to `to` the point lies on, seen from above; the weight of the third
// corner.
double edgeWeight(Vec3 point, Vec3 from, Vec3 to) {
    return (to.x - point.x) * (from.z - point.z) - (from.x - point.x) * (to.z - point.z);
}

// A point exactly on an edge belongs to one of the two triangles that share it.
bool insideEdge(double weight, bool facesUp, Vec3 from, Vec3 to) {
    if (weight != 0) return (weight > 0) == facesUp;
    const bool owned = to.z > from.z || (to.z == from.z && to.x < from.x);
    return owned == facesUp;
}

void addCrossing(RockColumn& column, double pointY, double height, int facing) {
    ++column.crossings;
    if (facing > 0) column.top = std::max(column.top, height);
    if (height <= pointY + HeightTolerance) {
        if (height > column.nearestBelow) {
            column.nearestBelow = height;
            column.belowFacing = facing;
        }
        if (facing > 0) column.floorBelow = std::max(column.floorBelow, height);
        return;
    }
    if (height < column.nearestAbove) {
        column.nearestAbove = height;
        column.aboveFacing = facing;
    }
    double& nearest = facing > 0 ? column.floorAbove : column.ceilingAbove;
    nearest = std::min(nearest, height);
}

}  // namespace

RockColumn queryRockColumn(const FoldBody& body, Vec3 point) {
    const RockForm& form = *body.form;
    RockColumn column;
    for (const std::uint32_t id : cellTriangles(body, indexCellX(form, point.x), indexCellZ(form, point.z))) {
        const auto [a, b, c] = latticeTriangle(body, id);
        const double wa = edgeWeight(point, b, c), wb = edgeWeight(point, c, a), wc = edgeWeight(point, a, b);
        const double sum = wa + wb + wc;
        if (std::abs(sum) < 1e-13) continue;  // a face on edge
        const bool up = sum > 0;
        if (!insideEdge(wa, up, b, c) || !insideEdge(wb, up, c, a) || !insideEdge(wc, up, a, b)) continue;
        addCrossing(column, point.y, (a.y * wa + b.y * wb + c.y * wc) / sum, up ? 1 : -1);
    }
    if (column.top == -RockColumn::None) throw std::runtime_error("Uncovered rock column");
    return column;
}

RockColumn rockColumnAt(Vec3 point) {
    if (insideSeedFoldFootprint(point)) {
        return queryRockColumn(insideBox(FanTableForm, point) ? getFanTable() : getLongFold(), point);
    }
    return queryRockColumn(insideBox(ScarpForm, point) ? getScarp() : getFold(), point);
}
