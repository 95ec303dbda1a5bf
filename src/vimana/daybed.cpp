// The cabin's rug and the bed under its canopy.
#include <algorithm>

#include "foundation/maths.h"
#include "vimana/hall_builders.h"
#include "vimana/hull.h"
#include "vimana/parts.h"

namespace hall {

void addFloorRug(MeshBuilder& mesh) {
    addOrientedBox(mesh, RugMiddle, RugHalfSize, {0x7A251D, Rug});
    for (const double end : {-1.0, 1.0})
        for (int j = 0; j < 58; ++j) {
            // With 58 threads, 28.5 is the middle index, so they spread evenly from -1.368 to
            // 1.368 about the rug's middle.
            const Vec3 root{(j - 28.5) * 0.048 + RugMiddle.x, 0.467, RugMiddle.z + 1.282 * end};
            // Sine and cosine of the index make the threads uneven yet the same on each build:
            // they stray sideways by up to 0.009 and are 0.043 to 0.059 long. Multiplying by end
            // points both fringes away from the rug.
            const Vec3 tip{root.x + 0.009 * sinExact(0.84 * j), 0.463,
                           root.z + end * (0.051 + 0.008 * cosExact(1.24 * j))};
            addStrip(mesh, root, tip, 0.025, {j % 3 ? 0xE2C790u : 0xA66438u, Cloth}, WorldUp);
        }
}

void addBolster(MeshBuilder& mesh, Vec3 end, double length, Vec3 axis, std::uint32_t colour) {
    const Finish cover{colour, Cloth}, tip{0xA44123, Cloth}, cream{0xE2C790, Cloth}, orange{0xE98D27, Cloth};
    const double l = length;
    // Stripes are measured from the nearer end, so they keep their size at any length. The length
    // must exceed 0.23, or the ring at l / 2 would fall out of order. Finishes in the second half
    // are shifted by one ring because each colours the band after it: orange covers 0.094 to 0.115
    // and, mirrored, l - 0.115 to l - 0.094.
    const LatheRing rings[] = {
        {0, 0, tip},
        {0.010, 0.086, Brass},
        {0.019, 0.113, cover},
        {0.051, 0.127, cream},
        {0.066, 0.129, cover},
        {0.094, 0.132, orange},
        {0.115, 0.134, cover},
        {l / 2, 0.146, cover},
        {l - 0.115, 0.134, orange},
        {l - 0.094, 0.132, cover},
        {l - 0.066, 0.129, cream},
        {l - 0.051, 0.127, cover},
        {l - 0.019, 0.113, Brass},
        {l - 0.010, 0.086, tip},
        {l, 0, cover},
    };
    buildLathe(mesh, end, rings, 16, axis, WorldUp);
}

namespace {

void addBedBase(MeshBuilder& mesh) {
    // Each tier starts where the last one ends: 0.460 + 0.055 = 0.515 in height and 1.216 + 0.022
    // = 1.238 in half width. Changing a height or flare means shifting the tiers above it. The
    // mattress ends at 1.049.
    constexpr ChamferedBox Tiers[] = {
        //     base        half x  half z  corner height   flare
        {{0, 0.460, DaybedZ}, 1.216, 0.749, 0.080, 0.055, 0.022, RedWood},
        {{0, 0.515, DaybedZ}, 1.238, 0.771, 0.098, 0.039, 0.020, Brass},
        {{0, 0.554, DaybedZ}, 1.258, 0.791, 0.119, 0.202, 0.000, Wood},
        {{0, 0.756, DaybedZ}, 1.258, 0.791, 0.129, 0.061, 0.024, Brass},
        {{0, 0.817, DaybedZ}, 1.282, 0.815, 0.152, 0.048, -0.017, {0x69362C, Timber}},
        {{0, 0.865, DaybedZ}, 1.265, 0.798, 0.135, 0.119, 0.009, {0x21485B, Cloth}},
        {{0, 0.984, DaybedZ}, 1.274, 0.807, 0.148, 0.017, -0.006, {0xF1C982, Cloth}},
        {{0, 1.001, DaybedZ}, 1.268, 0.801, 0.154, 0.048, -0.063, {0x186666, Cloth}},
    };
    for (const ChamferedBox& tier : Tiers) addChamferedBox(mesh, tier);
}

void addFrontPanel(MeshBuilder& mesh, double x) {
    addOrientedBox(mesh, {x, 0.651, -5.121}, {0.211, 0.076, 0.009}, SteelBlue);
    // Four strips join the side corners to the top and bottom ones as a diamond, 3 mm in front of
    // the panel's face at -5.112.
    for (const double e : {-1.0, 1.0})
        for (const double p : {-1.0, 1.0})
            addStrip(mesh, {x + 0.163 * e, 0.651, -5.109}, {x, 0.651 + 0.059 * p, -5.109}, 0.012, Brass,
                     {0, 0, 1});
    constexpr LatheRing Rosette[] = {{0, 0.043, Bronze}, {0.022, 0.034, BrightBrass}, {0.03, 0, RedWood}};
    buildLathe(mesh, {x, 0.651, -5.11}, Rosette, 10, {0, 0, 1}, WorldUp);
}

// A striped cloth that hangs over the front edge: its section from the bed's middle down to the hem.
void addThrow(MeshBuilder& mesh) {
    constexpr struct {
        double z, height;
    } ThrowProfile[] = {{-0.244, 0.597}, {0.352, 0.601}, {0.632, 0.598}, {0.727, 0.600},
                        {0.778, 0.577},  {0.820, 0.529}, {0.838, 0.448}, {0.857, 0.284}};
    const auto at = [&](double g, int row) {
        const auto [s, height] = ThrowProfile[row];
        // The two waves add up to at most 0.019, the same amount that is added to the height
        // below. The cloth therefore never drops under its profile, whose lowest point on the bed,
        // 0.46 + 0.597 = 1.057, clears the mattress at 1.049.
        const double ripple = 0.006 * sinExact(7 * g + 0.34 * s) + 0.013 * sinExact(21.3 * g + 0.26 * s);
        // The last term pushes folds forward only past s = 0.58, where the cloth turns over the
        // edge, and never back into the bed. At the hem it adds at most 5 * 0.019 * 0.277, about
        // 0.026.
        return Vec3{0.984 * g - 0.832 + 0.032 * s, 0.46 + height + 0.019 + ripple,
                    DaybedZ + s + 5 * std::max(ripple, 0.0) * std::max(s - 0.58, 0.0)};
    };
    for (int j = 0; j < 22; ++j)
        for (int k = 1; k < 8; ++k) {
            // Neighbouring columns work out their shared edge from the same fraction, so no crack
            // opens between them.
            const double g = j / 22.0, next = (j + 1) / 22.0;
            // The first match wins: the cream stripes cut through the band at k == 6, and that
            // band cuts through the orange ones.
            const std::uint32_t colour = j == 1 || j == 20   ? 0xE2C790
                                         : k == 6            ? 0x7A251D
                                         : j == 4 || j == 17 ? 0xE98D27
                                                             : 0xA44123;
            addQuad(mesh, at(g, k - 1), at(g, k), at(next, k), at(next, k - 1), {colour, BedThrow});
        }
}

}  // namespace

void addDaybed(MeshBuilder& mesh) {
    addBedBase(mesh);
    // Panels are 0.422 wide and 0.461 apart, so the row ends at 1.133, just before the wooden
    // tier's cut corners begin at 1.139.
    for (int i = -2; i <= 2; ++i) addFrontPanel(mesh, 0.461 * i);
    addBolster(mesh, {-0.932, 1.182, -6.429}, 1.864, {1, 0, 0}, 0x7A251D);
    for (const double side : Sides)
        addBolster(mesh, {1.038 * side, 1.167, -6.487}, 1.077, {0, 0, 1}, 0x1E2647);
    addThrow(mesh);
}

}  // namespace hall
