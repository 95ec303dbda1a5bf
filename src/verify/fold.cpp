// The Fold: its rain, a surface that never cuts itself or folds too sharply, and the open throat under its
// jaw.
#include <algorithm>
#include <cmath>
#include <ostream>

#include "foundation/maths.h"
#include "foundation/run_log.h"
#include "verify/rock_checks.h"
#include "verify/scripted_walks.h"
#include "verify/suites.h"
#include "world/rock/rock_body.h"
#include "world/rock/rock_casts.h"
#include "world/rock/rock_column.h"
#include "world/surface/surface.h"

namespace {

// Tests the fold's rock as a mesh, as a set of vertical columns and as an obstacle to the flying
// hall. The entry function at the end fetches the body once, checks its runoff and tiles, then
// lets one scan walk the lattice cells and another sample columns on a grid. Both scans gather
// counts and extremes, which are logged and judged afterwards. The column scan also yields a point
// inside the jaw, and the throat and climb checks start from it, so they run last and only when
// the opening is high enough.
constexpr const RockForm& Form = FoldForm;
constexpr int Cells = (Form.rows - 1) * (Form.columns - 1);  // of two triangles and three edges each

void verifyRunoff(VerifyContext& context, const RunoffBudget& runoff) {
    runLog() << "fold drainage projected_area_m2=" << runoff.precipitation_m2
             << " sheltered_m2=" << runoff.shelter_m2 << " outflow=" << runoff.out_m2
             << " lost=" << runoff.lost_m2 << " max_catchment_m2=" << runoff.catchment_m2
             << " longest_m=" << runoff.longest_m << " cuts=" << runoff.cuts
             << " downhill_connections=" << runoff.links << std::endl;
    // The budget is held against the form's rectangle in plan, since the rain is counted as
    // projected area and not as the larger area of the sloping faces.
    reportCheck(context, runoffBudgetAccepted(runoff, (Form.x1 - Form.x0) * (Form.z1 - Form.z0)),
                "downhill runoff budget");
}

// All edges and triangles of the lattice, cell by cell.
class SurfaceScan {
  public:
    // The whole scan happens here, so the public counters are final as soon as the object exists.
    explicit SurfaceScan(const FoldBody& fold) : fold_(fold) {
        for (int row = 0; row < Form.rows - 1; ++row) {
            for (int column = 0; column < Form.columns - 1; ++column) scanCell(row, column);
        }
    }

    int penetrations = 0, steepTurns = 0;
    double sharpestCosine = 1;  // between the normals of two neighbours
    double smallestArea = 1e9, largestArea = 0;
    int downward = 0, missed = 0;

  private:
    Vec3 at(int row, int column) const { return fold_.vertices[row * Form.columns + column].position; }

    // The length is twice the triangle's area and the direction is its normal, so callers that
    // compare angles must normalise it first.
    Vec3 areaVector(int row, int column, int side) const {
        const auto [a, b, c] = latticeTriangle(fold_, latticeTriangleId(Form, row, column, side));
        return cross(b - a, c - a);
    }

    // A cell casts the two edges that leave its own corner and the diagonal between its triangles.
    // The opposite two edges are left to the next cells, so a shared edge is not cast twice.
    void scanCell(int row, int column) {
        castEdge(row, column, at(row, column), at(row + 1, column));
        castEdge(row, column, at(row, column), at(row, column + 1));
        castEdge(row, column, at(row + 1, column), at(row, column + 1));

        // Side 0 touches three triangles: side 1 of its own cell across the diagonal, and side 1
        // of the cells one column and one row before. Starting from side 0 alone therefore
        // compares each neighbouring pair once. In the first row or column there is nothing before
        // it, hence the two guards.
        const Vec3 normal = normalize3(areaVector(row, column, 0));
        compareNormals(normal, areaVector(row, column, 1));
        if (column > 0) compareNormals(normal, areaVector(row, column - 1, 1));
        if (row > 0) compareNormals(normal, areaVector(row - 1, column, 1));
        for (const int side : {0, 1}) measureTriangle(row, column, side);
    }

    // An edge, short of its ends, must not meet any face.
    void castEdge(int row, int column, Vec3 from, Vec3 to) {
        // An edge ends in vertices that belong to other faces too, and touching those is no
        // intersection. Trimming 5e-6 of the length from both ends avoids it; an edge of 2 m loses
        // 0.01 mm at each.
        const Vec3 end = 5e-6 * (to - from);
        const RockHit hit = castSegment(fold_, from + end, to - end, false);
        if (!hit.found()) return;
        if (penetrations++ == 0) {
            runLog() << "first fold intersection u=" << column - Form.columns / 2 << " v=" << row
                     << " hit=" << hit.triangle << std::endl;
        }
    }

    void compareNormals(Vec3 normal, Vec3 neighbourArea) {
        const double cosine = dot(normal, normalize3(neighbourArea));
        sharpestCosine = std::min(sharpestCosine, cosine);
        // A cosine of 0.17 is a turn of about 80 degrees between normals; anything sharper is
        // counted.
        steepTurns += cosine < 0.17;
    }

    void measureTriangle(int row, int column, int side) {
        const std::uint32_t id = latticeTriangleId(Form, row, column, side);
        const auto [a, b, c] = latticeTriangle(fold_, id);
        const Vec3 areaTwice = cross(b - a, c - a);
        const double area = vectorLength(areaTwice) / 2;
        smallestArea = std::min(smallestArea, area);
        largestArea = std::max(largestArea, area);
        downward += areaTwice.y < 0;
        // Area and direction are taken from each triangle, but the cast below is made for one id
        // in 31.
        if (id % 31 != 0) return;
        // The segment reaches 12 mm to either side of the face along its normal, so a correct hit
        // lies at fraction 0.5 and names this very triangle.
        const Vec3 centre = (a + b + c) * (1.0 / 3), through = 0.012 * normalize3(areaTwice);
        const RockHit hit = castSegment(fold_, centre + through, centre - through, true);
        // Written as a negated test so that a fraction that is not a number counts as missed too.
        missed += !(std::abs(hit.fraction - 0.5) < 1e-4 && hit.triangle == id);
    }

    const FoldBody& fold_;
};

// Vertical lines on a grid of 4 m.
struct ColumnScan {
    bool covered = true;  // the drawn ground is the highest face everywhere
    int underOverhangs = 0;
    double jawOpening = 0;  // the greatest height under an overhang at the south ...
    Vec3 jaw;               // ... and a point 12 m above its floor
};

ColumnScan scanColumns(const FoldBody& fold) {
    ColumnScan scan;
    for (double z = -766.1; z < Form.z1; z += 4) {
        for (double x = -510.7; x < Form.x1; x += 4) {
            const RockColumn column = queryRockColumn(fold, {x, 0, z});
            if (!std::isfinite(column.top) || column.crossings < 1 ||
                !(std::abs(column.top - groundHeightAt({x, 0, z})) < 1e-5)) {
                scan.covered = false;
            }
            if (column.crossings <= 2 || !std::isfinite(column.ceilingAbove)) continue;
            ++scan.underOverhangs;
            // The first query starts at height 0 and finds an underside; the second starts half a
            // metre below that underside to find the floor of the same gap. With a ceiling at 60
            // and a floor at 20 the opening is 39.5 m, half a metre less than the true gap.
            const double below = column.ceilingAbove - 0.5;
            const RockColumn open = queryRockColumn(fold, {x, below, z});
            if (rockColumnInside(open)) continue;
            const double floor = rockColumnFloor(open);
            // The opening and its point change together, so jaw belongs to the greatest opening
            // found so far. Overhangs elsewhere are still counted above, but cannot become the
            // jaw.
            if (below - floor > scan.jawOpening && std::abs(x) < 168 && z < -172) {
                scan.jawOpening = below - floor;
                scan.jaw = {x, floor + 12, z};
            }
        }
    }
    return scan;
}

// A vertical line that comes out of the rock has crossed an odd number of faces, also along shared edges.
bool columnsHaveOddCrossings(const FoldBody& fold) {
    const auto odd = [&](Vec3 point) { return queryRockColumn(fold, point).crossings % 2 != 0; };
    bool allOdd = odd({-139.787, 0, 172.631});
    for (double z = -767.5; z < Form.z1; z += 0.5) allOdd &= odd({0, 0, z});
    // Vertices and edge midpoints are the hard cases, because several triangles share them. If a
    // single surface were counted by both triangles at an edge, the count would be 2 and the
    // parity even. The last step reads column 382 through vertex[1], so the lattice needs at least
    // 476 rows and 383 columns.
    for (int row = 10; row <= 475; row += 5) {
        for (int column = 9; column <= 381; column += 4) {
            const LatticeVertex* vertex = &fold.vertices[row * Form.columns + column];
            allOdd &= odd(vertex[0].position);
            allOdd &= odd(0.5 * (vertex[0].position + vertex[1].position));
        }
    }
    return allOdd;
}

// From the jaw's floor straight up: the first rock met is the underside that the column knows.
void verifyThroat(VerifyContext& context, const FoldBody& fold, Vec3 jaw) {
    constexpr double hullTop = 3.1;
    const double ceiling = queryRockColumn(fold, jaw).ceilingAbove, climb = ceiling - jaw.y + 8;
    // The probe starts at the hull's top and the extra 8 m carry it past the underside. With the
    // jaw at 32 and the ceiling at 60, climb is 36, the cast starts at 35.1 and hits after 24.9 m,
    // so y becomes 56.9, which is the ceiling less 3.1.
    const Vec3 start = jaw + hullTop * WorldUp;
    const RockHit hit = castSegmentRockForms(start, start + climb * WorldUp, true);
    const double y = hit.found() ? jaw.y + hit.fraction * climb : jaw.y;
    runLog() << "centre climb probe y=" << y << " reference=" << ceiling - hullTop << std::endl;
    reportCheck(
        context,
        hit.found() && y <= ceiling - 3.08 && y > ceiling - 3.5 && std::abs(y - (ceiling - hullTop)) < 0.001,
        "original centre clearance to underside");
}

// The hall hangs in the jaw, rises against its roof and stays below it, and comes away straight down.
void verifyClimbUnderJaw(VerifyContext& context, const FoldBody& fold, Vec3 jaw) {
    constexpr double hullHeight = 11.258;
    const RockColumn column = queryRockColumn(fold, jaw);
    const double floor = rockColumnFloor(column), ceiling = column.ceilingAbove;
    JourneyState journey;
    resetJourneyAtStart(journey);
    // Halfway between the jaw point and the ceiling. The reset has to come first, because the
    // hover takes over the heading it leaves.
    hoverAt(journey, {jaw.x, (ceiling + jaw.y) / 2, jaw.z}, journey.heading);
    const Vec3 start = journey.shipPos;
    // The roof above the whole footprint sets the limit, as it may hang lower at the hull's rim
    // than on the centre line.
    const FootprintRockSpan span = probeFoldUnderFootprint(fold, start, journey.heading);
    const double highest = span.lowestAbove - hullHeight;
    bool sound = !rockColumnInside(column) && jaw.y < ceiling && span.straddling == 0 &&
                 start.y > span.highestBelow && highest > start.y + 6;

    const auto lift = [&](double axis) { holdControls(journey, {.liftAxis = axis, .heldShift = true}, 1); };
    // One tick at a time, so that the height is tested after each; a single run of 300 ticks would
    // hide a passage through the rock on the way.
    for (int tick = 0; tick < 300; ++tick) {
        lift(1);
        const double y = journey.shipPos.y;
        sound &= y <= ceiling - 3.08 && y >= floor && y <= highest + 1e-4;
    }
    runLog() << "underjaw fixture floor=" << floor << " ceiling=" << ceiling << " top=" << column.top
             << " ruler=" << highest << " after climb=" << journey.shipPos.y << " hits=" << journey.contacts
             << std::endl;
    // Staying below the roof is not enough: the hall must also end within 12 mm of the limit and
    // have touched rock, or a climb that stalled early would pass.
    reportCheck(context, sound && std::abs(journey.shipPos.y - highest) < 0.012 && journey.contacts > 0,
                "no teleport through undercut on climb");

    const Vec3 top = journey.shipPos;
    for (int tick = 0; tick < 45; ++tick) lift(-1);
    const Vec3 moved = journey.shipPos - top;
    reportCheck(context,
                -moved.y > 6 && horizontalLength(moved) < 0.001 && journey.shipPos.y >= span.highestBelow,
                "back away from undercut without lateral kick");
}

}  // namespace

void verifyFoldDrainage(VerifyContext& context) {
    const FoldBody& fold = getFold();
    verifyRunoff(context, fold.runoff);
    runLog() << "Fold vertices=" << fold.vertices.size() << " triangles=" << 2 * Cells
             << " acceleration_bytes=" << 4 * (fold.cellStarts.size() + fold.triangleIds.size()) << std::endl;

    verifyFoldTiles(context, fold);

    const SurfaceScan surface(fold);
    const ColumnScan columns = scanColumns(fold);
    reportCheck(context, columnsHaveOddCrossings(fold), "shared edges and re-entrant column parity");
    // Rounding can push the product of two unit vectors just past 1, where acos gives no number.
    const double steepest = std::acos(std::clamp(surface.sharpestCosine, -1.0, 1.0)) * 180 / Pi;
    runLog() << "fold tested segments=" << 3 * Cells << " penetrations=" << surface.penetrations
             << " steep turns=" << surface.steepTurns << " max dihedral deg=" << steepest << std::endl;
    reportCheck(context, surface.penetrations == 0, "no intersecting folded edges");
    reportCheck(context, surface.steepTurns == 0 && surface.largestArea <= 96,
                "no abrupt folded seams or oversized facets");

    runLog() << "fold triangle area range=" << surface.smallestArea << "," << surface.largestArea
             << " downward=" << surface.downward << " projected re-entrant samples=" << columns.underOverhangs
             << " sampled crossings missed=" << surface.missed
             << " biggest jaw opening=" << columns.jawOpening << " at " << columns.jaw.x << ","
             << columns.jaw.y << "," << columns.jaw.z << std::endl;
    reportCheck(context, columns.covered && surface.smallestArea > 1e-6 && surface.missed == 0,
                "fold triangle sampling and coverage");
    const bool openJaw = columns.jawOpening > 32;
    reportCheck(context, surface.downward > 100 && openJaw && columns.underOverhangs > 64,
                "chin underside and open throat");
    // Without an opening there may be no valid jaw point to start from, and the report above has
    // already failed.
    if (!openJaw) return;
    verifyThroat(context, fold, columns.jaw);
    verifyClimbUnderJaw(context, fold, columns.jaw);
}
