// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include <ostream>

#include "world/terrain/height_field.h"
#include "world/terrain/landforms.h"
#include "world/terrain/regions.h"

double terrainRelief(double, double) { return 330; }

double terrainHeightWithRiver(double x, double z) { return terrainRelief(x, z); }

double terrainHeightWeathered(double x, double z) { return terrainHeightWithRiver(x, z); }

double latticeHeight(std::int64_t i, std::int64_t j) {
    return terrainHeightWeathered(static_cast<double>(i) * LatticePitch,
                                  static_cast<double>(j) * LatticePitch);
}

double centralRidgesTerm(const ReliefSample& sample) { return sample.height; }

double outerMassifsTerm(const ReliefSample& sample) { return sample.height; }

double valleyWallsHeight(double, double, double, double) { return 0; }

double rainHouseMassifHeight(const ReliefSample& sample) { return sample.height; }

double easternValleyCarve(const ReliefSample& sample) { return sample.height; }

double regionShapedHeight(const ReliefSample& sample) { return sample.height; }

double summitHeight(const ReliefSample& sample) { return sample.height; }

double windStepsRegionLayer(const ReliefSample& sample) { return sample.height; }

double foldCampRegionLayer(const ReliefSample& sample) { return sample.height; }

RegionRecord computeRegionRecord(std::int64_t cellX, std::int64_t cellZ) {
    RegionRecord region{};
    region.cellX = cellX;
    region.cellZ = cellZ;
    return region;
}

const RegionRecord& regionRecordAt(double, double) {
    static const RegionRecord region = computeRegionRecord(0, 0);
    return region;
}

RegionRecord nearestRegionOfKind(int, std::uint8_t) { return computeRegionRecord(0, 0); }

bool pointInRegionFeature(Vec3) { return false; }

TarnSite seededRegionFeature(const RegionRecord&) { return {}; }

const char* regionKindName(std::uint8_t) { return "opening"; }

void writeRegionLine(std::ostream&, const RegionRecord&, const char*) {}
