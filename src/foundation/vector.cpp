/*
 * Turns yaw angles into level unit vectors, with a table for the directions of small rings.
 */
#include "foundation/vector.h"

#include <array>

#include "foundation/maths.h"

Vec3 directionFromYaw(double yaw) { return {sinExact(yaw), 0, cosExact(yaw)}; }

namespace {

constexpr int LargestTabledRing = 20;
using RingDirectionTable = std::array<std::array<Vec3, LargestTabledRing + 1>, LargestTabledRing + 1>;

Vec3 computeRingDirection(int j, int count) { return directionFromYaw(j * 2 * Pi / count); }

RingDirectionTable buildRingDirectionTable() {
    RingDirectionTable table{};
    for (int count = 3; count <= LargestTabledRing; ++count)
        for (int j = 0; j <= count; ++j) table[count][j] = computeRingDirection(j, count);
    return table;
}

}  // namespace

Vec3 ringDirection(int j, int count) {
    static const RingDirectionTable table = buildRingDirectionTable();
    // Outside the table the same formula is computed directly, so both ways agree.
    if (3 <= count && count <= LargestTabledRing && 0 <= j && j <= count) return table[count][j];
    return computeRingDirection(j, count);
}
