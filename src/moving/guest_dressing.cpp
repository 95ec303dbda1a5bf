// The ferry's family was here: a cloth over the bed's foot, two bowls and what they left, and the blind that
// is let down at the stern while they are on board.
#include <algorithm>

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "moving/draped_cloth.h"
#include "moving/hall_parts.h"
#include "vimana/hall.h"

namespace {

constexpr double Table = 1.077;  // height of its top in the hall

// A grid whose first three rows lie almost level, at 0.611 to 0.616, while the rest fall steeply
// to 0.353 with hardly any change in z. That bend makes the cloth hang over the edge.
void addTableCloth(MeshBuilder& mesh, bool diverted, double since) {
    constexpr double Across[] = {-0.328, -0.289, -0.181, -0.091, 0, 0.091, 0.181, 0.289, 0.328};
    constexpr struct {
        double z, y;
    } Fall[] = {{-0.29, 0.611}, {0.43, 0.613},  {0.742, 0.616}, {0.837, 0.556},
                {0.851, 0.422}, {0.854, 0.393}, {0.86, 0.353}};
    // Columns and Rows count cells and are one less than the 9 and 7 points above; the loops read
    // row + 1 and column + 1. A change to either table needs its count changed here.
    constexpr int Columns = 8, Rows = 6, Border = 4;
    // The middle lies 0.003 lower until 18 after the mooring, and this dip is gone at 31.
    const double sag = 0.003 * ramp(since, 31, -13);
    // A corner depends only on its row and column, so neighbouring quads meet exactly. The ripple
    // is 0.004 on the level part and 0.007 on the hanging part.
    const auto at = [&](int row, int column) -> Vec3 {
        const double c = Across[column], wave = row <= 2 ? 0.004 : 0.007;
        return {0.555 + c, 0.46 + Fall[row].y + wave * cosExact(42 * c + 0.83 * row) - sag * cosExact(6 * c),
                DaybedZ + Fall[row].z + 0.009 * sinExact(0.89 * column + 0.43 * row)};
    };
    for (int row = 0; row < Rows; ++row) {
        for (int column = 0; column < Columns; ++column) {
            // The stripe is narrow because its cells are: the outer columns are 0.328 - 0.289 =
            // 0.039 wide, and row 4 is only about 0.03 high.
            const bool border = row == Border || column == 0 || column == Columns - 1;
            addQuad(mesh, at(row, column), at(row, column + 1), at(row + 1, column + 1), at(row + 1, column),
                    {border     ? 0xF0B563u
                     : diverted ? 0x9C2E25u
                                : 0x237D78u,
                     border ? WovenStripe : Weave});
        }
    }
}

// Radii and heights are in units of size, so one shape serves both bowls. At size 0.074 the rim
// stands 1.41 * 0.074 = 0.104 above the centre.
void addBowl(MeshBuilder& mesh, Vec3 centre, double size) {
    constexpr int Sectors = 10;
    const auto at = [&](double radius, double height, int sector) {
        return centre + size * (radius * ringDirection(sector, Sectors) + height * WorldUp);
    };
    for (int j = 0; j < Sectors; ++j) {
        const auto band = [&](double r0, double h0, double r1, double h1, std::uint32_t colour) {
            addQuad(mesh, at(r0, h0, j), at(r0, h0, j + 1), at(r1, h1, j + 1), at(r1, h1, j),
                    {colour, SmallFitting});
        };
        // A dark, flat ring just above the table, reaching to 1.47 where the rim has radius 1; it
        // grounds the bowl like a shadow.
        band(0.65, 0.013, 1.47, 0.013, 0x30212A);
        // The wall starts below the centre, at -0.13, so the bowl's foot sinks into the cloth and
        // leaves no slit where the cloth ripples.
        band(0.67, -0.13, 1, 1.41, 0xB07234);
        band(1, 1.41, 0.88, 1.35, 0xFFCC74);
        // What is left inside slopes down from the inner rim at 1.35 to a point at 0.83, closing
        // the bowl without a floor.
        addFlatTriangle(mesh, at(0.88, 1.35, j), at(0.88, 1.35, j + 1), centre + 0.83 * size * WorldUp,
                        {0x48211A, SmallFitting});
    }
}

// Two paper fans, from a family whose ferry was driven back.
void addFans(MeshBuilder& mesh) {
    for (const int fan : {0, 1}) {
        const Vec3 centre{0.442 + 0.233 * fan, Table, -5.385 - 0.068 * fan};
        for (int j = 0; j < 5; ++j) {
            // Five panels of 0.447 make an arc of about 2.24 radians, or 128 degrees. The second
            // fan is turned by half a turn, so the two open in opposite directions.
            const Vec3 a = directionFromYaw(fan * Pi + 0.447 * j),
                       b = directionFromYaw(fan * Pi + 0.447 * (j + 1));
            const Vec3 raised = centre + 0.088 * WorldUp;
            // The panel leans outwards, from radius 0.067 on the table to 0.122 at a height of
            // 0.088.
            addQuad(mesh, centre + 0.067 * a, centre + 0.067 * b, raised + 0.122 * b, raised + 0.122 * a,
                    {j % 2 ? 0xB64E2Au : 0x914327u, SmallFitting});
            addFlatTriangle(mesh, centre, centre + 0.07 * a, centre + 0.07 * b, {0x471F14, SmallFitting});
        }
    }
}

void addSprig(MeshBuilder& mesh) {
    // The foot is also where the first fan would stand; buildGuestDressing builds one or the
    // other. The flower is only 0.041 higher over a length of about 0.36, so the sprig lies rather
    // than stands.
    const Vec3 foot{0.442, Table, -5.385}, flower{0.665, 1.118, -5.659};
    addBeam(mesh, foot, flower, 0.009, {0x584521, SmallFitting});
    for (int i = 0; i < 4; ++i) {
        // The leaves sit at 0.15, 0.347, 0.544 and 0.741 of the stem, on alternate sides and clear
        // of the flower.
        const Vec3 base = foot + (0.15 + 0.197 * i) * (flower - foot);
        const Vec3 tip = base + Vec3{i % 2 ? 0.122 : -0.093, 0.064, -0.038}, middle = 0.5 * (base + tip);
        // One middle corner is raised by 0.032 and the other is not, which folds the leaf along
        // its length.
        addQuad(mesh, base, middle + Vec3{0.008, 0.032, 0.046}, tip, middle + Vec3{-0.008, 0, -0.046},
                {i % 2 ? 0x6FA429u : 0x347048u, SmallFitting});
    }
    for (int i = 0; i < 6; ++i) {
        // Each petal is a kite: widest at 0.05 from the centre, 0.056 across, with its tip at
        // 0.084 lifted by 0.043.
        const Vec3 out = ringDirection(i, 6), aside = 0.028 * rightOf(out), middle = flower + 0.05 * out;
        addQuad(mesh, flower, middle + aside, flower + 0.084 * out + 0.043 * WorldUp, middle - aside,
                {0xFFF1CF, SmallFitting});
    }
}

// The blind is built in the hall's frame and the veil from the eye; these shared values keep the
// paper inside its frame.
constexpr double BlindTop = 2.013, BlindZ = -7.686;

}  // namespace

// Whether the ferry was diverted settles both the cloth's colour and what lies beside the bowls.
// The bowls stand 0.148 either side of the cloth's middle at x 0.555, so moving the cloth means
// moving them.
void buildGuestDressing(MeshBuilder& mesh, const FerryState& ferry, double since) {
    addTableCloth(mesh, ferry.diverted, since);
    addBowl(mesh, {0.555 - 0.148, Table, DaybedZ - 0.053}, 0.074);
    addBowl(mesh, {0.555 + 0.148, Table, DaybedZ + 0.07}, 0.091);
    if (ferry.diverted)
        addFans(mesh);
    else
        addSprig(mesh);
}

// Comes down from 12 to 16 after the mooring, hangs at 0.811 until 98 and is rolled up again at
// 101. The product of a rising and a falling ramp keeps it at 0 outside that time.
double sternBlindDrop(double since) { return 0.811 * ramp(since, 12, 4) * ramp(since, 101, -3); }

void buildSternBlind(MeshBuilder& mesh, double drop) {
    // The corner struts grow with the drop until they reach 0.169, at a drop of about 0.36. Upper
    // and lower struts together take at most 0.94 of the drop, so they do not cross while the
    // blind is still short.
    const double bottom = BlindTop - drop, brace = std::min(0.47 * drop, 0.169);
    for (const double y : {bottom, BlindTop}) {
        addBeam(mesh, {-1.768, y, BlindZ}, {1.768, y, BlindZ}, 0.027, {0x592320, SmallFitting});
        addBeam(mesh, {-1.768, y, -7.669}, {1.768, y, -7.669}, 0.007, {0xEC9945, SmallFitting});
    }
    for (const int side : {-1, 1}) {
        addBeam(mesh, {1.755 * side, bottom, BlindZ}, {1.755 * side, BlindTop, BlindZ}, 0.018,
                {0x154545, SmallFitting});
        for (int l = 0; l < 3; ++l) {
            // Each strut covers the same distance across as up, so it runs at 45 degrees. The
            // three in a corner are 0.171 apart, counted inwards from the side.
            const double x = side * (1.74 - 0.171 * l), inner = x - side * brace;
            addBeam(mesh, {inner, bottom, -7.678}, {x, bottom + brace, -7.678}, 0.008,
                    {0x723021, SmallFitting});
            addBeam(mesh, {inner, BlindTop, -7.678}, {x, BlindTop - brace, -7.678}, 0.008,
                    {0x723021, SmallFitting});
        }
    }
}

// The family's shadows play on it. The normals say where on the paper a corner lies, the colour who is there.
void buildSternVeil(const MovingFrameContext& context, double drop, double since) {
    // The shadows enter from 16 to 21, once the blind is fully down, and leave from 92 to 98, just
    // before it rises. The second ramp starts long after the first has ended, so the difference
    // stays within 0 to 1.
    const double present = ramp(since, 16, 5) - ramp(since, 92, 6);
    // Moves the picture sideways across the paper, not the paper itself. With present at 1 the
    // scroll is 0, and the small wobble stops with it.
    const double scroll = (1 - present) * (2.41 + 0.021 * sinExact(2 * since));
    const auto byte = [](double value) { return static_cast<std::uint32_t>(255 * clamp01(value)); };
    // Lit only in between: it comes up from 19 to 23 and goes out from 25 to 29.
    const std::uint32_t lamp = byte(ramp(since, 29, -4) * ramp(since, 19, 4));
    // Four bytes packed as data, not as a tint: the lamp, a slow sway, the presence and a
    // constant. Clamping in byte keeps a value from spilling into its neighbour; 0.55 at full
    // presence becomes 140.
    const std::uint32_t colour =
        lamp << 24 | byte(0.39 + 0.25 * cosExact(1.16 * since)) << 16 | byte(0.55 * present) << 8 | 0x86;
    std::uint32_t first = 0;
    for (const double above : {0.0, drop}) {
        for (const double x : {-1.764, 1.764}) {
            // The height in the normal counts from the lower edge, so the picture hangs on to that
            // edge while the blind moves. These normals must not be rotated or normalized.
            const std::uint32_t corner =
                addVertex(context.mesh, context.hallPoint({x, BlindTop - drop + above, BlindZ}),
                          {x - scroll, above, 1}, {colour, PaperWindow});
            // Marks the lower left corner; the lower right, upper left and upper right follow it.
            // A drop of 0 would match twice and mark the wrong one, but buildVimanaNearParts
            // builds the veil only above 0.002.
            if (above == 0 && x < 0) first = corner;
        }
    }
    addTriangleIndices(context.mesh, first, first + 1, first + 2);
    addTriangleIndices(context.mesh, first + 1, first + 3, first + 2);
}
