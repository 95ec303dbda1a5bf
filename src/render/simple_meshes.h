// Meshes for simple pictures. Where a processor draws, every triangle costs: the farther a part lies, the
// fewer it shows.
#pragma once

#include <vector>

#include "foundation/mesh.h"
#include "foundation/sized_run.h"

// Sorts the triangles between two positions in `indices`; the largest come first.
std::vector<SizedRun> sortBySize(MeshBuilder& mesh, std::size_t first, std::size_t end);
// The first indices, up to the last run with triangles of that size.
std::uint32_t countLarger(const std::vector<SizedRun>& runs, double size);

// Of a tile. Trunks and stones are closed: only the outer sides of their faces need be drawn. Thin leaves get
// a second face, back to back.
void turnOutwards(MeshBuilder& mesh);

// Of a tile or a site. Leaves lose their bend, and get runs for the distance with fewer and larger ones;
// what is neither ground, water nor leaf is sorted by size.
std::vector<SizedRun> simplify(MeshBuilder& mesh, int segments);
// Of a leaf run, from the second bit of its group on: 0 has all leaves, 2 the fewest.
inline int thinness(const DetailRange& range) { return range.group >> 1; }
int thinnessAt(double nearest, double pixel);  // metres from the eye, and what a pixel covers there
