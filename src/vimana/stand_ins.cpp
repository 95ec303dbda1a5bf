// Parts of the hall that are still to be built.
#include "vimana/hall.h"
#include "vimana/hall_builders.h"
#include "vimana/house_light.h"

void buildVimanaAccess(MeshBuilder&, const VimanaSupport&) {}

HouseLightVolume loadHouseLightVolume(const MeshBuilder& hall) {
    static const std::vector<std::byte> grey(4 * HouseLightVolume::Texels, std::byte{128});
    return {hallMeshHash(hall), grey};
}

namespace hall {

void addHullSkids(MeshBuilder&) {}
void addHullSkin(MeshBuilder&) {}
void addSideRibbons(MeshBuilder&) {}
void addInnerStair(MeshBuilder&) {}
void addSternCabinFrame(MeshBuilder&) {}
void addFloorRug(MeshBuilder&) {}
void addDaybed(MeshBuilder&) {}
void addCabinFurniture(MeshBuilder&) {}
void addCabinFittings(MeshBuilder&) {}
void addEndWallOrnaments(MeshBuilder&) {}
void addCanopyValance(MeshBuilder&) {}
void addPaintedPartition(MeshBuilder&) {}
void addSideWheels(MeshBuilder&) {}
void addRailRuns(MeshBuilder&) {}
void addHouseFrames(MeshBuilder&) {}
void addRoofCovering(MeshBuilder&) {}
void buildRooftopPavilion(MeshBuilder&) {}
void addSternWheel(MeshBuilder&) {}
void addSternDressing(MeshBuilder&) {}
void buildHelmStation(MeshBuilder&) {}
void addBulwarkPanels(MeshBuilder&) {}
void addPostCollars(MeshBuilder&) {}
void addRolledBlinds(MeshBuilder&) {}
void addUpperStair(MeshBuilder&) {}
void buildUpperDeckRailings(MeshBuilder&) {}
void buildUpperDeckCanopy(MeshBuilder&) {}

}  // namespace hall
