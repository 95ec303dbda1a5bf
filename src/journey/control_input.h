// What the player asks for in one frame.
#pragma once

struct ControlInput {
    double thrustAxis = 0;              // W minus S
    double strafeAxis = 0;              // D minus A; seated X minus Z
    double turnAxis = 0;                // Right minus Left; seated also D minus A
    double liftAxis = 0;                // Space +1, else Ctrl -1
    double lookYaw = 0, lookPitch = 0;  // radians
    bool heldShift = false, heldF = false, pressedE = false, heldC = false;
    double seatTurn = 0;  // radians, looking round from the helm
    bool pressedG = false, pressedR = false, heldL = false;
    bool pressedJ = false, pressedT = false, pressedN = false, pressedK = false;
    bool pressedV = false, pressedI = false, pressedB = false;
};
