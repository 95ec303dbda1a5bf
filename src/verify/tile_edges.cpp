// Neighbouring tiles meet at the same heights, however finely each is drawn.
#include <cmath>
#include <map>
#include <string>

#include "verify/suites.h"
#include "world/layout/grid.h"
#include "world/tiles/tile_build.h"

namespace {

using Border = std::map<long, double>;  // heights by steps of the lattice along it

// Picks the ground vertices whose x, or z, equals the border's position exactly, after the same
// rounding to float as the mesh has. Keys count lattice steps, so that borders of different tiles
// can be compared.
Border borderOf(const MeshBuilder& mesh, bool alongZ, double at) {
    Border border;
    for (const MeshVertex& v : mesh.vertices) {
        if (v.material != TileGround || (alongZ ? v.x : v.z) != static_cast<float>(at)) continue;
        border[std::lround((alongZ ? v.z : v.x) / LatticePitch)] = v.y;
    }
    return border;
}

// A vertex between two of the neighbour's lies on the line that joins them.
bool bordersMeet(const Border& border, const Border& neighbour, int segments) {
    // Only a tile of 96 segments has a vertex on every lattice step; the coarser ones must still
    // bring 49 to the border.
    if (border.size() != (segments == 96 ? 97u : 49u) || neighbour.size() != 49) return false;
    for (const auto& [key, height] : border) {
        const auto before = neighbour.find(key % 2 == 0 ? key : key - 1),
                   after = neighbour.find(key % 2 == 0 ? key : key + 1);
        if (before == neighbour.end() || after == neighbour.end()) return false;
        // Key 5 is held against the mean of 4 and 6, while key 4 finds itself twice. Written as a
        // negation, the test also fails on NaN.
        if (!(std::abs((before->second + after->second) / 2 - height) < 0.00026)) return false;
    }
    return true;
}

// Compares the tile's far x and z borders with the near borders of the next tiles, which are
// always built with 48 segments.
bool tileMeetsNeighbours(const TileKey& tile, int segments) {
    const MeshBuilder mesh = buildTerrainTileOrdinary(tile, segments);
    for (const bool east : {true, false}) {
        const TileKey beside{tile.x + east, tile.z + !east};
        const MeshBuilder neighbour = buildTerrainTileOrdinary(beside, 48);
        if (!bordersMeet(borderOf(mesh, east, TileSize), borderOf(neighbour, east, 0), segments))
            return false;
    }
    return true;
}

}  // namespace

void verifyTileEdges(VerifyContext& context) {
    for (const int segments : {6, 12, 24, 48, 96}) {
        bool meet = true;
        // The tiles include negative ones: the x neighbour of {-1, -2} lies across the origin.
        for (const TileKey tile : {TileKey{-1, -2}, {4, -5}, {4, -6}, {0, 0}})
            meet = meet && tileMeetsNeighbours(tile, segments);
        reportCheck(context, meet, "x/z terrain edges n=" + std::to_string(segments));
    }
}
