// Small things at the Rain House: cushions on the hall's counters, lily pads on the basins.
#include "world/places/palette.h"
#include "world/places/rain_house/parts.h"
#include "world/vegetation/small_plants.h"

using namespace places;

namespace {

// Lies with its long side `along`, its short one `across`.
struct Cushion {
    Vec3 foot, along, across;
};

void addCounterCase(MeshBuilder& mesh, const Cushion& cushion, int number) {
    const auto [foot, along, across] = cushion;
    // 1.244 is the upper face of the cover that addCounter lays only when near, 1.239 + 0.005. If
    // the counter's height changes, this must follow.
    const Vec3 base = foot + 1.244 * WorldUp, top = base + 0.11 * WorldUp;
    // Turns the cushion by swapping its half sides: along x they are 0.874 by 0.245, along z the
    // reverse. This holds only for directions on the axes.
    const double halfX = 0.245 * std::abs(across.x) + 0.874 * std::abs(along.x);
    const double halfZ = 0.245 * std::abs(across.z) + 0.874 * std::abs(along.z);
    const Finish cloth{number % 3 == 1 ? 0x8D3427u : 0xAE5323u, Cloth};
    addChamferedBox(mesh, {base, halfX, halfZ, 0.046, 0.054, 0.016, cloth}, Caps::None);
    addChamferedBox(
        mesh, {base + 0.046 * WorldUp, halfX + 0.016, halfZ + 0.016, 0.009, 0.054, 0, {0xE8AE50, Cloth}},
        Caps::None);
    addChamferedBox(mesh,
                    {base + 0.055 * WorldUp, halfX + 0.016, halfZ + 0.016, 0.042, 0.054, -0.023, cloth});

    for (const double end : {-1.0, 1.0}) {
        const Vec3 band = top + 0.715 * end * along, reach = 0.233 * across;
        addFlatStrip(mesh, band - 0.234 * across, band + 0.234 * across, 0.119, {0x2B4150, Cloth});
        for (const double side : {-1.0, 1.0}) {
            // The gold lines run 5.5 mm clear of the dark band on either side: the band's half
            // width is 0.0595, and a line's inner edge lies at 0.065.
            const Vec3 line = band + 0.071 * side * along;
            addFlatStrip(mesh, line - reach, line + reach, 0.012, {0xF4C56A, Cloth});
        }
        for (int j = -2; j <= 2; ++j) {
            // The small lift keeps the diamonds from lying in the same plane as the band beneath.
            // Five of them, 0.086 apart, reach 0.209 to each side, within the band's 0.234.
            const Vec3 diamond = band + 0.086 * j * across + 0.00136 * WorldUp;
            addQuad(mesh, diamond - 0.037 * across, diamond + 0.037 * along, diamond + 0.037 * across,
                    diamond - 0.037 * along, {Straw, Cloth});
        }
        const Vec3 edge = top + 0.198 * end * across;
        // 0.65 is just far enough to meet the inner gold lines, which lie at 0.715 - 0.071 =
        // 0.644.
        addFlatStrip(mesh, edge - 0.65 * along, edge + 0.65 * along, 0.008, {0xE1A04F, Cloth});
    }
}

}  // namespace

void addCounterCushions(MeshBuilder& mesh) {
    // Cushions along z take -x across, not x. That keeps the same handedness as the pair x, z;
    // with x the quads of the diamonds would face down.
    constexpr Vec3 x{1, 0, 0}, z{0, 0, 1};
    static constexpr Cushion cushions[] = {
        {{-41, 0, 5.538}, x, z},  {{-41, 0, -5.565}, x, z}, {{-37, 0, 5.538}, x, z},
        {{-33, 0, 5.538}, x, z},  {{-33, 0, -5.565}, x, z}, {{-42.578, 0, -4}, z, -x},
        {{-42.578, 0, 0}, z, -x}, {{-42.578, 0, 4}, z, -x},
    };
    int number = 0;
    // The running number sets the cloth, so the order of the rows matters: 1, 4 and 7 get the
    // redder one.
    for (const Cushion& cushion : cushions) addCounterCase(mesh, cushion, number++);
}

void placeSiteItems(MeshBuilder& mesh) {
    struct Pad {
        double x, z, size, yaw;
        bool blossom = false;
    };
    static constexpr Pad pads[] = {
        {-27.785, -9.239, 0.159, 1.22, true}, {-28.087, -9.317, 0.112, 5.5},
        {-27.373, -9.313, 0.144, 3.03},       {-24.832, -9.193, 0.111, 2.82},
        {-24.557, -9.295, 0.14, 4.2},         {-32.88, 9.471, 0.151, 1.8, true},
        {-33.219, 9.284, 0.157, 4.82},        {-32.561, 9.284, 0.098, 2.16},
        {19.553, -5.363, 0.109, 0.91},        {19.242, -5.492, 0.149, 5.12},
        {19.535, 5.115, 0.16, 0.76},          {19.242, 5.208, 0.097, 3.1},
    };
    // One height serves all the pads, and a row that does not name a blossom has none.
    for (const auto& [x, z, size, yaw, blossom] : pads)
        addLeafPad(mesh, {x, 0.219, z}, size, yaw, blossom, true);
}
