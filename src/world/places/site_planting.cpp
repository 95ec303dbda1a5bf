// Trees, boulders and small plants of Wind Steps and Fold Camp.
#include "world/layout/site_beds.h"
#include "world/places/site_meshes.h"
#include "world/vegetation/site_plants.h"

void placeSitePlants(MeshBuilder& mesh, int site, bool near) {
    // Taken before anything is added, so that the sorting at the end can start at this function's
    // own indices and leave those already in the builder in their order.
    const std::size_t first = mesh.indices.size();
    SitePlanting planting{mesh, site, near};
    for (const SiteStem& tree : siteStems(site)) ringMooringStems(planting, tree);
    for (const SiteBoulder& boulder : siteBoulders(site)) ringMooringBoulders(planting, boulder);
    if (near) scatterSitePlants(mesh, site);
    partitionMaterials12to15Last(mesh, partitionLowMaterialsFirst(mesh, first));
}
