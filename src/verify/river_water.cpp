// The great river: it runs downhill between its banks, its meshes join, and one can walk beside it from end
// to end.
#include <algorithm>
#include <array>
#include <ostream>
#include <vector>

#include "foundation/run_log.h"
#include "foundation/shaping.h"
#include "verify/scripted_walks.h"
#include "verify/suites.h"
#include "world/layout/grid.h"
#include "world/layout/river.h"
#include "world/layout/road.h"
#include "world/surface/surface.h"
#include "world/water/tile_water.h"

namespace {

// The sign of z seen from the centreline, which picks one of the two arms and its bank.
constexpr int Sides[] = {-1, 1};

// Returns a world z, not a distance: a point on the bank beyond the water's edge. The margin past
// the edge is 3.5 where the ramp gives 0 and 8 where it gives 1.
double rimOffset(const RiverSection& section, double x, int side) {
    const double margin = 3.5 + 4.5 * ramp(x, 3260, 84);
    return section.centreZ + side * (margin + riverBankHalfWidth(section, side));
}

void verifyCentrelines(VerifyContext& context) {
    double highestBed = -100000000;
    int uphill = 0, dry = 0, samples = 0;
    for (const int side : Sides) {
        // Starts above any level so that the first sample can't count as uphill. It is set anew
        // for each arm, or the second would be compared with the far end of the first.
        double previous = 1000000000;
        samples = 0;
        for (double x = 32; x <= 3328; x += 0.5, ++samples) {
            const RiverSection section = riverCourseAt(x);
            const double bed =
                groundHeightAt({x, section.level, riverSideChannelCentre(section, side)}) - section.level;
            // The bed is measured from the water surface: negative means water above it, zero or
            // more means a dry spot.
            highestBed = std::max(highestBed, bed);
            uphill += section.level > previous + 1e-5;
            dry += bed >= 0;
            previous = section.level;
        }
    }
    runLog() << "two arms .5m samples per arm=" << samples << " max bed minus surface=" << highestBed
             << " uphill=" << uphill << " dry=" << dry << std::endl;
    reportCheck(context, uphill == 0 && dry == 0, "downhill wet centrelines");
}

// No part of the surface rises on its way, and both edges lie under the banks.
void verifyDescent(VerifyContext& context, const char* name, double from, double to, const char* title) {
    // Compares each of nine points across an arm with the same point a quarter metre earlier, so a
    // rise shows even when it touches just one edge. The extremes start far out of range, so the
    // first real value replaces them.
    double steepestRise = -1000000000, at = 0, highestBed = -1000000000, rimCover = 1000000000;
    for (const int side : Sides) {
        std::array<double, 9> levels{};
        for (double x = from; x <= to; x += 0.25) {
            const RiverSection section = riverCourseAt(x);
            const double width = riverBankHalfWidth(section, side);
            for (int j = 0; j < 9; ++j) {
                // The nine points run from the centreline (j = 0) to the arm's bank edge (j = 8):
                // with a width of 20, j = 4 lies 10 from the centreline.
                const double z = section.centreZ + j * width * 0.125 * side;
                const double level = riverSurfaceHeight(section, z), change = level - levels[j];
                // At the first x the stored levels are still zeros, not water, so no change is
                // counted there.
                if (x > from && change > steepestRise) {
                    steepestRise = change;
                    at = x;
                }
                levels[j] = level;
                // Only the point halfway out must have its bed under water; the others may lie
                // where ground covers the surface.
                if (j == 4) highestBed = std::max(highestBed, groundHeightAt({x, 0, z}) - level);
            }
            const double rim = rimOffset(section, x, side);
            // The surface is evaluated at the rim's own z, so the cover is how far the ground
            // stands above the water's height if it reached that far.
            rimCover = std::min(rimCover, groundHeightAt({x, 0, rim}) - riverSurfaceHeight(section, rim));
        }
    }
    runLog() << name << " 0.25m maximum delta_m=" << steepestRise << " at=" << at
             << " rim_cover_m=" << rimCover << " max_bed_relative_m=" << highestBed << std::endl;
    reportCheck(context, steepestRise <= 1e-5 && highestBed < 0 && rimCover > 0, title);
}

// Prints chosen cross sections for the reader of the log and checks nothing. A negative island
// half-width is printed as 0.
void logReaches() {
    for (const double x : {32, 760, 1030, 1072, 1112, 1810, 2400, 2840, 3328}) {
        const RiverSection section = riverCourseAt(x);
        runLog() << "reach " << x << ' ' << section.level << ' ' << section.centreZ
                 << " half-width=" << section.halfWidth << " rib=" << std::max(section.islandHalfWidth, 0.0)
                 << std::endl;
    }
}

// All tiles that the river may touch, west to east.
constexpr int Columns = 14, FirstRow = -8, LastRow = -4;
// Builds 14 by 5 tiles, column by column and in each column by rising z, and hands over each mesh
// with its tile's origin. Vertices are relative to that origin, and the mesh lives only as long as
// the call, so a reader must copy what it keeps.
template <class Read>
void forEachWaterTile(const Read& read) {
    for (int x = 0; x < Columns; ++x)
        for (int z = FirstRow; z <= LastRow; ++z) {
            const Vec3 origin{x * TileSize, 0, z * TileSize};
            MeshBuilder mesh;
            buildTileWaterMesh(mesh, origin);
            read(x, origin, mesh);
        }
}

// Collects each boundary twice, once from either side: the east edge of column 3 and the west edge
// of column 4 both go to boundary 4. Boundaries 0 and 14 have a tile on one side only and are left
// out of the comparison.
void verifyColumnBoundaries(VerifyContext& context) {
    using CrossSection = std::vector<std::pair<float, float>>;
    std::array<CrossSection, Columns + 1> west, east;  // of each boundary: as its two tiles draw it
    forEachWaterTile([&](int column, Vec3 origin, const MeshBuilder& mesh) {
        for (const MeshVertex& v : mesh.vertices) {
            if (v.material != RiverWater) continue;
            // z is shifted to world z so that points from different rows can be told apart and
            // compared. The comparisons here and below are exact, so both tiles must arrive at the
            // same floats, in the same order.
            const std::pair point{v.y, v.z + static_cast<float>(origin.z)};
            if (v.x == 0) west[column].push_back(point);
            if (v.x == static_cast<float>(TileSize)) east[column + 1].push_back(point);
        }
    });
    bool same = true;
    for (int boundary = 1; boundary < Columns; ++boundary)
        same = same && west[boundary].size() == 22 && west[boundary] == east[boundary];
    reportCheck(context, same, "water cross sections at all 13 signed column boundaries");
}

using WaterSection = std::array<Vec3, 22>;

// The strips' blocks of 44 vertices hold two cross sections, half of each in a row.
std::vector<WaterSection> drawnSections() {
    // Returns two cross sections for each strip, its start and its end, in world coordinates and
    // ordered by x.
    std::vector<WaterSection> sections;
    forEachWaterTile([&](int, Vec3 origin, const MeshBuilder& mesh) {
        // Stops at the first block that doesn't begin with river water, so the strips must come
        // first in the mesh and without gaps.
        for (std::size_t block = 0;
             block + 44 <= mesh.vertices.size() && mesh.vertices[block].material == RiverWater; block += 44)
            for (const std::size_t first : {block, block + 11}) {
                WaterSection section;
                for (std::size_t i = 0; i < section.size(); ++i) {
                    // Picks one section out of the two that share a row: for the first, i = 10
                    // reads vertex 10 and i = 11 reads vertex 22; for the second, these are 21 and
                    // 33.
                    const MeshVertex& v = mesh.vertices[first + i + (i < 11 ? 0 : 11)];
                    section[i] = origin + Vec3{v.x, v.y, v.z};
                }
                sections.push_back(section);
            }
    });
    // The end of one strip and the start of the next have the same x. A stable sort keeps such
    // equals in the order in which they were drawn.
    std::ranges::stable_sort(sections, {}, [](const WaterSection& section) { return section[0].x; });
    return sections;
}

void verifyJoinedSections(VerifyContext& context) {
    const std::vector<WaterSection> sections = drawnSections();
    const auto row = [](const WaterSection& section) { return tileIndexAt(section[0].z); };
    bool joined = !sections.empty();
    int rowChanges = 0;
    double widestGap = 0;
    // Takes a strip's start and end and the start of the next strip: i = 2 reads sections 0, 1 and
    // 2. A strip drawn twice would sort as start, start, end, end and fail the test that x grows.
    for (std::size_t i = 2; i < sections.size(); i += 2) {
        const WaterSection &start = sections[i - 2], &end = sections[i - 1], &next = sections[i];
        joined = joined && end[0].x > start[0].x && end[0].x == next[0].x;
        // Counts strips that end in another tile row than they start in. The check wants at least
        // one, so that the passage between rows is known to have been tried.
        rowChanges += row(end) != row(start);
        for (std::size_t k = 0; k < end.size(); ++k)
            widestGap = std::max(widestGap, vectorLength(next[k] - end[k]));
    }
    runLog() << "joined water sections=" << sections.size() / 2 << " z changes=" << rowChanges
             << " max gap m=" << widestGap << std::endl;
    reportCheck(context, joined && rowChanges != 0 && widestGap < 5e-5,
                "unique shared cross sections along both arms");
}

// Looks at the last stretch on both sides, where the ground at the rim must stand above the water
// level, and then at both ends of the river, where the bed on the centreline must rise above it
// and so hide the cut edge of the mesh.
void verifyEnds(VerifyContext& context) {
    double cover = 1000000;
    for (const int side : Sides)
        for (double x = 3288; x <= RiverMouth; x += 0.5) {
            const RiverSection section = riverCourseAt(x);
            cover = std::min(cover,
                             groundHeightAt({x, section.level, rimOffset(section, x, side)}) - section.level);
        }
    runLog() << "outlet minimum bank cover_m=" << cover << std::endl;
    reportCheck(context, cover > 0, "terminal pool extends under both banks");

    for (const double x : {RiverSource, RiverMouth}) {
        const RiverSection section = riverCourseAt(x);
        const double bed = groundHeightAt({x, 0, section.centreZ}) - section.level;
        runLog() << "channel cap at " << x << " bed above water=" << bed << std::endl;
        reportCheck(context, bed > 0, "end of water mesh under bank");
    }
}

// Walks the whole road as a player, eastwards in x for direction 1 and back for -1, aiming at a
// new road point for each metre of x: 3328 - 32 = 3296 targets. The first one missed ends the
// walk.
void verifyRoadOnFoot(VerifyContext& context, int direction) {
    RiverWalk walk;
    resetJourneyAtStart(walk.journey);
    const double start = direction > 0 ? 32 : 3328;
    Vec3 feet = roadPointAt(start);
    // The walker starts on the ground itself, whatever height the road point carries.
    feet.y = groundHeightAt(feet);
    walk.journey.playerPos = feet;
    bool arrived = true;
    // A target counts as reached within 0.051, and each has 64 ticks, a little over a second.
    for (int k = 1; k <= 3296 && arrived; ++k)
        arrived = walkToPoint(walk, roadPointAt(start + k * direction), 0.051, 64);
    const Vec3 end = walk.journey.playerPos;
    runLog() << "foot dir=" << direction << " distance=" << walk.metres << " endX=" << end.x
             << " endZ=" << end.z << " max step=" << walk.maxStep << " min dry margin=" << walk.minDry
             << std::endl;
    reportCheck(context, arrived && walk.minDry > 0, "walk around fall along continuous bank");
}

}  // namespace

void verifyRiverWater(VerifyContext& context) {
    verifyCentrelines(context);
    verifyDescent(context, "rapids", 1812, 2257, "rapid descends from point bar to last bend, edges buried");
    verifyDescent(context, "headwater", 33, 826, "descending upper reaches, buried edges");
    logReaches();
    verifyColumnBoundaries(context);
    verifyJoinedSections(context);
    verifyEnds(context);
    for (const int direction : {1, -1}) verifyRoadOnFoot(context, direction);
}
