// The landforms that terrainRelief lays over one another. Each returns the new height of the ground,
// and the height it was given outside its own box.
#pragma once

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
