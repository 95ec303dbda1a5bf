/*
 * Gives each square cell of the world a record drawn from hashes, so that a cell comes out alike
 * in whatever order cells are asked for. computeRegionRecord draws kind, centre and frame, hands
 * on to one of two floor placers, then derives the approach axes from the heading that the placer
 * left. regionRecordAt keeps recent records for each thread, while nearestRegionOfKind computes
 * its own. pointInRegionFeature joins the landing ways of the cells with the authored places.
 */
#include "world/layout/regions.h"

#include <array>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "world/layout/road.h"
#include "world/layout/sites.h"
#include "world/layout/start_anchor.h"

namespace {

constexpr std::uint64_t CellSalt = 40470823257505, BlockSalt = 40470823257618;

// The numbers that a cell draws, each for one use.
enum Draw {
    // Each value goes into the hash of its draw, so renumbering one changes cells that exist
    // already; add new ones at the end.
    CentreX = 1,
    CentreZ,
    FrameAngle,
    AcrossScale,
    AlongScale,
    HeightScale,
    Skew,
    Side,
    Radius,
    PassOrSteps,
    StepsOrNot,
    HighOrLow,
    Reach,
    Rise,
    FloorAcross,
    FloorAlong,
    FarFloorAcross,
    FarFloorPullBack,
    FloorLevel,
    FarFloorLevel
};

double draw(std::uint64_t id, Draw use) {
    return hashToUnit(id + static_cast<std::uint64_t>(use) * LatticeStepX);
}

bool isHomeCell(std::int64_t cellX, std::int64_t cellZ) { return cellX == 0 && cellZ == 0; }
// The meadow south of the home valley, in every world.
bool isSouthMeadow(std::int64_t cellX, std::int64_t cellZ) { return cellX == 0 && cellZ == -1; }

// Each block of 2 x 2 cells holds one cell of each slot, in a rotated or mirrored order.
RegionKind drawKind(std::int64_t cellX, std::int64_t cellZ, std::uint64_t id) {
    if (isSouthMeadow(cellX, cellZ)) return Meadow;
    // The shift rounds down and the mask gives 0 or 1 below zero too, so cells -2 and -1 share a
    // block as 0 and 1 do.
    const std::uint64_t block = splitMix64(latticeKey(cellX >> 1, cellZ >> 1) + BlockSalt);
    const auto place = static_cast<std::uint64_t>((cellX & 1) + 2 * (cellZ & 1));
    // The lowest bit picks the direction, the next two the start. With a start of 2, places 0 to 3
    // get slots 2, 3, 0, 1 or, backwards, 2, 1, 0, 3. A difference below zero wraps, and & 3 still
    // gives the right slot.
    switch (((block & 1) != 0 ? (block >> 1) + place : (block >> 1) - place) & 3) {
        case 0:
            return Wild;
        case 1:
            return Meadow;
        case 2:
            return draw(id, PassOrSteps) > 0.41 ? Pass : Steps;
        default:
            return draw(id, StepsOrNot) < 0.31 ? Steps : draw(id, HighOrLow) < 0.5 ? High : Low;
    }
}

Vec3 along(double angle) { return {sinExact(angle), 0, cosExact(angle)}; }
Vec3 across(double angle) { return {cosExact(angle), 0, -sinExact(angle)}; }

// A landing floor near the centre of the cell.
void placeNearFloor(RegionRecord& region) {
    struct Level {
        double base, spread;
    };
    // Indexed by kind and ending at Steps, so High and Low must not come here. A Meadow floor lies
    // between 208 and 473 m.
    static constexpr Level levels[] = {{}, {}, {208, 265}, {794, 408}, {1017, 455}};
    const bool southMeadow = isSouthMeadow(region.cellX, region.cellZ);
    const double spread = southMeadow ? 139 : 566;
    region.radius = southMeadow ? 1160 : 1910 + 774 * draw(region.id, Radius);
    region.inbound = region.frameAngle;
    region.floor = region.centre + (draw(region.id, FloorAcross) - 0.5) * spread * region.axisAcross +
                   (draw(region.id, FloorAlong) - 0.5) * spread * region.axisAlong;
    region.floor.y = levels[region.kind].base + levels[region.kind].spread * draw(region.id, FloorLevel);
}

// A landing floor beside the massif, with its approach towards the profile point.
void placeMassifFloor(RegionRecord& region) {
    region.radius = 2764;
    region.reach = 1143 + 229 * draw(region.id, Reach);
    region.rise = 110 + 163 * draw(region.id, Rise);
    region.alongScale *= region.kind == Low ? 0.97 : 1;
    region.acrossScale *= region.kind == Low ? 0.865 : 1.07;
    region.heightScale *= region.kind == Low ? 0.68 : 0.886;

    const double aside = (958 + 115 * draw(region.id, FarFloorAcross)) * region.side;
    const double ahead = region.reach - 325 - 212 * draw(region.id, FarFloorPullBack);
    region.floor = region.centre + aside * region.axisAcross + ahead * region.axisAlong;
    // Needs the height scale as changed above: a Low cell that drew 1 now has 0.68, and middle
    // draws give 1275 * 0.68 + 191.5 = 1058.5 m.
    region.floor.y = (1184 + 182 * draw(region.id, FarFloorLevel)) * region.heightScale + region.rise;
    // profilePoint reads reach, which must be set by now. Taking x before z matches along(), so
    // the inbound axis points from the floor to the profile point.
    const Vec3 approach = profilePoint(region) - region.floor;
    region.inbound = atan2Exact(approach.x, approach.z);
}

bool inLandingWay(const RegionRecord& region, Vec3 point) {
    // Both axes have y 0, so heights do not count. The funnel's half width grows from 16 m at u =
    // 19 to 58 m at 202, the track's from 27 m to 222 m at -425.
    const double u = dot(point - region.floor, region.inboundAlong);
    const double v = std::abs(dot(point - region.floor, region.inboundAcross));
    return (v < 35 && std::abs(u) < 51) ||              // the deck
           (u > 19 && u < 202 && v < 12 + 0.23 * u) ||  // the funnel ahead of it
           (u > -425 && u < 0 && v < 27 - 0.46 * u);    // the track behind it
}

bool nearAuthoredLanding(Vec3 point) {
    const Vec3 steps = point - SiteAnchorTable[WindSteps].position;
    const Vec3 camp = point - SiteAnchorTable[FoldCamp].position;
    const double e = steps.x, f = steps.z, c = camp.x, d = camp.z;
    return (std::abs(e + 14) < 52 && std::abs(f - 3) < 42) || (std::abs(e) < 21 && f > -159 && f < 46) ||
           (std::abs(c + 6) < 49 && std::abs(d - 10) < 44) || (std::abs(c) < 31 && d > 17 && d < 88) ||
           (std::abs(d) < 19 && c > -59 && c < 178);
}

}  // namespace

std::int64_t regionIndexAt(double metres) {
    // Cells are centred on multiples of RegionSize: -3328 gives 0 and 3328 gives 1. Without floor,
    // the cast would round towards zero and misplace cells on the negative side.
    return static_cast<std::int64_t>(std::floor(metres / RegionSize + 0.5));
}

RegionRecord computeRegionRecord(std::int64_t cellX, std::int64_t cellZ) {
    RegionRecord region{};
    region.cellX = cellX;
    region.cellZ = cellZ;
    const std::uint64_t id = region.id = splitMix64(latticeKey(cellX, cellZ) + CellSalt);
    if (isHomeCell(cellX, cellZ)) return region;

    region.kind = drawKind(cellX, cellZ, id);
    region.centre = {(draw(id, CentreX) - 0.5) * 536 + RegionSize * static_cast<double>(cellX), 0,
                     (draw(id, CentreZ) - 0.5) * 536 + RegionSize * static_cast<double>(cellZ)};
    if (isSouthMeadow(cellX, cellZ)) region.centre.z = -7760;
    // A Wild cell has a centre but neither frame nor floor; its floor stays at the origin, so test
    // the kind before using it.
    if (region.kind == Wild) return region;

    region.frameAngle = 2 * Pi * draw(id, FrameAngle);
    region.axisAlong = along(region.frameAngle);
    region.axisAcross = across(region.frameAngle);
    region.acrossScale = 0.84 + 0.26 * draw(id, AcrossScale);
    region.alongScale = 0.85 + 0.27 * draw(id, AlongScale);
    region.heightScale = 0.87 + 0.23 * draw(id, HeightScale);
    region.skew = (draw(id, Skew) - 0.5) * 0.31;
    region.side = draw(id, Side) > 0.5 ? -1 : 1;
    if (region.kind == High || region.kind == Low)
        placeMassifFloor(region);
    else
        placeNearFloor(region);
    region.inboundAlong = along(region.inbound);
    region.inboundAcross = across(region.inbound);
    return region;
}

const RegionRecord& regionRecordAt(double x, double z) {
    struct Slot {
        std::uint64_t seed = 0;
        bool valid = false;
        RegionRecord region{};
    };
    static thread_local std::array<Slot, 8> slots;

    const std::int64_t cellX = regionIndexAt(x), cellZ = regionIndexAt(z);
    // Cells of a patch three wide in x and two in z fall into different slots. The returned
    // reference holds until this thread asks for another cell of the same slot, such as (8, 0)
    // after (0, 0).
    Slot& slot = slots[static_cast<std::size_t>((cellX + 3 * cellZ) & 7)];
    // An unused slot looks like cell (0, 0) of seed 0; only `valid` tells the two apart.
    if (!slot.valid || slot.seed != WorldSeed || slot.region.cellX != cellX || slot.region.cellZ != cellZ)
        slot = {WorldSeed, true, computeRegionRecord(cellX, cellZ)};
    return slot.region;
}

Vec3 profilePoint(const RegionRecord& region) { return region.centre + region.reach * region.axisAlong; }

RegionRecord nearestRegionOfKind(int side, RegionKind kind) {
    RegionRecord nearest{};
    double best = 1e20;
    for (int cellZ = -6; cellZ <= 6; ++cellZ)
        for (int cellX = -6; cellX <= 6; ++cellX) {
            // Sides go by cell index, so the whole column around x = 0 is left out unless side is
            // 0.
            if (side != 0 && side * cellX <= 0) continue;
            const RegionRecord region = computeRegionRecord(cellX, cellZ);
            if (region.kind < Meadow || (kind != Opening && kind != region.kind)) continue;
            const double distance = region.floor.x * region.floor.x + region.floor.z * region.floor.z;
            // At equal distance the lower id wins, so the answer does not depend on the order of
            // the loops.
            if (distance > best || (distance == best && region.id >= nearest.id)) continue;
            best = distance;
            nearest = region;
        }
    return nearest;
}

bool pointInRegionFeature(Vec3 point) {
    const double x = point.x, z = point.z;
    if (std::abs(x) >= HomeHalfSize || std::abs(z) >= HomeHalfSize) {
        const RegionRecord& region = regionRecordAt(x, z);
        if (region.kind >= Meadow && inLandingWay(region, point)) return true;
    }
    if (isAuthoredWorld() && nearAuthoredLanding(point)) return true;

    const auto within = [&](Vec3 centre, double radius) { return horizontalLength(point - centre) < radius; };
    const Vec3 summit{136, 0, 512}, rainHouse = SiteAnchorTable[RainHouse].position;
    if (within(startAnchor.ship, 14) || within(summit, 60) || within(rainHouse, 39) ||
        within(rainHouse - Vec3{32, 0, 0}, 25))
        return true;
    // The box test comes first because placementClearance works out several river sections.
    if (x > 26 && x < 3334 && z > -2008 && z < -660 && placementClearance(point) < 6.33) return true;

    // The view ahead of the start.
    const Vec3 ahead = directionFromYaw(startAnchor.heading), fromStart = point - startAnchor.player;
    const double a = ahead.x * fromStart.x + ahead.z * fromStart.z;
    const double b = ahead.z * fromStart.x - ahead.x * fromStart.z;
    // The half width is 9.1 m at the start and 72.1 m at a = 100; max keeps it from shrinking
    // behind the start.
    return a > -10 && a < 184 && std::abs(b) < 0.63 * std::max(a, 0.0) + 9.1;
}

const char* regionKindName(RegionKind kind) {
    // Must keep the order of RegionKind, which indexes it.
    static constexpr const char* names[] = {"opening", "wild", "meadow", "pass", "steps", "high", "low"};
    return names[kind];
}
