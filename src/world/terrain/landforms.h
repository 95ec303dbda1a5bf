// The landforms that terrainRelief lays over one another. Each returns the new height of the ground,
// and the height it was given outside its own box.
#pragma once

#include "foundation/vector.h"
#include "world/terrain/regions.h"

// The noises that several landforms share, computed once a point.
struct ReliefSample {
    double x, z;
    double height;       // running height, metres
    double broadNoise;   // 382 m cells, -1..1
    double midNoise;     // 138 m cells, -1..1
    double baseRelief;   // metres
    double detailNoise;  // metres
};

double centralRidgesTerm(const ReliefSample& sample);
double outerMassifsTerm(const ReliefSample& sample);
double bendAngleAt(double x, double z);  // how far the valley is turned about its pivot (0, -171)
Vec3 rotateAboutBendPivot(Vec3 point);
double valleyWallsHeight(double across, double along, double baseRelief, double detailNoise);
double rainHouseMassifHeight(const ReliefSample& sample);
double easternValleyCarve(const ReliefSample& sample);
double regionShapedHeight(const ReliefSample& sample);
double summitHeight(const ReliefSample& sample);

// The default world only.
double windStepsRegionLayer(const ReliefSample& sample);
double foldCampRegionLayer(const ReliefSample& sample);
double descendingChannelCarve(const ReliefSample& sample);
double fallStreamCarve(const ReliefSample& sample);

// The valley of the main river, carved into the relief.
double riverCorridorHeight(double x, double z, double relief);

// The Fold's cross sections as a ridge of the massifs: `across` and `along` from the profile point.
double regionFoldRidge(const RegionRecord& region, double across, double along, double height);
double twinCrestRidges(double across, double along, double height);  // two rounded ridges; only raises
// Lowers and notches the Fold's south end, where a site lies before it.
void siteFlatteningBlend(Vec3& point, double row, double lateral, double side);

// The long valley at Fold Camp: how far its centre line lies east of x = -3584, `south` of z = -3200.
double valleyProfileTerm(double south);
double ridgeLineTerm(double across, double height, double south);  // the strata of its benches
