/*
 * Turns message codes into the sentences the player reads. Fixed sentences stand in two tables,
 * one for notes and one for the ferry's errand, both searched by the same lookup. Sentences that
 * depend on the state of the journey, such as whether a spare coil is carried, stored or missing,
 * are put together in functions, and the errand's dialogue falls back on its table for the rest.
 * Many times, distances and percentages are worded from the constants of the rules, so those
 * figures follow a change there.
 */
#include "readout/message_texts.h"

#include <algorithm>
#include <iterator>

#include "journey/errand.h"
#include "journey/lamp.h"
#include "journey/rules.h"
#include "readout/wording.h"
#include "world/weather/seam.h"

namespace {

// The text is an owned string because some rows are joined from constants when the program starts.
// The code's type is a parameter, so a note cannot be looked up among the errand's messages.
template <class Code>
struct MessageText {
    Code code;
    std::string text;
};

// Searches row by row, so the order of a table is free, but of two rows with the same code just
// the first would show. A code without a row gives an empty text. The pointer leads into the
// table's own string: it stays valid as long as the table and must not be freed. Start-up code in
// other files must not come here through noteText, as the tables may not be built yet.
template <class Code, std::size_t Count>
const char* find(const MessageText<Code> (&texts)[Count], Code code) {
    const auto found = std::ranges::find(texts, code, &MessageText<Code>::code);
    return found == std::end(texts) ? "" : found->text.c_str();
}

// The note for slid says six seconds in words, so a new SlideTime stops the build until that
// sentence is changed too.
static_assert(SlideTime == 6);  // written out below
const MessageText<Note> NoteTexts[] = {
    {Note::tooUnsteadyToHold, "F    Brake below 3 m/s and level the hall before engaging hold"},
    {Note::tooLowToHold, "Rise to " + distanceText(HoldClearance) + " clearance in open air"},
    {Note::holdSet, "Hold set. You can leave the helm."},
    {Note::manualFlight, "Manual flight"},
    {Note::holdKeepsHallStill, "Hold is keeping the hall still. Press J to fly."},
    {Note::tooDamagedToHold,
     "The frame cannot take a hold below " + percentText(HoldHull) + ". Land and repair."},
    {Note::cannotLeaveHelm, "Set J in open air or land before leaving the helm"},
    {Note::shuttersRaised, "Blinds raised. Only doors with a safe step can open."},
    {Note::shuttersFastened, "Shutters fastened. The room is dry."},
    {Note::coilStowed, "Spare coil stowed"},
    {Note::coilTaken, "Spare coil taken from the locker"},
    {Note::noCoil, "Empty. Wind a new coil across the bridge at Fold Camp after rain."},
    {Note::coilFitted, "Spare coil fitted. The hall can rise again."},
    {Note::hullBound, secondsText(BindingTime) + " passed. The binding holds at " + percentText(BoundHull) +
                          ". Boost is unavailable."},
    {Note::hullIsSound, "The frame is sound. Save your spare."},
    {Note::tooFarFromSeat, "Move closer to the seat, between the two open stairs"},
    {Note::tooFarFromBed, "Stand by the middle of the bed below deck"},
    {Note::rested, "The watch has changed"},
    {Note::impact, "Impact. Back away from the surface and inspect the skids."},
    {Note::unsafeGround, "The skids struck unsafe ground. Lift clear and try a dry, flat berth."},
    {Note::towIsComing, "Skids torn. A harbour tow is coming."},
    {Note::slipped, "The silk has slipped from its footing"},
    {Note::wokeOnDeck, "A new weave at the helm. " + secondsText(FallTime) + " passed while you were away."},
    {Note::towedHome, "Towed back after " + secondsText(TowTime) + ". Repair the skids below before flying."},
    {Note::repairBeforeFlight, "Skids torn. Leave the helm and repair at the blue bench below."},
    {Note::holdNeedsOpenAir, "J needs the helm and " + distanceText(HoldClearance) + " of open air"},
    {Note::slid, "A slide on loose shale cost six seconds."},
    {Note::shuttersOutOfReach, "Step clear of the doorway and into the lower room"},
    {Note::ropeMendsNoFurther, "Rope cannot mend more. Wind a coil at Fold Camp after dawn rain."},
    {Note::coilIsInLocker, "Fetch the coil from the red locker across the bed"},
    {Note::tooNearSeamToHold,
     "Too close to hold. Move over " + distanceText(SeamStrains + 3) + " from the seam before trying again."},
    {Note::seamTearsHull, "The seam is tearing your hull. Keep flying clear of the split ridge."},
    {Note::wireUnwound, "The copper unwinds. Start again beside the drum."},
    {Note::oneCoilFits, "Only one coil fits. Check the red locker and your sash."},
    {Note::wheelNeedsRain, "The drum needs the dawn rain. Rest in your hall or come back later."},
    {Note::coilWound, "Spare coil wound. It fits your blue repair bench."},
    {Note::lampTaken, "Oyla's lamp hangs between the red posts on your lookout."},
    {Note::wickNeedsStillAir, "Light the wick in still air. Set hold above " + heightText(StillAir) + "."},
    {Note::leanOutToWick, "Hold C between the red posts. Look out and down at the wick."},
    {Note::lampBurns, "A light for the next boat."},
    {Note::tooSteep, "Too steep here. Walk across the slope to find a way up."},
};

const MessageText<ErrandMessage> ErrandTexts[] = {
    {ErrandMessage::familyCalls, "Oyla    Ma, look. Someone stopped! Our cooling channel ran dry."},
    {ErrandMessage::emptySeat, "I once turned a family away on this bank. There was room in my hall."},
    {ErrandMessage::ropeTaken, "You have the rope. Pull towards the ferry."},
    {ErrandMessage::grateSlidBack, "The grate slid back. Take the rope again and pull along the channel."},
    {ErrandMessage::springRuns, "The spring is running again. Follow it to the burnt lift coil."},
    {ErrandMessage::coilGiven,
     "Your last coil is in their engine. They can climb. Fly with them to Wind Steps."},
    {ErrandMessage::takesLowPass, "Oyla follows your low line. Keep the paired streamers in sight."},
    {ErrandMessage::takesHighPass, "The ferry has committed to the high pass."},
    {ErrandMessage::sailStrains, "Oyla is in the wind. Watch the sail."},
    {ErrandMessage::sailTorn, "The sail has torn. They are gliding to the catch line at Wind Steps."},
    {ErrandMessage::caughtOnLine, "Caught on the outer line. Bring the ferry in from the brass capstan."},
    {ErrandMessage::spareDrivesCapstan, "Your spare drives the capstan. Their broken sail trails behind."},
    {ErrandMessage::touchedDown, "The white ferry has touched down. Catch the rope at its bow."},
    {ErrandMessage::nothingToDo, "There is nothing left to do here."},
    {ErrandMessage::landNearby, "Land your own vimana in the marked court before handling the line."},
    {ErrandMessage::haulingByHand, "The runners take the weight. The watch turns with the drum."},
};

// A coil in the locker is named first, since it can still be fetched; hauling is offered just
// while the ferry is adrift, at a cost in hull worked out from the present journey.
std::string noSpareText(const JourneyState& journey) {
    if (journey.stored) return "Your spare is in the red locker. Fetch it or press K here.";
    if (journey.ferry.mission == Errand::adrift)
        return "No spare aboard. K    Haul by hand for " + secondsText(HaulingTime) + " and " +
               std::to_string(haulingCost(journey)) + " hull.";
    return "No spare aboard. K    Guide them through the sheltered pass.";
}

}  // namespace

const char* noteText(Note note) { return find(NoteTexts, note); }

std::string composeErrandDialogue(const JourneyState& journey) {
    switch (journey.ferry.message) {
        case ErrandMessage::coilKept:
            // The message alone does not tell whether there is a coil, so the spare decides
            // whether keeping it is spoken of.
            return journey.spare ? "You keep the coil. Their sail needs the shelter of the low pass."
                                 : "Their lift is out. Guide them through the low pass.";
        case ErrandMessage::noSpare:
            return noSpareText(journey);
        case ErrandMessage::coilOrLowPass:
            return journey.spare
                       ? "If the next impact takes your skids, this coil could get you flying again."
                       : "There is still a way. K    Guide them low.";
        case ErrandMessage::broughtHome:
            return journey.ferry.diverted ? "The saplings are lost. Oyla and her mother are home."
                                          : "Oyla helps her mother ashore. They saved the saplings too.";
        default:
            return find(ErrandTexts, journey.ferry.message);
    }
}

// The first part is about the spare and the second is the offer for K, which is there in each
// case. R appears just for a carried spare: with one in the locker, the ferry's prompt reads Spare
// in the red locker, then K and Guide them low.
std::string composeChoicePrompt(const JourneyState& journey, bool atCapstan) {
    std::string text = journey.stored ? "Spare in the red locker" : "No spare coil";
    if (journey.spare) text = atCapstan ? "R    Power winch with spare" : "R    Give your only repair coil";
    if (atCapstan)
        return text + "        K    Haul by hand   " + secondsText(HaulingTime) + " and " +
               std::to_string(haulingCost(journey)) + " hull";
    return text + (journey.spare ? "        K    Keep it and guide them low" : "        K    Guide them low");
}
