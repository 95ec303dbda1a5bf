// What happened, as the player is told it. The codes stand in flight logs, too.
#pragma once

#include <cstdint>

// Values of JourneyState::note.
enum class Note : std::uint32_t {
    none,
    // Hanging still in the air, and the helm
    tooUnsteadyToHold,
    tooLowToHold,
    holdSet,
    manualFlight,
    holdKeepsHallStill,
    tooDamagedToHold,
    cannotLeaveHelm = 8,
    // Below deck
    shuttersRaised,
    shuttersFastened,
    coilStowed,
    coilTaken,
    noCoil,
    coilFitted,
    hullBound,
    hullIsSound,
    tooFarFromSeat,
    tooFarFromBed,
    rested,
    // Knocks and falls
    impact,
    unsafeGround,
    towIsComing,
    slipped,
    wokeOnDeck,
    towedHome,
    repairBeforeFlight,
    holdNeedsOpenAir,
    slid,
    shuttersOutOfReach,
    ropeMendsNoFurther,
    coilIsInLocker,
    tooNearSeamToHold = 35,
    seamTearsHull,
    // The rain wheel and Oyla's lamp
    wireUnwound,
    oneCoilFits,
    wheelNeedsRain,
    coilWound,
    lampTaken,
    wickNeedsStillAir,
    leanOutToWick,
    lampBurns,
    tooSteep
};

// Values of FerryState::message.
enum class ErrandMessage : std::uint32_t {
    none,
    // At Rain House
    familyCalls,
    emptySeat,
    ropeTaken,
    grateSlidBack,
    springRuns,
    coilGiven,
    coilKept,
    noSpare,
    coilOrLowPass,
    // Under way
    takesLowPass,
    takesHighPass,
    sailStrains,
    sailTorn,
    // At Wind Steps
    caughtOnLine,
    spareDrivesCapstan = 16,
    touchedDown,
    broughtHome,
    nothingToDo,
    landNearby,
    haulingByHand
};

// Values of BellState::echo: how the bells reply.
enum class BellEcho : std::uint32_t {
    none,
    rung,
    outOfOrder,
    windTooLow,
    alreadyRung,
    windRestored,
    cameHome
};
