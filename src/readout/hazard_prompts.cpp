// What the player has to be warned of: the sky seam, loose edges, a slide. And the ferry on its way.
#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "journey/errand.h"
#include "journey/flight.h"
#include "journey/hall_zones.h"
#include "journey/rules.h"
#include "readout/composers.h"
#include "readout/message_texts.h"
#include "readout/wording.h"
#include "world/layout/kites.h"
#include "world/layout/sites.h"
#include "world/places/walkable.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"
#include "world/weather/seam.h"
#include "world/weather/weather.h"

namespace {

// The escort

std::string sailText(const FerryState& ferry) {
    // A torn sail has no strength left to report, so this case comes first and the pressure isn't
    // read.
    if (ferry.diverted) return "Sail torn";
    // The share of the sail's strength that the pressure leaves over: a pressure of 30 on a
    // strength of 120 gives (1 - 0.25) * 100, so 75%.
    return "Sail " + wholeAbove((1 - ferry.pressure / sailStrength(ferry.donated)) * 100) + "%";
}

// Replaces both the main line and the hint while the ferry is being viewed. A torn sail outranks
// the kind of crossing, and a crossing that is neither low nor high counts as waiting.
void composeFerryGlass(const JourneyState& journey, const std::string& way, ReadoutLines& lines) {
    const FerryState& ferry = journey.ferry;
    lines.main() = "White ferry   " + way + "     " +
                   (ferry.diverted                         ? "Torn sail"
                    : ferry.crossing == Crossing::lowPass  ? "Under shelter"
                    : ferry.crossing == Crossing::highPass ? "High crossing"
                                                           : "Waiting for your line");
    // In a hold the hint offers J to fly on. Otherwise the hall keeps flying under the view, so it
    // offers the brake.
    lines.hint() =
        journey.hold
            ? "Sky hold       Release L    Return to your view       J    Resume flight"
            : "Release L    Return to your view       F    Brake       Your flight controls stay live";
}

// Viewing the ferry outranks a hold, and a hold outranks being within 260 m of Wind Steps. In free
// flight farther out only the title and the lower right line are touched, so the route laid down
// by earlier composers stays readable.
void composeEscort(const JourneyState& journey, const WeatherSample& weather, ReadoutLines& lines) {
    const FerryState& ferry = journey.ferry;
    const double clearance = vimanaHeightAboveGround(journey);
    const bool near = horizontalLength(journey.shipPos - mooringPlacePosition(WindSteps)) <= 260;
    const std::string way =
        bearingDistanceText(ferryPosition(ferry) - journey.shipPos, journey.heading, true);
    // A default: the branch near Wind Steps replaces it with the ferry's state, and composeSeam,
    // called afterwards, with the distance to the seam.
    lines.lowerRight() = windText(journey.bellState);
    // In free flight the sail takes the title only away from Wind Steps, more than 33 m above
    // ground and with no recent contact. Otherwise the title found here stays.
    if (journey.hold || journey.glass || (!near && clearance > 33 && journey.contactCooldown <= 0))
        lines.title() = sailText(ferry);
    if (journey.glass) {
        composeFerryGlass(journey, way, lines);
    } else if (journey.hold) {
        // Measured at the hall's own height, so the same hold can be gusty high up and quiet lower
        // down.
        const bool gusts = highWindWeight(weather, journey.shipPos.y) > 0.62;
        // The inner brackets join the first literal to the height, which makes a std::string.
        // Without them two plain literals would be added, which doesn't compile.
        lines.main() = ferry.diverted
                           ? "Hold set. The sail tore. Land at Wind Steps and bring them in by capstan."
                           : (gusts ? "Gusts on the stays.   " : "") +
                                 ("Hold set    " + wholeText(journey.shipPos.y)) + " m      Clearance   " +
                                 wholeText(clearance) + " m";
        lines.hint() = "E    Leave helm      J    Resume     Hold L    See ferry   " + way;
    } else if (near) {
        lines.lowerRight() = ferry.diverted             ? "Sail torn"
                             : ferry.ferryTime >= 35.39 ? "Ferry waiting"
                                                        : "Ferry following";
    }
}

// The sky seam

// One lamp hangs under the seam's kite; its bends show it many times over.
bool sightsLamp(const JourneyState& journey) {
    // The lamp counts as seen only from beyond x = 693, within 2,150 m, near the middle of the
    // view and along a line close to the seam's axis.
    const Vec3 way = LampKite - journey.shipPos;
    const double distance = vectorLength(way);
    if (journey.glass || journey.shipPos.x <= 693 || distance >= 2150) return false;
    // Built from the player's view and pitch, not from the bow. Divided by the distance, the dot
    // product is the cosine of the angle to the lamp: 0.84 allows about 33 degrees off centre.
    const Vec3 view =
        cosExact(journey.pitch) * directionFromYaw(viewYaw(journey)) + sinExact(journey.pitch) * WorldUp;
    return dot(view, way) / distance > 0.84 && segmentNearSeamAxis(journey.shipPos, way, distance);
}

// The keys that lead out of the pull.
std::string escapeHint(const JourneyState& journey, const SeamSample& seam) {
    // Points away from the seam, but shifted by the present speed, so that a fast hall is sent on
    // through instead of back. With the seam 40 m dead ahead, 80 m/s gives 50 - 40 = 10 forward,
    // so W; 40 m/s gives 25 - 40 = -15, so S.
    const Vec3 away = 0.625 * journey.shipVel - seam.seamDistance * seam.seamDirection;
    const Vec3 ahead = directionFromYaw(journey.heading);
    // A tie goes to W and X. Boost is offered only when the hull has at least BoostHull and wears
    // no bandage.
    return std::string(dot(away, ahead) >= 0 ? "W" : "S") +
           (dot(away, rightOf(ahead)) >= 0 ? " + X" : " + Z") +
           (journey.hull < BoostHull || journey.bandage ? "    Fly clear. No boost."
                                                        : " + Shift    Power out") +
           "       Keep moving until the pull fades.";
}

// North Shelf is offered as a refuge only from heights of 1,490 m up to 2,130 m, from more than
// 220 m away, and when the straight way there keeps off the seam's axis. In all other cases the
// advice is to brake and climb.
std::string seamAheadHint(const JourneyState& journey, const std::string& seamKey) {
    const Vec3 northShelf = NorthShelf - journey.shipPos;
    if (journey.shipPos.y >= 1490 && journey.shipPos.y < 2130 && horizontalLength(northShelf) > 220 &&
        !segmentNearSeamAxis(journey.shipPos, northShelf, vectorLength(northShelf)))
        return "F  Brake    North Shelf    " + bearingDistanceText(northShelf, journey.heading, false) +
               " at " + heightText(NorthShelf.y) + "    Or climb above " + heightText(ClearOfSeam);
    return "Seam ahead    F    Brake, then climb above " + heightText(ClearOfSeam) + "." + seamKey;
}

// Silent when the seam is neither sensed nor in view. The pull in free flight comes first, because
// its escape keys must not give way to advice about looking or holding.
void composeSeam(const JourneyState& journey, ReadoutLines& lines) {
    const SeamSample seam = sampleSeamProximity(journey.shipPos);
    const double distance = seam.seamDistance;
    const bool ahead = seamInView(journey), lamp = sightsLamp(journey);
    if (distance >= SeamSensed && !ahead) return;
    // U has one meaning at a time: while the seam is stilled it sets it moving again, even if the
    // lamp is in sight.
    const char* key = journey.stillSeam ? "     U    Moving seam"
                      : lamp            ? "     U    Isolate the one lamp"
                                        : "";
    lines.lowerRight() = (journey.hold ? "Hold   Seam  " : "Seam  ") + distanceText(distance);
    if (!journey.hold && distance < SeamPulls) {
        lines.title() = distance < SeamStrains ? "Hull strain" : "In the pull";
        lines.hint() = escapeHint(journey, seam);
    } else if (distance >= SeamSensed) {
        // Beyond SeamSensed the early return has let through only a seam in view, so this speaks
        // of one ahead.
        lines.warn(seamAheadHint(journey, key));
    } else if (journey.hold) {
        // In a hold outside the pull and without the lamp in sight, the hint found here stays.
        if (lamp)
            lines.hint() =
                std::string(journey.stillSeam ? "One lamp under the kite.    U    Restore the bend"
                                              : "The kite has one lamp.    U    Clear its echoes") +
                "      E    Decks      J    " + (distance < SeamPulls ? "Release into pull" : "Fly");
        else if (distance < SeamPulls)
            lines.hint() =
                "The stays are taut. Hold is steady.      E    Walk the decks      J    Release into pull";
    } else if (ahead || dot(directionFromYaw(journey.heading), seam.seamDirection) > 0.741) {
        // Reached in free flight between the pull and SeamSensed, with the seam in view or within
        // about 42 degrees of the bow (cosine 0.741).
        lines.hint() = "The seam pulls ahead. F    Brake      Go wide or rise above " +
                       heightText(ClearOfSeam) + "." + key;
    }
}

// The angle is added to the player's yaw, so the keys hold whichever way the player faces.
struct Direction {
    const char* keys;
    double angle;
};
// The order settles ties: composeGentlerGround changes its choice only for a gentler slope, so W
// wins over an equal S.
constexpr Direction Directions[] = {
    {"W", 0},  {"W + D", Pi / 4},     {"D", Pi / 2},     {"S + D", 3 * Pi / 4},
    {"S", Pi}, {"S + A", 5 * Pi / 4}, {"A", 3 * Pi / 2}, {"W + A", 7 * Pi / 4}};

// The steepest slope of the next two metres; `limit` when they are as steep or can't be walked.
double steepestSlope(Vec3 from, double angle, double limit) {
    // Four paces of 0.58 m reach 2.32 m, which covers the two metres that the hint promises.
    constexpr double pace = 0.58;
    const Vec3 ahead = directionFromYaw(angle);
    double steepest = 0;
    // The first pace is measured from the feet as given, each later one from the walkable height
    // of the point before.
    Vec3 before = from;
    for (int i = 1; i <= 4; ++i) {
        Vec3 point = from + i * pace * ahead;
        point.y = walkableHeightAt(point);
        // Up and down count alike: 0.29 m over one pace is a slope of 0.5.
        steepest = std::max(steepest, std::abs(point.y - before.y) / pace);
        // Water, a refused step or unwalkable ground returns `limit` itself, which the caller
        // takes as no improvement.
        if (steepest >= limit || !isWalkable(point) || waterSignedDistance(point) < 0 ||
            !stepAllowed(before, point))
            return limit;
        before = point;
    }
    return steepest;
}

}  // namespace

// Only for a hall in the air under the player's control. The seam comes after the escort so that
// its warnings win where both write the same line.
void composeFlightHazards(const JourneyState& journey, const WeatherSample& weather, ReadoutLines& lines) {
    if (!journey.aboard || journey.landed || helpless(journey)) return;
    if (journey.ferry.mission == Errand::crossing) composeEscort(journey, weather, lines);
    composeSeam(journey, lines);
}

// Gives way to notes, ferry messages and transfers, and speaks only while the hall is landed.
void composeGroundHazards(const JourneyState& journey, ReadoutLines& lines) {
    const Vec3 feet = journey.playerPos;
    if (journey.aboard || journey.place != WalkZone::outside || helpless(journey) ||
        journey.transfer.kind != 0 || journey.noteSeconds > 0 || journey.ferry.messageSeconds > 0 ||
        !journey.landed)
        return;
    // A blocked step is explained even beside the hall; the loose edge is looked for only more
    // than 21 m away from it.
    const bool blocked = journey.blockedStepTimer > 0;
    if (!blocked && horizontalLength(journey.shipPos - feet) <= 21) return;
    if (isOnAuthoredWalkSurface(feet)) return;
    if (blocked) {
        lines.main() = "Heavy roots block this step.";
        lines.hint() = "Back out of the fork and skirt the trunk.";
        return;
    }
    const Vec3 walked = journey.lastWalkDir;
    // Looks 3.15 m along the last walk, or along the view when that direction is too short to mean
    // anything.
    const Vec3 probe =
        feet + 3.15 * (horizontalLength(walked) > 0.5 ? walked : directionFromYaw(viewYaw(journey)));
    // With the feet at 20 m, ground below 16.43 m sets this off. Where the step is refused the
    // player can't walk over the edge, so nothing is said.
    if (feet.y - walkableHeightAt(probe) > 3.57 && stepAllowed(feet, probe)) {
        lines.main() = "Loose edge. The rock falls away.";
        lines.hint() = "Release the stride. Look for the pale edge and walk along it.";
    }
}

// Stays after a slide for as long as the note lasts or movement is still latched, whichever is
// longer.
void composeGentlerGround(const JourneyState& journey, ReadoutLines& lines) {
    if (helpless(journey) || journey.aboard || journey.place != WalkZone::outside ||
        journey.note != Note::slid || !(journey.moveLatch || journey.noteSeconds > 0))
        return;
    lines.main() = noteText(Note::slid);
    lines.hint() = "Follow the contour and watch for another loose drop.";
    // Each gentler direction lowers the bar for the next: after W at 0.5, D must stay below 0.5 to
    // replace it. When none stays below 0.84, the advice about the contour remains.
    double gentlest = 0.84;
    for (const auto& [keys, angle] : Directions) {
        const double slope = steepestSlope(journey.playerPos, journey.yaw + angle, gentlest);
        if (slope >= gentlest) continue;
        gentlest = slope;
        lines.hint() = std::string(keys) + "    Gentler ground for the next two metres";
    }
    // Put in front of whichever hint was chosen, since the keys it names come after the release.
    if (journey.moveLatch) lines.hint().insert(0, "Release movement first.     ");
}

// Takes the title, main line and hint together. The other composers here return when the player is
// helpless, so these lines don't compete with theirs.
void composeFallOrTow(const JourneyState& journey, ReadoutLines& lines) {
    if (!helpless(journey)) return;
    lines.title() = journey.drop ? "Falling" : "Emergency";
    lines.main() = noteText(journey.drop ? Note::slipped : Note::towIsComing);
    lines.hint() = journey.drop ? std::string("Your hall and its cargo remain in place")
                                : "Returning to " + mooringPlaceName(journey.homePlace) + " for repairs";
}
