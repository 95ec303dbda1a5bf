// Index lists that many tiles share: a tile is drawn with fewer triangles without being built anew.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

// The 16 ways to join a ring tile to its level-1 neighbours, one after the other.
struct JoinIndexSet {
    struct List {
        std::int32_t start = 0, count = 0;
    };
    std::vector<std::uint32_t> indices;
    std::array<List, 16> lists;  // by the neighbours' bits: 1 +x, 2 +z, 4 -x, 8 -z
};
const JoinIndexSet& joinIndexTables();

// A grid vertex that a reduced table leaves out lies at a + wb (b - a) + wc (c - a) of the triangle
// that covers it.
struct PatchInterpolation {
    std::uint16_t vertex, a, b, c;
    float wb, wc;
};

// Every vertex of the tile's border but only every `stride`th inside: neighbours still meet exactly.
struct DistantPatchIndices {
    std::int32_t segments, stride;
    std::vector<std::uint16_t> indices;
    std::vector<PatchInterpolation> interpolations;
};
// Throws "Bad distant winding" or "Bad distant coverage".
DistantPatchIndices buildDistantPatchIndices(int segments, int stride);
