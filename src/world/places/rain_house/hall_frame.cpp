// The hall of the Rain House: twenty turned posts, beams and a roof in tiers. Metres from the site.
#include "foundation/maths.h"
#include "world/layout/rain_house.h"
#include "world/places/palette.h"
#include "world/places/site_meshes.h"

using namespace places;

namespace {

// Stacks the hall from fixed heights: posts on a grid of columns and rows, ceiling timbers over
// them, then roof tiers centred on the hall. Close up a post is moulded stone, a turned shaft and
// bracket arms; from afar it is three boxes, and the ceiling and eave brackets are left out. No
// part asks another for its height, so the numbers must agree across the methods, and a change in
// one tier has to be carried into the parts that touch it.
constexpr double Middle = -34;  // of the hall along x

// Heights from the post's foot on the ground below the platform.
constexpr LatheRing ShaftProfile[] = {
    {1.477, 0.309, Basalt, Paint},   {1.539, 0.308, PaleStone, Paint}, {1.561, 0.281, Basalt, Paint},
    {1.58, 0.243, Brass, Metal},     {1.608, 0.243, Soot, Paint},      {1.66, 0.215, DarkWood, Paint},
    {1.72, 0.24, Basalt, Paint},     {1.79, 0.27, 0x86786C, Paint},    {1.82, 0.29, Basalt, Paint},
    {1.846, 0.29, 0x4B4140, Paint},  {1.88, 0.253, 0x51463E, Paint},   {1.99, 0.187, Basalt, Paint},
    {2.177, 0.166, DarkWood, Paint}, {2.271, 0.211, Soot, Paint},      {2.29, 0.288, PaleStone, Paint},
    {2.337, 0.288, Brass, Metal},    {2.359, 0.281, Soot, Paint},      {2.386, 0.249, Basalt, Paint},
    {2.43, 0.238, 0x68574B, Paint},  {2.49, 0.236, Basalt, Paint},     {2.546, 0.234, PaleStone, Paint},
    {2.579, 0.305, Basalt, Paint},   {2.64, 0.305, DarkWood, Paint},   {2.693, 0.267, PaleStone, Paint},
    {2.736, 0.228, DarkWood, Paint}, {2.849, 0.174, 0x594437, Paint},  {3.003, 0.193, Basalt, Paint},
    {3.039, 0.227, Brass, Metal},    {3.056, 0.234, Basalt, Paint},    {3.126, 0.248, PaleStone, Paint},
    {3.15, 0.259, Basalt, Paint},    {3.184, 0.254, 0x605048, Paint},  {3.214, 0.18, Basalt, Paint},
    {3.325, 0.179, 0x726655, Paint}, {3.39, 0.234, Basalt, Paint},     {3.457, 0.311, DarkWood, Paint},
    {3.49, 0.316, PaleStone, Paint}, {3.513, 0.303, Soot, Paint},      {3.539, 0.32, 0x705240, Paint},
    {3.599, 0.354, Soot, Paint},
};

// The boxes overlap so that no gap shows between them: the foot spans 0.75 to 1.478, the shaft
// 1.427 to 3.693 and the head 3.591 to 3.971.
void addPlainPost(MeshBuilder& mesh, Vec3 foot) {
    addOrientedBox(mesh, foot + 1.114 * WorldUp, {0.354, 0.364, 0.354}, {0x72665A, RoughStone});
    addOrientedBox(mesh, foot + 2.56 * WorldUp, {0.212, 1.133, 0.212}, {0x524237, Paint});
    addOrientedBox(mesh, foot + 3.781 * WorldUp, {0.427, 0.19, 0.427}, {DarkWood, Timber});
}

// Two crossed arms under the beams, each with a brace and a pale end on both sides.
void addBracketArms(MeshBuilder& mesh, Vec3 foot) {
    for (int arm = 0; arm < 2; ++arm) {
        const Vec3 along = arm == 0 ? Vec3{0, 0, 1} : Vec3{1, 0, 0};
        const double yaw = arm * Pi / 2;
        // The second arm sits 0.036 higher, so the tops and undersides of the two do not share a
        // plane where they cross. The box is long in z, and the quarter turn lays it along x for
        // the second arm.
        addOrientedBox(mesh, foot + (3.877 + 0.036 * arm) * WorldUp, {0.161, 0.067, 0.971},
                       {0x553A2D, Timber}, yaw);
        for (const double side : {-1.0, 1.0}) {
            addBeam(mesh, foot + 3.611 * WorldUp + 0.31 * side * along,
                    foot + 3.854 * WorldUp + 0.736 * side * along, 0.101, {0x6A5341, Timber});
            addOrientedBox(mesh, foot + 3.777 * WorldUp + 0.736 * side * along, {0.134, 0.087, 0.109},
                           {HoneyStone, RoughStone}, yaw);
        }
    }
}

void addHallPost(MeshBuilder& mesh, Vec3 foot, bool near) {
    if (!near) return addPlainPost(mesh, foot);
    struct Tier {
        double bottom, half, corner, height, flare;
        Finish finish;
        Caps caps = Caps::Top;
    };
    // Each tier begins where the one below ends, in height and in width: 0.733 + 0.115 = 0.848,
    // and 0.369 - 0.021 = 0.348. The third needs no cap, because the next tier of the same half
    // width covers it.
    static constexpr Tier base[] = {
        {0.733, 0.369, 0.037, 0.115, -0.021, {PaleStone, RoughStone}},
        {0.848, 0.348, 0.037, 0.068, -0.034, {HoneyStone, RoughStone}},
        {0.916, 0.314, 0.027, 0.456, 0, {0x756759, Paint}, Caps::None},
        {1.372, 0.314, 0.028, 0.066, 0.024, {PaleStone, RoughStone}},
        {1.438, 0.338, 0.031, 0.041, -0.031, {Basalt, Paint}},
    };
    // The first tier starts at 3.59, just under the shaft's last ring at 3.599, so the joint stays
    // closed. The base meets the shaft likewise, ending at 1.479 where the first ring lies at
    // 1.477.
    static constexpr Tier capital[] = {
        {3.59, 0.352, 0.067, 0.083, 0.048, {Basalt, Paint}},
        {3.673, 0.4, 0.091, 0.081, 0.044, {DarkWood, Timber}},
        {3.754, 0.444, 0.092, 0.095, 0.072, {PaleStone, RoughStone}},
    };
    const auto addTiers = [&](std::span<const Tier> tiers) {
        for (const auto& [bottom, half, corner, height, flare, finish, caps] : tiers)
            addChamferedBox(mesh, {foot + bottom * WorldUp, half, half, corner, height, flare, finish}, caps);
    };
    addTiers(base);
    buildLathe(mesh, foot, ShaftProfile, 16);
    addTiers(capital);
    addBracketArms(mesh, foot);
}

void addCeiling(MeshBuilder& mesh) {
    for (const double x : HallPostColumns)
        addOrientedBox(mesh, {x, 3.965, 0}, {0.201, 0.088, 6.55}, {DarkWood, Timber});
    for (const double z : HallPostRows)
        addOrientedBox(mesh, {Middle, 4.036, z}, {9.63, 0.117, 0.168}, {0x624132, Timber});
    // Joists stand 0.49 apart. The test drops i = -12, -4, 4 and 12, which is x = -40, -36.08,
    // -32.16 and -28.24; without std::abs the remainder of -4 would be -4 and the negative pair
    // would stay.
    for (int i = -19; i <= 19; ++i) {
        if (std::abs(i) % 8 == 4) continue;  // a beam lies there
        addOrientedBox(mesh, {0.49 * i - 34.12, 4.102, 0}, {0.067, 0.081, 6.68},
                       {i % 3 != 0 ? 0x72503Cu : 0x513833u, Timber});
    }
    // Boards are 0.468 wide at a pitch of 0.47, which leaves a 2 mm joint between neighbours.
    for (int i = -13; i <= 13; ++i)
        addOrientedBox(mesh, {Middle, 4.186, 0.47 * i}, {9.71, 0.044, 0.234},
                       {i % 3 != 0 ? 0x74513Bu : 0x624637u, Timber});
}

// The flare is added to the half sizes over a tier's height, so 9.77 + 0.149 gives the 9.919 of
// the next tier. Caps::Both goes to the lowest tier and to those that jut out over the one below,
// such as 7.81 above 7.73 - 0.12 = 7.61, where the underside can be seen.
void addRoof(MeshBuilder& mesh) {
    struct Tier {
        double halfX, halfZ, corner, height, flare;
        Finish finish;
        Caps caps = Caps::Top;
    };
    // From the eaves up; each stands on the one before.
    static constexpr Tier tiers[] = {
        {9.77, 6.77, 0.236, 0.096, 0.149, {0x705542, Timber}, Caps::Both},
        {9.919, 6.919, 0.236, 0.083, 0, {Basalt, Paint}},
        {9.919, 6.919, 0.236, 0.116, -0.064, {Limestone, RoughStone}},
        {9.855, 6.855, 0.236, 0.062, 0, {0x514741, Paint}},
        {9.855, 6.855, 0.236, 0.102, -0.16, {0xB89974, RoughStone}},
        {9.49, 6.49, 0.477, 0.142, -0.12, {0x8A735B, RoughStone}},
        {9.49, 6.49, 0.497, 0.079, 0.052, {Limestone, RoughStone}, Caps::Both},
        {9.45, 6.45, 0.636, 0.166, -1.26, {0x526C69, Paint}},
        {7.73, 4.73, 0.771, 0.189, -0.12, {0x938674, RoughStone}},
        {7.81, 4.81, 0.771, 0.071, 0, {Limestone, RoughStone}, Caps::Both},
        {7.81, 4.81, 0.765, 0.151, -1.03, {0x435957, Paint}},
        {6.43, 3.43, 0.597, 0.056, 0, {0xAA977E, RoughStone}},
    };
    // Running foot of the next tier. The heights add up to 1.313, so the roof ends at 5.46;
    // changing one height moves all tiers above it.
    double y = 4.147;
    for (const auto& [halfX, halfZ, corner, height, flare, finish, caps] : tiers) {
        addChamferedBox(mesh, {{Middle, y, 0}, halfX, halfZ, corner, height, flare, finish}, caps);
        y += height;
    }
}

void addEaveBrackets(MeshBuilder& mesh) {
    const auto addBracket = [&](Vec3 at, Vec3 inwards, Vec3 half) {
        addOrientedBox(mesh, at + 4.69 * WorldUp, half, {DarkWood, Timber});
        // This beam follows the lower roof slope, which rises from 4.827 to 4.993 while drawing in
        // by 1.26. It must be moved along with that tier, or it sinks into the roof or floats
        // above it.
        addBeam(mesh, at + 4.824 * WorldUp, at + 4.998 * WorldUp + 1.23 * inwards, 0.014, {0x7B7E6C, Paint});
    };
    for (const double side : {-1.0, 1.0}) {
        // One bracket per metre, 19 on a long side and 13 on a short one. The half sizes swap x
        // and z between the two loops, so that the thin side runs along the eave on both.
        for (int j = -9; j <= 9; ++j)
            addBracket({j + Middle, 0, 6.46 * side}, {0, 0, -side}, {0.023, 0.071, 0.055});
        for (int j = -6; j <= 6; ++j)
            addBracket({9.46 * side + Middle, 0, static_cast<double>(j)}, {-side, 0, 0},
                       {0.055, 0.071, 0.023});
    }
}

}  // namespace

void buildRainHouseHallFrame(MeshBuilder& mesh, bool near) {
    for (const double x : HallPostColumns)
        for (const double z : HallPostRows) addHallPost(mesh, {x, 0, z}, near);
    if (near) addCeiling(mesh);
    addRoof(mesh);
    if (near) addEaveBrackets(mesh);
}
