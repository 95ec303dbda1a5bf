// The water of the terrain tiles. Its vertices carry what the water shader reads in place of a colour, and
// materials from 7 to 8.
#pragma once

#include "foundation/mesh.h"

// Appends all water of the 256 m tile at `origin`, relative to it.
void buildTileWaterMesh(MeshBuilder& mesh, Vec3 origin);

// Draws the great river in a tile with a quarter of its triangles, for pictures that are small.
void joinRiverStrips(MeshBuilder& mesh, Vec3 origin);
