// The landforms that terrainRelief lays over one another. Each returns the new height of the ground,
// and the height it was given outside its own box.
#pragma once

#include <span>

#include "foundation/vector.h"
#include "world/layout/regions.h"

// The noises that several landforms share, computed once a point.
struct ReliefSample {
    double x, z;
    double height;       // running height, metres
    double broadNoise;   // 382 m cells, -1..1
    double midNoise;     // 138 m cells, -1..1
    double baseRelief;   // metres
    double detailNoise;  // metres
};

double centralRidgesTerm(const ReliefSample& ground);  // hills and ridges around the home valley
double macroLandform(const ReliefSample& ground);      // lowlands and ranges of the far world
double outerMassifsTerm(const ReliefSample& ground);   // the default world only
double bentValleyHeight(const ReliefSample& ground);   // floor and walls of the home valley
double rainHouseMassifHeight(const ReliefSample& ground);
double easternValleyCarve(const ReliefSample& ground);
double regionShapedHeight(const ReliefSample& ground);
double summitHeight(const ReliefSample& ground);  // the plateau at 1680 m and its crags

// The default world only.
double windStepsCover(double x, double z);  // 0..1; at 1 nothing shows of the ground below
double foldCampCover(double x, double z);
double windStepsRegionLayer(const ReliefSample& ground, double cover);
double foldCampRegionLayer(const ReliefSample& ground, double cover);
double descendingChannelCarve(const ReliefSample& ground);
double fallStreamCarve(const ReliefSample& ground);

// The valley of the main river, carved into the relief.
double riverCorridorHeight(double x, double z, double relief);

// How far the home valley is turned about its pivot (0, -171), in radians.
double bendAngleAt(double x, double z);
Vec3 rotateAboutBendPivot(Vec3 point);

// Spurs around the summit; `across` and `along` the home valley.
double summitSpurs(double across, double along, double height, double baseRelief, double detailNoise);

// The Fold's cross sections as a ridge of the massifs: `across` and `along` from the profile point.
double regionFoldRidge(const RegionRecord& region, double across, double along, double height);
double twinCrestRidges(double across, double along, double height);  // two rounded ridges; only raises
// Lowers and notches the Fold's south end, where a site lies before it.
void siteFlatteningBlend(Vec3& point, double row, double lateral, double side);

// Metres from the line of the valley that climbs to the Wind Steps; it swings as it runs west.
double acrossWindStepsValley(double x, double z);

// The long valley at Fold Camp: how far its centre line lies east of x = -3584, `south` of z = -3200.
double valleyProfileTerm(double south);
double ridgeLineTerm(double across, double height, double south);  // the strata of its benches

// A row of a table of lobes: amplitude * gaussian(u, v) * window, in metres.
struct Lobe {
    double amplitude, u, v = 0, window = 1;
};

double addLobes(double height, std::span<const Lobe> lobes);  // at most 24

// A soft staircase with flat treads; the riser takes the middle 2 * riserWidth of each step.
double terraceSteps(double value, double step, double riserWidth);
