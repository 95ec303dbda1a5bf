// The Rain House, part by part. Metres from the site.
#pragma once

#include "foundation/mesh.h"

void addCounterCushions(MeshBuilder& mesh);
void placeSiteItems(MeshBuilder& mesh);  // lily pads on the basins
