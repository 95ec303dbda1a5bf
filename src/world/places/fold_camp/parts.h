// Fold Camp, part by part. Metres from the site.
#pragma once

#include "foundation/mesh.h"

void buildFoldCampJetty(MeshBuilder& mesh, bool near);
void addTableSetting(MeshBuilder& mesh, Rect table);
