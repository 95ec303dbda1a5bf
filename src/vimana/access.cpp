// The ways in: the stern stair with its trusses and the two side doors, open or shut.
//
// The top byte of an open door's colours tells the shaders how its slats roll up.
#include "vimana/hall.h"
#include "vimana/hull.h"
#include "vimana/parts.h"
#include "world/layout/shared_numbers.h"

namespace hall {
namespace {

// Builds what stands at the three ways into the hall, from the state in VimanaSupport. The stern
// gets either a stair with a truss on each side or a gate, and each side door is either an open
// one with its stair or a shut one. The builders keep no state: they append to the mesh, and side,
// -1 or 1, mirrors their parts across the centre line. The foot heights let stairs and trusses
// reach down to the ground, while the upper ends stay fixed to the hull.
void addTrussHinge(MeshBuilder& mesh, Vec3 joint, double side) {
    constexpr LatheRing Hinge[] = {
        {-0.068, 0.126, Bronze},     {0.084, 0.130, Brass},  {0.146, 0.103, {0x375A60, Paint}},
        {0.150, 0.069, BrightBrass}, {0.182, 0.050, Bronze}, {0.193, 0, Brass},
    };
    buildLathe(mesh, joint, Hinge, 10, {side, 0, 0}, WorldUp);
    addBeam(mesh, joint - Vec3{0.768 * side, 0, 0}, joint, 0.048, Bronze);
}

// A hinged triangular frame beside the stern stair; its outer corner follows the ground.
void addGangwayTruss(MeshBuilder& mesh, double foot, double side) {
    constexpr Finish Chord{0x714032, HeavyTimber};
    // The outer corner sits 0.164 below the point 59.2 percent of the way up from the foot to 2.7.
    // With the foot at 0 that is 1.434, with the foot at -1 it is 1.026, so it moves 0.408 for
    // each unit of the foot.
    const double x = 0.769 * side, corner = (2.7 - foot) * 0.592 + foot - 0.164;
    const Vec3 lower{x, 0.537, -8.135}, upper{x, 2.474, -8.157}, outer{x, corner, -10.9376};
    const Vec3 aside{0.09 * side, 0, 0}, elbow{x, 1.521, -9.129};
    addOrientedBox(mesh, {x, 2.474, -8.06}, {0.108, 0.136, 0.16}, Verdigris);
    addOrientedBox(mesh, {x, 0.537, -8.072}, {0.117, 0.151, 0.125}, Chord);
    addBeam(mesh, upper, lower, 0.068, {0x623526, HeavyTimber});
    addBeam(mesh, lower, outer, 0.092, {0x743928, HeavyTimber});
    addBeam(mesh, outer, upper, 0.063, Indigo);
    addBeam(mesh, lower + aside, outer + aside, 0.016, Brass);
    addBeam(mesh, {x, 0.746, -8.135}, elbow, 0.053, Verdigris);
    addBeam(mesh, elbow, outer, 0.051, Chord);
    for (const Vec3 joint : {lower, upper, outer}) addTrussHinge(mesh, joint, side);
    // The brace ends 32.7 percent along the opposite truss's lower chord. Its height is computed
    // from the corner, but its z is the finished result of -8.135 - 0.327 * 2.8026, so it must be
    // worked out again if the chord's ends or the share change.
    addBeam(mesh, lower, {-x, 0.537 + 0.327 * (corner - 0.537), -9.0514502}, 0.036, Verdigris);
}

void addGangway(MeshBuilder& mesh, double foot) {
    addStairFlight(mesh, {0, foot, SternStairFoot}, {0, MainDeck, SternStairHead}, 0.891, SternStairSteps,
                   false);
    for (const double side : Sides) addGangwayTruss(mesh, foot, side);
}

void addSternGate(MeshBuilder& mesh) {
    addOrientedBox(mesh, {0, 2.977, -7.854}, {0.934, 0.277, 0.055}, Wood);
    // The bars are 0.007 larger than the board in depth and width, so they stand out from both of
    // its faces.
    for (const double y : {2.741, 3.135, 3.266})
        addOrientedBox(mesh, {0, y, -7.854}, {0.941, 0.025, 0.062}, Brass);
}

void addShutDoor(MeshBuilder& mesh, double side) {
    const double x = DoorX * side, face = 3.532 * side;
    for (int i = 0; i < 8; ++i) {
        // Eight boards divide the door's width evenly, with centres from -0.875 to 0.875 of the
        // half width. Their own width is a fixed number, so another DoorHalfWidth changes the gaps
        // between them.
        const double z = ((i + 0.5) * 0.25 - 1) * DoorHalfWidth + DoorZ;
        addOrientedBox(mesh, {x, 1.5, z}, {0.051, 1.04, 0.0975}, i % 2 ? Wood : Finish{0x723C2B, Timber});
        addOrientedBox(mesh, {x + 0.053 * side, 1.5, z}, {0.007, 0.984, 0.007}, Bronze);
    }
    for (const double y : {0.609, 1.18, 2.339})
        addOrientedBox(mesh, {x, y, DoorZ}, {0.071, 0.048, DoorHalfWidth}, Indigo);
    addBeam(mesh, {face, 0.678, -3.3}, {face, 2.21, -1.88}, 0.019, Brass);
    addBeam(mesh, {face, 0.678, -1.88}, {face, 2.21, -3.3}, 0.019, Brass);
}

void addOpenDoor(MeshBuilder& mesh, double side, double foot) {
    constexpr double Pitch = DoorHeight / 14;
    // The mark fills the top byte and the colours below use the lower three, so the two can be
    // joined with a plain or. Stair and jambs carry no mark.
    constexpr std::uint32_t Slat = std::uint32_t{DoorSlat} << 24;
    const double x = DoorX * side;
    addStairFlight(mesh, {SideStairFoot * side, foot, DoorZ}, {x, HoldFloor, DoorZ}, 0.756, SideStairSteps,
                   false);
    // The slats are built lowered, filling the doorway from HoldFloor to its full height. Each is
    // 1.002 pitches high, so neighbours overlap slightly and leave no slit.
    for (int i = 0; i < 14; ++i) {
        const double y = HoldFloor + (i + 0.5) * Pitch;
        addBoardFaces(mesh, {x, y, DoorZ}, {0.043, 0.501 * Pitch, DoorHalfWidth}, true,
                      {Slat | (i % 3 ? 0x714032 : 0x643822), Timber});
        addBoardFaces(mesh, {x, y - 0.426 * Pitch, DoorZ}, {0.049, 0.009, DoorHalfWidth}, true,
                      {Slat | (i % 4 ? 0x99582A : 0xC1984D), Metal});
        if (i == 0)
            addOrientedBox(mesh, {x, y - 0.034, DoorZ}, {0.058, 0.041, 0.789}, {Slat | 0x1E2647, Paint});
    }
    for (const double jamb : {-0.741, 0.741})
        addBeam(mesh, {x, HoldFloor, DoorZ + jamb}, {x, HoldFloor + DoorHeight, DoorZ + jamb}, 0.049, Brass);
}

}  // namespace
}  // namespace hall

void buildVimanaAccess(MeshBuilder& mesh, const VimanaSupport& support) {
    if (support.gangway)
        hall::addGangway(mesh, support.sternFoot);
    else
        hall::addSternGate(mesh);

    const auto addDoor = [&](double side, bool open, double foot) {
        // Shuttering overrides an open side door, but it has no say over the stern stair. The foot
        // height counts only for a door that is drawn open.
        if (open && !support.shuttered)
            hall::addOpenDoor(mesh, side, foot);
        else
            hall::addShutDoor(mesh, side);
    };
    addDoor(-1, support.port, support.portFoot);
    addDoor(1, support.starboard, support.starboardFoot);
}
