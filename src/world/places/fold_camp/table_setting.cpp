// What stands on the tables of Fold Camp: a runner with fringes, vases, fruit, a platter with cups.
#include "foundation/maths.h"
#include "foundation/noise.h"
#include "world/places/fold_camp/parts.h"
#include "world/places/palette.h"

using namespace places;

namespace {

// Equals the upper face of the board in addTable, 0.958 + 0.074. Change both together, or the
// things float or sink.
constexpr double TableTop = 1.032;

// The cloth lies along z and falls over both ends of the table.
struct Runner {
    // The height of `centre` is that of the cloth's upper face; folds and fringe are measured down
    // from it.
    Vec3 centre;
    double halfLength, halfWidth;
    std::uint32_t colour;
};

// Lays one lengthwise stripe of the cloth as two runs of five quads, both starting at the table's
// middle: flat to the end, round the edge, then down in three pieces.
void addRunnerBand(MeshBuilder& mesh, const Runner& runner, double x0, double x1, std::uint32_t colour) {
    struct Fold {
        double beyond, drop;  // past the table's end, below its top
    };
    // The drop from 0.287 to 0.308 is the quad with index 3, which turns to Straw and so draws one
    // line across all the stripes. Inserting a fold before it means changing that index too.
    static constexpr Fold folds[] = {{0, 0}, {0.019, 0.018}, {0.024, 0.287}, {0.024, 0.308}, {0.024, 0.34}};
    for (const double end : {-1.0, 1.0}) {
        // Going towards -z mirrors the quads, which would turn their faces inwards. Swapping the
        // two x values turns them back, so both runs face the same side of the cloth.
        const double left = end < 0 ? x1 : x0, right = end < 0 ? x0 : x1;  // seen along the cloth
        const auto at = [&](double x, std::size_t i) {                     // 0 is the table's middle
            if (i == 0) return Vec3{x, runner.centre.y, runner.centre.z};
            // Point i uses fold i - 1, because point 0 is the middle and has no fold. The last
            // pass therefore reads folds[4] through at(5).
            const auto& [beyond, drop] = folds[i - 1];
            return Vec3{x, runner.centre.y - drop, runner.centre.z + end * (runner.halfLength + beyond)};
        };
        for (std::size_t i = 0; i < std::size(folds); ++i)
            addQuad(mesh, at(left, i), at(left, i + 1), at(right, i + 1), at(right, i),
                    {i == 3 ? Straw : colour, Cloth});
    }
}

void addFringe(MeshBuilder& mesh, const Runner& runner) {
    const double y = runner.centre.y;
    for (const double end : {-1.0, 1.0}) {
        // 0.024 here and 0.34 below repeat the last fold of addRunnerBand, so the threads start at
        // the hem. If that fold changes, these must follow.
        const double z = runner.centre.z + end * (runner.halfLength + 0.024);
        for (int i = 0; i <= 40; ++i) {
            // 41 threads spread from one edge of the cloth to the other, i = 20 on the centre
            // line. With a half width of 0.522 they stand about 26 mm apart.
            const double x = runner.centre.x + (i - 20) * runner.halfWidth / 20;
            // Length and sway depend on the index alone, so both ends of the cloth get the same
            // uneven fringe, and it does not change between builds.
            const double fall = 0.388 + 0.037 * hashToUnit(static_cast<std::uint64_t>(8 + i));
            addBeam(mesh, {x, y - 0.34, z},
                    {x + 0.006 * sinExact(3.63 * i), y - fall, z + 0.005 * cosExact(2.32 * i)}, 0.004,
                    {i % 5 == 0 ? Amber : Straw, Cloth});
        }
    }
}

void addTableRunner(MeshBuilder& mesh, const Runner& runner) {
    constexpr std::uint32_t wine = 0x592F34;
    const std::uint32_t k = runner.colour;
    // The seams are shares of the half width and mirror each other, as do the colours. Thirteen
    // bands need fourteen seams, since band i reads seam i + 1. The middle band spans -0.711 to
    // 0.711, about 0.74 m on a cloth with a half width of 0.522.
    static constexpr double seams[] = {-1,    -0.968, -0.927, -0.891, -0.846, -0.759, -0.711,
                                       0.711, 0.759,  0.846,  0.891,  0.927,  0.968,  1};
    const std::uint32_t bands[] = {wine, Brass, k, Straw, wine, Amber, k, Amber, wine, Straw, k, Brass, wine};
    for (std::size_t i = 0; i < std::size(bands); ++i)
        addRunnerBand(mesh, runner, runner.centre.x + seams[i] * runner.halfWidth,
                      runner.centre.x + seams[i + 1] * runner.halfWidth, bands[i]);
    addFringe(mesh, runner);
}

void addVase(MeshBuilder& mesh, Vec3 foot, double size, std::uint32_t colour) {
    // Heights and radii are for size 1. The outline climbs the outside to the lip at 0.471, then
    // turns down into the neck and closes at radius 0 at 0.381, so a dark floor stands in for the
    // hollow below it.
    const LatheRing profile[] = {
        {-0.0003, 0.111, Soot, Paint},   {0.019, 0.122, Brass, Polished}, {0.029, 0.12, colour, Paint},
        {0.061, 0.162, colour, Paint},   {0.129, 0.211, colour, Paint},   {0.178, 0.231, 0x753B27, Paint},
        {0.193, 0.233, Brass, Polished}, {0.2, 0.234, colour, Paint},     {0.217, 0.234, colour, Paint},
        {0.26, 0.225, Straw, Paint},     {0.266, 0.223, colour, Paint},   {0.31, 0.192, colour, Paint},
        {0.362, 0.126, Brass, Metal},    {0.379, 0.1, colour, Paint},     {0.417, 0.094, colour, Paint},
        {0.442, 0.109, colour, Paint},   {0.452, 0.129, Brass, Polished}, {0.47, 0.126, Brass, Metal},
        {0.471, 0.095, 0x442E27, Paint}, {0.382, 0.083, 0x243632, Paint}, {0.381, 0, 0x243632, Paint},
    };
    buildLathe(mesh, foot, scaledProfile(profile, size), 24);

    for (int i = 0; i < 24; ++i) {  // diamonds around the shoulder
        const Vec3 out = ringDirection(i, 24), side = 0.021 * size * rightOf(out);
        // The points follow the lean of the shoulder: radius 0.236 low, 0.233 in the middle, 0.228
        // at the top, each some 2 mm outside the profile at size 1. Closer in, the vase's wall
        // would cut through the diamonds.
        const Vec3 middle = foot + size * (0.229 * WorldUp + 0.233 * out);
        const Vec3 bottom = middle + size * (0.003 * out - 0.023 * WorldUp);
        const Vec3 top = middle + size * (0.028 * WorldUp - 0.005 * out);
        // Odd diamonds swap the two colours, so light and dark alternate both around the vase and
        // from the lower to the upper half.
        const std::uint32_t dark = 0x592F34, lower = i % 2 != 0 ? dark : Straw,
                            upper = i % 2 != 0 ? Straw : dark;
        addFlatTriangle(mesh, bottom, middle + side, middle - side, {lower, Cloth});
        // The side points come in the opposite order to the lower triangle, because the tip now
        // lies above them; this keeps both halves facing outwards.
        addFlatTriangle(mesh, top, middle - side, middle + side, {upper, Cloth});
    }
}

void addFruit(MeshBuilder& mesh, Vec3 bowl, int number) {
    static constexpr std::uint32_t colours[] = {0x893026, 0xEB9226, 0xBBCE39};
    // Successive fruits turn by the golden angle, about 137.5 degrees, so no two of the twelve
    // share a direction. The first eight lie in a wide ring at 0.094, the last four nearer the
    // middle at 0.157, which makes a heap.
    const Vec3 out = directionFromYaw(2.39996 * number), side = rightOf(out);
    const bool lower = number < 8;
    const Vec3 centre = bowl + (lower ? 0.163 : 0.072) * out + (lower ? 0.094 : 0.157) * WorldUp;
    const double size = 0.053 + 0.016 * hashToUnit(static_cast<std::uint64_t>(217 + number));
    const std::uint32_t colour = colours[number % 3];
    // The outline is in units of the fruit's radius. It peaks at 0.821 and dips to 0.754 on the
    // axis, and the stem starts at 0.77, just above the bottom of that hollow.
    const LatheRing profile[] = {{-0.89, 0, colour, Paint},     {-0.67, 0.745, colour, Paint},
                                 {-0.146, 1, colour, Paint},    {0.317, 0.96, colour, Paint},
                                 {0.821, 0.516, colour, Paint}, {0.754, 0, colour, Paint}};
    buildLathe(mesh, centre, scaledProfile(profile, size), 9);
    const Vec3 stem = centre + 0.77 * size * WorldUp, end = stem + 0.025 * WorldUp + 0.016 * out;
    addBeam(mesh, stem, end, 0.003, {0x59341F, Timber});
    addQuad(mesh, stem, end + 0.014 * side, end + 0.054 * out - 0.014 * WorldUp, end - 0.014 * side,
            {0x697F34, Cloth});
}

void addFruitBowl(MeshBuilder& mesh, Vec3 foot) {
    // One outline makes both sides of the bowl: up the outside to the rim at 0.115, then down to
    // the inner floor at 0.037.
    static constexpr LatheRing bowl[] = {
        {0, 0.128, DarkWood, Timber},     {0.013, 0.154, Brass, Metal},  {0.041, 0.211, 0xAF7140, Timber},
        {0.103, 0.263, 0xD8AA51, Cloth},  {0.112, 0.267, Bronze, Metal}, {0.115, 0.252, 0x613522, Timber},
        {0.037, 0.148, DarkWood, Timber}, {0.037, 0, DarkWood, Timber},
    };
    buildLathe(mesh, foot, bowl, 24);
    for (int number = 0; number < 12; ++number) addFruit(mesh, foot, number);
}

void addPlatterWithCups(MeshBuilder& mesh, Vec3 foot) {
    static constexpr LatheRing platter[] = {
        {0, 0.182, Bronze, Metal},    {0.011, 0.19, Bronze, Polished}, {0.026, 0.213, Brass, Polished},
        {0.027, 0.201, Amber, Metal}, {0.014, 0.174, 0x82411F, Metal}, {0.014, 0, 0x82411F, Metal},
    };
    static constexpr LatheRing cup[] = {
        {0, 0.046, Soot, Metal},         {0.009, 0.049, Amber, Polished}, {0.017, 0.045, Bronze, Metal},
        {0.111, 0.057, Brass, Polished}, {0.119, 0.058, Brass, Metal},    {0.12, 0.053, 0x713820, Metal},
        {0.016, 0.041, 0x3C3633, Metal}, {0.016, 0, 0x3C3633, Metal},
    };
    buildLathe(mesh, foot, platter, 20);
    // The three cups stand 120 degrees apart, lifted by 0.014 to the platter's inner floor, at
    // sizes 0.867, 0.927 and 0.987.
    for (int i = 0; i < 3; ++i)
        buildLathe(mesh, foot + 0.101 * directionFromYaw(2.0944 * i) + 0.014 * WorldUp,
                   scaledProfile(cup, 0.867 + 0.06 * i), 14);
}

}  // namespace

void addTableSetting(MeshBuilder& mesh, Rect table) {
    const Vec3 middle = middleOf(table, TableTop);
    // Places are given from the middle of the table top. What stands on the runner, within 0.522
    // of the middle in x, is lifted by the cloth's 4 mm; the rest stands on bare wood.
    const auto at = [&](double x, double z, double lift = 0) { return middle + Vec3{x, lift, z}; };
    constexpr double cloth = 0.004;  // thickness
    // The position alone picks the set: colour of the cloth, vases, and the side on which the
    // platter finds room.
    const bool north = table.z0 > 15;
    addTableRunner(mesh, {at(0, 0, cloth), halfOf(table).z, 0.522, north ? 0x235E65u : 0x972822u});
    if (north) {
        addVase(mesh, at(-1.031, 0.061), 1.12, 0x8E4B33);
        addVase(mesh, at(-0.598, 0.176), 0.69, 0xAB6434);
        addVase(mesh, at(0.369, 0.02, cloth), 0.84, 0x377373);
        addFruitBowl(mesh, at(1.16, 0.04));
    } else {
        addVase(mesh, at(0.711, -0.142), 0.94, 0x8E4826);
        addFruitBowl(mesh, at(-0.686, -0.149));
        addVase(mesh, at(-0.139, -0.331, cloth), 0.71, 0x35747D);
    }
    addPlatterWithCups(mesh, at(0, north ? -0.308 : 0.304, cloth));
}
