// The errand with the white ferry, played step by step from the start to the tied line.
#pragma once

#include "journey/errand.h"
#include "player.h"
#include "world/layout/sites.h"

struct ErrandPlayer : Player {
    Errand mission() const { return journey.ferry.mission; }

    bool reachRainHouse() {
        return takeHelm() && flyTo({1500, 2550, -1100}) && flyTo({-600, 2300, -500}) && land(RainHouse);
    }
    // From the family to the grate of its channel and back.
    bool openChannel() {
        if (!goAshore() || !walkTo(familySpot, 2)) return false;
        tick({.pressedI = true});
        if (mission() != Errand::asked || !walkTo(ropeSpot + Vec3{0, 0, 1.2}, 0.5)) return false;
        tick({.pressedI = true});
        tick({.pressedG = true});
        hold({.thrustAxis = -1}, 1.1);
        return mission() == Errand::channelRuns && walkTo(familySpot, 2);
    }
    bool leadOverLowPass() {
        return takeHelm() && flyTo({-2150, 765, -1410}) && flyTo({-3866, 781, -1305}) &&
               flyTo({-4500, 1020, -1200}) && land(WindSteps);
    }
    bool leadOverHighPass() {
        return takeHelm() && flyTo({-2400, 1500, -600}) && flyTo({-4000, 1350, -900}) && land(WindSteps);
    }
    bool waitWhile(Errand state) {
        for (const double end = played + 300; played < end && mission() == state;) tick();
        return mission() != state;
    }
};
