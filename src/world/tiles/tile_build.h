// Shared by the builders of terrain tiles; everybody else calls buildTerrainTile.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/mesh.h"
#include "world/layout/grid.h"

// The heights under a tile's grid of vertices, and those one step beyond each side for the normals.
class HeightGrid {
  public:
    // `step` lattice cells lie between neighbours; the tile's first vertex is lattice vertex (i, j).
    HeightGrid(std::int64_t i, std::int64_t j, int step, int segments);

    double operator()(int row, int column) const {
        return heights_[static_cast<std::size_t>((row + 1) * side_ + column + 1)];
    }
    Vec3 at(int row, int column) const { return {column * pitch_, (*this)(row, column), row * pitch_}; }
    Vec3 normalAt(int row, int column) const;

  private:
    int side_;
    double pitch_;  // metres
    std::vector<double> heights_;
};

// The ground at the lattice vertices of one 256 m square and two cells around it. Each is worked out once:
// vertices on borders and in the middle of fans share most of the neighbours that their normals come from.
class LatticeGround {
  public:
    explicit LatticeGround(const TileKey& square);  // of level 0 or 1

    double operator()(int column, int row);  // lattice cells from the square's first vertex
    Vec3 normalAt(int column, int row);

  private:
    std::int64_t i_, j_;
    std::vector<double> heights_;  // not a number where nobody has asked yet
};

// `local` is relative to the tile's origin.
std::uint32_t addGroundVertex(MeshBuilder& mesh, Vec3 origin, Vec3 local, Vec3 normal, double cavity = 0);

// A level 1 tile as it would be where no rock form stands.
MeshBuilder buildTerrainTileOrdinary(const TileKey& key, int segments);

// Levels 0 (6 segments) and 8 (48 segments).
MeshBuilder buildTerrainTileCoarse(const TileKey& key, int segments);
