// The terrain tiles over the Fold carry its lattice, and join the ground around them at every level of
// detail.
#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <ostream>

#include "foundation/parallel.h"
#include "foundation/run_log.h"
#include "verify/rock_checks.h"
#include "world/layout/grid.h"
#include "world/tiles/tile_mesh.h"

namespace {

// Builds every tile of the Fold at full detail and compares it first with the lattice in the
// FoldBody, vertex by vertex, then with the tiles beside it, side by side. A side facing open
// ground is tried against its neighbour at five levels of detail, a side between two Fold tiles
// once at full detail. Each step returns a Findings, merged from side to tile to the whole, so
// that one failure marks everything unsound. The tiles are examined in parallel and merged
// afterwards.
constexpr int Full = 96, Side = Full + 1;  // cells and vertices along a tile on the full lattice
constexpr int FirstX = -2, LastX = 1, FirstZ = -3, LastZ = 1;

bool isFoldTile(int x, int z) { return FirstX <= x && x <= LastX && FirstZ <= z && z <= LastZ; }

struct Findings {
    bool sound = true;
    int edgePairs = 0;
    double positionError = 0, normalError = 0;

    // Errors keep the larger value and counts add up, so the order of merging does not change the
    // result.
    void add(const Findings& other) {
        sound &= other.sound;
        edgePairs += other.edgePairs;
        positionError = std::max(positionError, other.positionError);
        normalError = std::max(normalError, other.normalError);
    }
};

MeshBuilder buildTile(int x, int z, int segments) {
    return buildTerrainTile({.key = {x, z, 1}, .segments = segments}).mesh;
}

Vec3 worldPosition(const MeshVertex& vertex, int tileX, int tileZ) {
    return {vertex.x + TileSize * tileX, vertex.y, vertex.z + TileSize * tileZ};
}

// The tile's own mesh against the lattice of the Fold.
Findings compareWithLattice(const MeshBuilder& mesh, const FoldBody& fold, int tileX, int tileZ) {
    Findings found;
    // The sizes come first because the loops index both arrays directly. Vertices and triangles
    // beyond the 97 by 97 grid are allowed and not compared.
    if (mesh.vertices.size() < Side * Side || mesh.indices.size() < 6 * Full * Full) return {.sound = false};
    for (int row = 0; row < Side; ++row) {
        for (int column = 0; column < Side; ++column) {
            const std::uint32_t v = row * Side + column;
            const MeshVertex& vertex = mesh.vertices[v];
            // Neighbouring tiles share a row or column of the lattice, hence strides of 96 and not
            // 97. Tile (-1, -2) at row 5, column 7 reads lattice row 101, column 103. The Fold
            // must hold at least 385 columns and 481 rows.
            const LatticeVertex& expected =
                fold.vertices[(Full * (tileZ - FirstZ) + row) * fold.form->columns + Full * (tileX - FirstX) +
                              column];
            const Vec3 offset = worldPosition(vertex, tileX, tileZ) - expected.position;
            const Vec3 turn = Vec3{vertex.nx, vertex.ny, vertex.nz} - expected.normal;
            found.positionError = std::max(found.positionError, vectorLength(offset));
            found.normalError = std::max(found.normalError, vectorLength(turn));
            found.sound &= vertex.material == TileGround;
            // The last row and column begin no cell. In the others the diagonal must run the same
            // way: row 1, column 2 has v = 99 and needs 99, 196, 100 and 100, 196, 197 from index
            // 588 on.
            if (row == Full || column == Full) continue;
            const std::uint32_t cell[] = {v, v + Side, v + 1, v + 1, v + Side, v + Side + 1};
            found.sound &= std::equal(cell, cell + 6, &mesh.indices[6 * (Full * row + column)]);
        }
    }
    return found;
}

// A side of a tile, seen from its middle; the neighbour shares it with its opposite side.
struct TileSide {
    int stepX, stepZ;

    // The tile's own vertex k along this side.
    int vertex(int k) const {
        // For k = 3 the side towards +x gives 3 * 97 + 96 = 387, the side towards +z gives 96 * 97
        // + 3 = 9315.
        if (stepX != 0) return k * Side + (stepX > 0 ? Full : 0);
        return (stepZ > 0 ? Full : 0) * Side + k;
    }
};

using EdgeVertices = std::map<int, Vec3>;  // by their step on the full lattice

// Open ground ends on the tile's sides; rock is displaced there too and is found by its place in the mesh.
EdgeVertices groundEdge(const MeshBuilder& mesh, TileSide side, int tileX, int tileZ) {
    EdgeVertices edge;
    for (const MeshVertex& vertex : mesh.vertices) {
        const double off = side.stepX != 0 ? vertex.x : vertex.z,
                     along = side.stepX != 0 ? vertex.z : vertex.x;
        // The comparison is exact: a ground vertex even slightly off the side is left out, and the
        // count in compareSide then falls short.
        if (vertex.material != TileGround || off != (side.stepX + side.stepZ > 0 ? TileSize : 0)) continue;
        edge[static_cast<int>(std::round(along / LatticePitch))] = worldPosition(vertex, tileX, tileZ);
    }
    return edge;
}
EdgeVertices rockEdge(const MeshBuilder& mesh, TileSide side, int tileX, int tileZ) {
    EdgeVertices edge;
    for (int k = 0; k < Side; ++k) edge[k] = worldPosition(mesh.vertices[side.vertex(k)], tileX, tileZ);
    return edge;
}

// Every vertex of the Fold's tile lies on the neighbour's edge, also between its vertices.
Findings compareSide(const MeshBuilder& mesh, int tileX, int tileZ, TileSide side, int segments) {
    const int otherX = tileX + side.stepX, otherZ = tileZ + side.stepZ;
    const MeshBuilder other = buildTile(otherX, otherZ, segments);
    const TileSide opposite{-side.stepX, -side.stepZ};
    const EdgeVertices own = rockEdge(mesh, side, tileX, tileZ);
    const EdgeVertices expected = isFoldTile(otherX, otherZ) ? rockEdge(other, opposite, otherX, otherZ)
                                                             : groundEdge(other, opposite, otherX, otherZ);
    Findings found;
    // Below full detail the neighbour's edge must have 49 vertices whatever its segments, one at
    // every second lattice step.
    found.sound = expected.size() == (segments == Full ? 97 : 49);
    for (const auto& [k, point] : own) {
        const bool between = k % 2 != 0 && segments < Full;
        // An even k meets a vertex directly, so before and after are the same. An odd k beside a
        // coarser tile is held to the midpoint: k = 5 to that of 4 and 6. As k ends at 96, an odd
        // one has a step on both sides.
        const auto before = expected.find(between ? k - 1 : k), after = expected.find(between ? k + 1 : k);
        if (before == expected.end() || after == expected.end()) return {.sound = false};
        const double error = vectorLength(point - 0.5 * (before->second + after->second));
        found.positionError = std::max(found.positionError, error);
        ++found.edgePairs;
    }
    return found;
}

Findings examineTile(const FoldBody& fold, int tileX, int tileZ) {
    const MeshBuilder mesh = buildTile(tileX, tileZ, Full);
    Findings found = compareWithLattice(mesh, fold, tileX, tileZ);
    // rockEdge indexes the grid without a check of its own, so a short mesh must stop here; it is
    // already marked unsound.
    if (mesh.vertices.size() < Side * Side) return found;
    for (const TileSide side : {TileSide{-1, 0}, TileSide{1, 0}, TileSide{0, -1}, TileSide{0, 1}}) {
        if (!isFoldTile(tileX + side.stepX, tileZ + side.stepZ)) {
            for (const int segments : {6, 12, 24, 48, Full})
                found.add(compareSide(mesh, tileX, tileZ, side, segments));
        } else if (side.stepX + side.stepZ > 0) {
            // Only the tile on the lower side compares a shared side, so that each is built and
            // counted once.
            found.add(compareSide(mesh, tileX, tileZ, side, Full));
        }
    }
    return found;
}

}  // namespace

void verifyFoldTiles(VerifyContext& context, const FoldBody& fold) {
    constexpr int columns = LastX - FirstX + 1, rows = LastZ - FirstZ + 1;
    std::array<Findings, columns * rows> tiles;
    // Each index writes its own slot, so the threads need no lock. Index 6 is tile (0, -2).
    inParallel(columns * rows, [&](int first, int last) {
        for (int i = first; i < last; ++i)
            tiles[i] = examineTile(fold, FirstX + i % columns, FirstZ + i / columns);
    });
    Findings all;
    for (const Findings& tile : tiles) all.add(tile);
    runLog() << "fold edge sample pairs=" << all.edgePairs << " max position error=" << all.positionError
             << " max normal error=" << all.normalError << std::endl;
    reportCheck(context, all.sound && all.positionError < 2.6e-4 && all.normalError < 1e-5,
                "curved terrain shared mesh and all LOD edges");
}
