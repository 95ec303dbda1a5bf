// The running water of Reed Bend: a fountain whose overflow leaves by a runnel and falls from basin to basin
// beside the steps.
#include <cmath>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/layout/reed_bend.h"
#include "world/places/reed_bend/parts.h"
#include "world/vegetation/small_plants.h"

using namespace places;

namespace ghat {

namespace {

constexpr double Petal = Cloth;
// The basin's centre in plan; the column stands 0.695 away towards +x and carries the spout that
// pours back over the basin.
constexpr Vec3 Fountain{3.36, 0, -19.82}, FountainColumn{4.055, 0, -19.82};
constexpr double FountainLevel = 0.692;

// The basin's rim is lowered on one side, and there the water runs over.
void cutPourNotch(MeshBuilder& mesh, std::size_t firstVertex) {
    // Works on every vertex from `firstVertex` to the end of the mesh, so it has to run before
    // anything else is appended after the basin.
    for (std::size_t i = firstVertex; i < mesh.vertices.size(); ++i) {
        MeshVertex& vertex = mesh.vertices[i];
        // Leaves all but the rim on the -x side alone. The brass ring at 0.656 is just under the
        // limit and stays level.
        if (vertex.x >= 2.9 || vertex.y <= 0.658) continue;
        const double depth = ramp(std::abs(vertex.z - Fountain.z), 0.219, -0.109) * 0.81;
        // Height above 0.658 is shrunk in proportion, so the rim's rings keep their order and join
        // the untouched wall without a break. Where the ramp is 1, the crest at 0.719 drops to
        // about 0.670, below the water at 0.692.
        vertex.y -= static_cast<float>(depth * (vertex.y - 0.658));
    }
}

void addBasin(MeshBuilder& mesh, bool near) {
    static constexpr LatheRing basin[] = {
        {-0.062, 0.716, Slate, RoughStone},    {0.114, 0.714, PaleStone, RoughStone},
        {0.178, 0.594, Umber, Paint},          {0.24, 0.43, Slate, Paint},
        {0.37, 0.373, PaleStone, RoughStone},  {0.404, 0.447, Brass, Metal},
        {0.448, 0.404, Slate, RoughStone},     {0.54, 0.633, Indigo, RoughStone},
        {0.612, 0.719, Basalt, RoughStone},    {0.656, 0.729, Brass, Metal},
        {0.673, 0.727, PaleStone, RoughStone}, {0.719, 0.671, Sand, Paint},
        {0.711, 0.618, Basalt, Paint},         {0.468, 0.463, Slate, RoughStone},
        {0.462, 0, Basalt, RoughStone}};
    // The radius is larger than the basin's inner wall at this level, about 0.606, so the water's
    // edge is hidden in the stone.
    static constexpr LatheRing water[] = {{FountainLevel, 0.632, 0x548B85, BasinWater},
                                          {FountainLevel, 0, 0x216767, BasinWater}};
    const std::size_t first = mesh.vertices.size();
    buildLathe(mesh, Fountain, basin, near ? 48 : 24);
    // Must come before the water is built: its outer vertices also lie beyond x 2.9 and above
    // 0.658, and would be pulled down with the rim.
    cutPourNotch(mesh, first);
    buildLathe(mesh, Fountain, water, 36);
}

void addColumn(MeshBuilder& mesh, bool near) {
    static constexpr LatheRing column[] = {
        {-0.05, 0.298, Umber, RoughStone},     {0.206, 0.294, Basalt, RoughStone},
        {0.248, 0.263, PaleStone, Paint},      {0.323, 0.209, Slate, RoughStone},
        {0.986, 0.212, Basalt, RoughStone},    {1.08, 0.261, Brass, Metal},
        {1.111, 0.265, Umber, Metal},          {1.24, 0.242, Basalt, RoughStone},
        {1.679, 0.227, PaleStone, RoughStone}, {1.72, 0.291, Basalt, Paint},
        {1.805, 0.255, Brass, Metal},          {1.837, 0.275, Indigo, Paint},
        {1.936, 0.301, PaleStone, RoughStone}, {2.093, 0.182, Brass, Metal},
        {2.223, 0.137, Brass, Polished},       {2.379, 0, Indigo, Paint}};
    static constexpr LatheRing spout[] = {{0, 0.139, Umber, Metal},      {0.139, 0.096, Brass, Metal},
                                          {0.378, 0.067, Copper, Metal}, {0.408, 0.091, Brass, Polished},
                                          {0.469, 0.086, Brass, Metal},  {0.47, 0.044, Slate, RoughStone},
                                          {0.417, 0, Slate, RoughStone}};
    buildLathe(mesh, FountainColumn, column, near ? 16 : 8);
    // Turned on its side, so the ring heights run towards -x: the mouth, at 0.47, is at x 3.416.
    buildLathe(mesh, {3.886, 1.396, FountainColumn.z}, spout, 14, {-1, 0, 0}, WorldUp);
}

// From the spout down into the basin; the stream thins as it falls.
void addSpoutStream(MeshBuilder& mesh, bool near) {
    const int intervals = near ? 27 : 9, sides = near ? 15 : 8;
    for (int k = 0; k <= intervals; ++k) {
        const double h = static_cast<double>(k) / intervals;
        // Level speed is constant and the drop grows with the square of h; `speed` is the
        // derivative of `centre`. The stream starts just inside the spout's mouth and ends at y
        // 0.66, under the water at 0.692, so neither open end shows.
        const Vec3 centre{3.422 - 0.311 * h, 1.396 - 0.736 * h * h, Fountain.z}, speed{-0.311, -1.472 * h, 0};
        const Vec3 along = normalize3(speed), front{along.y, -along.x, 0};
        // The section shrinks as the speed grows, so the same amount of water passes everywhere.
        // The radius goes from 0.039 at the spout, where the speed is 0.311, to about 0.018 at the
        // end, where it is 1.504.
        const double radius = 0.039 * std::sqrt(0.311 / vectorLength(speed));
        for (int j = 0; j < sides; ++j) {
            const double angle = 2 * Pi * j / sides;
            const Vec3 out = cosExact(angle) * front + sinExact(angle) * Vec3{0, 0, 1};
            // The angle is multiplied by whole numbers, so the ripple meets itself after a full
            // turn; the terms in h twist it on the way down.
            const double ripple =
                1 + 0.048 * sinExact(3 * angle + 4.11 * h) + 0.037 * sinExact(6 * angle + 7.21 * h);
            const std::uint32_t here =
                addVertex(mesh, centre + radius * ripple * out,
                          normalize3(out + 0.069 * sinExact(Pi * h) * along), {0x7CB6B4, FountainJet});
            // The first ring has none above it to join.
            if (k == 0) continue;
            // The last side steps back to the first of its ring. The unsigned value wraps, and
            // adding it to an index wraps back: with 15 sides it acts as -14.
            const std::uint32_t turn = j + 1 < sides ? 1 : 1 - static_cast<std::uint32_t>(sides);
            const std::uint32_t above = here - static_cast<std::uint32_t>(sides);
            addTriangleIndices(mesh, above, here, above + turn);
            addTriangleIndices(mesh, above + turn, here, here + turn);
        }
    }
}

void addFountainOverflow(MeshBuilder& mesh, bool near) {
    constexpr double lip = 2.652;
    // The narrow edge is 0.187 long, the width of the spill that starts there. The inner edge is
    // raised to 0.6926 so that it does not coincide with the basin's water.
    addQuad(mesh, {lip, FountainLevel, -19.9135}, {lip, FountainLevel, -19.7265}, {2.759, 0.6926, -19.67227},
            {2.759, 0.6926, -19.96773}, {0x548B85, BasinWater});
    // The spill comes down around x 2.652 - 0.477 = 2.175, close to the runnel's middle at 2.184.
    addWaterSpill(mesh, {lip, FountainLevel, Fountain.z}, 0.477, 0.113, 0.187, near ? 11 : 3);
}

void addFountainFlowers(MeshBuilder& mesh) {
    addLeafPad(mesh, {3.491, 0.694, -19.524}, 0.142, 0.47, true, false);
    addLeafPad(mesh, {3.284, 0.694, -20.102}, 0.184, 2.4, false, false);
    addLeafPad(mesh, {3.634, 0.694, -19.924}, 0.124, 3.82, false, false);

    constexpr int count = 19;
    for (int i = 0; i < count; ++i) {
        const Vec3 out = ringDirection(i, count), side = 0.064 * rightOf(out);
        const Vec3 flower = Vec3{Fountain.x, 0.704, Fountain.z} + 0.539 * out;
        // Flowers take only part of the ring and keep clear of the column. The brass leaves
        // further down are outside this condition and go all the way round.
        if ((i < 10 || i > 17) && horizontalLength(flower - FountainColumn) > 0.31) {
            const double size = 0.058 + 0.014 * hashToUnit(617 + static_cast<std::uint64_t>(i));
            addFlowerHead(mesh, flower, size, i % 2 != 0 ? Crimson : Marigold, 11);
            // Fills the open heart that addFlowerHead() leaves, in the other colour.
            addFacetedFrustum(mesh, flower - 0.006 * WorldUp, 0.019, 0.022, 0.018, 9,
                              {i % 2 != 0 ? Marigold : 0xE9BB35u, Petal});
        }
        // A ring of brass leaves holds the basin.
        const Vec3 top = Fountain + 0.736 * out + 0.633 * WorldUp,
                   foot = Fountain + 0.448 * out + 0.481 * WorldUp;
        // The leaf's foot is sunk in the basin's wall, while its middle and top stand out from it:
        // 0.671 against about 0.637, and 0.736 against about 0.724.
        const Vec3 middle = Fountain + 0.671 * out + 0.543 * WorldUp;
        addFlatTriangle(mesh, foot, middle - side, top, {Gold, Paint});
        addFlatTriangle(mesh, foot, top, middle + side, {0xD0964B, Paint});
    }
}

void addBed(MeshBuilder& mesh, Vec3 centre, Vec3 half) {
    addOrientedBox(mesh, centre, half, {Slate, RoughStone});
}

// From the fountain past the boardwalk, towards -z.
void addRunnel(MeshBuilder& mesh, bool near) {
    constexpr double x = 2.184, halfWidth = 0.187;
    addSeededBlock(mesh,
                   {.x = x,
                    .z = -19.601,
                    .top = 0.191,
                    .sizeX = 0.627,
                    .sizeZ = 0.123,
                    .height = 0.247,
                    .colour = Basalt,
                    .seed = 16311},
                   near);
    const int segments = near ? 14 : 4;
    for (int s = 0; s < segments; ++s) {
        const double share0 = static_cast<double>(s) / segments,
                     share1 = static_cast<double>(s + 1) / segments;
        // The last segment ends at z -28.758, which is the near edge of the cross channel's water,
        // ChannelZ + 0.203.
        const double z0 = -19.653 - 9.105 * share0, z1 = -19.653 - 9.105 * share1;
        // Over its whole length the water drops from 0.128 to 0.094, the height at which the cross
        // channel begins. A change to either figure opens a step between them.
        const double y0 = 0.128 - 0.034 * share0, y1 = 0.128 - 0.034 * share1;
        // The bed is level under a sloping surface. Its top is 0.021 below the segment's mean
        // water height, and even the long far segments fall only 0.0085, so it does not break
        // through.
        addBed(mesh, {x, (y0 + y1) / 2 - 0.088, (z0 + z1) / 2}, {0.263, 0.067, (z0 - z1) / 2});
        addQuad(mesh, {x - halfWidth, y0, z0}, {x + halfWidth, y0, z0}, {x + halfWidth, y1, z1},
                {x - halfWidth, y1, z1}, {0x337E73, RunnelWater});
        for (const int side : {-1, 1})
            addSeededBlock(mesh,
                           {.x = x + 0.249 * side,
                            .z = (z0 + z1) / 2,
                            .top = y0 + 0.045,
                            .sizeX = 0.132,
                            .sizeZ = z0 - z1,
                            .height = 0.231,
                            .colour = s % 3 == 0 ? PaleStone : Basalt,
                            .seed = 641 + static_cast<std::uint64_t>(s)},
                           near);
    }
}

constexpr double ChannelZ = -28.961;

// Under the crest of the boardwalk and along the platform, towards -x.
void addCrossChannel(MeshBuilder& mesh, bool near) {
    const int segments = near ? 15 : 5;
    for (int s = 0; s < segments; ++s) {
        const double share0 = static_cast<double>(s) / segments,
                     share1 = static_cast<double>(s + 1) / segments;
        const double x0 = 2.468 - 10.008 * share0, x1 = 2.468 - 10.008 * share1;
        // Both ends are worked out from the segment's number, so neighbouring segments share
        // exactly the same edge.
        const double y0 = 0.094 - 0.038 * share0, y1 = 0.094 - 0.038 * share1;
        constexpr double halfWidth = 0.203;
        // The corners start from the lower end because this channel runs towards -x; that keeps
        // the surface facing up.
        addQuad(mesh, {x1, y1, ChannelZ - halfWidth}, {x1, y1, ChannelZ + halfWidth},
                {x0, y0, ChannelZ + halfWidth}, {x0, y0, ChannelZ - halfWidth}, {0x346D66, CascadeWater});
        addBed(mesh, {(x0 + x1) / 2, (y0 + y1) / 2 - 0.097, ChannelZ}, {(x0 - x1) / 2, 0.067, 0.269});
        for (const int side : {-1, 1}) {
            // Holds for the first segment alone at either detail: the next one starts at x 1.80
            // near and 0.47 far. The runnel's water lies between 1.997 and 2.371.
            if (side > 0 && x0 > 2.003) continue;  // the runnel comes in here
            addSeededBlock(mesh,
                           {.x = (x0 + x1) / 2,
                            .z = ChannelZ + 0.253 * side,
                            .top = y0 + 0.056,
                            .sizeX = x0 - x1,
                            .sizeZ = 0.113,
                            .height = 0.59,
                            .colour = Basalt,
                            .seed = 2046 + static_cast<std::uint64_t>(s)},
                           near);
        }
    }
}

// One basin a step, each spilling into the next.
void addCascade(MeshBuilder& mesh, bool near) {
    constexpr int basins = 16;
    constexpr double length = GhatTreadDepth, halfWidth = 0.207;
    for (int q = 0; q < basins; ++q) {
        // Each basin's water is 0.014 below the level of its step, and the blocks beside it rise
        // 0.077 above that level.
        const double stepTop = GhatPavingTop - GhatTreadRise * q, level = stepTop - 0.014;
        const double start = GhatStair.x1 - length * q, x = start + 0.004;
        // The 0.189 is written out and not taken from GhatTreadDepth, here and in the side blocks,
        // so a new tread depth has to be carried over by hand.
        addOrientedBox(mesh, {x - 0.189, level - 0.61, ChannelZ}, {0.189, 0.587, 0.326},
                       {Basalt, RoughStone});
        for (const int side : {-1, 1})
            addSeededBlock(mesh,
                           {.x = start - 0.189,
                            .z = ChannelZ + 0.275 * side,
                            .top = stepTop + 0.077,
                            .sizeX = length,
                            .sizeZ = 0.164,
                            .height = 0.37,
                            .colour = PaleStone,
                            .seed = 517 + static_cast<std::uint64_t>(q)},
                           near);
        addQuad(mesh, {x - length, level, ChannelZ - halfWidth}, {x - length, level, ChannelZ + halfWidth},
                {x, level, ChannelZ + halfWidth}, {x, level, ChannelZ - halfWidth}, {0x367F71, CascadeWater});
        // The last basin has no other below it, so its water falls 0.382 and not 0.1564.
        addWaterSpill(mesh, {x - length, level, ChannelZ}, 0.101, level - (q == basins - 1 ? 0.382 : 0.1564),
                      0.36, near ? 8 : 2);
    }
}

}  // namespace

void addWaterSpill(MeshBuilder& mesh, Vec3 lip, double reach, double bottom, double width, int threads) {
    constexpr int rows = 7;  // the last lies on the water below, as foam
    // Odd columns are the threads and even ones the thin sheet between them, which also forms both
    // edges. `threads` must be at least 1, since a single column would divide zero by zero below.
    const int columns = 2 * threads + 1;
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    for (int row = 0; row < rows; ++row) {
        // Rows 0 to 5 share out the fall in fifths; row 6 is held at 1 and differs from row 5 only
        // by what `lands` adds.
        const double t = std::min(row / (rows - 2.0), 1.0);
        const bool lands = row == rows - 1;
        for (int column = 0; column < columns; ++column) {
            const double across = static_cast<double>(column) / (columns - 1), aside = across - 0.5;
            // Taken from the column alone, so a thread keeps its character all the way down.
            const double own = hashToUnit(4177 + static_cast<std::uint64_t>(column));
            const bool thread = column % 2 != 0;
            // The part that sets threads apart grows with t: at the lip all columns lie on one
            // straight line, and further down threads are thrown forward while the sheet hangs
            // back.
            const double thrust = 0.81 + 0.19 * cosExact(10 * aside) + (thread ? 0.12 : -0.1) * own * t;
            const Vec3 place{lip.x - thrust * t * reach - (lands ? 0.03 + 0.03 * own : 0),
                             lip.y + t * t * (bottom - lip.y) + (lands ? 0.003 : 0),
                             lip.z + aside * width * (1 - 0.122 * t + (lands ? 0.2 : 0))};
            const double white = lands ? 0.2 : (thread ? 0.3 + 0.5 * own : 0.1) + 0.5 * t;
            const auto tone = [&](double water, double foam) {
                // The clamp is needed because a thread can reach 0.3 + 0.5 + 0.5 = 1.3, which
                // would overshoot the foam colour.
                return water + std::min(white, 1.0) * (foam - water);
            };
            // The top byte carries the position across the spill, from 0 at one edge to 255 at the
            // other.
            const auto sheet = static_cast<std::uint32_t>(across * 255) << 24;
            addVertex(mesh, place, normalize3({-1, 0.6 * (1 - t) + 0.2, thread ? 0 : 1.2 * (own - 0.5)}),
                      {sheet | packRgb(tone(0.28, 0.93), tone(0.43, 0.97), tone(0.42, 0.96)), SpillingWater});
        }
    }
    joinRows(mesh, first, rows, columns, false);
}

void buildFountain(MeshBuilder& mesh, bool near) {
    addBasin(mesh, near);
    addColumn(mesh, near);
    addSpoutStream(mesh, near);
    addFountainOverflow(mesh, near);
    if (near) addFountainFlowers(mesh);
}

void buildWaterRunnel(MeshBuilder& mesh, bool near) {
    addRunnel(mesh, near);
    addCrossChannel(mesh, near);
    addCascade(mesh, near);
}

}  // namespace ghat
