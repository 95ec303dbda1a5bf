// The oil lamps of Reed Bend, the stands and pots that carry them, and their flowers.
#include <array>

#include "foundation/maths.h"
#include "world/layout/colliders.h"
#include "world/layout/lamps.h"
#include "world/layout/reed_bend.h"
#include "world/places/reed_bend/parts.h"

using namespace places;

namespace ghat {

namespace {

constexpr double Petal = Cloth;

// Nine rings of eleven vertices stand between one base vertex and one tip vertex. Heights and
// radii are given at scale 1. The A byte climbs from 0 at the base to 0xFF at the tip, so a ring
// that is moved needs its colour adjusted with it.
void addFlame(MeshBuilder& mesh, Vec3 point, double scale) {
    struct FlameRing {
        double height, radius;
        std::uint32_t colour;  // the A byte is the height in the flame
    };
    static constexpr FlameRing rings[] = {
        {0.006, 0.002, 0x283861},    {0.013, 0.009, 0x08393470},  {0.022, 0.016, 0x16EA5A13},
        {0.032, 0.019, 0x2BFDAB1A},  {0.046, 0.0185, 0x48FFE490}, {0.063, 0.015, 0x6BFFCF5C},
        {0.081, 0.0108, 0x93FFAE28}, {0.103, 0.0061, 0xBEF97913}, {0.123, 0.0026, 0xE4EE4611}};
    constexpr int sides = 11;
    constexpr std::size_t last = std::size(rings) - 1;
    // The 0.009 is not scaled, so flames of different sizes all start from the same level above
    // `point`.
    const auto at = [&](double height) { return point + (0.009 + height * scale) * WorldUp; };

    // The index arithmetic below needs this vertex directly before the rings: side j of ring k is
    // base + 1 + k * 11 + j, and the tip comes out at base + 100.
    const std::uint32_t base = addVertex(mesh, at(0.004), -WorldUp, {0x171822, WickFlame});
    for (std::size_t k = 0; k <= last; ++k) {
        // The neighbours are clamped at both ends, so the first and last rings take their slope
        // from one side only.
        const FlameRing &below = rings[k > 0 ? k - 1 : 0], &above = rings[k < last ? k + 1 : last];
        for (int j = 0; j < sides; ++j) {
            const Vec3 out = ringDirection(j, sides);
            // Perpendicular to the profile: the normal leans down where the flame widens and up
            // where it narrows. At the first ring height and radius both grow by 0.007, which
            // gives 45 degrees downwards. The scale would cancel out, so it is omitted.
            const Vec3 normal =
                normalize3((above.height - below.height) * out - (above.radius - below.radius) * WorldUp);
            addVertex(mesh, at(rings[k].height) + rings[k].radius * scale * out, normal,
                      {rings[k].colour, WickFlame});
        }
    }
    // This fan faces down and so runs the other way round from the one at the tip. The remainder
    // brings side 10 back to side 0.
    for (std::uint32_t j = 0; j < sides; ++j)
        addTriangleIndices(mesh, base, base + 1 + (j + 1) % sides, base + 1 + j);
    joinRows(mesh, base + 1, static_cast<int>(last) + 1, sides, true);
    const std::uint32_t tip = addVertex(mesh, at(0.137), WorldUp, {0xFFAE2807, WickFlame});
    for (std::uint32_t j = 0; j < sides; ++j)
        addTriangleIndices(mesh, tip - sides + j, tip - sides + (j + 1) % sides, tip);
}

// The stand of one lamp: its pedestal fills the plan of the box, its finial ends at the box's top.
struct LampStand {
    Vec3 ground;  // under the middle of the pedestal
    Vec3 foot;    // where the turned stem stands
    // From the foot to the level that dish() returns, not the full height of the stand.
    double height;

    // Members are initialised in the order they are declared, and each one here uses the one
    // before it. For a box from y 0 to 2 the foot is at 0.304, the height is 1.625 and the dish at
    // 1.929; the finial's last ring, 0.071 higher, then ends at 2.
    explicit LampStand(const ColliderBox& box)
        : ground{(box.x0 + box.x1) / 2, box.y0, (box.z0 + box.z1) / 2},
          foot{ground + 0.304 * WorldUp},
          height{box.y1 - 0.071 - foot.y} {}

    // The origin for everything measured from the dish, not its floor: the bowl hangs below this
    // point and the finial rises above it.
    Vec3 dish() const { return foot + height * WorldUp; }
};

// Only the centre comes from the box; the half widths are fixed, so a table row with another plan
// would no longer match what is drawn. The lowest block begins 0.149 under the ground, and the top
// one ends at 0.303, just under the stem's foot at 0.304.
void addPedestal(MeshBuilder& mesh, Vec3 ground) {
    addChamferedBox(mesh,
                    {ground - 0.149 * WorldUp, 0.328, 0.321, 0.087, 0.313, -0.022, {Slate, RoughStone}});
    // The blocks above and below cover both ends, so no caps are needed.
    addChamferedBox(mesh, {ground + 0.162 * WorldUp, 0.303, 0.307, 0.062, 0.069, 0.017, {Sand, Paint}},
                    Caps::None);
    addChamferedBox(mesh, {ground + 0.232 * WorldUp, 0.319, 0.324, 0.064, 0.071, -0.073, {PaleStone, Paint}});
}

// Rings with share 0 keep their distance from the foot, those with share 1 from the dish, and the
// knot between them slides with the height. The stand's height must exceed about 0.69, or the ring
// at 0.61 of it would pass the one 0.27 below the dish and the profile would fold.
void addStem(MeshBuilder& mesh, const LampStand& stand, bool near) {
    struct StemRing {
        double share;  // of the stand's height, added to the ring's own
        LatheRing ring;
    };
    static constexpr StemRing stem[] = {
        {0, {-0.009, 0.219, Copper, Metal}},   {0, {0.019, 0.233, Brass, Polished}},
        {0, {0.064, 0.233, Umber, Metal}},     {0, {0.099, 0.176, Brass, Metal}},
        {0, {0.135, 0.091, Indigo, Paint}},    {0, {0.193, 0.092, Brass, Metal}},
        {0, {0.203, 0.125, Brass, Metal}},     {0, {0.234, 0.087, Copper, Metal}},
        {0.543, {0, 0.049, Indigo, Paint}},    {0.59, {0, 0.079, Brass, Metal}},
        {0.61, {0, 0.075, Brass, Polished}},   {1, {-0.27, 0.049, Copper, Metal}},
        {1, {-0.201, 0.114, Brass, Polished}}, {1, {-0.186, 0.109, Indigo, Metal}},
        {1, {-0.174, 0.073, Brass, Metal}},    {1, {-0.121, 0.252, Copper, Metal}},  // the dish
        {1, {-0.058, 0.282, Brass, Polished}}, {1, {-0.041, 0.282, Brass, Metal}},
        {1, {-0.061, 0.22, Umber, Paint}},     {1, {-0.078, 0.051, Brass, Metal}},
        {1, {-0.031, 0.062, Gold, Polished}},  // the finial
        {1, {-0.026, 0.066, Indigo, Paint}},   {1, {-0.019, 0.066, Brass, Polished}},
        {1, {-0.011, 0.054, Copper, Metal}},   {1, {-0.008, 0.033, Teal, Paint}},
        {1, {-0.002, 0.031, Brass, Metal}},    {1, {0.013, 0.041, Brass, Polished}},
        {1, {0.021, 0.042, Brass, Metal}},     {1, {0.038, 0.035, Gold, Polished}},
        {1, {0.058, 0.012, Copper, Metal}},    {1, {0.071, 0, Brass, Metal}},
    };
    std::array<LatheRing, std::size(stem)> rings;
    for (std::size_t i = 0; i < rings.size(); ++i) {
        rings[i] = stem[i].ring;
        rings[i].height += stem[i].share * stand.height;
    }
    buildLathe(mesh, stand.foot, rings, near ? 40 : 10);
}

void addBeads(MeshBuilder& mesh, Vec3 dish) {
    constexpr int count = 60;
    for (int bead = 0; bead < count; ++bead) {
        const Vec3 out = directionFromYaw(2 * Pi * (bead + 0.5) / count), side = 0.0126 * rightOf(out);
        // Radius and height are the middle of the rim's band between -0.074 and -0.059, where the
        // radius averages 0.28175, so the beads sit on its surface.
        const Vec3 middle = dish + 0.2817 * out - 0.0665 * WorldUp, front = middle + 0.0018 * out;
        const Vec3 slant = 0.001 * out + 0.009 * WorldUp;
        // The first corner is repeated at the end, so the loop can take i + 1 without wrapping
        // round.
        const Vec3 around[] = {middle - side, middle + slant, middle + side, middle - slant, middle - side};
        for (int i = 0; i < 4; ++i) addFlatTriangle(mesh, around[i], front, around[i + 1], {Gold, Polished});
    }
}

void addStemLeaves(MeshBuilder& mesh, Vec3 foot) {
    constexpr int count = 18;
    for (int leaf = 0; leaf < count; ++leaf) {
        const Vec3 out = ringDirection(leaf, count), side = rightOf(out);
        // The lower end is buried: at height 0.091 the stem is about 0.189 in radius, the leaf
        // only 0.109 from the axis.
        const Vec3 top = foot + 0.111 * out + 0.229 * WorldUp, bottom = foot + 0.109 * out + 0.091 * WorldUp;
        const Vec3 ridge = foot + 0.154 * out + 0.157 * WorldUp;
        for (const double e : {-1.0, 1.0}) {
            const Vec3 edge = foot + 0.133 * out + 0.134 * WorldUp + 0.024 * e * side;
            addFlatTriangle(mesh, bottom, edge, ridge, {e > 0 ? Gold : Copper, Metal});
            addFlatTriangle(mesh, edge, top, ridge, {e > 0 ? Brass : Gold, Metal});
        }
    }
}

// The collar is measured from the foot and the other two from the dish, like the stem rings they
// adorn, so they stay in place at any stand height.
void addDishOrnaments(MeshBuilder& mesh, const LampStand& stand) {
    static constexpr LatheRing collar[] = {{0.208, 0.084, Umber, Metal},   {0.236, 0.098, Copper, Metal},
                                           {0.251, 0.087, Gold, Polished}, {0.27, 0.091, Teal, Paint},
                                           {0.297, 0.093, Indigo, Paint},  {0.312, 0.077, Gold, Metal}};
    static constexpr LatheRing underside[] = {
        {-0.157, 0.121, Indigo, Paint}, {-0.134, 0.191, Brass, Metal},    {-0.128, 0.224, Indigo, Paint},
        {-0.111, 0.265, Copper, Metal}, {-0.096, 0.278, Brass, Polished}, {-0.082, 0.271, Brass, Metal}};
    static constexpr LatheRing rim[] = {{-0.09, 0.27, Copper, Metal},    {-0.083, 0.281, Brass, Polished},
                                        {-0.078, 0.283, Gold, Polished}, {-0.074, 0.2805, Indigo, Paint},
                                        {-0.059, 0.283, Teal, Paint},    {-0.057, 0.286, Brass, Polished},
                                        {-0.053, 0.286, Brass, Metal},   {-0.051, 0.281, Indigo, Paint}};
    buildLathe(mesh, stand.foot, collar, 16);
    buildLathe(mesh, stand.dish(), underside, 48);
    buildLathe(mesh, stand.dish(), rim, 60);
    addBeads(mesh, stand.dish());
    addStemLeaves(mesh, stand.foot);
}

void addLampInDish(MeshBuilder& mesh, const LampStand& stand, Vec3 out, bool large) {
    // The lamp's bottom ends up 0.066 below the dish point, while the floor at this radius is
    // about 0.056 below it, so the lamp is slightly sunk and shows no gap. `large` alters the
    // flame and wick, not the body.
    addOilLamp(mesh, stand.dish() + 0.235 * out - 0.047 * WorldUp, large ? 0.82 : 0.58);
}

// Half way up the tall stands beside the crest of the boardwalk.
void addSaucer(MeshBuilder& mesh, const LampStand& stand) {
    static constexpr LatheRing saucer[] = {{0, 0.068, Umber, Metal},
                                           {0.041, 0.195, Brass, Metal},
                                           {0.084, 0.212, Gold, Polished},
                                           {0.087, 0.183, Brass, Metal},
                                           {0.023, 0.075, Teal, Metal}};
    // A share of the height rather than a fixed distance, which keeps the saucer below the stem's
    // knot at 0.543.
    const Vec3 base = stand.foot + 0.421 * stand.height * WorldUp;
    buildLathe(mesh, base, saucer, 18);
    for (int lamp = 0; lamp < 6; ++lamp)
        addOilLamp(mesh, base + 0.167 * ringDirection(lamp, 6) + 0.064 * WorldUp, 0.669);
}

}  // namespace

// `point` is 0.019 above the lamp's underside, so callers must allow for that when they set it on
// a surface. The profile climbs to the lip at 0.009, then turns back in to a disc at 0.006.
void addOilLamp(MeshBuilder& mesh, Vec3 point, double flameScale) {
    static constexpr LatheRing body[] = {{-0.019, 0.014, Umber, Metal},   {-0.006, 0.034, Copper, Metal},
                                         {0.006, 0.035, Gold, Polished},  {0.009, 0.032, Brass, Polished},
                                         {0.006, 0.027, 0x452712, Paint}, {0.006, 0, Umber, Paint}};
    buildLathe(mesh, point, body, 12);
    // The wick ends at flame height 0.024 whatever the scale, and so stays inside the flame. At
    // 0.58 it reaches 0.0229 and the flame's tip 0.0885.
    addBeam(mesh, point, point + (0.009 + 0.024 * flameScale) * WorldUp, 0.0027, {0x321F18, Timber});
    addFlame(mesh, point, flameScale);
}

// Every length is a multiple of `size`, which is the radius at the petal tips. Nothing is built
// within a quarter of that radius, so the heart stays open unless the caller fills it.
void addFlowerHead(MeshBuilder& mesh, Vec3 centre, double size, std::uint32_t colour, int petals) {
    for (int i = 0; i < petals; ++i) {
        const Vec3 out = ringDirection(i, petals), side = 0.29 * size * rightOf(out);
        const Vec3 inner = centre + 0.25 * size * out, middle = centre + 0.61 * size * out;
        const Vec3 ridge = middle + 0.42 * size * WorldUp, tip = centre + size * out + 0.21 * size * WorldUp;
        // The two halves of a petal mirror each other, so their corners are listed in opposite
        // turns to make both face the same way.
        addFlatTriangle(mesh, inner, middle - side, ridge, {colour, Petal});
        addFlatTriangle(mesh, inner, ridge, middle + side, {colour, Petal});
        addFlatTriangle(mesh, middle - side, tip, ridge, {colour, Petal});
        addFlatTriangle(mesh, middle + side, ridge, tip, {colour, Petal});
    }
}

void buildLampStand(MeshBuilder& mesh, int box, bool near) {
    // The row is not checked against the table's size; the caller must pass a valid one.
    const LampStand stand(LodgeBoxTable[static_cast<std::size_t>(box)]);
    addPedestal(mesh, stand.ground);
    addStem(mesh, stand, near);
    if (!near) {
        for (int lamp = 0; lamp < 3; ++lamp) addLampInDish(mesh, stand, ringDirection(lamp, 3), lamp == 0);
        return;
    }
    addDishOrnaments(mesh, stand);
    for (int lamp = 0; lamp < 7; ++lamp) {
        const Vec3 out = ringDirection(lamp, 7);
        // Lamps 0, 3 and 6 are large, and each flower on the pedestal below takes its colour from
        // the lamp above it.
        const bool large = lamp % 3 == 0;
        addLampInDish(mesh, stand, out, large);
        addFlowerHead(mesh, stand.ground + 0.244 * out + (0.162 + 0.149) * WorldUp, 0.067,
                      large ? Crimson : Marigold, 8);
    }
    if (box >= 5) addSaucer(mesh, stand);
}

void buildLampPots(MeshBuilder& mesh, bool near) {
    static constexpr LatheRing pot[] = {{-0.039, 0.104, Umber, Metal},
                                        {0.037, 0.106, Brass, Polished},
                                        {0.061, 0.088, Teal, Metal},
                                        {0.067, 0.049, Copper, Metal},
                                        {0.076, 0, Brass, Polished}};
    for (const Vec3& lamp : GhatPots) {
        // Only x and z come from the table; the height is set here for all pots.
        const Vec3 point{lamp.x, 0.056, lamp.z};
        buildLathe(mesh, point, pot, near ? 12 : 6);
        // The lamp's underside lies 0.063 above `point`, below the pot's top at 0.076, so it is
        // bedded in the lid.
        addOilLamp(mesh, point + 0.082 * WorldUp, 0.782);
    }
}

}  // namespace ghat
