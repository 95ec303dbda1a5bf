// The whole state of one journey: a plain record, copied by value, written by the tick and the saves.
//
// World: y up, metres, seconds, radians. The hall's own frame: x to starboard, y up from the bottom of
// the hull, z from the stern (-8) to the bow (+8).
#pragma once

#include <cstdint>

#include "foundation/vector.h"
#include "journey/hall_zones.h"
#include "journey/notes.h"
#include "vimana/support.h"
#include "world/layout/sites.h"
#include "world/surface/surface.h"

struct BellState {
    std::int32_t bells = 0;  // rung in order, 0..3
    bool rested = false;     // the rest after the first bell has been taken
    bool home = false;       // back at the start berth after the third
    double wind = 1;         // 0..1, the pass wind that the second bell needs; also boosts the thrust
    double front = 0;        // 0..1, the weather front that gathers after the first bell
    double waiting = 0;      // seconds rested at the daybed
    double airTime = 0;      // 0..96, journey seconds that the rest adds
    BellEcho echo = BellEcho::none;
    double echoSeconds = 0;
};

// How far the errand with the white ferry has come: values of FerryState::mission.
enum class Errand : std::int32_t {
    unmet,
    asked,        // the family's cooling channel is dry
    pulling,      // on the rope of its screen
    channelRuns,  // the ferry can be mended
    ready,        // to lift off with the hall
    crossing,
    adrift,  // driven off the high pass
    hauledIn,
    arrived,  // its line waits to be tied
    done
};

enum class Crossing : std::uint32_t { undecided, lowPass, highPass };

// Oyla's lamp: where its wick hangs, and that it burns.
enum class LampStage : std::uint32_t { atPost, onLookout, burning };

struct FerryState {
    Errand mission = Errand::unmet;
    Crossing crossing = Crossing::undecided;
    ErrandMessage message = ErrandMessage::none;
    bool donated = false;   // the spare coil went into the ferry's engine
    bool diverted = false;  // driven off the high pass
    bool coilPaid = false;  // helped with a coil rather than hauled by hand
    double messageSeconds = 0;
    double sinceWaiting = 0;  // seconds since the channel runs
    double screenPull = 0;    // 0..1, along the rope
    double pressure = 0;      // spray exposure gathered on the high pass
    double ferryTime = 0;     // position along the timed route, route seconds
    double lastWatch = 0;
    double mooredAt = 0;  // watch time
};

// The walk into or out of the helm seat.
struct SeatTransfer {
    std::int32_t kind = 0;  // 1 into the seat, -1 out of it, 0 none
    double time = 0;        // progress, 0..1
    double startYaw = 0, startPitch = 0;
    Vec3 startLocal;               // hall-local point where the walk begins or ends
    std::int32_t side = 1;         // -1 from port
    double eyeHeight = EyeHeight;  // above the feet; lower in the seat
};

struct JourneyState {
    Vec3 playerPos;  // feet; equals shipPos while seated
    Vec3 shipPos;    // the hall's origin
    Vec3 shipVel;
    double yaw = 0;    // walking direction; seated, the heading the helm steers to
    double pitch = 0;  // up positive
    double bank = 0;
    double heading = 0;        // of the hall
    double orbit = 0;          // seated: the view's turn from `yaw`
    bool pilot = false;        // seated view from the helm
    bool glass = false;        // the ferry glass is shown this substep
    bool berthAssist = false;  // a stern-first approach was steered this substep
    bool stillSeam = false;    // the sky seam is held still
    bool aboard = false;       // seated at the helm
    bool landed = true;
    bool mute = false;
    VimanaSupport support;
    std::uint32_t contacts = 0;  // hull contacts
    double contactCooldown = 0;
    BellState bellState;
    FerryState ferry;
    std::int32_t coilDay = -1;  // day on which the last spare coil was wound
    double wheelAngle = 0;      // of the rain wheel's drum; wound at 4 pi
    bool winding = false;
    double brace = 0;                       // 0..1, at the lookout's side
    double turnRate = 0, turnRateSlow = 0;  // -1..1
    double controlActivity = 0;             // 0..1
    LampStage lamp = LampStage::atPost;
    double kindled = 0;               // watch time
    double replyTime = 0;             // watch time of a boat's answer
    std::int32_t stageOverride = -1;  // destination chosen by hand
    WalkZone place = WalkZone::outside;
    SeatTransfer transfer;
    double watch = 0;                       // the journey's clock
    double stepPhase = 0;                   // walking, 0..2 pi
    double strideWeight = 0;                // 0..1
    double actionCue = 0;                   // seconds left
    double shake = 0;                       // seconds left
    double savedPitch = 0, savedOrbit = 0;  // view on leaving the seat
    double restProgress = 0, restLength = 0;
    double ashLoad = 0;          // 0..1, on the player
    double shutters = 0;         // 0..1, closure; follows `shut`
    double outsideViewFade = 0;  // 0..1
    double damageCooldown = 0;
    double fallStartHeight = 0;
    double fallValueA = 0;      // seconds of the current slide
    double fallValueB = 0;      // its vertical speed
    double emergencyTimer = 0;  // until a tow
    double heldTime = 0;        // seconds in hold
    Vec3 fallVelocity;
    std::int32_t hull = 100;            // percent
    std::int32_t homePlace = ReedBend;  // the last berth
    std::uint32_t rests = 0, falls = 0, tows = 0, repairs = 0;
    bool hold = false;         // the hall hangs still in the air
    bool shut = false;         // the shutters are fastened
    bool spare = true;         // a spare coil is carried
    bool stored = false;       // a coil lies in the locker
    bool outsideView = false;  // on foot: seen from outside
    bool savedPilot = true;
    bool drop = false;  // sliding down a drop
    bool emergency = false;
    bool bandage = false;  // the hull is bound
    bool lookoutVisited = false;
    std::int32_t actionCount = 0;
    double noteSeconds = 0;
    Note note = Note::none;
    bool moveLatch = false;  // movement waits until both axes read zero
    double blockedStepTimer = 0;
    Vec3 lastWalkDir;
    bool atStairFoot = false;  // just down the stern stair, or still on it
};

void resetJourneyAtStart(JourneyState& journey);
void hoverAt(JourneyState& journey, Vec3 place, double heading);  // at the helm, with the hall in the air

// Falling, or waiting for the tow: the player can do nothing.
inline bool helpless(const JourneyState& journey) { return journey.drop || journey.emergencyTimer > 0; }

inline void showNote(JourneyState& journey, Note note, double seconds) {
    journey.note = note;
    journey.noteSeconds = seconds;
}
inline void showMessage(FerryState& ferry, ErrandMessage message, double seconds) {
    ferry.message = message;
    ferry.messageSeconds = seconds;
}
inline constexpr double ActionCueTime = 0.79;     // seconds
inline void countAction(JourneyState& journey) {  // the player did something: a hand moves, a click sounds
    ++journey.actionCount;
    journey.actionCue = ActionCueTime;
}

// The hall's pose: its axes and the lift of its origin above shipPos.
struct VimanaPoseFrame {
    Vec3 right, up, forward, offset;
};
// `weight` 0..1: how far the hall follows the tilt of its support.
VimanaPoseFrame orientationFrame(const VimanaSupport& support, double heading, double bank, double weight);
double heldByGround(double clearance);  // such a weight: the ground's tilt fades out just above it
VimanaPoseFrame vimanaPoseFrame(const JourneyState& journey);

Vec3 hallToWorld(Vec3 shipPos, const VimanaPoseFrame& frame, Vec3 local);
Vec3 hallToWorld(const JourneyState& journey, const VimanaPoseFrame& frame, Vec3 local);
Vec3 worldToHall(const JourneyState& journey, const VimanaPoseFrame& frame, Vec3 point);
Vec3 toVimanaLocal(const JourneyState& journey);  // of the player

double viewYaw(const JourneyState& journey);
double vimanaHeightAboveGround(const JourneyState& journey);
