// The four rock forms: lattices on the terrain's pitch whose points may lean, overhang and fold over.
//
// A lattice cell (row, column) holds two triangles, split on the diagonal from (row, column + 1) to
// (row + 1, column). Rows grow with z, columns with x; vertices are stored row by row.
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

#include "foundation/vector.h"
#include "world/rock/form_boxes.h"

struct RockForm : FormBox {
    int columns, rows;
    int latticeI, latticeJ;  // the terrain lattice's indices at column 0, row 0
    double cellSize;         // of the triangle index, metres
    int cellsX, cellsZ;
    int idColumns;  // triangle id = 2 * (row * idColumns + column) + side
};

// clang-format off
//                                            columns rows     i      j  cell      cells  ids
inline constexpr RockForm FoldForm    {FoldBox,     385, 481,  -192,  -288, 8, 128, 160, 385};
inline constexpr RockForm ScarpForm   {ScarpBox,     97, 289,   384,  -672, 4,  64, 192,  96};
inline constexpr RockForm FanTableForm{FanTableBox, 577, 481, -1920,   -96, 8, 192, 160, 577};
inline constexpr RockForm LongFoldForm{LongFoldBox, 385, 481, -1536, -1440, 8, 128, 160, 385};
// clang-format on

// The box in plan; its edges are outside for a point, and inside for the bounds of a and b.
constexpr bool insideBox(const RockForm& form, Vec3 p) {
    return form.x0 < p.x && p.x < form.x1 && form.z0 < p.z && p.z < form.z1;
}
constexpr bool touchesBox(const RockForm& form, Vec3 a, Vec3 b) {
    return std::max(a.x, b.x) >= form.x0 && std::min(a.x, b.x) <= form.x1 && std::max(a.z, b.z) >= form.z0 &&
           std::min(a.z, b.z) <= form.z1;
}

// Rectangles in which a rock form replaces the ground; their edges are outside.
bool insideFoldFootprint(Vec3 point);
bool insideSeedFoldFootprint(Vec3 point);  // the two of the default world
bool segmentTouchesFoldFootprint(Vec3 a, Vec3 b);

struct LatticeVertex {
    Vec3 position, normal;   // the normal points to the open side of the rock
    float cavity = 0;        // 0..1: how deep between higher rock
    float runoffWeight = 0;  // 0..1: where water runs; on the scarp, where its face was pushed
};

// Where the rain on a form goes, in square metres of catchment.
struct RunoffBudget {
    double precipitation_m2 = 0, shelter_m2 = 0;  // received, kept off by overhangs
    double out_m2 = 0, lost_m2 = 0;               // at the ends of the flow, on the way
    double catchment_m2 = 0;                      // largest of a single vertex
    double longest_m = 0;                         // flow path along the surface
    std::uint32_t cuts = 0, links = 0;            // vertices in deep channels, downhill transfers
};

struct FoldBody {
    const RockForm* form = nullptr;
    std::uint64_t seedStamp = 0;
    std::vector<LatticeVertex> vertices;
    RunoffBudget runoff;                    // stays zero on the scarp
    std::vector<std::uint32_t> cellStarts;  // cell k lists triangleIds[cellStarts[k]] up to cellStarts[k + 1]
    std::vector<std::uint32_t> triangleIds;
};

// Built by the first call, then only read, from any thread. They throw when WorldSeed has changed since;
// the Long Fold and the Fan Table stand in the default world only and throw in any other.
const FoldBody& getFold();
const FoldBody& getScarp();
const FoldBody& getFanTable();
const FoldBody& getLongFold();

// The forms that stand in this world.
struct StandingForm {
    const RockForm& form;
    const FoldBody& (*body)();
};
std::span<const StandingForm> rockForms();

// Builds all forms of this world at once, each on a thread of its own.
void buildRockForms();

struct LatticeTriangle {
    Vec3 a, b, c;  // (b - a) x (c - a) points to the open side
};

constexpr std::uint32_t latticeTriangleId(const RockForm& form, int row, int column, int side) {
    return static_cast<std::uint32_t>(2 * (row * form.idColumns + column) + side);
}

inline LatticeTriangle latticeTriangle(const FoldBody& body, std::uint32_t id) {
    const RockForm& form = *body.form;
    const auto stride = static_cast<std::size_t>(form.columns);
    std::size_t v = id / 2;
    if (form.idColumns != form.columns) v += v / static_cast<std::size_t>(form.idColumns);
    const auto at = [&](std::size_t i) { return body.vertices[i].position; };
    if (id % 2 == 0) return {at(v), at(v + stride), at(v + 1)};
    return {at(v + 1), at(v + stride), at(v + stride + 1)};
}
