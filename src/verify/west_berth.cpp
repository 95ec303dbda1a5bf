// The berth at the Rain House: its ground, what its rail looks out on, and the walk between hall and rail.
#include <algorithm>
#include <cmath>
#include <limits>
#include <ostream>

#include "foundation/run_log.h"
#include "journey/start_planning.h"
#include "verify/scripted_walks.h"
#include "verify/suites.h"
#include "world/layout/sites.h"
#include "world/rock/rock_body.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"
#include "world/tiles/tile_plan.h"

namespace {

// Tests that the berth can be landed on, looked out from and walked across. The checks run one
// after another, and each reports to the shared context without stopping those after it. The first
// five calls only question the world: the tile plans, the sight lines, the height of the ground
// and the distance to water. The last one flies and walks a journey of its own, down from a hover,
// out to the rail and back aboard. Every position at the berth is measured from Berth, and Rail
// lies 31.48 m from it along x.
constexpr SiteAnchor Site = SiteAnchorTable[RainHouse];
constexpr Vec3 Berth = Site.position, Rail = Berth + Vec3{31.48, 0, 0};

// From near and far the berth's tile is planned with all its detail, so the ground never shifts below it.
void verifyFullDetail(VerifyContext& context) {
    const TileKey tile = tileKeyAt(Berth);
    // The rule for the tile isn't enough by itself: the plan made for each viewer must also hold
    // the tile, with exactly 96. The test against the end comes first, so a tile missing from a
    // plan fails the check instead of being read.
    bool full = isFullDetailTile(tile.x, tile.z);
    for (const Vec3 viewer : {Berth, Berth + Vec3{32, 0, 0}, roadReferenceEye(), startRecord.start,
                              Vec3{812, 1504, -571}, Vec3{-1810, 1130, -776}}) {
        const TilePlan plan = planTileRequests(viewer, {});
        const auto planned = plan.find(tile);
        full &= planned != plan.end() && planned->second == 96;
    }
    reportCheck(context, full, "same half-lattice at berth and through its approach");
}

// On the approach the ridge of the berth doesn't hide the far ear of the Fold.
void verifyEarApproach(VerifyContext& context, Vec3 eye) {
    const FoldBody& fold = getFold();
    // Six rows by four laterals make 24 lines, and a single blocked one fails the check.
    int lines = 0, clear = 0;
    double gap = std::numeric_limits<double>::infinity();
    for (const int row : {127, 152, 178, 204, 230, 256})
        for (const int lateral : {122, 130, 138, 146}) {
            // Laterals count down from the middle column, so a larger lateral gives a smaller
            // column; the vertices are stored row after row.
            const int column = FoldForm.columns / 2 - lateral;
            const Vec3 ear = fold.vertices[row * FoldForm.columns + column].position;
            // The line ends after 56 percent of the way to the ear, so only ground in the nearer
            // part can block it.
            const SightLine line = checkSightLine(eye, eye + 0.56 * (ear - eye), 0.35);
            ++lines;
            clear += sightLinePasses(line);
            gap = std::min(gap, line.bankGap);
        }
    runLog() << "ear approach x=" << eye.x << " clear=" << clear << "/" << lines << " foreland gap=" << gap
             << std::endl;
    reportCheck(context, clear == lines, "west landing ridge clears the far ear approach");
}

void verifyBerthGround(VerifyContext& context) {
    int samples = 0;
    double deviation = 0, dry = std::numeric_limits<double>::infinity();
    // Half-metre steps, both edges included: 57 by 29 points, 1653 in all, reach 14 m either way
    // along x and 7 m along z. The worst point decides for both measures.
    for (int i = -28; i <= 28; ++i)
        for (int k = -14; k <= 14; ++k) {
            const Vec3 point = Berth + Vec3{0.5 * i, 0, 0.5 * k};
            ++samples;
            deviation = std::max(deviation, std::abs(groundHeightAt(point) - Berth.y));
            dry = std::min(dry, waterSignedDistance(point));
        }
    runLog() << "berth 28x14 samples=" << samples << " max deviation=" << deviation << " dry=" << dry
             << std::endl;
    reportCheck(context, deviation < 0.01 && dry > 4, "grounded, dry 28 by 14 berth");
}

void verifyRailViews(VerifyContext& context) {
    std::vector<FoldFeature> face(std::begin(FoldLid), std::end(FoldLid));
    for (const FoldFeature& feature : FoldJaw)
        if (feature.lateral != FoldLid[3].lateral) face.push_back(feature);  // the angle belongs to both

    bool all = true;
    for (const double offset : {-4.0, 0.0, 4.0}) {
        const Vec3 eye = Rail + Vec3{0, EyeHeight, offset};
        int seen = 0;
        double least = std::numeric_limits<double>::infinity();
        for (const FoldFeature& feature : face) {
            const SightLine line = probeFoldFaceSight(eye, feature.lateral, feature.row, -1);
            const bool passes = sightLinePasses(line);
            // The middle eye logs all its lines, the two outer ones just those that fail.
            if (offset == 0 || !passes) logSightLine("terrace", feature.name, line);
            seen += passes;
            all &= passes;
            least = std::min(least, line.bankGap);
        }
        runLog() << "berth rail zOffset=" << offset << " seen=" << seen << "/" << face.size()
                 << " minimum=" << least << std::endl;
    }
    reportCheck(context, all, "west rail to brow, lid, cheek, angle, bridge, chin, throat and neck");
}

void verifyTouchdownAndWalk(VerifyContext& context) {
    constexpr int starboard = 1;
    RiverWalk walk;
    JourneyState& journey = walk.journey;
    const auto walkTo = [&](Vec3 target) { return walkToPoint(walk, target, 0.045, 600); };
    hoverAt(journey, Berth + 32 * WorldUp, Site.yaw);
    holdControls(journey, {.liftAxis = -1}, 380);
    const bool out = leaveHall(journey, starboard);
    reportCheck(context,
                out && journey.landed && !journey.aboard && std::abs(journey.shipPos.y - Berth.y) < 0.02,
                "west berth touchdown and disembark");

    // The turning point shares the door's z, so the first leg leads straight away from the ship
    // along x; only then does the walk slant over to the rail. The way back takes the same corner.
    const Vec3 door = journey.playerPos, turn{Berth.x + 14, Berth.y, door.z};
    const bool there = walkTo(turn) && walkTo(Rail) && walk.maxStep < 0.2;
    reportCheck(context, there, "walk from berth to east railing");
    // If the way out failed, the way back isn't walked, but boarding is still tried and both
    // checks are reported.
    const bool back = there && walkTo(turn) && walkTo(door) && walk.maxStep < 0.2;
    const bool aboard = boardHall(journey, starboard);
    runLog() << "berth walk=" << walk.metres << " m end=(" << door.x << "," << door.y << "," << door.z
             << ")\n";
    reportCheck(context, back && aboard, "walk back and board at west berth");
}

}  // namespace

void verifyWestBerth(VerifyContext& context) {
    verifyFullDetail(context);
    verifyEarApproach(context, {-1810, 1130, -776});
    verifyEarApproach(context, {-1750, 1312, -52});
    verifyBerthGround(context);
    verifyRailViews(context);
    verifyTouchdownAndWalk(context);
}
