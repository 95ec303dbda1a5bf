/*
 * Moves the player between the deck and the helm seat along one hall-local path, run forwards to
 * sit down and backwards to get up. takeHelmSeat and leaveHelmSeat fill the transfer record, and
 * advanceSeatTransfer then carries feet, eye and view along it until the progress reaches 1 and
 * the record is cleared. It must run only while a walk is under way, because a kind other than 1
 * counts as a walk out.
 */
#include "journey/helm_seat.h"

#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "journey/hall_zones.h"
#include "vimana/hall.h"

namespace {

constexpr double SeatLowers = 0.342;  // metres, the eye

void sitDown(JourneyState& journey) {
    journey.aboard = true;
    journey.place = WalkZone::outside;
    // The view saved on leaving returns only if the hall still hangs in hold; otherwise the player
    // sits as pilot, looking ahead.
    journey.pilot = !journey.hold || journey.savedPilot;
    journey.yaw = journey.heading;
    journey.playerPos = journey.shipPos;
    journey.orbit = journey.hold ? journey.savedOrbit : 0;
    journey.pitch = journey.hold ? journey.savedPitch : SeatedPitch;
    journey.bank = 0;
    journey.shipVel = {};
}

}  // namespace

Vec3 seatPathPoint(const SeatTransfer& transfer, double t) {
    const double side = transfer.side;
    const Vec3 besideSeat{0.989 * side, 2.746, HelmSeat.z};
    const double from = transfer.startLocal.z;  // past the seat, the way leads round the console
    const Vec3 aisleEntry =
        from > besideSeat.z ? Vec3{besideSeat.x, besideSeat.y, from} : Vec3{0.992 * side, 2.735, 3.311};
    if (t <= 0.36) return transfer.startLocal + smoothstep01(t / 0.36) * (aisleEntry - transfer.startLocal);
    if (t <= 0.72) return aisleEntry + ramp(t, 0.36, 0.36) * (besideSeat - aisleEntry);
    return besideSeat + ramp(t, 0.72, 0.28) * (HelmSeat - besideSeat);
}

void takeHelmSeat(JourneyState& journey) {
    const Vec3 local = toVimanaLocal(journey);
    journey.transfer = {.kind = 1,
                        .startYaw = journey.yaw,
                        .startPitch = journey.pitch,
                        .startLocal = local,
                        .side = local.x < -0.48 ? -1 : 1};
    journey.orbit = 0;
}

void leaveHelmSeat(JourneyState& journey) {
    if (!journey.aboard || !(journey.hold || (journey.landed && journey.support.found))) return;
    journey.savedPilot = journey.pilot;
    journey.savedOrbit = journey.orbit;
    journey.savedPitch = journey.pitch;
    journey.bank = 0;
    // The orbit goes into the yaw before it is cleared, since viewYaw stops adding it once
    // `aboard` is false; the view would jump otherwise.
    journey.yaw += journey.orbit;
    journey.orbit = 0;
    journey.pilot = true;
    journey.aboard = false;
    journey.place = WalkZone::deck;
    journey.shipVel = {};
    journey.transfer = {.kind = -1,
                        .startYaw = journey.yaw,
                        .startPitch = journey.pitch,
                        .startLocal = {0, HelmSeat.y, BehindSeat},
                        .eyeHeight = EyeHeight - SeatLowers};
    journey.playerPos = hallToWorld(journey, vimanaPoseFrame(journey), seatPathPoint(journey.transfer, 1));
}

void advanceSeatTransfer(JourneyState& journey, double h) {
    SeatTransfer& transfer = journey.transfer;
    const bool entering = transfer.kind == 1;
    transfer.time = std::min(transfer.time + h / (entering ? 0.94 : 1.12), 1.0);
    // Walking out runs t from 1 down to 0, so startLocal is then where the walk ends.
    const double t = entering ? transfer.time : 1 - transfer.time;
    journey.playerPos = hallToWorld(journey, vimanaPoseFrame(journey), seatPathPoint(transfer, t));
    transfer.eyeHeight = EyeHeight - SeatLowers * ramp(t, 0.778, 0.222);

    // The view turns forward, or astern towards the way ashore.
    const bool backToHold = entering && journey.hold;
    const double yaw = journey.heading + (!entering ? Pi : backToHold ? journey.savedOrbit : 0);
    const double pitch = !entering ? -0.265 : backToHold ? journey.savedPitch : SeatedPitch;
    const double turned = smoothstep01(transfer.time);
    // The remainder takes the short way round: from 3.0 to -3.0 the view turns by +0.28, not by
    // -6.
    journey.yaw = transfer.startYaw + turned * std::remainder(yaw - transfer.startYaw, 2 * Pi);
    journey.pitch = transfer.startPitch + turned * (pitch - transfer.startPitch);

    if (transfer.time < 1) return;
    if (entering) sitDown(journey);
    transfer = {};
}
