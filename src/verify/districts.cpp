// The lands around the valley: each keeps its identity, and its landing floor can be reached.
#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <ostream>
#include <set>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "foundation/run_log.h"
#include "verify/suites.h"
#include "world/layout/regions.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"

namespace {

// Gives 9 by 9 cells, 81 in all.
constexpr int Reach = 4;  // cells to each side of the valley

// One number for all that a district is made of, and for the ground on its approach.
struct SiteKeys {
    bool stable = true;
    int groundSamples = 0;

    std::uint64_t of(const RegionRecord& region) {
        std::uint64_t key = region.id;
        // Chained, so the order of the values counts too, and rounded to 1/10000: 12.34567 goes in
        // as 123457.
        const auto mix = [&](double value) {
            key = splitMix64(key + static_cast<std::uint64_t>(std::llrint(10000 * value)));
        };
        for (const double value :
             {region.floor.x, region.floor.y, region.floor.z, region.inbound, region.acrossScale,
              region.alongScale, region.heightScale, region.skew, region.side})
            mix(value);
        // Kinds before Meadow get no ground samples; verifyDistricts does not check a landing for
        // them either.
        if (region.kind < Meadow) return key;

        // Looking up the place of the floor must lead back to the same district as its owner.
        const RegionRecord& owner = regionRecordAt(region.floor.x, region.floor.z);
        stable &= owner.id == region.id && owner.kind == region.kind;
        // The ground goes into the key as well, so the second pass also notices a height that
        // comes out differently.
        for (const double ahead : {-140, 0, 57, 272, 668, 1247}) {
            mix(groundHeightAt(region.floor + ahead * region.inboundAlong));
            ++groundSamples;
        }
        return key;
    }
};

struct LandingFindings {
    int landings = 0, samples = 0;
    double margin = 1e9;    // between a district's reach and the edge of its cell
    double deck = 0;        // how far a floor is from level
    double approach = 1e9;  // clearance of the ways down to the floors
    bool floors = true;     // level and dry

    void check(const RegionRecord& region) {
        const Vec3 middle{RegionSize * static_cast<double>(region.cellX), 0,
                          RegionSize * static_cast<double>(region.cellZ)};
        const Vec3 aside = region.centre - middle;
        ++landings;
        // Cells are square, so the larger offset counts: a centre 100 and 250 aside with a radius
        // of 300 leaves HomeHalfSize - 550.
        margin =
            std::min(margin, HomeHalfSize - std::max(std::abs(aside.x), std::abs(aside.z)) - region.radius);
        checkFloor(region);
        checkApproach(region);
    }

  private:
    void checkFloor(const RegionRecord& region) {
        // 9 by 15 points, 135 on each floor, laid out along and across the inbound direction.
        for (int across = -16; across <= 16; across += 4)
            for (int along = -21; along <= 21; along += 3) {
                const Vec3 point = region.floor + across * region.inboundAcross + along * region.inboundAlong;
                const double unevenness = std::abs(groundHeightAt(point) - region.floor.y);
                deck = std::max(deck, unevenness);
                // The worst unevenness is kept for the log, while floors turns false for good at
                // one point that is 1 cm off or within 7 m of water.
                floors &= unevenness < 0.01 && waterSignedDistance(point) > 7;
                ++samples;
            }
    }

    void checkApproach(const RegionRecord& region) {
        // Five lines of 45 points back from the floor: 5 above it at a distance of 19, then rising
        // by 0.34 per metre to about 199 at 591.
        for (const double degrees : {-24, -12, 0, 12, 24}) {
            const Vec3 ahead = directionFromYaw(region.inbound + degrees * Pi / 180);
            for (int distance = 19; distance <= 600; distance += 13) {
                const Vec3 point = region.floor - distance * ahead + (5 + 0.34 * (distance - 19)) * WorldUp;
                approach = std::min(approach, point.y - groundHeightAt(point));
                ++samples;
            }
        }
    }
};

}  // namespace

void verifyDistricts(VerifyContext& context) {
    SiteKeys keys;
    LandingFindings found;
    std::map<std::pair<int, int>, std::uint64_t> stored;
    std::set<std::uint64_t> ids;
    std::array<int, Low + 1> kinds{};
    for (int z = -Reach; z <= Reach; ++z)
        for (int x = -Reach; x <= Reach; ++x) {
            const RegionRecord region = computeRegionRecord(x, z);
            stored[{x, z}] = keys.of(region);
            // insert reports a number that is already there, so two districts with the same id
            // fail.
            keys.stable &= ids.insert(region.id).second;
            ++kinds[region.kind];
            if (region.kind >= Meadow) found.check(region);
        }
    // Computes the 81 again from the far corner. A result that depended on what was asked before
    // would now give another key.
    for (int z = Reach; z >= -Reach; --z)
        for (int x = Reach; x >= -Reach; --x)
            keys.stable &= stored[{x, z}] == keys.of(computeRegionRecord(x, z));

    std::ostream& log = runLog();
    log << "districts=" << stored.size() << " landings=" << found.landings << " samples=" << found.samples
        << " coverage";
    for (int kind = Opening; kind <= Low; ++kind)
        log << " " << regionKindName(static_cast<RegionKind>(kind)) << "=" << kinds[kind];
    log << " margin=" << found.margin << " deck=" << found.deck << " approach=" << found.approach
        << " repeat=" << keys.groundSamples << std::endl;
    reportCheck(context, keys.stable && found.margin > 64 && kinds[Meadow] > 0 && kinds[Wild] > 0,
                "stable signed site keys, reverse order and contained footprints");
    // With no landing at all both values would pass; the counts of Meadow and Wild in the check
    // above rule that out.
    reportCheck(context, found.floors && found.approach > 0,
                "off-route landing floors and five approach lines");
}
