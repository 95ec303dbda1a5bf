/*
 * Paints a two-channel map of the land for the mist: how high the valley floor lies, and how deep
 * it lies below its surroundings. Terrain heights are sampled once on a square grid; the floor
 * comes from their local minimum, smoothed, and the surroundings from a wide mean of the same
 * heights.
 */
#include <algorithm>
#include <vector>

#include "foundation/parallel.h"
#include "world/layout/shared_numbers.h"
#include "world/terrain/height_field.h"
#include "world/weather/weather_fields.h"

namespace {

constexpr int Side = ValleyFloorSide;
constexpr double Pitch = ValleyFloorPitch;

using Heights = std::vector<double>;

std::size_t indexOf(int column, int row) {
    // Clamping repeats the border texels outwards, so neighbours beyond the edge count as the edge
    // itself.
    return static_cast<std::size_t>(std::clamp(row, 0, Side - 1) * Side + std::clamp(column, 0, Side - 1));
}

// Each point takes what `gather` makes of its neighbours within `reach` texels.
template <class Gather>
Heights gathered(const Heights& from, int reach, double start, const Gather& gather) {
    // A separate result, because later texels still need the unchanged heights of their
    // neighbours.
    Heights result(from.size());
    for (int row = 0; row < Side; ++row)
        for (int column = 0; column < Side; ++column) {
            double value = start;
            // The neighbourhood is a rough disc: reach 1 takes all 9 texels, reach 2 takes 21 of
            // 25, as its corners have 4 + 4 > 6.
            for (int j = -reach; j <= reach; ++j)
                for (int i = -reach; i <= reach; ++i)
                    if (i * i + j * j <= reach * (reach + 1))
                        value = gather(value, from[indexOf(column + i, row + j)]);
            result[indexOf(column, row)] = value;
        }
    return result;
}

Heights mean(const Heights& from, int reach) {
    // Counts with the same disc test as gathered(). The two must stay alike, or the weights no
    // longer add up to 1.
    int count = 0;
    for (int j = -reach; j <= reach; ++j)
        for (int i = -reach; i <= reach; ++i) count += i * i + j * j <= reach * (reach + 1);
    return gathered(from, reach, 0, [=](double sum, double height) { return sum + height / count; });
}

}  // namespace

PaintedTexture paintValleyFloor() {
    Heights heights(Side * Side);
    // Each task writes only its own rows, so no lock is needed.
    inParallel(Side, [&](int first, int last) {
        for (int row = first; row < last; ++row)
            for (int column = 0; column < Side; ++column)
                heights[indexOf(column, row)] =
                    terrainHeightWithRiver((column + 0.5 - Side / 2) * Pitch, (row + 0.5 - Side / 2) * Pitch);
    });
    // The minimum widens the valleys and swallows ridges narrower than its disc; 1e9 only has to
    // lie above all land. The two small means then soften its steps.
    const Heights lowest = gathered(heights, 2, 1e9, [](double a, double b) { return std::min(a, b); });
    const Heights floor = mean(mean(lowest, 1), 1), around = mean(heights, 7);

    PaintedTexture texture{{.width = Side, .height = Side, .format = GpuFormat::RG8}, {}};
    for (std::size_t i = 0; i < floor.size(); ++i) {
        texture.bytes.push_back(unitToByte(floor[i] / HighestValleyFloor));
        // A depth of 40 m gives 0 and 280 m gives 1; surroundings at 200 m over a floor at 40 m
        // give 0.5.
        texture.bytes.push_back(unitToByte((around[i] - floor[i] - 40) / 240));
    }
    return texture;
}
