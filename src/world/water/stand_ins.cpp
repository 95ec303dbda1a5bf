// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include "world/water/water_distance.h"

double waterSignedDistance(Vec3) { return 1000000; }

double tarnBasinField(const TarnSite&, const RegionRecord&, Vec3) { return 1000000; }
