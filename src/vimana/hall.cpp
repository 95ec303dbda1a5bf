/*
 * Builds the whole hall by running a fixed table of part builders, which append to one shared mesh
 * in the order of the rows. Builders marked as lifted work from HouseFloor, and their vertices are
 * moved up by HouseLift as soon as they have run. The order of the rows sets the order of vertices
 * and indices, which hallMeshHash reads, so moving a row calls for a new house light volume.
 */
#include "vimana/hall.h"

#include "vimana/hall_builders.h"

namespace hall {

// The 26 has to match the number of rows: with fewer rows, the entries left over would hold a null
// append, which buildVimanaMesh would call.
const std::array<HallBuilder, 26> HallBuilders{{
    {"skids", addHullSkids, false},
    {"skin", addHullSkin, false},
    {"ribbons", addSideRibbons, false},
    {"inner stair", addInnerStair, false},
    {"cabin frame", addSternCabinFrame, false},
    {"rug", addFloorRug, false},
    {"daybed", addDaybed, false},
    {"furniture", addCabinFurniture, false},
    {"fittings", addCabinFittings, false},
    {"end walls", addEndWallOrnaments, false},
    {"valance", addCanopyValance, false},
    {"partition", addPaintedPartition, false},
    {"side wheels", addSideWheels, false},
    {"rail runs", addRailRuns, true},
    {"house frames", addHouseFrames, true},
    {"roof", addRoofCovering, true},
    {"pavilion", buildRooftopPavilion, true},
    {"stern wheel", addSternWheel, true},
    {"stern dressing", addSternDressing, true},
    {"helm", buildHelmStation, true},
    {"bulwark", addBulwarkPanels, true},
    {"post collars", addPostCollars, true},
    {"blinds", addRolledBlinds, true},
    {"upper stair", addUpperStair, false},
    {"railings", buildUpperDeckRailings, false},
    {"canopy", buildUpperDeckCanopy, false},
}};

}  // namespace hall

void buildVimanaMesh(MeshBuilder& mesh) {
    for (const hall::HallBuilder& builder : hall::HallBuilders) {
        // Marks where this builder's vertices begin, so that the lift leaves earlier parts, and
        // whatever the mesh held before, where they are.
        const std::size_t first = mesh.vertices.size();
        builder.append(mesh);
        if (!builder.lifted) continue;
        for (std::size_t i = first; i < mesh.vertices.size(); ++i) mesh.vertices[i].y += HouseLift;
    }
}
