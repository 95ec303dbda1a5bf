/*
 * Builds the water of one terrain tile as triangles placed relative to the tile's origin.
 * buildTileWaterMesh goes through the kinds of water in turn, and those that touch the tile append
 * to the same mesh: a tarn patch on its own grid, the channel on the terrain's lattice, the river
 * as strips cut across x. joinRiverStrips works on the finished mesh and replaces the river's
 * indices by fewer. It finds the strips again by their material and fixed layout, so addRiverStrip
 * and addStripTriangles must keep the order of vertices and indices it counts on.
 */
#include "world/water/tile_water.h"

#include <algorithm>
#include <array>
#include <vector>

#include "foundation/seed.h"
#include "foundation/shaping.h"
#include "world/layout/channel.h"
#include "world/layout/grid.h"
#include "world/layout/regions.h"
#include "world/layout/river.h"
#include "world/layout/tarn.h"
#include "world/water/falls_water.h"

namespace {

// The river across one x, with what its slope is taken from.
struct RiverCut {
    double x;
    RiverSection section, before, after;  // after: 5 cm downstream

    // Evaluates the course three times, which is why addRiverStrips hands a finished cut on to the
    // next strip instead of making it anew.
    explicit RiverCut(double at)
        : x(at),
          section(riverCourseAt(at)),
          before(riverCourseAt(at - 0.05)),
          after(riverCourseAt(at + 0.05)) {}
};

constexpr int StripVertices = 11;  // from the island or the middle to the bank

// As it is drawn: at the foot of the falls it turns in a bow. In a sharp corner would lie a line of shade.
double drawnHeight(double x, const RiverSection& section, double z) {
    constexpr double radius = 6, start = FallsFoot - 0.45;
    const double height = riverSurfaceHeight(section, z), past = x - start;
    if (past <= 0 || past >= radius) return height;
    // A quarter circle that leaves the fall upright and ends level with the pool: 6 m above the
    // pool at past = 0, about 0.8 m at past = 3, 0 at past = 6. The larger height wins, so the bow
    // only ever lifts the surface.
    return std::max(height, RiverPoolLevel + radius - std::sqrt(past * (2 * radius - past)));
}

// Appends exactly StripVertices vertices, from the inside outwards. The strips address them by
// that count and order.
void addRiverColumn(MeshBuilder& mesh, Vec3 origin, const RiverCut& cut, int side) {
    const RiverSection& section = cut.section;
    const double x = cut.x, margin = riverWaterMargin(x);
    // Without an island, or with one narrower than the margin, the column starts on the centre
    // line, where the columns of both sides meet.
    const double inner = std::max(riverIslandHalfWidth(section, side) - margin, 0.0);
    const double outer = riverBankHalfWidth(section, side) + margin;
    const double overFalls = ramp(x, 1068, 8) * ramp(x, 1126, -16);
    // The two levels lie 0.1 m apart, so times 10 makes metres of fall a metre: 0.03 m between
    // them is a slope of 0.3.
    const double steepness = ramp(std::abs(cut.after.level - cut.before.level) * 10, 0.12, 0.49);
    for (int k = 0; k < StripVertices; ++k) {
        const double across = k / 10.0;
        // Rounded as it will be drawn, so that the height is that of the drawn place.
        const double z = static_cast<float>(section.centreZ + side * (inner + across * (outer - inner)));
        // The neighbouring cuts are measured at the same z, with the bow included, so the normal
        // follows the drawn surface and not the bare river level.
        const double slope =
            -(drawnHeight(x + 0.05, cut.after, z) - drawnHeight(x - 0.05, cut.before, z)) / 0.1;
        const double shore = ramp(riverEdgeDistance(section, z), -7, 8);
        addVertex(mesh, Vec3{x, drawnHeight(x, section, z), z} - origin,
                  normalize3({slope, 1, -section.crossSlope}),
                  {packWater(across, shore, overFalls, steepness), RiverWater});
    }
}

// Between two columns, by their first vertices.
void addStripTriangles(MeshBuilder& mesh, std::uint32_t from, std::uint32_t to) {
    // Two triangles for each of the 10 gaps, 60 indices a strip; joinRiverStrips steps through the
    // mesh by this number.
    for (std::uint32_t j = 0; j < StripVertices - 1; ++j) {
        addTriangleIndices(mesh, from + j, from + j + 1, to + j);
        addTriangleIndices(mesh, from + j + 1, to + j + 1, to + j);
    }
}

// Both columns belong to this strip alone, and the second follows directly on the first. The base
// has to be read before they are appended.
void addRiverStrip(MeshBuilder& mesh, Vec3 origin, const RiverCut& from, const RiverCut& to, int side) {
    const auto base = static_cast<std::uint32_t>(mesh.vertices.size());
    addRiverColumn(mesh, origin, from, side);
    addRiverColumn(mesh, origin, to, side);
    addStripTriangles(mesh, base, base + StripVertices);
}

// A step of one lattice pitch along x or along z counts the same, so all vertices with equal
// column + row share one frame.
ChannelFrame channelFrameOfLattice(Vec3 origin, int station) {
    return channelStationFrameAt(channelCoordinate(origin.x, origin.z) + LatticePitch * station);
}

std::uint32_t addChannelVertex(MeshBuilder& mesh, Vec3 origin, const ChannelFrame& frame, int column,
                               int row) {
    const double z = origin.z + LatticePitch * row;
    const double fromMain = std::abs(z - frame.centreZ) - frame.halfWidth;
    const double fromArm = std::abs(z - frame.armCentreZ) - frame.armHalfWidth;
    // Share of the side arm in the heading: it turns from main water to arm as the arm's edge
    // comes nearer than the main one, with equal distances in the middle of the change. The second
    // factor fades out an arm that is hardly there.
    const double inArm = ramp(fromArm - fromMain, 7, -14) * ramp(frame.armHalfWidth, 0.5, 8.5);
    const double heading = frame.mainHeading + inArm * (frame.armHeading - frame.mainHeading);
    const double shore = ramp(channelCrossSectionDistance(frame, z) * frame.lateralScale, -5, 5.26);
    const double across = std::clamp((z - frame.midZ) / 320 + 0.5, 0.0, 1.0);
    // Green and blue are passed as 0 to leave the low 16 bits free for the place across the
    // channel, finer than a byte could hold it. At midZ across is 0.5 and is stored as 32768; 160
    // m to either side it reaches 0 or 65535.
    const std::uint32_t colour =
        packWater(heading, shore, 0, 0) | static_cast<std::uint32_t>(across * 65535 + 0.5);
    return addVertex(mesh, {LatticePitch * column, frame.level, LatticePitch * row}, frame.normal,
                     {colour, ChannelWater});
}

// A coarse box that spares other tiles the walk along the course. Building and joining share it,
// so they agree on which tiles can hold river.
bool besideRiver(Vec3 origin) {
    return origin.x + TileSize > RiverSource && origin.x < RiverMouth && origin.z <= -900 &&
           origin.z + TileSize >= -1950;
}

// The whole width of the river goes into the tile that holds its centre line.
void addRiverStrips(MeshBuilder& mesh, Vec3 origin) {
    const double end = std::min(origin.x + TileSize, RiverMouth);
    RiverCut from(std::max(origin.x, RiverSource));
    while (from.x < end) {
        // Short steps around the falls, where the surface bends sharply. The step is chosen at the
        // upstream cut, and the last strip is cut short at the tile's end.
        const double step = 1068 <= from.x && from.x < 1132 ? 0.5 : 2;
        const RiverCut to(std::min(from.x + step, end));
        // The middle of each strip decides, so of the tiles side by side in z only one takes it.
        // Rounding goes down for negative z too: with 256 m tiles, -1300 belongs to the tile at
        // -1536.
        const double middle = riverCourseAt((from.x + to.x) / 2).centreZ;
        if (std::floor(middle / TileSize) * TileSize == origin.z) {
            for (const int side : {-1, 1}) addRiverStrip(mesh, origin, from, to, side);
        }
        from = to;
    }
}

void addTarnWaterPatch(MeshBuilder& mesh, Vec3 origin) {
    // 24 cells of 10.67 m span the 256 m of a tile, so the outer corners fall on its edges.
    constexpr int cells = 24;
    constexpr double pitch = 10.666666666666666;
    const Vec3 middle = origin + TileMiddle;
    if (std::abs(middle.x) < HomeHalfSize && std::abs(middle.z) < HomeHalfSize) return;
    // One region, that of the tile's middle, serves for the whole patch.
    const RegionRecord region = regionRecordAt(middle.x, middle.z);
    if (region.kind != Meadow) return;
    const TarnSite tarn = seededRegionFeature(region);
    if (horizontalLength(middle - tarn.position) > 611) return;

    struct Corner {
        double basin;
        std::uint32_t vertex;
        bool exists;
    };
    std::array<std::array<Corner, cells + 1>, cells + 1> corners;  // by column, then row
    for (int i = 0; i <= cells; ++i) {
        for (int j = 0; j <= cells; ++j) {
            const Vec3 local{pitch * i, tarn.position.y, pitch * j};
            Corner& corner = corners[i][j];
            corner = {tarnBasinField(tarn, region, origin + local), 0, false};
            // Corners this far outside the bowl get no vertex, and no cell that touches one is
            // drawn.
            if (corner.basin >= 67) continue;
            corner.exists = true;
            corner.vertex = addVertex(mesh, local, WorldUp,
                                      {packWater(0, ramp(corner.basin, -14, 15), 0, 0), RiverWater});
        }
    }
    for (int i = 0; i < cells; ++i) {
        for (int j = 0; j < cells; ++j) {
            const Corner &a = corners[i][j], &b = corners[i][j + 1], &c = corners[i + 1][j],
                         &d = corners[i + 1][j + 1];
            if (!a.exists || !b.exists || !c.exists || !d.exists) continue;
            // One corner near the water is enough, so the patch reaches past the shore under the
            // ground. Basins of 12, 30, 41 and 60 are drawn; 18, 30, 41 and 60 are not.
            if (std::min({a.basin, b.basin, c.basin, d.basin}) > 17) continue;
            addTriangleIndices(mesh, a.vertex, b.vertex, c.vertex);
            addTriangleIndices(mesh, c.vertex, b.vertex, d.vertex);
        }
    }
}

// On the terrain's lattice: the water is level along the diagonals on which the ground's cells are split, and
// so meets the carved bed exactly.
void addChannelWaterSurface(MeshBuilder& mesh, Vec3 origin) {
    constexpr int cells = 96, side = cells + 1;
    constexpr std::uint32_t none = ~0u;
    std::vector<ChannelFrame> frames;  // by column + row
    // Column + row runs from 0 to 192, so 193 frames serve all 97 x 97 corners.
    for (int i = 0; i <= 2 * cells; ++i) frames.push_back(channelFrameOfLattice(origin, i));

    std::vector<std::uint32_t> vertices(side * side, none);
    const auto corner = [&](int column, int row) {
        std::uint32_t& vertex = vertices[static_cast<std::size_t>(row * side + column)];
        // Made on first use: neighbouring cells share the vertex, and corners of skipped cells add
        // none.
        if (vertex == none) vertex = addChannelVertex(mesh, origin, frames[column + row], column, row);
        return vertex;
    };
    for (int row = 0; row < cells; ++row) {
        for (int column = 0; column < cells; ++column) {
            const double middleZ = origin.z + (row + 0.5) * LatticePitch;
            // The cell's middle lies on the diagonal column + row + 1, as (column + 0.5) + (row +
            // 0.5) shows, so that frame fits it exactly.
            if (channelCrossSectionDistance(frames[column + row + 1], middleZ) > 10) continue;
            const std::uint32_t a = corner(column, row), b = corner(column, row + 1);
            const std::uint32_t c = corner(column + 1, row), d = corner(column + 1, row + 1);
            addTriangleIndices(mesh, a, b, c);
            addTriangleIndices(mesh, c, b, d);
        }
    }
}

}  // namespace

void buildTileWaterMesh(MeshBuilder& mesh, Vec3 origin) {
    addTarnWaterPatch(mesh, origin);
    if (isAuthoredWorld()) {
        const auto [x, z, level] = tileKeyAt(origin);
        if (tileOnDescendingChannel(x, z)) addChannelWaterSurface(mesh, origin);
        if ((x == -14 && -4 <= z && z <= 0) || (x == -13 && -6 <= z && z <= -2))
            addFallStreamWater(mesh, origin);
    }
    if (!besideRiver(origin)) return;
    addRiverStrips(mesh, origin);

    // Half-open bounds give the falls to a single tile, which takes the strands and foam of both
    // sides whole.
    if (origin.x <= FallsFoot && FallsFoot < origin.x + TileSize && origin.z <= FallsZ &&
        FallsZ < origin.z + TileSize) {
        for (const int side : {-1, 1}) addRiverFallStrands(mesh, origin, side);
        for (const int side : {-1, 1}) addFallsFoamPatches(mesh, origin, side);
    }
}

void joinRiverStrips(MeshBuilder& mesh, Vec3 origin) {
    if (!besideRiver(origin)) return;
    // The layout addRiverStrips leaves: 60 indices a strip, 22 vertices a side, side -1 before
    // side +1. The run of river indices must be a whole number of such pairs.
    constexpr std::size_t joined = 4, stripIndices = 6 * (StripVertices - 1);
    constexpr std::uint32_t sideVertices = 2 * StripVertices;
    const auto isRiver = [&](std::uint32_t index) { return mesh.vertices[index].material == RiverWater; };
    const auto first = std::find_if(mesh.indices.begin(), mesh.indices.end(), isRiver);
    const auto end = std::find_if_not(first, mesh.indices.end(), isRiver);

    std::vector<std::uint32_t> pairs;  // the strips of both banks stand together
    // The first index of a pair is also its lowest vertex, from which the other three columns are
    // counted.
    for (auto strip = first; strip != end; strip += 2 * stripIndices) pairs.push_back(*strip);
    MeshBuilder river;
    for (std::size_t i = 0, last; i < pairs.size(); i = last + 1) {
        last = i;
        // Strips join only where one ends at the very x at which the next begins; the exact
        // comparison holds because both columns come from the same cut. A gap, where the course
        // left the tile, starts a new group. Ten unbroken pairs become groups of 4, 4 and 2.
        while (last + 1 < pairs.size() && last + 1 < i + joined &&
               mesh.vertices[pairs[last] + StripVertices].x == mesh.vertices[pairs[last + 1]].x)
            ++last;
        for (const std::uint32_t side : {0u, sideVertices})
            addStripTriangles(river, pairs[i] + side, pairs[last] + side + StripVertices);
    }
    // The new run is never longer than the old one, so it is written over its start and the rest
    // is cut out. Vertices between the joined columns stay in the mesh unused, and other indices
    // remain valid.
    const auto rest = std::copy(river.indices.begin(), river.indices.end(), first);
    mesh.indices.erase(rest, end);
}
