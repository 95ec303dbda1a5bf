// Walking the triangle index of a rock form.
#pragma once

#include <algorithm>
#include <cmath>
#include <span>

#include "world/rock/rock_body.h"

// Index column or row of an offset from the form's low corner.
inline int indexCellX(const RockForm& form, double x) {
    return std::clamp(static_cast<int>(std::floor((x - form.x0) / form.cellSize)), 0, form.cellsX - 1);
}
inline int indexCellZ(const RockForm& form, double z) {
    return std::clamp(static_cast<int>(std::floor((z - form.z0) / form.cellSize)), 0, form.cellsZ - 1);
}

// The ids of all triangles whose bounds in plan touch the cell, ascending.
inline std::span<const std::uint32_t> cellTriangles(const FoldBody& body, int cellX, int cellZ) {
    const int cell = cellZ * body.form->cellsX + cellX;
    return {body.triangleIds.data() + body.cellStarts[cell],
            body.triangleIds.data() + body.cellStarts[cell + 1]};
}
