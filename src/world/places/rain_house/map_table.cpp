// The relief of the valley on the map table of the Rain House, 1 to 7700 in plan, with rivers and routes.
// Metres from the site; the model lies turned half round.
#include <algorithm>
#include <array>

#include "foundation/shaping.h"
#include "world/layout/channel.h"
#include "world/layout/low_pass.h"
#include "world/layout/reed_bend.h"
#include "world/layout/river.h"
#include "world/layout/sites.h"
#include "world/places/ornaments.h"
#include "world/places/palette.h"
#include "world/places/rain_house/parts.h"
#include "world/places/site_meshes.h"
#include "world/surface/surface.h"

using namespace places;

namespace {

// Samples the ground of the valley on a grid, shrinks it to a model on the table, and lays rivers,
// routes and markers over it. The heights are sampled once into a Relief, which is then handed to
// each later step. Whatever lies on the model gets its place from mapTablePoint, which reads the
// same triangles as the mesh, so strips and posts follow the surface. Small fixed lifts stack the
// layers: water at 0.0021, routes at 0.0038, pins at 0.0052.
constexpr int Columns = 66, Rows = 49;
// The grid runs from x = -5376 to -5376 + 65 * 128 = 2944 and from z = -4416 to -4416 + 48 * 108 =
// 768.
constexpr double FirstX = -5376, FirstZ = -4416, PitchX = 128, PitchZ = 108;  // of the grid, in the world
// Centre of that grid, (-5376 + 2944) / 2 and (-4416 + 768) / 2; it must follow any change to the
// origin, pitch or counts, or the model slides off its frame.
constexpr double MiddleX = -1216, MiddleZ = -1824;
// Heights shrink more than the plan, so slopes on the model are about 0.38 times as steep as the
// real ones.
constexpr double Scale = 1.0 / 7700, HeightScale = 1.0 / 20100;
constexpr Vec3 ModelMiddle{-28.35, 1.702, -5.11};  // on the table's surface

// Subtracting the world point from the middle, not the reverse, is what turns the model half
// round: the east edge at x = 2944 lands 0.54 towards negative x.
constexpr Vec3 tablePlan(double worldX, double worldZ) {
    return ModelMiddle + Vec3{(MiddleX - worldX) * Scale, 0, (MiddleZ - worldZ) * Scale};
}

// Heights of the model above the table, in the order of the rows.
class Relief {
  public:
    Relief() {
        // Ground at 100.02 m becomes 3200.64 steps, rounds to 3201 and gives 100.03125 / 20100 +
        // 0.004 = 0.00898. The added 0.004 is the thickness of the model under ground at zero
        // height.
        for (int row = 0; row < Rows; ++row)
            for (int column = 0; column < Columns; ++column) {
                const Vec3 point{FirstX + PitchX * column, 1e4, FirstZ + PitchZ * row};
                // The model is carved in steps of 1/32 m of the real height.
                heights[row * Columns + column] =
                    std::round(groundHeightAt(point) * 32) / 32 * HeightScale + 0.004;
            }
    }

    // Clamping lets callers ask for neighbours past the rim: row -1 reads row 0, so the normals
    // need no special case there.
    double at(int row, int column) const {
        return heights[std::clamp(row, 0, Rows - 1) * Columns + std::clamp(column, 0, Columns - 1)];
    }
    Vec3 point(int row, int column) const {
        return tablePlan(FirstX + PitchX * column, FirstZ + PitchZ * row) + at(row, column) * WorldUp;
    }

  private:
    std::array<double, Columns * Rows> heights;
};

// The surface of the model over a point of the world.
Vec3 mapTablePoint(const Relief& relief, double x, double z) {
    // The limit just below the last line keeps the cell index at 64 or less, so column + 1 is
    // still a real column. Only the height is clamped; a point outside the grid keeps its own
    // place in plan.
    const double u = std::clamp((x - FirstX) / PitchX, 0.0, Columns - 1.0001);
    const double w = std::clamp((z - FirstZ) / PitchZ, 0.0, Rows - 1.0001);
    const int column = static_cast<int>(u), row = static_cast<int>(w);
    const double fu = u - column, fw = w - row;
    const double h10 = relief.at(row, column + 1), h01 = relief.at(row + 1, column);
    // Blends the three corners of the triangle that holds the point, split along the same diagonal
    // as the mesh. With fu = 0.5 and fw = 0.25 the weights are 0.25, 0.5 and 0.25 for the near
    // corner, h10 and h01. A plain four-corner blend would let strips dip under the surface or
    // hover over it.
    const double height =
        fu + fw <= 1 ? (1 - fu - fw) * relief.at(row, column) + fu * h10 + fw * h01
                     : (fu + fw - 1) * relief.at(row + 1, column + 1) + (1 - fw) * h10 + (1 - fu) * h01;
    return tablePlan(x, z) + height * WorldUp;
}

std::uint32_t reliefColour(double height) {
    static constexpr std::uint32_t bands[] = {0x245461, 0x517374, 0x67806B, 0x587262, 0x435B50, 0x9D8051,
                                              0x795F4B, 0xA07355, 0x976337, 0xDDAD6A, 0xE8C995};
    return bands[std::clamp(static_cast<int>(std::floor((height - 0.004) * 125)), 0, 10)];
}

void addReliefModel(const Relief& relief, MeshBuilder& mesh) {
    for (int row = 0; row < Rows; ++row) {
        for (int column = 0; column < Columns; ++column) {
            // Lower column minus higher, because the half turn puts the lower column at the
            // greater x of the model; dz follows the same rule.
            const double dx = relief.at(row, column - 1) - relief.at(row, column + 1);
            const double dz = relief.at(row - 1, column) - relief.at(row + 1, column);
            constexpr double stepX = 2 * PitchX * Scale, stepZ = 2 * PitchZ * Scale;
            // The slope normal (-dx / stepX, 1, -dz / stepZ) multiplied through by stepX * stepZ,
            // which avoids the divisions.
            const Vec3 normal = normalize3({-stepZ * dx, stepX * stepZ, -stepX * dz});
            const std::uint32_t n = addVertex(mesh, relief.point(row, column), normal,
                                              {reliefColour(relief.at(row, column)), Paint});
            // A vertex closes the cell behind it, and those in the first row or column have none.
            // The index sums below count on vertices being added row by row without others in
            // between.
            if (row == 0 || column == 0) continue;
            addTriangleIndices(mesh, n - Columns - 1, n - 1, n - Columns);
            addTriangleIndices(mesh, n - Columns, n - 1, n);
        }
    }
    const auto addSkirt = [&](Vec3 a, Vec3 b) {
        addQuad(mesh, {a.x, ModelMiddle.y, a.z}, a, b, {b.x, ModelMiddle.y, b.z}, {0x814129, Timber});
    };
    // The four calls in these two loops go round the outline in one direction, which gives all the
    // skirts the same winding.
    for (int column = 0; column < Columns - 1; ++column) {
        addSkirt(relief.point(0, column), relief.point(0, column + 1));
        addSkirt(relief.point(Rows - 1, column + 1), relief.point(Rows - 1, column));
    }
    for (int row = 0; row < Rows - 1; ++row) {
        addSkirt(relief.point(row + 1, 0), relief.point(row, 0));
        addSkirt(relief.point(row, Columns - 1), relief.point(row + 1, Columns - 1));
    }
}

// Water from one point of the world to the next; none beyond the model's edges.
void addWaterLine(const Relief& relief, MeshBuilder& mesh, Vec3 from, Vec3 to, double width,
                  std::uint32_t colour) {
    // A piece with either end past a limit is dropped whole, not trimmed. The limits lie 31 m
    // inside the grid's edges, and the river's last piece ends at x = 2912, just short of one.
    if (std::min(from.z, to.z) < -4385 || std::max(from.x, to.x) > 2913) return;
    const Vec3 a = mapTablePoint(relief, from.x, from.z), b = mapTablePoint(relief, to.x, to.z);
    // Both ends reach a little further, so that consecutive strips overlap and no crack opens at a
    // bend.
    const Vec3 lift = 0.0021 * WorldUp, overlap = 0.00029 * normalize3(b - a);
    addFlatStrip(mesh, a + lift - overlap, b + lift + overlap, width, {colour, Paint});
}

void addMapTableRiver(const Relief& relief, MeshBuilder& mesh) {
    constexpr std::uint32_t water = 0x789FBD, foam = 0xEFF9EC;
    const auto middle = [](double x, int side) {  // of the water on this side of the island
        // The two smooth steps multiply to a weight that grows from 823 to 933 and fades from 1113
        // to 1154. Outside that stretch both sides fall on the common centre line.
        const RiverSection river = riverCourseAt(x);
        const double base = river.centreZ + river.shiftA + river.shiftB;
        return Vec3{x, 0,
                    base + (riverSideChannelCentre(river, side) - base) * smoothStep(823, 933, x) *
                               smoothStep(1154, 1113, x)};
    };
    for (int i = 0; i < 120; ++i) {
        const double x0 = 32 + 24 * i, x1 = x0 + 24;
        // By whole pieces, the island spans x = 800 to 1160 and the falls x = 1040 to 1160.
        // Elsewhere the second side is skipped, since it would lie exactly on the first.
        const bool falls = x1 > 1053 && x0 < 1144, island = x0 < 1154 && x1 > 823;
        for (const int side : {-1, 1}) {
            if (side > 0 && !island) continue;
            addWaterLine(relief, mesh, middle(x0, side), middle(x1, side), falls ? 0.0086 : 0.0059,
                         falls ? foam : water);
        }
    }
    for (int i = 0; i < 91; ++i) {
        const double from = -659 + 17 * i, to = from + 17;
        const ChannelStation a = channelStationAt(from), b = channelStationAt(to);
        const auto addArm = [&](double za, double zb) {
            addWaterLine(relief, mesh, {channelX(from, za), 0, za}, {channelX(to, zb), 0, zb}, 0.0048, water);
        };
        addArm(a.centreZ, b.centreZ);
        if (-178 <= from && from <= 544) addArm(a.armCentreZ, b.armCentreZ);
    }
}

void drawMapTableRoute(const Relief& relief, MeshBuilder& mesh, Vec3 from, Vec3 to, std::uint32_t colour,
                       bool broken) {
    // Short pieces make the strip follow the relief; a leg of 370 m is cut into 10. The y of the
    // ends has no effect on its height, which comes from the model.
    const int pieces = std::max(2, static_cast<int>(std::ceil(horizontalLength(to - from) / 37)));
    Vec3 point = mapTablePoint(relief, from.x, from.z);
    for (int i = 0; i < pieces; ++i) {
        const Vec3 at = from + static_cast<double>(i + 1) / pieces * (to - from);
        const Vec3 next = mapTablePoint(relief, at.x, at.z);
        // Broken routes show five pieces and leave out four.
        if (!broken || i % 9 <= 4)
            addFlatStrip(mesh, point + 0.0038 * WorldUp, next + 0.0038 * WorldUp, broken ? 0.009 : 0.012,
                         {colour, broken ? Metal : Paint});
        // Moves on even when a piece is left out, or the next dash would stretch back across the
        // gap.
        point = next;
    }
}

// `place` is a mooring place, which gives the band its colour.
void addMapTableMarkerPost(const Relief& relief, MeshBuilder& mesh, Vec3 at, int place) {
    const bool site = place != ReedBend;
    const std::uint32_t band = site ? SiteAnchorTable[place].colour : Straw;
    const double material = site ? siteGlass(place) : Polished;
    // The first ring lies 0.011 below the surface, so the foot stays buried on sloping ground.
    const LatheRing post[] = {{-0.011, 0.024, Soot, Paint},    {0.006, 0.023, Bronze, Metal},
                              {0.011, 0.014, Straw, Polished}, {0.014, 0.013, band, material},
                              {0.031, 0.012, band, material},  {0.033, 0.016, Brass, Metal},
                              {0.037, 0.007, Bronze, Metal},   {0.046, 0, Brass, Polished}};
    buildLathe(mesh, mapTablePoint(relief, at.x, at.z), post, 12);
}

void addMapTableMarkers(const Relief& relief, MeshBuilder& mesh) {
    constexpr Vec3 rainHouse = SiteAnchorTable[RainHouse].position,
                   steps = SiteAnchorTable[WindSteps].position;
    constexpr Vec3 camp = SiteAnchorTable[FoldCamp].position;
    constexpr Vec3 overFalls{1394, 517, -1272}, overSummit{1616, 1478, -449}, crossing{344, 0, -659};
    constexpr Vec3 saddle{-2900, 1125, -670}, bend{-2710, 781, -2871};
    struct Route {
        Vec3 from, to;
        std::uint32_t colour;
        bool broken = false;
    };
    static constexpr Route routes[] = {
        {GhatOrigin, overFalls, 0xE3A53F},
        {overFalls, overSummit, 0xE3A53F},
        {overSummit, crossing, 0xE3A53F},
        {crossing, rainHouse, 0xE3A53F},
        {rainHouse, saddle, 0xF88330, true},
        {saddle, steps, 0xF88330, true},  // through the storm
        {rainHouse, LowPass, 0x4ADAEB},
        {LowPass, LastTealPair, 0x4ADAEB},
        {LastTealPair, steps, 0x4ADAEB},
        {steps, bend, 0xE27549},
        {bend, camp, 0xE27549},
        {camp, GhatOrigin, Straw},
    };
    addMapTableRiver(relief, mesh);
    for (const auto& [from, to, colour, broken] : routes)
        drawMapTableRoute(relief, mesh, from, to, colour, broken);

    for (const Vec3 pass : {LowPass, LastTealPair}) {
        const Vec3 pin = mapTablePoint(relief, pass.x, pass.z) + 0.0052 * WorldUp;
        for (const double side : {-0.011, 0.011})
            addFlatStrip(mesh, pin + Vec3{-0.012, 0, side}, pin + Vec3{0.012, 0, side}, 0.0048,
                         {0xB2F6EF, Polished});
    }
    addMapTableMarkerPost(relief, mesh, GhatOrigin, ReedBend);
    for (const int site : {RainHouse, WindSteps, FoldCamp})
        addMapTableMarkerPost(relief, mesh, SiteAnchorTable[site].position, site);
}

// Brass rails around the model, and at both of its ends a rosette with a scale.
void addFrame(MeshBuilder& mesh) {
    // Half the model's size, 4160 / 7700 and 2592 / 7700, plus 0.008. With a half width of 0.007
    // that leaves 1 mm between rail and model. These figures do not follow the grid's constants by
    // themselves.
    constexpr double railX = 0.5482597402597402, railZ = 0.3446233766233766;
    for (const double side : {-1.0, 1.0}) {
        addOrientedBox(mesh, ModelMiddle + Vec3{railX * side, 0.007, 0}, {0.007, 0.008, 0.3486233766233766},
                       BrassTrim);
        addOrientedBox(mesh, ModelMiddle + Vec3{0, 0.007, railZ * side}, {0.5412597402597402, 0.008, 0.007},
                       BrassTrim);
        const Vec3 centre = ModelMiddle + Vec3{0.694 * side, 0.002, 0};
        addPetalRosette(mesh, centre, 0.069, 8, Brass, Bronze);
        addAnnulus(mesh, centre, 0.083, 0.004, 24, {Straw, Metal});
        for (int tick = 0; tick < 6; ++tick) {
            // Ticks 0 and 3 are long, the others short, counted outwards from the rosette.
            const Vec3 half{tick % 3 == 0 ? 0.074 : 0.049, 0, 0};
            for (const double end : {-1.0, 1.0}) {
                const Vec3 middle = centre + Vec3{0, 0, end * (0.114 + 0.041 * tick)};
                addFlatStrip(mesh, middle - half, middle + half, 0.005, {Straw, Metal});
            }
        }
    }
}

}  // namespace

void addMapTable(MeshBuilder& mesh) {
    addCounterCushions(mesh);
    placeSiteItems(mesh);
    addFrame(mesh);
    const Relief relief;
    addReliefModel(relief, mesh);
    addMapTableMarkers(relief, mesh);
}
