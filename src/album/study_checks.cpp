/*
 * Writes to the run log what a study's picture shows; the study's name decides how much is
 * measured. Eyelines are worked out on the CPU by casting a segment from the eye to sampled
 * triangles of the Fold. Coverage redraws index ranges of resident tiles against the depth that
 * the frame left, once with an equal test and once with none, and reads the pixel counts back from
 * the GPU. The depth, the tiles and the eye must therefore still be those of the frame.
 */
#include "album/study_checks.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <ostream>
#include <set>
#include <stdexcept>
#include <string_view>
#include <thread>
#include <vector>

#include "album/study.h"
#include "diagnostics/guard/resource_guard.h"
#include "foundation/run_log.h"
#include "platform/system.h"
#include "render/frame/drawing.h"
#include "render/renderer.h"
#include "render/scene.h"
#include "world/layout/river.h"
#include "world/rock/rock_body.h"
#include "world/rock/rock_casts.h"
#include "world/terrain/fold_shape.h"
#include "world/water/tile_water.h"
#include "world/weather/sky_light.h"

namespace {

// The order carries meaning: measuresFold takes everything from Landform upwards as a study that
// counts pixels, so a new value must be placed accordingly.
enum class Evidence { None, Eyelines, Landform, LandformAndFalls };

// Exact names are tried before the stems, and a name that matches nothing yields None, which skips
// the checks. A new study leaves no evidence until it is entered here or begins with one of the
// stems.
Evidence evidenceOf(std::string_view study) {
    static const std::set<std::string_view> river{"trail",           "trail-grey", "trail-match",
                                                  "trail-live-grey", "river",      "river-grey"};
    static const std::set<std::string_view> landform{
        "bank",      "bank-grey",      "opposite",     "opposite-grey", "flank-grey",   "flank-reverse-grey",
        "west-1750", "west-1120",      "terrace-view", "terrace-eye",   "terrace-back", "terrace-light",
        "jaw-plain", "jaw-plain-west", "face-grey",    "chin-grey"};
    static const std::set<std::string_view> eyelines{"orbit-east", "orbit-west", "bank-reverse",
                                                     "opposite-reverse"};
    if (river.contains(study)) return Evidence::LandformAndFalls;
    if (landform.contains(study) || study.starts_with("plate-")) return Evidence::Landform;
    for (const std::string_view stem : {"pass-", "bank-sun", "opposite-sun"})
        if (study.starts_with(stem)) return Evidence::Eyelines;
    return eyelines.contains(study) ? Evidence::Eyelines : Evidence::None;
}

// Eyes on the axis belong to the eastern half of the face.
int sideOf(const CameraPose& pose) { return pose.eye.x >= 0 ? 1 : -1; }

// On the lattice of the Fold; `lateral` counts columns from the axis, on the side of the eye.
constexpr int Axis = FoldForm.columns / 2;
// The two halves mirror each other without sharing a column: lateral 0 is Axis in the east and
// Axis - 1 in the west, and lateral 32 is Axis + 32 or Axis - 33.
int columnAt(int lateral, int side) { return side > 0 ? Axis + lateral : Axis - 1 - lateral; }
int rimRow(int lateral, int side) { return static_cast<int>(std::lround(solveFoldRimLevel(lateral, side))); }

// ---- Eyelines: is a point of the eyelid's rim the first thing the eye meets on its way there?

class EyelineLog {
  public:
    EyelineLog(const Renderer& renderer, const CameraPose& pose);
    void write(const std::string& study) const;

  private:
    void writeSample(int row, int column) const;

    // Held by reference, so the pose must outlive the log.
    const CameraPose& pose_;
    double width_, height_, focal_;
    Vec3 right_, up_;
    int side_;
    const FoldBody& fold_;
};

EyelineLog::EyelineLog(const Renderer& renderer, const CameraPose& pose)
    : pose_(pose), width_(renderer.width), height_(renderer.height), side_(sideOf(pose)), fold_(getFold()) {
    // Focal length in pixels: a point that lies depth * tan(PlainFov / 2) above the view axis
    // lands on row 0, the picture's upper edge.
    focal_ = height_ * 0.5 / std::tan(PlainFov / 2);
    // The view must not run parallel to WorldUp, or the cross product vanishes and gives no level
    // direction. Without roll, right_ comes out as `level` again.
    const Vec3 level = normalize3(cross(WorldUp, pose.dir)), upright = cross(pose.dir, level);
    up_ = std::cos(pose.roll) * upright + std::sin(pose.roll) * level;
    right_ = cross(up_, pose.dir);
}

void EyelineLog::write(const std::string& study) const {
    // The same 47 columns as the "lid-line" part. Each line holds the lateral number and three
    // samples of three values: on the rim, seven rows below it in number, and seven above.
    for (int i = 32; i <= 78; ++i) {
        const int row = rimRow(i, side_), column = columnAt(i, side_);
        runLog() << "eyeline " << study << " " << i;
        for (const int sample : {row, row - 7, row + 7}) writeSample(sample, column);
        runLog() << '\n';
    }
}

// The picture's pixel, and whether it shows the triangle.
void EyelineLog::writeSample(int row, int column) const {
    const std::uint32_t triangle = latticeTriangleId(FoldForm, row, column, side_ > 0 ? 0 : 1);
    const auto [a, b, c] = latticeTriangle(fold_, triangle);
    const Vec3 centre = (a + b + c) * (1.0 / 3), way = centre - pose_.eye;
    const double depth = dot(way, pose_.dir);
    if (depth <= 0) {  // beside or behind the eye: no pixel shows it
        // Three zeros keep the number of fields in the line constant.
        runLog() << " 0 0 0";
        return;
    }
    // The last value is 1 when the segment meets this very triangle; another triangle in the way
    // or no hit at all gives 0. The pixel is not clipped, so it may lie outside the picture.
    const RockHit hit = castSegment(fold_, pose_.eye, centre, false);
    runLog() << " " << dot(way, right_) * focal_ / depth + width_ * 0.5 << " "
             << height_ * 0.5 - dot(way, up_) * focal_ / depth << " "
             << (hit.found() && hit.triangle == triangle);
}

// ---- Coverage: how many pixels show a named part of the face, and how many would with nothing before it

struct ReliefRange {
    TileKey tile;
    std::uint32_t first, count;  // indices
};

// `water` chooses the programs in drawPart. The queries stay unset until measureParts creates
// them: `equal` for the pixels that the frame shows, `projected` for those without a depth test.
struct ReliefPart {
    std::string name;
    bool water = false;
    std::vector<ReliefRange> ranges;
    GpuQuery equal, projected;
};
using ReliefParts = std::vector<ReliefPart>;

constexpr int Cells = 96, IndicesPerCell = 6;  // along the side of a tile of the Fold

// Cells of the Fold's lattice; the last row and column stay outside.
void addCells(ReliefPart& part, int column0, int column1, int row0, int row1) {
    for (int row = row0; row < row1; ++row)
        for (int column = column0; column < column1;) {
            // A range cannot cross a tile, so each row is cut at multiples of 96. Columns 90 to
            // 200 become 90-96, 96-192 and 192-200 in tiles -2, -1 and 0, with 36, 576 and 48
            // indices.
            const int end = std::min(column1, (column / Cells + 1) * Cells);
            part.ranges.push_back(
                {{column / Cells - 2, row / Cells - 3, 1},
                 static_cast<std::uint32_t>(((row % Cells) * Cells + column % Cells) * IndicesPerCell),
                 static_cast<std::uint32_t>((end - column) * IndicesPerCell)});
            column = end;
        }
}

// From column a to b, counted from the axis on the side of the eye.
void addNamedReliefFeature(ReliefParts& parts, int side, const char* name, int a, int b, int row0, int row1) {
    ReliefPart& part = parts.emplace_back(ReliefPart{name});
    if (side > 0) {
        addCells(part, Axis + a, Axis + b, row0, row1);
    } else {
        // The bounds swap so that the half-open range mirrors columnAt: 3 to 21 covers Axis + 3 to
        // Axis + 20 in the east and Axis - 21 to Axis - 4 in the west.
        addCells(part, Axis - b, Axis - a, row0, row1);
    }
}

ReliefParts landformPartNames(int side) {
    ReliefParts parts;
    addNamedReliefFeature(parts, side, "upper-slope", -75, 65, 403, 474);
    addNamedReliefFeature(parts, side, "terrace-rim", 28, 75, 450, 480);
    addNamedReliefFeature(parts, side, "brow", 33, 84, 331, 356);
    addNamedReliefFeature(parts, side, "lid", 30, 88, 280, 319);
    addNamedReliefFeature(parts, side, "cheek", 69, 113, 223, 275);
    addNamedReliefFeature(parts, side, "bridge", 3, 21, 224, 268);
    addNamedReliefFeature(parts, side, "chin", 9, 56, 98, 126);
    addNamedReliefFeature(parts, side, "jaw", 76, 122, 100, 123);
    addNamedReliefFeature(parts, side, "hinge", 112, 132, 99, 154);
    addNamedReliefFeature(parts, side, "ear", 121, 149, 120, 269);
    addNamedReliefFeature(parts, side, "throat", 67, 123, 43, 77);
    addNamedReliefFeature(parts, side, "neck", 73, 123, 17, 43);
    ReliefPart& line = parts.emplace_back(ReliefPart{"lid-line"});
    for (int m = 32; m <= 78; ++m) {
        const int row = rimRow(m, side), column = columnAt(m, side);
        // One column wide and four rows high, so that the strip follows the rim as it rises and
        // falls.
        addCells(line, column, column + 1, row - 2, row + 2);
    }
    return parts;
}

// Null when the tile is not loaded; the callers then leave out what lies on it.
const GpuMesh* residentTile(const Renderer& renderer, const TileKey& key) {
    const auto found = renderer.scene->stream.resident.find(key);
    return found == renderer.scene->stream.resident.end() ? nullptr : &found->second;
}

// The rock around (468, 656), from the summit's southern crags.
void fetchCragTile(ReliefParts& parts, const Renderer& renderer) {
    constexpr TileKey key{1, 2, 1};
    constexpr int segments = 48, column = 39, row = 27, reach = 9;
    const GpuMesh* tile = residentTile(renderer, key);
    if (!tile) return;
    // The index arithmetic below takes 48 cells as the length of a row; with another level of
    // detail it would point at different rock.
    if (tile->segments != segments) throw std::runtime_error("Missing 48-segment crag tile");
    ReliefPart& part = parts.emplace_back(ReliefPart{"lower-crag"});
    // Column 39 plus 9 just reaches the tile's edge at 48. The patch is 18 by 18 cells, from
    // column 30 and row 18: 18 ranges of 108 indices, the first at (30 + 18 * 48) * 6 = 5364.
    const int end = std::min(column + reach, segments);
    for (int r = row - reach; r < std::min(row + reach, segments); ++r)
        part.ranges.push_back({key,
                               static_cast<std::uint32_t>((column - reach + r * segments) * IndicesPerCell),
                               static_cast<std::uint32_t>((end - column + reach) * IndicesPerCell)});
}

// The curtains of both falls, from the first metres below their lips.
void checkWaterfallSamples(ReliefParts& parts, const Renderer& renderer) {
    constexpr TileKey key{4, -6, 1};
    const GpuMesh* tile = residentTile(renderer, key);
    if (!tile) return;
    MeshBuilder water;
    const Vec3 origin = key.origin();
    // Built again on the CPU to learn where each triangle stands, since index i here is taken as
    // tile->ground + i in the resident mesh. Strips must be joined under the same condition as
    // there, or the positions no longer agree.
    buildTileWaterMesh(water, origin);
    if (renderer.picture.simplified) joinRiverStrips(water, origin);
    for (const int side : {-1, 1}) {
        ReliefPart& part = parts.emplace_back(ReliefPart{side < 0 ? "fall-south" : "fall-north", true});
        for (std::uint32_t i = 0; i + 2 < water.indices.size(); i += 3) {
            const MeshVertex& vertex = water.vertices[water.indices[i]];
            // River triangles are expected at the front of the list; the first other material ends
            // the search.
            if (vertex.material != RiverWater) break;
            const double x = vertex.x + origin.x, z = vertex.z + origin.z;
            // The first vertex alone places a triangle. One exactly on FallsZ counts for both
            // falls.
            if (x < FallsLip || x >= FallsFoot || (z - FallsZ) * side < 0) continue;
            const std::uint32_t first = tile->ground + i;
            if (tile->indexCount < first + 3) throw std::runtime_error("Water sample range mismatch.");
            // Neighbouring triangles merge into one draw: 300 followed by 303 becomes six indices
            // from 300, and 306 would extend it again.
            if (!part.ranges.empty() && part.ranges.back().first + part.ranges.back().count == first) {
                part.ranges.back().count += 3;
            } else {
                part.ranges.push_back({key, first, 3});
            }
        }
    }
}

void drawPart(const Renderer& renderer, const ReliefPart& part, Vec3 eye) {
    Gpu& gpu = *renderer.gpu;
    const Programs& programs = renderer.scene->programs;
    // As the frame drew them: only then are depths equal to the last bit.
    gpu.setPrograms(part.water ? programs.terrain : programs.geology, nullptr);
    const GpuMesh* bound = nullptr;
    for (const ReliefRange& range : part.ranges) {
        const GpuMesh* tile = residentTile(renderer, range.tile);
        if (!tile) continue;
        if (tile != bound) {
            // Positions are relative to the eye, so this must be the eye of the rendered frame, or
            // the equal test finds nothing to match.
            setModel(gpu, translationMatrix(range.tile.origin() - eye));
            bindMesh(gpu, *tile);
            bound = tile;
        }
        if (tile->indexCount < range.first + range.count)
            throw std::runtime_error("Relief sample range mismatch.");
        gpu.drawIndexed(range.first, range.count);
    }
}

void measureParts(const Renderer& renderer, ReliefParts& parts, Vec3 eye) {
    Gpu& gpu = *renderer.gpu;
    // No colour target: the passes leave the picture untouched and use the frame's depth just for
    // comparison.
    gpu.setTargets({}, &renderer.scene->targets.depth);
    gpu.setViewport(0, 0, static_cast<float>(renderer.sceneWidth), static_cast<float>(renderer.sceneHeight));
    gpu.setCull(CullMode::None);
    // The member pointer says which of a part's two queries the pass fills, so both passes share
    // one loop and draw the same ranges.
    const auto measure = [&](DepthMode depth, GpuQuery ReliefPart::*query) {
        gpu.setDepth(depth);
        for (ReliefPart& part : parts) {
            part.*query = gpu.createCoverage();
            gpu.beginCoverage(part.*query);
            drawPart(renderer, part, eye);
            gpu.endCoverage(part.*query);
        }
    };
    measure(DepthMode::EqualReadOnly, &ReliefPart::equal);
    measure(DepthMode::Off, &ReliefPart::projected);
    // Sends the recorded passes off, so that waitForCoverage has results to wait for.
    gpu.submit();
}

std::uint64_t waitForCoverage(Gpu& gpu, const GpuQuery& query, double deadline) {
    std::uint64_t pixels = 0;
    // The deadline is a point in time, not a duration. It is looked at after a failed read, so a
    // result that is ready still counts even when the time has run out.
    while (!gpu.readCoverage(query, pixels)) {
        if (nowSeconds() > deadline) throw std::runtime_error("Study visibility query took too long.");
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return pixels;
}

}  // namespace

bool measuresFold(const std::string& study) { return evidenceOf(study) >= Evidence::Landform; }

void checkStudyCoverage(Renderer& renderer, const std::string& study, const CameraPose& pose) {
    const Evidence evidence = evidenceOf(study);
    if (evidence == Evidence::None) return;
    // Eyelines need no GPU query, so they are logged even where the GPU cannot count pixels.
    EyelineLog(renderer, pose).write(study);
    if (evidence == Evidence::Eyelines || !renderer.gpu->countsPixels()) return;

    ReliefParts parts = landformPartNames(sideOf(pose));
    fetchCragTile(parts, renderer);
    if (evidence == Evidence::LandformAndFalls && !renderer.atmosphereOff())
        checkWaterfallSamples(parts, renderer);
    Gpu& gpu = *renderer.gpu;
    // The frame is submitted apart from the measurement, which gives a mark to wait for. The
    // measuring passes are queued before that wait, and their own time limit starts after it.
    const std::uint64_t frame = gpu.submit();
    measureParts(renderer, parts, pose.eye);
    gpu.waitFor(frame, gpuDeadline(*renderer.guard, 12));  // the picture itself is not in the measured time
    // One deadline for the whole list: time spent waiting on one part is gone for those after it.
    const double deadline = nowSeconds() + gpuDeadline(*renderer.guard, 0.75);
    for (const ReliefPart& part : parts) {
        const std::uint64_t equal = waitForCoverage(gpu, part.equal, deadline);
        const std::uint64_t projected = waitForCoverage(gpu, part.projected, deadline);
        runLog() << "coverage " << study << " " << part.name << " equal=" << equal
                 << " projected=" << projected << " samples=1" << std::endl;
    }
}
