/*
 * Turns the state of the journey into the lines of one frame. Help, or a base text for walking,
 * mooring or flight, is laid first; without help, the story, survey and status prompts then work
 * on the same lines, each seeing what the one before it left. After them a title and hint shown
 * too briefly in flight may be put back, and a status message goes on last. ReadoutComposer
 * carries the last survey and the last shown texts from frame to frame, so the same one has to be
 * handed in each time.
 */
#include <algorithm>
#include <cmath>
#include <cstdio>

#include "foundation/maths.h"
#include "foundation/seed.h"
#include "journey/destination.h"
#include "journey/hull_contacts.h"
#include "journey/landing.h"
#include "journey/whereabouts.h"
#include "readout/composers.h"
#include "readout/wording.h"
#include "vimana/hall.h"
#include "world/surface/surface.h"
#include "world/weather/seam.h"

namespace {

struct HelpText {
    const char *title, *main, *hint;
};
constexpr HelpText HelmHelp{
    "Flight", "W/S Thrust   A/D Bank   Space/Ctrl Rise/land   Z/X Slide   F Brake   Shift Boost   J Hold",
    "C Fine   E Stand   V View   B Route   Q Pan   G Centre   Hold L Ferry  U Seam  F5 / F9 Save / load   "
    "F7 Resume   M Mute   H Hide"};
constexpr HelpText WalkHelp{
    "On foot",
    "WASD Walk   V View   E Helm   I Use   C Brace   T Shutters   N Rest   G Align   Mouse / arrows Look",
    "Shift  Run    R  Bell / give   K  Keep    F5 / F9  Save / load    F7  Resume   F8  River    "
    "F6 Pixels    Esc  Release / quit"};
constexpr HelpText MooredText{
    "Moored", "Space    Lift          E    Stand on deck          V    Switch view",
    "W/S    Thrust          A/D    Bank          Ctrl    Descend          F    Brake"};

// Writes three of the five lines; the two at the right edge keep the preset and size set at the
// start.
void setLines(ReadoutLines& lines, const HelpText& text) {
    lines.title() = text.title;
    lines.main() = text.main;
    lines.hint() = text.hint;
}

// Matches exact widths only: 2559 is already a Preview.
const char* presetWord(int width) {
    switch (width) {
        case 3840:
            return "Native 4K scene";
        case 2560:
            return "QHD";
        case 1920:
            return "Balanced";
        default:
            return "Preview";
    }
}

// The seam is sampled only in flight, since the first two tests cut the rest off.
bool nearSeamInFlight(const JourneyState& journey) {
    return journey.aboard && !journey.landed && sampleSeamProximity(journey.shipPos).seamDistance < SeamPulls;
}

// Hidden, with nothing that the player has to know.
bool staysQuiet(const JourneyState& journey, const std::string& status, bool helpShown, bool hidden) {
    // Every condition has to hold; a single running note, ferry message or status is enough to
    // bring the readout back.
    return hidden && !helpShown && status.empty() && !helpless(journey) && journey.noteSeconds <= 0 &&
           journey.ferry.messageSeconds <= 0 && !nearSeamInFlight(journey);
}

// Below 10 one decimal is asked for, from 10 up none.
std::string roughly(double value) { return fixedText(value, value < 10 ? 1 : 0); }

std::string bearingText(double heading) {
    // Rounding comes before the wrap, so 359.6 degrees becomes 360 and then 000. Adding two turns
    // keeps the remainder positive for headings down to -720: -90 gives 630 % 360 = 270.
    const int degrees = static_cast<int>(std::round(heading * 180 / Pi));
    char text[16];
    std::snprintf(text, sizeof text, "%03d", (degrees + 720) % 360);
    return text;
}

std::string flightNumbers(const JourneyState& journey, double speed, double clearance) {
    std::string text = roughly(speed) + " m/s         Clearance   " + roughly(clearance) +
                       " m         Altitude   " + fixedText(journey.playerPos.y, 0) + " m";
    // The vertical speed joins the line only below 42 m of clearance.
    if (clearance < 42) {
        const double climb = journey.shipVel.y;
        // The word carries the direction, so the number goes without its sign: -1.2 reads as a
        // descent of 1.2. Under 0.05 either way the number is set to 0, which keeps small tremors
        // from flickering.
        text += climb < -0.05  ? "         Descent   "
                : climb > 0.05 ? "         Climb   "
                               : "         Vertical   ";
        text += fixedText(std::abs(climb) < 0.05 ? 0 : std::abs(climb), 1) + " m/s";
    }
    return text + "         Bearing   " + bearingText(journey.heading);
}

// After a blow: is there less room behind the hall than before it?
bool struckAstern(const JourneyState& journey) {
    const VimanaPoseFrame frame = vimanaPoseFrame(journey);
    // Side is -1 for astern and 1 for ahead. A boat or the falls met 1.5 units that way counts as
    // no room at all.
    const auto room = [&](double side) {
        const Vec3 way = side * directionFromYaw(journey.heading), beside = journey.shipPos + 1.5 * way;
        if (hullHitsBoats(beside, journey.heading, journey.bank, journey.watch) ||
            hullInFalls(beside, journey.heading))
            return 0.0;
        // Both sides sweep the same 6 units, so their times compare directly as the room left
        // before rock.
        return sweepHullAgainstRock(journey.shipPos, 6 * way, frame, true, false).time;
    };
    // A tie counts as struck ahead, and the hint then offers S to back away.
    return room(-1) < room(1);
}

// True when the landing survey is to fill the hint.
bool layFlightLines(const JourneyState& journey, ReadoutLines& lines) {
    const double speed = horizontalLength(journey.shipVel);
    // A height below ground is raised to 0, so the clearance never reads negative.
    const double clearance = std::max(vimanaHeightAboveGround(journey), 0.0);
    const bool touching = journey.contactCooldown > 0, low = clearance < 42;
    // The first match wins. At a clearance of 30 a speed of 1 is an Approach, not a Hover; at 60
    // the same speed is a Hover.
    lines.title() = touching            ? "Contact"
                    : low && speed < 10 ? "Approach"
                    : speed < 2         ? "Hover"
                    : journey.pilot     ? "At the helm"
                                        : "Flight";
    lines.main() = flightNumbers(journey, speed, clearance);
    if (touching)
        lines.hint() = std::string("F    Brake          ") + (struckAstern(journey) ? "W" : "S") +
                       "    Back away          Z / X    Slide clear";
    else if (!low)
        lines.hint() =
            "Shift    Boost          F    Brake          V    Switch view          Q    Pan          "
            "G    Centre";
    else if (speed >= 6)
        lines.warn("F    Brake below 6 m/s to land          C    Fine control          Z / X    Slide");
    // In just this case the hint was left empty above, which is what lets the survey fill it
    // later.
    return !touching && low && speed < 6;
}

// The way to the helm, below deck and ashore, as the deck's places show it.
const char* deckText(const JourneyState& journey, Vec3 local, bool facingAft) {
    // Going ashore over the stern takes both a landed hall and a gangway; otherwise the texts send
    // the walker to the side doors.
    const bool gangway = journey.landed && journey.support.gangway;
    if (atHelmSeat(journey)) {
        // The keys depend on the way the walker faces: the same route down is S when facing the
        // bow and W when facing aft.
        if (!facingAft) return "E    Take the helm          A to the stairs, then S down";
        return gangway ? "E    Take the helm          W    Ashore          D to the stairs, then W down"
                       : "E    Take the helm          D to the stairs, then W down to the side doors";
    }
    if (beforeLowerStair(local))
        return facingAft ? "W    Down to the house          A    Back to the helm"
                         : "S    Down to the house          D    Back to the helm";
    // Reached only away from both the seat and the stair. While the hall is on hold the text leads
    // to the helm, even for a walker facing aft.
    if (!facingAft || journey.hold) return "Walk between the brass lines to the helm";
    return gangway ? "Walk between the brass lines to go ashore"
                   : "Use the side doors below deck to go ashore";
}

void layOutdoorLines(const JourneyState& journey, Vec3 local, ReadoutLines& lines) {
    // True only on the strip behind the stern stair, within 2 of the centre line, with a gangway
    // down and the walker facing as the hall does to within about 9 degrees, as cos 9 degrees is
    // roughly 0.988. Only then does W lead up the stair.
    const bool behindStern = local.z > -41 && local.z < SternStairHead && std::abs(local.x) < 2 &&
                             journey.landed && journey.support.gangway &&
                             cosExact(journey.yaw - journey.heading) > 0.988;
    lines.title() = "On foot";
    lines.main() = behindStern ? "W    Walk up the stern stair to the helm          Shift    Run          "
                                 "Click or arrows    Look"
                               : "WASD    Walk          Shift    Run          Click or arrows    Look";
    lines.hint() = "Vimana   " + fixedText(vectorLength(journey.playerPos - journey.shipPos), 0) +
                   " m          F5 / F9    Save / Load";
}

void layWalkingLines(const JourneyState& journey, ReadoutLines& lines) {
    struct StairText {
        const char *title, *aft, *forward;
    };
    static constexpr StairText sternStair{"Stern stair", "Continue down to shore",
                                          "Follow the brass lines to the seat at the bow"};
    static constexpr StairText lowerStair{"House stair", "W    Down to shelter          S    Up to the helm",
                                          "W    Up to the helm          S    Down to shelter"};
    // The sign of the transfer tells its direction: above 0 to the helm, below 0 onto the deck.
    // Both return before the place is looked at.
    if (journey.transfer.kind > 0) return setLines(lines, {"Vimana", "Taking the helm", "Space    Lift"});
    if (journey.transfer.kind < 0)
        return setLines(lines, {"Vimana", "Stepping onto the deck",
                                "Face the stern to go ashore or take the stairs to your right"});

    const Vec3 local = toVimanaLocal(journey);
    // More than a quarter turn from the ship's heading counts as facing aft: 120 degrees off gives
    // a cosine of -0.5.
    const bool facingAft = cosExact(journey.yaw - journey.heading) < 0;
    const auto lay = [&](const char* title, const char* text) {
        setLines(lines, {title, text,
                         "WASD    Walk          G    Align with ship          Click or arrows    Look"});
    };
    // One stair has two texts, since W leads down it or up it depending on the facing.
    const auto layStair = [&](const StairText& text) {
        lay(text.title, facingAft ? text.aft : text.forward);
    };
    switch (journey.place) {
        case WalkZone::sternStair:
            return layStair(sternStair);
        case WalkZone::deck:
            return lay("Upper deck", deckText(journey, local, facingAft));
        case WalkZone::lowerStair:
            return layStair(lowerStair);
        case WalkZone::lowerRoom:
            return lay("Below deck", walkerAtDaybed(journey)
                                         ? "Daybed          Retrace your steps to the helm"
                                         : "The daybed is aft. The open side doors lead ashore.");
        case WalkZone::portStair:
        case WalkZone::starboardStair:
            return lay("Side stair",
                       "Cross the threshold to enter the house. Take the stairs up to the helm.");
        // Any zone without a case of its own is treated as outdoors.
        default:
            return layOutdoorLines(journey, local, lines);
    }
}

// In flight a text stays for two seconds before another takes its place, unless the player did something or
// has to do it at once.
void letTextsStay(ReadoutComposer& shown, const JourneyState& journey, ReadoutLines& lines) {
    const std::string& hint = lines.hint();
    const bool flies = journey.aboard && !journey.landed && !journey.hold && !journey.glass;
    // Either a counted action or a change of story stage alters this sum and so lets a new text
    // through at once.
    const int actions = journey.actionCount + storyStage(journey);  // B chooses the stage
    // Numbers go on: where only they differ, titles begin and hints end alike.
    const std::size_t length = shown.hint.size(), tail = std::min<std::size_t>(length, 12);
    const bool same = lines.title().starts_with(shown.title.substr(0, 4)) &&
                      hint.ends_with(shown.hint.substr(length - tail));
    // If the journey's clock has gone back behind shownSince, the age is negative and nothing is
    // held.
    const double age = journey.watch - shown.shownSince;
    // Any of these shows the new text without waiting.
    const bool urgent =
        lines.warns() || journey.contactCooldown > 0 || helpless(journey) || nearSeamInFlight(journey);
    // A hall at rest needs no brake, except after a blow.
    const bool braked = shown.hint.starts_with("F    Brake ") && shown.title != "Contact" &&
                        horizontalLength(journey.shipVel) < 3;
    if (flies && !same && actions == shown.actions && age > 0 && age < 2 && !urgent && !braked) {
        // Only title and hint go back; the headline keeps its running numbers. The record stays
        // untouched, so the age grows on and the new text gets through once it reaches two
        // seconds.
        lines.title() = shown.title;
        lines.hint() = shown.hint;
        return;
    }
    // A text that stays the same keeps its first time: shown since 100 and still there at 105, it
    // gives way at once. Out of flight the time is set to -2, so the next flight does not start
    // with a wait.
    if (!same || !flies) shown.shownSince = flies ? journey.watch : -2;
    // Recorded before the reminder of F1 is appended, so the comparison sees the bare hint.
    shown.title = lines.title();
    shown.hint = hint;
    shown.actions = actions;
}

void composePrompts(ReadoutComposer& composer, const JourneyState& journey, bool storyMaySpeak,
                    bool wantsSurvey, ReadoutLines& lines) {
    // A status message silences the story, except for the one saved on an escort.
    if (storyMaySpeak && isAuthoredWorld()) {
        if (journey.aboard)
            composeHelmPrompts(journey, lines);
        else
            composeOnFootPrompts(journey, lines);
        composeStoryPrompts(journey, lines);
    }
    // The survey runs after the story and only for a hint still empty, which spares the work when
    // something else has to be said.
    if (wantsSurvey && lines.hint().empty()) lines.hint() = landingSurveyPrompt(composer, journey);
    composeStatusPrompts(journey, lines);
    letTextsStay(composer, journey, lines);
    // The length is tested before the reminder goes on, so a hint at FullHint or longer does
    // without it.
    if (lines.hint().size() < FullHint)
        lines.hint() += journey.mute ? "        Muted      F1    Controls" : "        F1    Controls";
}

}  // namespace

ReadoutLines buildReadoutLines(ReadoutComposer& composer, const JourneyState& journey, int width, int height,
                               const std::string& status, bool helpShown, bool hidden) {
    ReadoutLines lines;
    // Set before the quiet test, because these two lines are all that a quiet readout keeps.
    lines.upperRight() = presetWord(width);
    lines.lowerRight() = sizeText(width, height);
    lines.quiet = staysQuiet(journey, status, helpShown, hidden);
    // Neither here nor under the help text is the composer touched, so its record stays that of
    // the last composed frame.
    if (lines.quiet) return lines;

    // Saved under way with the ferry: the escort's prompts stay.
    const bool savedOnEscort = status == "Journey saved" && journey.aboard && !journey.landed &&
                               !helpless(journey) && journey.ferry.mission == Errand::crossing;
    if (helpShown) {
        setLines(lines, journey.aboard ? HelmHelp : WalkHelp);
    } else {
        // Only flight can ask for a survey; on foot and moored it stays false.
        bool wantsSurvey = false;
        if (!journey.aboard)
            layWalkingLines(journey, lines);
        else if (journey.landed)
            setLines(lines, MooredText);
        else
            wantsSurvey = layFlightLines(journey, lines);
        composePrompts(composer, journey, status.empty() || savedOnEscort, wantsSurvey, lines);
    }
    // On an escort the headline is kept and only prefixed. Any other status takes title and
    // headline, over the help text too, and leaves the hint standing.
    if (savedOnEscort) {
        lines.main().insert(0, "Saved    ");
    } else if (!status.empty()) {
        lines.title() = "Kelva";
        lines.main() = status;
    }
    return lines;
}

std::string landingSurveyPrompt(ReadoutComposer& composer, const JourneyState& journey) {
    // Indexed by the refusal code, so the order has to match the codes: 1 reads as too close to
    // water, 5 as no clear exit. A new code needs its text here.
    static constexpr const char* reasons[] = {"",
                                              "Too close to water",
                                              "Slope too steep",
                                              "Uneven ground",
                                              "Hull needs more room",
                                              "No clear exit on foot"};
    const double surface = topSurfaceHeightAt(journey.shipPos);
    const Vec3 spot{journey.shipPos.x, surface, journey.shipPos.z};
    // An exact comparison: a hall standing still reuses the last answer, while the slightest drift
    // or turn surveys again. The spot holds the surface height and not the hall's, so rising
    // straight up over the same surface costs no new survey.
    if (spot != composer.surveyed || journey.heading != composer.surveyedHeading) {
        composer.surveyed = spot;
        composer.surveyedHeading = journey.heading;
        composer.surveyRefusal = surveyLandingSpot(journey.shipPos, surface, journey.heading).refusal;
        ++composer.landingSurveys;
    }
    // Tested first, so the table is read only for a refusal.
    if (composer.surveyRefusal == Accepted)
        return "Dry footing below          Ctrl    Land          C    Fine control";
    return std::string(reasons[composer.surveyRefusal]) +
           "          C    Fine control          Z / X    Slide";
}
