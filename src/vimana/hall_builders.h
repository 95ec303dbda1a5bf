// The parts of the hall's mesh, in the order in which they are appended.
#pragma once

#include <array>
#include <string_view>

#include "foundation/mesh.h"
#include "world/layout/shared_numbers.h"

namespace hall {

// Hull and cabin
void addHullSkids(MeshBuilder& mesh);
void addHullSkin(MeshBuilder& mesh);
void addSideRibbons(MeshBuilder& mesh);
void addInnerStair(MeshBuilder& mesh);
void addSternCabinFrame(MeshBuilder& mesh);
void addFloorRug(MeshBuilder& mesh);
void addDaybed(MeshBuilder& mesh);
void addCabinFurniture(MeshBuilder& mesh);
void addCabinFittings(MeshBuilder& mesh);
void addEndWallOrnaments(MeshBuilder& mesh);
void addCanopyValance(MeshBuilder& mesh);
void addPaintedPartition(MeshBuilder& mesh);
void addSideWheels(MeshBuilder& mesh);

// The house on the main deck
void addRailRuns(MeshBuilder& mesh);
void addHouseFrames(MeshBuilder& mesh);
void addRoofCovering(MeshBuilder& mesh);
void buildRooftopPavilion(MeshBuilder& mesh);
void addSternWheel(MeshBuilder& mesh);
void addSternDressing(MeshBuilder& mesh);
void buildHelmStation(MeshBuilder& mesh);
void addBulwarkPanels(MeshBuilder& mesh);
void addPostCollars(MeshBuilder& mesh);
void addRolledBlinds(MeshBuilder& mesh);

// The upper deck
void addUpperStair(MeshBuilder& mesh);
void buildUpperDeckRailings(MeshBuilder& mesh);
void buildUpperDeckCanopy(MeshBuilder& mesh);

struct HallBuilder {
    std::string_view name;
    void (*append)(MeshBuilder&);
    bool lifted;  // drawn HouseLift below its place
};
extern const std::array<HallBuilder, 26> HallBuilders;

inline constexpr double HouseFloor = 0.6;  // the main deck, before the lift

}  // namespace hall
