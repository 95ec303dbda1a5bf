/*
 * Translates held keys, newly pressed keys and mouse motion into one ControlInput, giving the same
 * keys different meanings at the helm and ashore.
 */
#include "app/control_input.h"

#include "journey/hall_zones.h"

namespace {

constexpr double RadiansPerCount = 0.002;  // of mouse motion

}  // namespace

ControlInput buildControlInput(const JourneyState& journey, double dt, const KeyFlags& heldKeys,
                               const KeyFlags& pressedKeys, double mouseDx, double mouseDy) {
    // Opposite keys held together cancel to 0.
    const auto axis = [&](int forward, int back) -> double { return heldKeys[forward] - heldKeys[back]; };
    const bool atHelm = journey.aboard;
    // While panning, the arrows and the mouse turn the seat, and their part in turnAxis and
    // lookYaw is set to 0 so that one motion isn't used twice.
    const bool panning = atHelm && (heldKeys['Q'] || heldKeys[Key::RightButton]);
    const double arrows = axis(Key::Right, Key::Left);
    const double mouseTurn = mouseDx * RadiansPerCount;

    ControlInput input;
    input.thrustAxis = axis('W', 'S');
    input.strafeAxis = atHelm ? axis('X', 'Z') : axis('D', 'A');
    // At the helm the two pairs add up: Right and D together give 2.
    input.turnAxis = (panning ? 0 : arrows) + (atHelm ? axis('D', 'A') : 0);
    // Space wins when Ctrl is held as well.
    input.liftAxis = heldKeys[Key::Space] ? 1 : heldKeys[Key::Ctrl] ? -1 : 0;
    input.lookYaw = panning ? 0 : mouseTurn;
    // Keys give a rate and need dt; mouse counts are already a distance, so 100 counts are 0.2
    // radians at whatever frame rate.
    input.lookPitch = axis(Key::Up, Key::Down) * dt - mouseDy * RadiansPerCount;
    input.seatTurn = panning ? dt * 1.548 * arrows + mouseTurn : 0;

    input.heldShift = heldKeys[Key::Shift];
    input.heldF = heldKeys['F'];
    input.heldL = atHelm && heldKeys['L'];
    // Ashore, C only means something at the rain wheel and on the lookout.
    input.heldC = heldKeys['C'] && (atHelm || journey.winding || journey.place == WalkZone::lookout);

    input.pressedE = pressedKeys['E'];
    input.pressedG = pressedKeys['G'];
    input.pressedR = pressedKeys['R'];
    input.pressedJ = pressedKeys['J'];
    input.pressedT = pressedKeys['T'];
    input.pressedN = pressedKeys['N'];
    input.pressedK = pressedKeys['K'];
    input.pressedV = pressedKeys['V'];
    input.pressedI = pressedKeys['I'];
    input.pressedB = pressedKeys['B'];
    return input;
}
