/*
 * Builds the shared index tables and measures how far ground drawn with one of them strays from
 * the vertices that it leaves out.
 */
#include "render/shared_indices.h"

#include <algorithm>
#include <cmath>

const std::array<DistantPatchIndices, SharedTableCount>& sharedTileIndexTables() {
    // Built once, on the first call; the order must stay that of SharedTable, whose values are the
    // indices.
    static const std::array<DistantPatchIndices, SharedTableCount> tables{
        buildDistantPatchIndices(96, 2), buildDistantPatchIndices(96, 4), buildDistantPatchIndices(48, 2),
        buildDistantPatchIndices(96, 8), buildDistantPatchIndices(48, 4)};
    return tables;
}

float maxStreamReconstructionError(const DistantPatchIndices& table, std::span<const MeshVertex> vertices) {
    float worst = 0;
    for (const PatchInterpolation& left : table.interpolations) {
        const MeshVertex &p = vertices[left.vertex], &a = vertices[left.a], &b = vertices[left.b],
                         &c = vertices[left.c];
        const auto error = [&](float MeshVertex::*axis) {
            // `a` carries the rest of the weight, 1 - wb - wc, so differences from it suffice.
            return (p.*axis - a.*axis) - left.wb * (b.*axis - a.*axis) - left.wc * (c.*axis - a.*axis);
        };
        const float x = error(&MeshVertex::x), y = error(&MeshVertex::y), z = error(&MeshVertex::z);
        worst = std::max(worst, std::sqrt(x * x + y * y + z * z));
    }
    return worst;
}
