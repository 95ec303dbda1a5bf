// Ornaments that the builders of several places lay and set.
#pragma once

#include <cstdint>

#include "foundation/mesh.h"

// A flat star of kite-shaped petals, `scale` from its centre to the tips. Each petal shades from `inner`
// to `outer`.
void addPetalRosette(MeshBuilder& mesh, Vec3 centre, double scale, int count, std::uint32_t outer,
                     std::uint32_t inner);

// In the colour of a mooring site:
void addSiteLantern(MeshBuilder& mesh, Vec3 foot, double height, int site, bool near);
void addFloorMedallion(MeshBuilder& mesh, Vec3 centre, int site, bool near);
