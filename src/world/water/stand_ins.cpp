// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include "world/water/channel.h"
#include "world/water/fall_stream.h"
#include "world/water/river.h"
#include "world/water/road.h"
#include "world/water/water_distance.h"

RiverSection riverCourseAt(double) { return {-1400, 120, -20, 20, 0, 0, 0}; }

double riverBankHalfWidth(const RiverSection& section, int) { return section.halfWidth; }

double riverSideChannelCentre(const RiverSection& section, int) { return section.centreZ; }

bool inRiverReachZone(Vec3) { return false; }

double roadZAt(double, const RiverSection& section) { return section.centreZ + 100; }

double roadDetourWeight(double) { return 0; }

Vec3 roadPointAt(double x) { return {x, 0, roadZAt(x, riverCourseAt(x))}; }

Vec3 roadReferenceEye() { return roadPointAt(1810); }

StartRiverPath startRiverPathControls() { return {}; }

Vec3 startRiverPathPoint(double) { return {}; }

RoadAndFootpathSample roadAndFootpathAt(double) { return {}; }

double placementClearance(Vec3) { return 1000; }

ChannelStation channelStationAt(double g) { return {g, 0, 0, 0, 0, 0}; }

ChannelFrame channelStationFrameAt(double) { return {}; }

double channelWaterLevel(double) { return 0; }

double channelCrossSectionDistance(const ChannelStation&, double) { return 1000; }

bool channelBandWaterLevel(Vec3, double&) { return false; }

StreamSection fallStreamUpperAt(double s) { return {s, 0, 0, 0, false}; }

StreamSection fallStreamLowerAt(double s) { return {s, 0, 0, 0, true}; }

StreamSection fallStreamSpanAt(double s, bool lower) { return {s, 0, 0, 0, lower}; }

double fallStreamMargin(const StreamSection&) { return 0; }

bool fallStreamWaterLevel(Vec3, double&) { return false; }

double fallStreamSignedDistance(Vec3) { return 1000000; }

double waterSignedDistance(Vec3) { return 1000000; }

double tarnBasinField(const TarnSite&, const RegionRecord&, Vec3) { return 1000000; }
