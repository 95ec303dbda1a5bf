// The textures from which land, air and leaves are painted.
#include <cmath>
#include <ostream>
#include <string>

#include "foundation/painted_texture.h"
#include "foundation/run_log.h"
#include "platform/system.h"
#include "render/renderer.h"
#include "render/scene.h"
#include "world/layout/shared_numbers.h"
#include "world/rock/rock_relief.h"
#include "world/vegetation/branch_maps.h"
#include "world/vegetation/far_woods.h"
#include "world/vegetation/garden_map.h"
#include "world/vegetation/meadow_maps.h"
#include "world/water/water_fields.h"
#include "world/weather/weather_fields.h"

namespace {

// Ends in "bytes=" because build writes the byte count straight after the label. lround gives
// whole metres, so a pitch of 0.5 would read as 1; the crowns spell theirs out instead.
std::string gridText(int side, double pitch) {
    return "grid=" + std::to_string(side) + " pitch_m=" + std::to_string(std::lround(pitch)) + " bytes=";
}

}  // namespace

// Runs the painters one after another, each through build. The scene and the graphics device must
// exist before this is called.
void buildWorldFieldTextures(Renderer& renderer) {
    FieldTextures& fields = renderer.scene->fields;
    // Paints one texture, sends it, and logs `label`, its size and the time.
    const auto build = [&](GpuTexture& texture, const std::string& label, const char* time, auto paint) {
        // The time covers the painting and the createTexture call, in seconds; the log line
        // multiplies it, so 0.25 is written as 250.
        const double start = nowSeconds();
        const PaintedTexture painted = paint();
        // The pointer is into painted, which lives only until this call of build ends.
        texture = renderer.gpu->createTexture(painted.shape, painted.bytes.data());
        runLog() << label << painted.bytes.size() << time << (nowSeconds() - start) * 1000 << std::endl;
    };
    build(fields.vapour, "weather voxels=96^3 bytes=", " generation_ms=", seedWeatherVoxels);
    build(fields.conditions, "weather " + gridText(WeatherGridSide, WeatherGridPitch),
          " generation_ms=", fillWeatherGrid);
    // The sizes in this label are plain text, not read from the painted shape, so they have to be
    // changed along with the painter.
    build(fields.watershed, "watersheds grid=512 pitch_m=64 bytes=", " generation_ms=", computeWatershedMap);
    build(fields.valleyFloor, "valley_floor " + gridText(ValleyFloorSide, ValleyFloorPitch),
          " generation_ms=", paintValleyFloor);
    build(fields.waveSlopes, "wave_grids=2 side=256 levels=9 bytes=", " time_ms=", paintWaveGrids);
    build(fields.leafMap, "branch_maps=11 size=512 levels=10 bytes=", " generation_ms=", buildBranchMaps);
    build(fields.crowns, "crowns grid=512 pitch_m=0.5 bytes=", " generation_ms=", paintCrowns);
    build(fields.woods, "woods grid=2048 pitch_m=16 bytes=", " generation_ms=", paintWoodMap);
    // When it is skipped, fields.meadow keeps the value it had and no line is logged for it.
    if (!renderer.picture.simplified)  // simple pictures do without
        build(fields.meadow, "meadow_maps=2 size=1024 levels=11 bytes=", " generation_ms=", paintMeadowMaps);
    // The line break in the time label splits this entry into two log lines, the second beginning
    // with rock_generation_ms.
    build(fields.joints,
          "rock relief=1024 levels=11 bytes=", "\nrock_generation_ms=", buildRockReliefTexture);
}

void buildWorldMaps(Renderer& renderer) {
    FieldTextures& fields = renderer.scene->fields;
    const PaintedTexture garden = buildGardenMap();
    fields.garden = renderer.gpu->createTexture(garden.shape, garden.bytes.data());
    // The number of sites is read from the layers of the texture, so the log follows the map that
    // was built.
    runLog() << "garden map=512x320 pitch=0.1875 bytes=" << garden.bytes.size()
             << " sites=" << garden.shape.layers << std::endl;
    const RiverChart chart = paintRiverChart();
    fields.riverChart = renderer.gpu->createTexture(chart.texture.shape, chart.texture.bytes.data());
    runLog() << "river chart step_m=" << RiverChartStep << " samples=" << RiverChartSamples
             << " rows=" << RiverChartRows << " bytes=" << chart.texture.bytes.size()
             << " travel_s=" << chart.travelTime << " length_m=" << chart.length << std::endl;
}
