// Chest, cabinet and stools of the cabin, and what stands on them.
#include <cmath>

#include "foundation/maths.h"
#include "vimana/hall_builders.h"
#include "vimana/hull.h"
#include "vimana/parts.h"
#include "world/layout/lamps.h"

namespace hall {
namespace {

// Here side is the sign of the wall the piece stands against, x and z are its middle, and top is a
// height in the cabin's coordinates, not a height above the floor.
struct Cabinet {
    double side, x, z, halfWidth, halfLength, top;
    Finish door;
};
// The tops, 1.125 here and 1.269 below, are written out again where lamps, tray and cloths are
// placed, and the books' heights start from 1.269 as well. Change a top and those numbers must
// follow.
constexpr Cabinet PortChest{-1, -2.835, -5.328, 0.307, 1.314, 1.125, {0x7A251D, Paint}};
constexpr Cabinet StarboardCabinet{1, 2.708, -5.232, 0.442, 1.316, 1.269, SteelBlue};

void addCabinetDoor(MeshBuilder& mesh, const Cabinet& cabinet, double z) {
    const double half = (cabinet.top - HoldFloor) / 2, y = half + HoldFloor;
    // Subtracting along side turns the door to the middle of the cabin. For the port chest x is
    // -2.835 + 0.263 = -2.572, which puts the back of the door 2 mm inside the body's base, whose
    // face is at -2.588.
    const double x = cabinet.x - cabinet.side * (cabinet.halfWidth - 0.044);
    // The door is 0.018 thick to either side of x, so the brass frame is centred 2 mm in front of
    // its face, and the handle, 0.022 deep each way, just reaches back into it.
    const double frame = x - 0.02 * cabinet.side, handle = x - 0.039 * cabinet.side;
    addOrientedBox(mesh, {x, y, z}, {0.018, half - 0.113, 0.37}, cabinet.door);
    for (const double end : {-1.0, 1.0}) {
        const double bar = y + end * (half - 0.131), upright = z + 0.353 * end;
        addBeam(mesh, {frame, bar, z - 0.361}, {frame, bar, z + 0.361}, 0.012, Brass);
        addBeam(mesh, {frame, y + half - 0.128, upright}, {frame, y - half + 0.128, upright}, 0.012, Brass);
    }
    addOrientedBox(mesh, {handle, y + 0.053, z}, {0.022, 0.018, 0.101}, Brass);
}

void addCabinet(MeshBuilder& mesh, const Cabinet& c) {
    const double width = c.halfWidth, length = c.halfLength;
    // Three tiers make the body, a brass moulding and the table top. The moulding starts at top -
    // 0.092 and is 0.044 high, so the next tier starts at top - 0.048 and ends exactly at top. The
    // moulding's flare of 0.042 likewise widens it from width - 0.04 to width + 0.002, where the
    // top tier begins.
    addChamferedBox(mesh,
                    {{c.x, HoldFloor, c.z}, width - 0.06, length - 0.05, 0.068, c.top - 0.55, 0.009, Wood});
    addChamferedBox(mesh,
                    {{c.x, c.top - 0.092, c.z}, width - 0.04, length - 0.048, 0.078, 0.044, 0.042, Brass});
    addChamferedBox(
        mesh, {{c.x, c.top - 0.048, c.z}, width + 0.002, length - 0.006, 0.063, 0.048, -0.012, PaleWood});
    // Doors are 0.74 long and 0.813 apart, which leaves 73 mm between them. The outer ones end
    // 1.183 from the middle, inside the body's half length of about 1.264.
    for (int j = -1; j <= 1; ++j) addCabinetDoor(mesh, c, c.z + 0.813 * j);
}

void addCabinLamp(MeshBuilder& mesh, Vec3 foot) {
    // Rings give height, radius and finish. The profile climbs the outside to 0.228 and then falls
    // to 0.22 at radius 0, which closes the lamp with a shallow glowing dish.
    constexpr LatheRing CabinLampProfile[] = {
        {0, 0.093, Brass},          {0.019, 0.109, Bronze},      {0.034, 0.081, BrightBrass},
        {0.045, 0.029, Verdigris},  {0.139, 0.023, Brass},       {0.157, 0.077, Bronze},
        {0.21, 0.113, Brass},       {0.227, 0.121, BrightBrass}, {0.228, 0.092, {0xED6710, Glow}},
        {0.22, 0, {0xA44123, Glow}}};
    constexpr LatheRing LampFlameProfile[] = {{0, 0.008, {0xF8480B, Glow}},
                                              {0.031, 0.029, {0xFFED96, Glow}},
                                              {0.087, 0.013, {0xFFB533, Glow}},
                                              {0.126, 0, {0xFFD061, Glow}}};
    buildLathe(mesh, foot, CabinLampProfile, 16);
    // The flame starts 6 mm above the middle of that dish and ends 0.352 above the foot.
    buildLathe(mesh, foot + 0.226 * WorldUp, LampFlameProfile, 8);
}

// A tray with a tall vessel and two cups.
void addTeaThings(MeshBuilder& mesh) {
    // The outline goes up the outside, over the rim and back down to an inner floor at 0.035. On
    // the cabinet's top of 1.269 that floor is at 1.304, the height at which the vessel and cups
    // below are set.
    constexpr LatheRing TrayProfile[] = {
        {0, 0.24, Wood},         {0.014, 0.24, Bronze}, {0.019, 0.282, Brass}, {0.054, 0.304, BrightBrass},
        {0.055, 0.292, RedWood}, {0.035, 0.264, Wood},  {0.035, 0, Wood}};
    constexpr LatheRing VesselProfile[] = {{0, 0.097, Verdigris},       {0.013, 0.112, Bronze},
                                           {0.039, 0.124, Brass},       {0.093, 0.156, Brass},
                                           {0.136, 0.166, Bronze},      {0.142, 0.167, Brass},
                                           {0.158, 0.168, BrightBrass}, {0.21, 0.166, {0x21616A, Metal}},
                                           {0.224, 0.164, BrightBrass}, {0.23, 0.163, Bronze},
                                           {0.239, 0.161, BrightBrass}, {0.246, 0.16, Bronze},
                                           {0.251, 0.158, BrightBrass}, {0.295, 0.142, Brass},
                                           {0.339, 0.106, BrightBrass}, {0.364, 0.083, Bronze},
                                           {0.38, 0.079, BrightBrass},  {0.384, 0.101, Brass},
                                           {0.405, 0.109, BrightBrass}, {0.41, 0.083, Slate},
                                           {0.356, 0.071, Verdigris},   {0.356, 0, Slate}};
    // After the lip at 0.128 the radius shrinks and the height drops to 0.022, which gives the cup
    // a wall and a hollow inside.
    constexpr LatheRing CupProfile[] = {{0, 0.044, Brass},           {0.015, 0.044, Bronze},
                                        {0.092, 0.061, BrightBrass}, {0.098, 0.062, {0x21616A, Metal}},
                                        {0.109, 0.064, BrightBrass}, {0.12, 0.067, Brass},
                                        {0.128, 0.067, BrightBrass}, {0.128, 0.055, Verdigris},
                                        {0.022, 0.035, Verdigris},   {0.022, 0, Slate}};
    buildLathe(mesh, {2.761, 1.269, -5.297}, TrayProfile, 24);
    buildLathe(mesh, {2.842, 1.304, -5.336}, VesselProfile, 28);
    // The cups' feet must stay on the flat floor, of radius 0.264: this one is 0.205 from the
    // tray's centre and 0.044 in radius, so it reaches 0.249.
    buildLathe(mesh, {2.563, 1.304, -5.244}, CupProfile, 12);
    buildLathe(mesh, {2.656, 1.304, -5.128}, CupProfile, 12);
}

// Lines of writing on the top book's cover.
void addWriting(MeshBuilder& mesh, Vec3 book, double yaw) {
    // This is the book's long axis after the turn by yaw; the offset between lines uses the axis
    // at right angles to it, so the writing turns with the cover. Lines lie 1 mm above the cover
    // to keep the two surfaces apart.
    const Vec3 along{sinExact(yaw), 0, cosExact(yaw)};
    for (int v = -4; v <= 4; ++v) {
        const Vec3 line{book.x + 0.025 * v * cosExact(yaw), book.y + 0.02,
                        book.z - 0.025 * v * sinExact(yaw)};
        for (int k = 0; k < 6; ++k) {
            // Strokes begin between -0.183 and 0.132 and are at most 0.048 long, so they end by
            // 0.18, short of the cloth bands at 0.239, and never run into the next stroke 0.063
            // further on.
            const Vec3 start = line + (0.063 * k - 0.183) * along;
            const double length = 0.029 + 0.019 * std::abs(sinExact(0.526 * k + 1.542 * v));
            addStrip(mesh, start, start + length * along, 0.004, {0x99582A, Timber}, WorldUp);
        }
    }
}

void addBookStack(MeshBuilder& mesh) {
    for (int g = 0; g < 5; ++g) {
        const Vec3 book{2.712, 1.293 + 0.044 * g, -6.291};
        // A quarter turn lays the long side across the cabinet; the sine then skews each book by
        // no more than 0.041 radians, and the lowest by nothing.
        const double yaw = Pi / 2 + 0.041 * sinExact(1.73 * g);
        addOrientedBox(mesh, book, {0.139, 0.019, 0.397}, {g % 3 ? 0xF1C982u : 0xB5723Bu, Timber}, yaw);
        // These thin plates stand out only 1 mm past the book, so they show as three lines around
        // its edges, in the colour its cover doesn't have.
        for (int k = -1; k <= 1; ++k)
            addOrientedBox(mesh, book + 0.011 * k * WorldUp, {0.14, 0.0016, 0.398},
                           {g % 3 ? 0xB27738u : 0xF1C982u, Timber}, yaw);
        if (g == 4) addWriting(mesh, book, yaw);
        const Vec3 along{sinExact(yaw), 0, cosExact(yaw)};
        // Books are 0.038 thick but 0.044 apart. The bands, 0.046 high, bridge that gap and
        // overlap by 2 mm, so the stack doesn't float.
        for (const double end : {-0.239, 0.239})
            addOrientedBox(mesh, book + end * along, {0.148, 0.023, 0.012},
                           {g % 2 ? 0x873C24u : 0x1E2647u, Cloth}, yaw);
    }
}

void addFoldedCloths(MeshBuilder& mesh) {
    for (int j = 0; j < 3; ++j) {
        // One cloth and its fold are 0.115 + 0.029 = 0.144 high, the step used here, so each
        // bundle rests on the one below.
        const Vec3 base{-2.859, 1.125 + 0.144 * j, -5.787};
        const Finish cloth{j == 1 ? 0x873C24u : 0x186666u, Cloth},
            fold{j == 1 ? 0xF1C982u : 0xC1984Du, Cloth};
        addChamferedBox(mesh, {base, 0.229, 0.594, 0.045, 0.115, -0.017, cloth});
        addChamferedBox(mesh, {base + 0.115 * WorldUp, 0.212, 0.577, 0.035, 0.029, -0.009, fold});
    }
}

void addStool(MeshBuilder& mesh, double x) {
    const double z = -5.943;
    // As in addCabinet, each flare leads to the next tier's size: 0.264 + 0.012 = 0.276. This
    // height of 0.237 meets the brass at 0.697 when HoldFloor is 0.46.
    addChamferedBox(mesh, {{x, HoldFloor, z}, 0.264, 0.408, 0.046, 0.237, 0.012, Wood});
    addChamferedBox(mesh, {{x, 0.697, z}, 0.276, 0.42, 0.053, 0.032, 0.014, Brass});
    addChamferedBox(mesh, {{x, 0.729, z}, 0.29, 0.434, 0.062, 0.14, -0.014, {0x7A251D, Cloth}});
    // Starting 0.194 before x with a length of 0.388 centres the bolster; its middle sinks 46 mm
    // into the cushion, which ends at 0.869.
    addBolster(mesh, {x - 0.194, 0.969, -6.163}, 0.388, {1, 0, 0}, 0x186666);
}

}  // namespace

void addCabinFurniture(MeshBuilder& mesh) {
    addCabinet(mesh, PortChest);
    addCabinet(mesh, StarboardCabinet);
    addTeaThings(mesh);
    // Only x and z come from CabinLamps; the heights are those of the two table tops. Entry 0
    // therefore has to lie over the starboard cabinet and entry 1 over the port chest.
    addCabinLamp(mesh, {CabinLamps[0].x, 1.269, CabinLamps[0].z});
    addCabinLamp(mesh, {CabinLamps[1].x, 1.125, CabinLamps[1].z});
    addBookStack(mesh);
    addFoldedCloths(mesh);
    for (const double side : Sides) addStool(mesh, 1.771 * side);
}

}  // namespace hall
