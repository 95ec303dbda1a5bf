// The plants that grow by the hundred: shrubs, stems, tufts, flowers and the pads on the fountain's water.
// The same seed grows the same plant; points are in the mesh.
#pragma once

#include <cstdint>

#include "foundation/mesh.h"
#include "foundation/vector.h"

// The ground has patches of a few metres whose tufts differ: 0..1.
double tuftPatch(Vec3 point);

void addShrubCluster(MeshBuilder& mesh, Vec3 point, double size, std::uint64_t seed);
void addStemCluster(MeshBuilder& mesh, Vec3 point, double size, std::uint64_t seed, bool warm);
// Greener from a tone of 0.497 on. The first blade has a style of its own: 4 plain, 5 blossom, 6 frond tip.
void addPlantTuft(MeshBuilder& mesh, Vec3 point, double size, std::uint64_t seed, double tone, int firstStyle,
                  int count);
void addFlowerCluster(MeshBuilder& mesh, Vec3 point, std::uint64_t seed, double size, bool red);
// A lily pad of radius `size` with a notch at `yaw`; all blossoms of a world are alike.
void addLeafPad(MeshBuilder& mesh, Vec3 centre, double size, double yaw, bool blossom, bool pale);
