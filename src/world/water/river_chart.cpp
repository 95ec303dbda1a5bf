/*
 * Samples the river along x, and the channel along its own coordinate, into rows of a float
 * texture. The river's stations are worked out in parallel first, as none depends on another. One
 * serial pass then adds up way and travel time, which need the station before, and writes four
 * rows. paintChannel fills the fifth from its own stations. The sums left at the end of the pass
 * go out with the texture.
 */
#include <array>
#include <cmath>
#include <cstring>

#include "foundation/parallel.h"
#include "foundation/shaping.h"
#include "world/layout/channel.h"
#include "world/layout/river.h"
#include "world/layout/road.h"
#include "world/water/water_fields.h"

namespace {

constexpr int Samples = RiverChartSamples, Rows = RiverChartRows;
constexpr double Step = RiverChartStep;

using Texel = std::array<float, 4>;

Texel texelOf(double r, double g, double b, double a) {
    return {static_cast<float>(r), static_cast<float>(g), static_cast<float>(b), static_cast<float>(a)};
}

// m/s on the way down to `section` at x, half a metre after `before`.
double currentSpeed(double x, const RiverSection& before, const RiverSection& section) {
    // Speed grows with the fall since the lip, as the root of 2gh plus a starting square: no drop
    // gives the root of 28.03, about 5.3 m/s, and 5 m give about 11.2 m/s.
    if (x > FallsLip && x <= FallsFoot) {  // free fall from the lip
        const double drop = std::max(RiverLipLevel - (before.level + section.level) / 2, 0.0);
        return std::sqrt(drop * 19.62 + 28.03);
    }
    // Clamped, so that a level rising downstream counts as flat water.
    const double drop = std::max(before.level - section.level, 0.0);
    return 1.33 + 3.67 * ramp(2 * drop, 0.024, 0.446);
}

struct RiverStation {
    RiverSection section;
    Texel tangentAndRoad, path;
};

RiverStation riverStationAt(double x) {
    const RiverSection section = riverCourseAt(x);
    // The swing is taken over half a metre around x, and 0.25 is the square of that half metre, so
    // the first two values stored form a unit tangent. A swing of 0.5 m gives 0.707 and 0.707.
    const double swing = riverCourseAt(x + 0.25).centreZ - riverCourseAt(x - 0.25).centreZ;
    const double length = std::sqrt(swing * swing + 0.25);
    const RoadAndFootpathSample path = roadAndFootpathAt(x);
    return {section, texelOf(0.5 / length, swing / length, roadZAt(x, section), 0),
            texelOf(path.roadCos, path.footpathZ, path.footpathCos, path.footpathWindow)};
}

// Each station fills two texels, one in either half of the row at the same j. Stations lie two
// thirds apart in g from -1254 on: j = 3 is g = -1252.
void paintChannel(Texel* row) {
    inParallel(Samples / 2, [&](int first, int last) {
        for (int j = first; j < last; ++j) {
            const double g = 2.0 * j / 3 - 1254;
            const ChannelStation station = channelStationAt(g);
            const ChannelStation before = channelStationAt(g - 4), after = channelStationAt(g + 4);
            row[j] = texelOf(channelWaterLevel(g), station.centreZ, station.halfWidth, station.armHalfWidth);
            row[Samples / 2 + j] = texelOf(station.armCentreZ, (after.centreZ - before.centreZ) / 8,
                                           (after.armCentreZ - before.armCentreZ) / 8, g);
        }
    });
}

}  // namespace

RiverChart paintRiverChart() {
    std::vector<RiverStation> stations(Samples);
    inParallel(Samples, [&](int first, int last) {
        for (int i = first; i < last; ++i) stations[static_cast<std::size_t>(i)] = riverStationAt(Step * i);
    });

    std::vector<Texel> texels(Samples * Rows);
    double length = 0, time = 0;
    for (std::size_t i = 0; i < Samples; ++i) {
        const RiverStation& station = stations[i];
        const RiverSection& section = station.section;
        if (i > 0) {
            const RiverSection& before = stations[i - 1].section;
            const double drop = section.level - before.level, swing = section.centreZ - before.centreZ;
            const double way = std::sqrt(drop * drop + Step * Step + swing * swing);
            length += way;
            time += way / currentSpeed(Step * static_cast<double>(i), before, section);
        }
        texels[i] = texelOf(section.centreZ, section.level, section.islandHalfWidth, section.halfWidth);
        texels[Samples + i] = texelOf(length, section.crossSlope, section.shiftA, section.shiftB);
        texels[2 * Samples + i] = station.tangentAndRoad;
        // Takes the fourth place, which riverStationAt left at 0 because the time is known only
        // from the running sum.
        texels[2 * Samples + i][3] = static_cast<float>(time);
        texels[3 * Samples + i] = station.path;
    }
    paintChannel(&texels[4 * Samples]);

    PaintedTexture texture{{.width = Samples, .height = Rows, .format = GpuFormat::RGBA32Float},
                           std::vector<std::uint8_t>(texels.size() * sizeof(Texel))};
    std::memcpy(texture.bytes.data(), texels.data(), texture.bytes.size());
    return {std::move(texture), length, time};
}
