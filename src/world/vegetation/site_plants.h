// What grows in the gardens of the mooring sites, as part of the sites' own meshes.
#pragma once

#include <cstdint>

#include "foundation/mesh.h"
#include "world/layout/site_beds.h"

struct SitePlanting {  // of Wind Steps or Fold Camp
    MeshBuilder& mesh;
    int site;
    bool near;      // with a ring of companions around each tree and boulder
    int calls = 0;  // trees, then boulders
};
void ringMooringStems(SitePlanting& planting, const SiteStem& stem);
void ringMooringBoulders(SitePlanting& planting, const SiteBoulder& boulder);
void scatterSitePlants(MeshBuilder& mesh, int site);  // near mesh only

// Rain House, near mesh only
void scatterGardenBed(MeshBuilder& mesh, const Rect& bed, std::uint64_t seed, double plantsPerSquareMetre);
void scatterRainHousePlants(MeshBuilder& mesh);
