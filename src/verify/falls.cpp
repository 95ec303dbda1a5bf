// Falling water and the rock beside it: the scarp with the river's double fall, and the outer fall that
// leaves the Fan Table.
#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <ostream>

#include "foundation/run_log.h"
#include "journey/start_planning.h"
#include "verify/sight_probes.h"
#include "verify/suites.h"
#include "world/layout/fall_stream.h"
#include "world/layout/grid.h"
#include "world/layout/river.h"
#include "world/rock/rock_body.h"
#include "world/rock/rock_casts.h"
#include "world/rock/rock_column.h"
#include "world/surface/sight_line.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"
#include "world/terrain/height_field.h"
#include "world/tiles/tile_mesh.h"
#include "world/water/falls_water.h"
#include "world/water/tile_water.h"

namespace {

constexpr double Infinite = std::numeric_limits<double>::infinity();

Vec3 positionOf(const MeshVertex& v) { return {v.x, v.y, v.z}; }

// ---- The scarp

constexpr int ScarpColumns = ScarpForm.columns, ScarpRows = ScarpForm.rows, TileCells = 96;

// Vertices lie row by row, so (2, 5) is entry 2 * ScarpColumns + 5.
const LatticeVertex& scarpVertex(const FoldBody& scarp, int row, int column) {
    return scarp.vertices[static_cast<std::size_t>(row) * ScarpColumns + column];
}

struct FaceFindings {
    bool faces = true;
    int vertices = 0;
    double positionError = 0, normalError = 0;
};

void compareVertex(const FoldBody& scarp, const MeshVertex& v, int tileZ, int row, int column,
                   FaceFindings& found) {
    // The three tiles from -7 to -5 follow one another on the scarp's rows: row 96 of tile -7 and
    // row 0 of tile -6 both lead to rock row 96, so the two tiles are held to the same edge.
    const LatticeVertex& rock = scarpVertex(scarp, TileCells * (tileZ + 7) + row, column);
    // The mesh counts from its tile's corner, the rock from the world's origin.
    const Vec3 place = positionOf(v) + Vec3{ScarpForm.x0, 0, TileSize * tileZ};
    ++found.vertices;
    found.positionError = std::max(found.positionError, vectorLength(place - rock.position));
    found.normalError = std::max(found.normalError, vectorLength(Vec3{v.nx, v.ny, v.nz} - rock.normal));
    if (v.material != TileGround) found.faces = false;

    // The rim of the three tiles: their first and last columns, and the outer row at both ends.
    // There the rock has to meet the height lattice, or a gap would open towards the neighbours.
    const bool atEnd = (tileZ == -7 && row == 0) || (tileZ == -5 && row == TileCells);
    if (column != 0 && column != TileCells && !atEnd) return;
    const Vec3 ground{ScarpForm.x0 + column * LatticePitch,
                      latticeHeight(ScarpForm.latticeI + column, TileCells * tileZ + row),
                      TileSize * tileZ + row * LatticePitch};
    found.positionError = std::max(found.positionError, vectorLength(ground - place));
}

// Checks that a cell is two triangles split along the same diagonal, in a fixed order. Cell (1, 2)
// has v = 99 and must read 99, 196, 100, 100, 196, 197, from index 588 on. The caller makes sure
// that the mesh has enough indices.
bool inLatticeOrder(const MeshBuilder& mesh) {
    constexpr std::uint32_t stride = TileCells + 1;
    for (std::uint32_t row = 0; row < TileCells; ++row)
        for (std::uint32_t column = 0; column < TileCells; ++column) {
            const std::uint32_t v = stride * row + column;
            const std::array expected{v, v + stride, v + 1, v + 1, v + stride, v + stride + 1};
            if (!std::equal(expected.begin(), expected.end(),
                            mesh.indices.begin() + 6 * (TileCells * row + column)))
                return false;
        }
    return true;
}

void verifyScarpFaces(VerifyContext& context, const FoldBody& scarp) {
    FaceFindings found;
    for (const int tileZ : {-7, -6, -5}) {
        const MeshBuilder mesh = buildTerrainTile({{4, tileZ}, TileCells}).mesh;
        // Must come before the loops, which index without a check. More than 9409 vertices or
        // 55296 indices are allowed; what follows them is not compared.
        if (mesh.vertices.size() < (TileCells + 1) * (TileCells + 1) ||
            mesh.indices.size() < 6 * TileCells * TileCells) {
            found.faces = false;
            continue;
        }
        for (int row = 0; row <= TileCells; ++row)
            for (int column = 0; column <= TileCells; ++column)
                compareVertex(scarp, mesh.vertices[(TileCells + 1) * row + column], tileZ, row, column,
                              found);
        found.faces = found.faces && inLatticeOrder(mesh);
    }
    runLog() << "cliff rendered_vertices=" << found.vertices << " position_error=" << found.positionError
             << " normal_error=" << found.normalError << std::endl;
    reportCheck(context, found.faces && found.positionError < 2.6e-4 && found.normalError < 1e-5,
                "cliff face index and shared edges");
}

// Does the surface cut through one of its own edges?
bool edgeIsPierced(const FoldBody& scarp, Vec3 a, Vec3 b) {
    // Leaves out the ends, where the triangles around a shared vertex would count as hits.
    const Vec3 shrink = 5e-6 * (b - a);
    return castSegment(scarp, a + shrink, b - shrink, false).found();
}

// Positive for a turn from +x towards +z, the sense in which a cell seen from above runs from
// beside to under.
double turnInPlan(Vec3 a, Vec3 b) { return a.x * b.z - a.z * b.x; }

void verifyScarpSurface(VerifyContext& context, const FoldBody& scarp) {
    int edges = 0, crossed = 0, downward = 0;
    const auto at = [&](int row, int column) { return scarpVertex(scarp, row, column).position; };
    const auto tryEdge = [&](Vec3 a, Vec3 b) {
        ++edges;
        crossed += edgeIsPierced(scarp, a, b);
    };
    // A vertex tries the edge to its right, the one below and its cell's diagonal, so an edge
    // shared by two triangles is tried once.
    for (int i = 0; i < ScarpRows; ++i)
        for (int j = 0; j < ScarpColumns; ++j) {
            const bool right = j + 1 < ScarpColumns, below = i + 1 < ScarpRows;
            if (right) tryEdge(at(i, j), at(i, j + 1));
            if (below) tryEdge(at(i, j), at(i + 1, j));
            if (!right || !below) continue;
            const Vec3 first = at(i, j), beside = at(i, j + 1), under = at(i + 1, j), last = at(i + 1, j + 1);
            tryEdge(beside, under);
            // A triangle whose sense is reversed in plan faces down. The second is measured from
            // the opposite corner, hence the opposite sign: a flat unit cell gives +1 for the
            // first and -1 for the second, and neither counts.
            downward += turnInPlan(beside - first, under - first) < 0;
            downward += turnInPlan(beside - last, under - last) > 0;
        }

    int columns = 0, invalid = 0;
    for (int row = 0; - 1791.81 + 3.21 * row < ScarpForm.z1; ++row)
        for (int column = 0; 1024.17 + 1.92 * column < ScarpForm.x1; ++column) {
            const RockColumn line =
                queryRockColumn(scarp, {1024.17 + 1.92 * column, 0, -1791.81 + 3.21 * row});
            ++columns;
            // A vertical line from the sky down into rock passes the surface an odd number of
            // times: once on plain ground, three times through an overhang. An even count means a
            // hole or a doubled face.
            invalid += line.crossings % 2 == 0 || !std::isfinite(line.top) || line.top < 0;
        }
    runLog() << "cliff edges=" << edges << " crossed=" << crossed << " columns=" << columns
             << " invalid=" << invalid << " downward=" << downward << std::endl;
    // At least 251 downward triangles are demanded, so a scarp without its overhang fails too.
    reportCheck(context, invalid == 0 && crossed == 0 && downward >= 251,
                "cliff penetration and column parity");
}

// ---- The river's falls, on both sides of their island

double islandEdge(const RiverSection& section, int side) {
    // A negative half-width counts as no island, and the channel then reaches to the centre line.
    return std::max(0.0, riverIslandHalfWidth(section, side));
}
double channelWidth(double x, int side) {
    const RiverSection section = riverCourseAt(x);
    return riverBankHalfWidth(section, side) - islandEdge(section, side);
}

// Metres to the water's edge; negative in water.
double besideChannel(const RiverSection& section, double z) {
    const int side = z > section.centreZ ? 1 : -1;
    const double away = std::abs(z - section.centreZ);
    // The larger of the two distances counts. With an island out to 10 and a bank at 30, 25 from
    // the centre gives -5, in water; 8 gives 2, on the island; 33 gives 3, beyond the bank.
    return std::max(riverIslandHalfWidth(section, side) - away, away - riverBankHalfWidth(section, side));
}

void verifyFallChannel(VerifyContext& context, int side, const std::string& name) {
    int sheets = 0, dry = 0;
    double smallestGap = 1e9;
    for (int n = 0; n <= 160; ++n) {
        const double x = FallsLip + 0.25 * n;
        const RiverSection section = riverCourseAt(x);
        const double middle = riverSideChannelCentre(section, side),
                     width = riverBankHalfWidth(section, side) - islandEdge(section, side);
        // 17 places across, out to 8 * 0.05 = 0.4 of the width on each side of the middle, which
        // makes the central 80 percent.
        for (int j = -8; j <= 8; ++j) {
            const double gap = section.level - groundHeightAt({x, section.level, middle + j * 0.05 * width});
            ++sheets;
            dry += gap <= 0;
            smallestGap = std::min(smallestGap, gap);
        }
    }

    const Vec3 roadEye = roadReferenceEye(), trailEye = startEye();
    int fromTrail = 0, fromRiver = 0;
    for (int j = 0; j < 20; ++j) {
        // The root sets the probes closer together towards the foot: the first is 6.3 past the
        // lip, the last 39.5.
        const double x = FallsLip + 40 * std::sqrt((j + 0.5) / 20);
        const RiverSection section = riverCourseAt(x);
        const Vec3 target{x + 1, section.level, riverSideChannelCentre(section, side)};
        fromTrail += sightLinePasses(checkSightLine(trailEye, target, 0.35));
        fromRiver += sightLinePasses(checkSightLine(roadEye, target, 0.35));
    }
    runLog() << "fall " << name << " lip_width=" << channelWidth(FallsLip, side)
             << " pool_width=" << channelWidth(FallsFoot, side) << " sheets=" << sheets << " dry=" << dry
             << " minimum_gap=" << smallestGap << " trail_probes=" << fromTrail
             << "/20 river_probes=" << fromRiver << "/20" << std::endl;
    reportCheck(context, dry == 0 && smallestGap > 0, name + " fall central 80 percent clear of rock");
    reportCheck(context, fromTrail >= 15 && fromRiver >= 15, name + " fall visible span from both banks");
}

void verifyFallStreams(VerifyContext& context, int side, const std::string& name) {
    constexpr int streams = 19;
    constexpr double gravity = 4.905;  // half of it, m/s2
    // From RiverFall = gravity * t * t, with gravity already halved.
    const double fallTime = std::sqrt(RiverFall / gravity);
    int fromCrest = 0, intoWater = 0, dry = 0, errors = 0;
    double clear = Infinite, poolMargin = Infinite;
    for (int m = 0; m < streams; ++m) {
        const FallStrand strand = buildFallCliff(side, m);
        const double x0 = strand.startX, y0 = strand.topLevel, z0 = strand.startZ;
        fromCrest += besideChannel(riverCourseAt(x0), z0) < 0 && std::abs(y0 - RiverLipLevel) < 0.001;

        const double x1 = x0 + strand.run, z1 = z0 + strand.drift;
        const RiverSection pool = riverCourseAt(x1);
        const double beside = besideChannel(pool, z1);
        poolMargin = std::min(poolMargin, -beside);
        // A strand must end in water, at the pool's own level to 1 mm, with the bed below that.
        intoWater += beside < 0 && std::abs(pool.level - (y0 - RiverFall)) < 0.001 &&
                     groundHeightAt({x1, 0, z1}) < y0 - RiverFall;

        for (int b = 0; b <= 64; ++b) {
            const double t = b / 64.0, seconds = t * fallTime;
            // The drift grows a little faster than time: halfway it has reached 0.84 * 0.5 = 0.42
            // of the whole, at the end all of it.
            const Vec3 p{x0 + strand.run * t, y0 - RiverFall * t * t,
                         z0 + (0.32 * t + 0.68) * strand.drift * t};
            const double above = p.y - groundHeightAt(p);
            dry += above <= 0;
            clear = std::min(clear, above);
            // The same height computed in seconds under free fall; a fallTime that did not belong
            // to RiverFall would show here.
            errors += std::abs(y0 - gravity * seconds * seconds - p.y) > 1e-4;
        }
    }
    runLog() << "streams " << name << " count=" << streams << " from_crest=" << fromCrest
             << " into_water=" << intoWater << " clear_m=" << clear << " pool_margin_m=" << poolMargin
             << " dry=" << dry << " errors=" << errors << std::endl;
    reportCheck(context, dry == 0 && errors == 0 && fromCrest == streams && intoWater == streams,
                name + " detached water enters the plunge pool");
}

// ---- The outer fall

struct OuterFindings {
    // The steps along the stream set the expected faces, the meshes give the real ones, and the
    // two must agree. The other counts are faults and must stay 0.
    int faces = 0, expectedFaces = 0, inverted = 0;
    int gaps = 0, rims = 0, rises = 0, missing = 0, lost = 0;
    double levelError = 0;
};

// The banks hold the stream, but for the lip, which it covers.
bool rimHolds(const StreamSection& section, double stepStart, int side) {
    const double z = -section.s;
    // From 382 on the upper reach the test turns round: the ground just inside the edge must lie
    // under the water, so that the stream flows over and is not held back.
    if (!section.isLowerReach && stepStart >= 382)
        return groundHeightAt({section.centreX + side * 0.968 * section.halfWidth, section.level, z}) <
               section.level - 0.01;
    const double x = section.centreX + side * (fallStreamMargin(section) + section.halfWidth);
    return groundHeightAt({x, section.level, z}) > section.level + 0.05;
}

void walkReach(bool isLowerReach, OuterFindings& found) {
    const StreamReach& reach = streamReach(isLowerReach);
    // High enough that the first section of a reach cannot count as a rise.
    double previous = 1e6, step = 0;
    for (double start = reach.start; start < reach.end; start += step) {
        // These steps have to be those of the water mesh, since the 36 faces added for each are
        // compared with what readStreamFaces counts.
        step = !isLowerReach && start >= 376 ? 0.5 : 2;
        const StreamSection section = fallStreamSpanAt(start + step / 2, isLowerReach);
        found.expectedFaces += 36;
        found.rises += previous < section.level - 1e-5;
        previous = section.level;
        if (section.halfWidth > 6 && (!isLowerReach || start >= 420)) {
            const Vec3 middle{section.centreX, section.level, -section.s};
            const double top = topSurfaceHeightAt(middle);
            // Written as a negation, so that a height that is not a number counts as a gap.
            found.gaps += !(std::abs(top - section.level) <= 1e-4 && waterSignedDistance(middle) < 0 &&
                            groundHeightAt(middle) < top - 0.25);
        }
        for (const int side : {1, -1}) found.rims += !rimHolds(section, start, side);
    }
}

// Reads the stream's triangles out of one tile's water mesh; the material of the first corner
// decides which belong to it.
void readStreamFaces(std::int64_t tileX, std::int64_t tileZ, OuterFindings& found) {
    const Vec3 origin = TileKey{tileX, tileZ}.origin();
    MeshBuilder mesh;
    buildTileWaterMesh(mesh, origin);
    for (std::size_t i = 0; i < mesh.indices.size(); i += 3) {
        const auto corner = [&](int k) { return positionOf(mesh.vertices[mesh.indices[i + k]]); };
        if (mesh.vertices[mesh.indices[i]].material != StreamWater) continue;
        const Vec3 u = corner(0), v = corner(1), w = corner(2);
        // Counts triangles that do not face up, those without area in plan included.
        found.inverted += (w.x - u.x) * (v.z - u.z) - (v.x - u.x) * (w.z - u.z) <= 0;
        const Vec3 middle = origin + (1.0 / 3) * (u + v + w);
        const double s = -middle.z;
        // Between 396 and 420 s alone does not tell the reach, so a middle at height 496 is taken
        // for the lower one.
        const bool isLowerReach = s >= 420 || (s >= 396 && std::abs(middle.y - 496) < 1e-5);
        found.levelError =
            std::max(found.levelError, std::abs(middle.y - fallStreamSpanAt(s, isLowerReach).level));
        ++found.faces;
    }
}

// A strand has to leave within the lip's width and come down on the lower reach, where the surface
// is at 496 and the bed more than 1 m below.
bool filamentLands(const StreamStrand& strand) {
    const StreamSection lip = fallStreamUpperAt(FallStreamLip);
    if (std::abs(strand.lipX - lip.centreX) - lip.halfWidth > 1e-4) return false;
    const double s = FallStreamLip + strand.fallThrow;
    const Vec3 landing{strand.lipX + strand.drift, 496, -s};
    return streamReachDistance(fallStreamLowerAt(s), landing.x) <= 1e-4 &&
           std::abs(topSurfaceHeightAt(landing) - 496) <= 1e-4 && groundHeightAt(landing) + 1 < 496;
}

}  // namespace

void verifyCliffAndFalls(VerifyContext& context) {
    const FoldBody& scarp = getScarp();
    verifyScarpFaces(context, scarp);
    verifyScarpSurface(context, scarp);
    for (const auto& [side, name] : {std::pair{-1, "south"}, {1, "north"}}) {
        verifyFallChannel(context, side, name);
        verifyFallStreams(context, side, name);
    }
}

void verifyOuterFall(VerifyContext& context) {
    OuterFindings found;
    const TilePlan plan = planTileRequests({-3381, 496, -420}, {});
    for (const bool isLowerReach : {false, true}) walkReach(isLowerReach, found);
    for (int z = -6; z <= 0; ++z)
        for (const int x : {-14, -13}) {
            // Leaves z from -4 to 0 in column -14 and from -6 to -2 in column -13, ten tiles.
            // Stream faces in another tile would be missing from the count.
            if (x == -14 ? z < -4 : z > -2) continue;
            const auto planned = plan.find({x, z, 1});
            const int wanted = x == -14 && z == -2 ? 96 : 48;
            // Counts a tile that is absent from the plan or planned with too low a number: (-14,
            // -2) needs 96, the other nine 48.
            found.missing += planned == plan.end() || planned->second < wanted;
            readStreamFaces(x, z, found);
        }
    for (int i = 0; i < 17; ++i) found.lost += !filamentLands(channelFeature(i));
    runLog() << "Outer fall faces=" << found.faces << "/" << found.expectedFaces
             << " level error=" << found.levelError << " gaps=" << found.gaps << " rim=" << found.rims
             << " upstream rises=" << found.rises << " missing=" << found.missing
             << " submerged plumes lost=" << found.lost << std::endl;
    reportCheck(context, found.gaps == 0 && found.rises == 0 && found.rims == 0 && found.missing == 0,
                "Fan Table wet crest, clear face, continuous descent to the tarn");
    reportCheck(context, found.inverted == 0 && found.faces == found.expectedFaces && found.levelError < 1e-4,
                "Fan Table flow geometry agrees with contact surface");
    reportCheck(context, found.lost == 0, "Fan Table filaments enter the plunge pool");
}
