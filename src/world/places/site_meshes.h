// The built places as meshes: the ghat of Reed Bend and the three mooring sites, far and near.
//
// Site meshes stand in the frame of SiteAnchorTable and keep their indices in the order of the sections:
// ground, water, blended water, solid things, leaves with those of near plants last.
#pragma once

#include "foundation/mesh.h"

void buildReedBendMesh(MeshBuilder& mesh, bool near);

// The two parts of a site's bell that swing; filled at the near detail only.
struct BellMeshes {
    MeshBuilder clapper, rope;
};
void buildSiteBellFrame(MeshBuilder& mesh, int site, bool near, BellMeshes* bells);

// Rain House
void addMapTable(MeshBuilder& mesh);
void buildRaisedWalkMesh(MeshBuilder& mesh, bool near);
void buildMooringBerthFloor(MeshBuilder& mesh, bool near);
void buildRainHouseHallFrame(MeshBuilder& mesh, bool near);
void addRainHouseHallFurnishings(MeshBuilder& mesh, bool near);
void buildMooringRails(MeshBuilder& mesh, bool near);
void plantRainHouseGarden(MeshBuilder& mesh, bool near);

// Wind Steps and Fold Camp
void buildWindStepsSite(MeshBuilder& mesh, bool near);
void buildFoldCampSite(MeshBuilder& mesh, bool near);
void placeSitePlants(MeshBuilder& mesh, int site, bool near);
