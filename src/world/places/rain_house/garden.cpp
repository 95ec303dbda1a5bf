// The garden of the Rain House: six trees in planters, beds and what grows around them.
#include "foundation/noise.h"
#include "world/layout/rain_house.h"
#include "world/layout/site_beds.h"
#include "world/layout/sites.h"
#include "world/places/site_meshes.h"
#include "world/vegetation/site_plants.h"
#include "world/vegetation/trees.h"

namespace {

// Adds trees and, close up, bed planting to a shared mesh, then regroups by material the indices
// it added. Each tree and bed takes its seed from its place in its list, so a seed stays the same
// from build to build, while inserting an entry changes the seeds of those after it. The two salts
// keep tree 0 and bed 0 from starting with the same seed.
std::uint64_t seedOf(int number, std::uint64_t salt) { return splitMix64(latticeKey(0, number) + salt); }

void plantTrees(MeshBuilder& mesh, bool near) {
    int number = 0;
    for (const RainHouseTree& tree : RainHouseTrees) {
        const TreeSpec spec{.builder = mesh,
                            .origin = SiteAnchorTable[RainHouse].position,
                            .base = {tree.x, 0.481, tree.z},
                            .lean = tree.height * tree.lean * directionFromYaw(tree.yaw),
                            .height = tree.height,
                            .trunkRadius = 0.0287 * tree.height,
                            .yaw = tree.yaw,
                            .seed = seedOf(number++, 0x516F7AECD419CC02),
                            .barkColour = 0x493126,
                            .leafColour = tree.crownColour,
                            .rich = near,
                            .accentFronds = tree.variant};
        near ? buildTreeModel(spec, false) : buildTreeModelLow(spec, 24);
    }
}

}  // namespace

void plantRainHouseGarden(MeshBuilder& mesh, bool near) {
    // Must be read before anything is added: it marks where the garden's own indices begin for the
    // regrouping at the end.
    const std::size_t first = mesh.indices.size();
    plantTrees(mesh, near);
    if (near) {
        int number = 0;
        for (const Rect& bed : rainHouseBeds())
            scatterGardenBed(mesh, bed, seedOf(number++, 0x0FAB358382749D0B), 7);
        scatterRainHousePlants(mesh);
    }
    partitionMaterials12to15Last(mesh, partitionLowMaterialsFirst(mesh, first));
}
