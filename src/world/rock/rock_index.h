// Walking the triangle index of a rock form.
#pragma once

#include <algorithm>
#include <cmath>
#include <span>

#include "world/rock/rock_body.h"

// The index column or row of a place; beyond the form's box the outermost one.
inline int indexCellX(const RockForm& form, double x) {
    return std::clamp(static_cast<int>(std::floor((x - form.x0) / form.cellSize)), 0, form.cellsX - 1);
}
inline int indexCellZ(const RockForm& form, double z) {
    return std::clamp(static_cast<int>(std::floor((z - form.z0) / form.cellSize)), 0, form.cellsZ - 1);
}

// The cells under a box in plan; the last ones are included.
struct IndexRange {
    int x0, x1, z0, z1;
};
inline IndexRange indexRange(const RockForm& form, double minX, double maxX, double minZ, double maxZ) {
    return {indexCellX(form, minX), indexCellX(form, maxX), indexCellZ(form, minZ), indexCellZ(form, maxZ)};
}

// The ids of all triangles whose bounds in plan touch the cell, ascending.
inline std::span<const std::uint32_t> cellTriangles(const FoldBody& body, int cellX, int cellZ) {
    const int cell = cellZ * body.form->cellsX + cellX;
    return {body.triangleIds.data() + body.cellStarts[cell],
            body.triangleIds.data() + body.cellStarts[cell + 1]};
}

// Calls visit(id) for every triangle of every cell in the range; one that several cells list comes as often.
template <class Visit>
void forEachTriangleIn(const FoldBody& body, const IndexRange& cells, const Visit& visit) {
    for (int cellZ = cells.z0; cellZ <= cells.z1; ++cellZ) {
        for (int cellX = cells.x0; cellX <= cells.x1; ++cellX) {
            for (const std::uint32_t id : cellTriangles(body, cellX, cellZ)) visit(id);
        }
    }
}
