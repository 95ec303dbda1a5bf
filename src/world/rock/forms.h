// The shapes of the single rock forms, and the builders that the getters of rock_body.h call once.
#pragma once

#include "world/rock/fan_table_data.h"
#include "world/rock/lattice.h"
#include "world/terrain/fold_shape.h"

FoldBody buildFold();
FoldBody buildScarp();
FoldBody buildFanTable();
FoldBody buildLongFold();

// Breaks the shaped rock of the two forms of the default world: terraces, cracks and channels.
void fractureLongFold(RockLattice& lattice);
void fractureFanTable(RockLattice& lattice);
Vec3 longFoldFractureNoise(Vec3 point);
Vec3 fanTableFractureNoise(Vec3 point);

// The Long Fold runs along z. Its shape is written around its own centre, rows 0 to 480 along it and
// `column` -192 to 192 across it.
struct LongFoldRow {
    int row;
    Vec3 spine;  // half width of the cross-section, height of the crest, z of the axis
    double startWeight, shoulderWeight;
};
Vec3 longFoldSpinePoint(double row);
LongFoldRow longFoldRow(int row);
Vec3 longFoldVertex(const LongFoldRow& row, int column);
double longFoldLidRow(double x, double side);  // the row of the lid line at a profile's x

// The Fan Table runs along x. Its shape is written with x across it, z along it; stations are the lattice's
// columns and `across` counts its rows from the middle, 240 to -240.
struct FanTableSpine {
    int station;
    FanTableSection points;
};
FanTableSpine fanTableSpineSamples(int station);
Vec3 fanTableSpinePoint(double across, const FanTableSpine& spine);
Vec3 fanTableVertex(const FanTableSpine& spine, int across);
double fanTableLidColumn(int across);  // the station in which the lid line crosses a row

double scarpFacePush(Vec3 point);  // metres along x that the relief of the face adds

// The Fold runs along z, `column` -192 to 192 across it, and is shaped in the world's coordinates.
Vec3 foldVertex(int column, int row, const FoldSectionRow& section);
Vec3 deformFoldFace(Vec3 point);
Vec3 pleatFoldFace(Vec3 point);
void weatherFold(RockLattice& lattice);
Vec3 foldWeatheringOffset(Vec3 point, double lateral, double row, double squareness);
void fairFoldSouth(RockLattice& lattice);
