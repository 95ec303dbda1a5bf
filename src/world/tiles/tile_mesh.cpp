/*
 * Turns a tile request into a mesh in one of three ways: the coarse builder for levels other than
 * 1, a copy of a rock form's own lattice, or an open tile computed from the terrain. An open tile
 * adds its whole grid of vertices, then the triangles, then water and details. Its heights come
 * from a HeightGrid at the tile's own step and from a LatticeGround that works out single lattice
 * vertices on demand. Border normals span the same lattice distance at every detail, so the
 * shading of neighbouring open tiles agrees.
 */
#include "world/tiles/tile_mesh.h"

#include <algorithm>
#include <limits>

#include "foundation/shaping.h"
#include "world/layout/grid.h"
#include "world/rock/rock_body.h"
#include "world/terrain/height_field.h"
#include "world/tiles/tile_build.h"
#include "world/vegetation/tile_detail.h"
#include "world/water/tile_water.h"

namespace {

constexpr int FullSegments = 96;
constexpr int SharedSegments = 48;  // every border vertex down to this detail lies on all coarser borders

// The rock form whose lattice is the ground of this tile, or none.
const FoldBody* rockFormOfTile(const TileKey& key) {
    // The first form whose box holds the tile's centre wins, and body() is called for that form
    // alone.
    for (const auto& [form, body] : rockForms())
        if (insideBox(form, key.centre())) return &body();
    return nullptr;
}

// Two triangles for the grid cell whose first vertex is `topLeft`; `side` vertices make a row.
void addGroundCell(MeshBuilder& mesh, std::uint32_t topLeft, std::uint32_t side) {
    const std::uint32_t bottomLeft = topLeft + side;
    addTriangleIndices(mesh, topLeft, bottomLeft, topLeft + 1);
    addTriangleIndices(mesh, topLeft + 1, bottomLeft, bottomLeft + 1);
}

MeshBuilder copyRockForm(const FoldBody& body, Vec3 origin) {
    const RockForm& form = *body.form;
    // The tile must start a whole number of tiles from the form's corner: two tiles in gives
    // lattice row 192. Rows 0 and 96 are both copied, so neighbouring tiles repeat the border
    // between them.
    const auto firstRow = static_cast<int>((origin.z - form.z0) / TileSize) * FullSegments;
    const auto firstColumn = static_cast<int>((origin.x - form.x0) / TileSize) * FullSegments;
    constexpr auto byte = [](float weight) { return static_cast<std::uint32_t>(weight * 255); };

    MeshBuilder mesh;
    mesh.vertices.reserve(9921);
    mesh.indices.reserve(57096);
    for (int row = 0; row <= FullSegments; ++row) {
        for (int column = 0; column <= FullSegments; ++column) {
            const LatticeVertex& vertex = body.vertices[static_cast<std::size_t>(
                (firstRow + row) * form.columns + firstColumn + column)];
            std::uint32_t colour = terrainSurfaceChannels(vertex.position.x, vertex.position.z);
            // Green already holds the nearness of water, and runoff can only raise it. The cavity
            // takes the top byte, while red and blue pass unchanged. A weight of 1 gives 255; a
            // greater runoff would spill into the next channel.
            const std::uint32_t green = std::max(colour >> 8 & 0xFF, byte(vertex.runoffWeight));
            colour = byte(vertex.cavity) << 24 | (colour & 0xFF00FF) | green << 8;
            addVertex(mesh, vertex.position - origin, vertex.normal, {colour, TileGround});
        }
    }
    for (std::uint32_t row = 0; row < FullSegments; ++row) {
        for (std::uint32_t column = 0; column < FullSegments; ++column) {
            addGroundCell(mesh, row * (FullSegments + 1) + column, FullSegments + 1);
        }
    }
    if (&form == &ScarpForm) buildTileWaterMesh(mesh, origin);
    addTileDetailGroups(mesh, origin, FullSegments);
    return mesh;
}

// A tile of open ground.
class OpenTile {
  public:
    // Members are built in the order of their declaration, so step_ must stay ahead of heights_,
    // which uses it. segments has to divide 96: 12 gives a step of 8 lattice cells.
    OpenTile(const TileKey& key, int segments)
        : origin_(key.origin()),
          segments_(segments),
          step_(FullSegments / segments),
          pitch_(TileSize / segments),
          heights_(key.x * FullSegments, key.z * FullSegments, step_, segments),
          ground_(key) {}

    MeshBuilder build();

  private:
    struct Step {
        int columns, rows;
    };

    void addGridVertex(int row, int column);
    std::uint32_t addSharedVertex(int column, int row, double height);
    std::uint32_t addSharedVertex(int column, int row);
    double cavityAt(int row, int column, Vec3 normal) const;
    void addBorderCell(int row, int column);
    void emitTileEdgeStrip(std::uint32_t centre, std::uint32_t from, std::uint32_t to, int column, int row,
                           Step step, bool onBorder);

    Vec3 origin_;
    int segments_, step_;  // lattice cells between vertices
    double pitch_;         // metres
    HeightGrid heights_;
    LatticeGround ground_;
    MeshBuilder mesh_;
};

MeshBuilder OpenTile::build() {
    const auto n = static_cast<std::size_t>(segments_);
    mesh_.vertices.reserve((n + 1) * (n + 1) + 512);
    mesh_.indices.reserve(6 * n * n + 1800);
    // Grid vertices go in before all others, one for each position, because the cells find them as
    // row * side + column.
    for (int row = 0; row <= segments_; ++row) {
        for (int column = 0; column <= segments_; ++column) addGridVertex(row, column);
    }
    for (int row = 0; row < segments_; ++row) {
        for (int column = 0; column < segments_; ++column) {
            const bool border = row == 0 || column == 0 || row == segments_ - 1 || column == segments_ - 1;
            // From 48 segments on, the border already has the vertices that coarser tiles add to
            // theirs, so plain cells do.
            if (segments_ < SharedSegments && border) {
                addBorderCell(row, column);
            } else {
                const auto side = static_cast<std::uint32_t>(segments_ + 1);
                addGroundCell(
                    mesh_, static_cast<std::uint32_t>(row) * side + static_cast<std::uint32_t>(column), side);
            }
        }
    }
    buildTileWaterMesh(mesh_, origin_);
    addTileDetailGroups(mesh_, origin_, segments_);
    // This empties mesh_, so build serves for one call per object.
    return std::move(mesh_);
}

void OpenTile::addGridVertex(int row, int column) {
    const bool inside = 0 < row && row < segments_ && 0 < column && column < segments_;
    // With 48 segments the grid's step is two lattice cells, the same reach that
    // LatticeGround::normalAt uses, so the grid's normals serve on the border too. Any other
    // detail has to ask the lattice.
    if (!inside && segments_ != SharedSegments) {
        addSharedVertex(step_ * column, step_ * row, heights_(row, column));
        return;
    }
    const Vec3 normal = heights_.normalAt(row, column);
    addGroundVertex(mesh_, origin_, heights_.at(row, column), normal,
                    inside ? cavityAt(row, column, normal) : 0);
}

// A vertex that neighbours of other detail have too: its normal comes from the ground, not from the grid.
// Column and row are those of the lattice.
std::uint32_t OpenTile::addSharedVertex(int column, int row, double height) {
    return addGroundVertex(mesh_, origin_, {column * LatticePitch, height, row * LatticePitch},
                           ground_.normalAt(column, row));
}

std::uint32_t OpenTile::addSharedVertex(int column, int row) {
    return addSharedVertex(column, row, ground_(column, row));
}

// How much of the sky higher ground hides, 0 to 1; it fades out towards the border, where the neighbour
// knows nothing of it.
double OpenTile::cavityAt(int row, int column, Vec3 normal) const {
    static constexpr Step directions[] = {{1, 0},  {1, 1},   {0, 1},  {-1, 1},
                                          {-1, 0}, {-1, -1}, {0, -1}, {1, -1}};
    // In metres the reaches stay much the same: 4 and 16 cells at 96 segments, 2 and 8 at 48,
    // which is about 11 and 43 m either way. They must grow, because the loop gives up a direction
    // at the first one that leaves the tile.
    const int reaches[] = {std::max(1, segments_ / 24), std::max(2, segments_ / 6)};
    const Vec3 vertex = heights_.at(row, column);
    double total = 0;
    for (const Step& direction : directions) {
        double most = 0;
        for (const int reach : reaches) {
            const int toRow = row + reach * direction.rows, toColumn = column + reach * direction.columns;
            if (toRow < 0 || toRow > segments_ || toColumn < 0 || toColumn > segments_) break;
            const Vec3 offset = heights_.at(toRow, toColumn) - vertex;
            const double above = dot(offset, normal);
            if (above <= 0) continue;
            const double square = dot(offset, offset);
            // Close to the squared sine of the angle at which the ground stands above the tangent
            // plane, a little less with distance: a point half as high as it is far counts about
            // 0.25. The larger reach speaks for its direction, and eight directions of 0.25 give a
            // cavity near 0.41.
            most = std::max(most, above * above / (0.004 + square * (1 + 0.000038 * square)));
        }
        total += most;
    }
    const int fromBorder = std::min({column, row, segments_ - column, segments_ - row});
    return smoothstep01(fromBorder * pitch_ / 12) * std::clamp(0.204 * total, 0.0, 1.0);
}

// A fan around the cell's middle; its sides on the border have the vertices of a finer neighbour.
void OpenTile::addBorderCell(int row, int column) {
    const auto side = static_cast<std::uint32_t>(segments_ + 1);
    const std::uint32_t f = static_cast<std::uint32_t>(row) * side + static_cast<std::uint32_t>(column);
    const std::uint32_t g = f + side;
    // Only the middle is new here; the corners are grid vertices. The sides run left, bottom,
    // right, top in one turn, so that all triangles face the same way.
    const std::uint32_t centre = addSharedVertex(step_ * column + step_ / 2, step_ * row + step_ / 2);
    const int last = segments_ - 1;
    emitTileEdgeStrip(centre, f, g, column, row, {0, 1}, column == 0);
    emitTileEdgeStrip(centre, g, g + 1, column, row + 1, {1, 0}, row == last);
    emitTileEdgeStrip(centre, g + 1, f + 1, column + 1, row + 1, {0, -1}, column == last);
    emitTileEdgeStrip(centre, f + 1, f, column + 1, row, {-1, 0}, row == 0);
}

void OpenTile::emitTileEdgeStrip(std::uint32_t centre, std::uint32_t from, std::uint32_t to, int column,
                                 int row, Step step, bool onBorder) {
    std::uint32_t previous = from;
    // A border side is cut to the spacing of 48 segments: with 12 there are 4 pieces, and vertices
    // are added at 2, 4 and 6 of the 8 lattice cells between the corners.
    const int pieces = onBorder ? SharedSegments / segments_ : 1;
    for (int piece = 1; piece < pieces; ++piece) {
        const int along = 2 * piece;
        const std::uint32_t next =
            addSharedVertex(step_ * column + step.columns * along, step_ * row + step.rows * along);
        addTriangleIndices(mesh_, centre, previous, next);
        previous = next;
    }
    addTriangleIndices(mesh_, centre, previous, to);
}

}  // namespace

HeightGrid::HeightGrid(std::int64_t i, std::int64_t j, int step, int segments)
    : side_(segments + 3), pitch_(step * LatticePitch) {
    heights_.reserve(static_cast<std::size_t>(side_) * side_);
    // Runs from -1 to segments + 1 row by row, the order in which operator() counts, so normalAt
    // finds neighbours even on the border.
    for (int row = -1; row <= segments + 1; ++row) {
        for (int column = -1; column <= segments + 1; ++column) {
            heights_.push_back(latticeHeight(i + column * step, j + row * step));
        }
    }
}

Vec3 HeightGrid::normalAt(int row, int column) const {
    const HeightGrid& height = *this;
    // Differences across two pitches: where the ground climbs by one pitch per column, the normal
    // leans 45 degrees towards the smaller columns.
    return normalize3({height(row, column - 1) - height(row, column + 1), 2 * pitch_,
                       height(row - 1, column) - height(row + 1, column)});
}

namespace {
// 97 vertices and two more at each end make 101 in a row. Columns and rows from -2 to 98 are
// therefore valid for heights, and from 0 to 96 for normals.
constexpr int GroundMargin = 2, GroundSide = FullSegments + 1 + 2 * GroundMargin;
}

LatticeGround::LatticeGround(const TileKey& square)
    : i_(square.x * FullSegments),
      j_(square.z * FullSegments),
      heights_(GroundSide * GroundSide, std::numeric_limits<double>::quiet_NaN()) {}

double LatticeGround::operator()(int column, int row) {
    double& height =
        heights_[static_cast<std::size_t>((row + GroundMargin) * GroundSide + column + GroundMargin)];
    // Each height is computed at its first use and then kept, so later normals that need it cost
    // only a lookup.
    if (std::isnan(height)) {
        height = terrainHeightWeathered(static_cast<double>(i_ + column) * LatticePitch,
                                        static_cast<double>(j_ + row) * LatticePitch);
    }
    return height;
}

Vec3 LatticeGround::normalAt(int column, int row) {
    LatticeGround& ground = *this;
    return normalize3({ground(column - 2, row) - ground(column + 2, row), 4 * LatticePitch,
                       ground(column, row - 2) - ground(column, row + 2)});
}

std::uint32_t addGroundVertex(MeshBuilder& mesh, Vec3 origin, Vec3 local, Vec3 normal, double cavity) {
    // The colour is looked up at the place in the world, while the vertex stays relative to the
    // tile. cavity must lie within 0 to 1 to fit the top byte.
    const std::uint32_t colour = terrainSurfaceChannels(origin.x + local.x, origin.z + local.z) |
                                 static_cast<std::uint32_t>(cavity * 255) << 24;
    return addVertex(mesh, local, normal, {colour, TileGround});
}

MeshBuilder buildTerrainTileOrdinary(const TileKey& key, int segments) {
    return OpenTile(key, segments).build();
}

TileMeshResult buildTerrainTile(const TileRequest& request) {
    TileMeshResult result{request, {}};
    if (request.key.level != 1) {
        result.mesh = buildTerrainTileCoarse(request.key, request.segments);
    } else if (const FoldBody* body = rockFormOfTile(request.key)) {
        result.mesh = copyRockForm(*body, request.key.origin());
        // A rock form comes at full detail whatever was asked for, so the result has to say what
        // was built.
        result.request.segments = FullSegments;
    } else {
        result.mesh = buildTerrainTileOrdinary(request.key, request.segments);
    }
    return result;
}
