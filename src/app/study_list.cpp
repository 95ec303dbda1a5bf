/*
 * Builds the list of studies for a run and throws when a request can't be met. The catalogue comes
 * first; a selection by name or the preview set narrows it, and keepVariant narrows what is left.
 * Items such as "key-90" aren't looked up but made, by playing scripted keys into a journey that
 * starts at the planned start. The profile check comes last, since it judges the final list.
 */
#include "app/study_list.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>
#include <string_view>

#include "app/control_input.h"
#include "app/scripted_input.h"
#include "journey/tick.h"

namespace {

constexpr std::string_view QuickSet[] = {
    "trail",     "trail-walk", "bank",      "clay",     "lid",   "body-clay",   "rail-0",
    "above",     "on-bank",    "lee-early", "lee-late", "ferns", "wind-pruned", "walk-801",
    "walk-1156", "walk-1280",  "walk-1470", "double",   "spray", "top",
};

// Plays the keys of "split-route.txt" into a journey of its own, to make studies of where they lead.
class KeyReplay {
  public:
    explicit KeyReplay(const JourneyState& start) : reader_("split-route.txt"), journey_(start) {}

    // `item` is "key-" and the number of ticks since the start, more than the item before.
    StudyRecord study(const std::string& item) {
        const int wanted = tickCount(item.substr(4));
        // The journey can't run backwards, so a repeated or smaller count is refused, and so is
        // "key-0". The limit of 12000 ticks is 200 seconds at 60 ticks a second.
        if (wanted <= ticks_ || wanted > 12000) throw std::runtime_error("Expected increasing input times.");
        while (ticks_ < wanted) replayTick();
        // Dividing by 60.0 keeps the fraction: "key-90" is shown at 1.5 seconds.
        return {item, computeViewPose(journey_), 0, ticks_ / 60.0, true, journey_};
    }

  private:
    // The item becomes part of a file name: nothing but digits may follow "key-".
    static int tickCount(const std::string& digits) {
        // std::stoi alone would accept " 12", "+12" or "12abc". After this check only a number too
        // large for int can still fail.
        if (digits.empty() || digits.find_first_not_of("0123456789") != std::string::npos)
            throw std::invalid_argument("invalid stoi argument");
        try {
            return std::stoi(digits);
        } catch (const std::out_of_range&) {
            throw std::out_of_range("stoi argument out of range");
        }
    }

    void replayTick() {
        constexpr double TickSeconds = 1.0 / 60;
        KeySet keys;
        // A script that ends before the wanted tick throws, so no study is made of an earlier
        // moment under the later name.
        if (!feedTimedTestKeys(reader_, keys)) throw std::runtime_error("End of timed key input");
        if (keys.pressed['M']) journey_.mute = !journey_.mute;
        ControlInput input = buildControlInput(journey_, TickSeconds, keys.held, keys.pressed, 0, 0);
        tickJourney(journey_, input, TickSeconds);
        ++ticks_;
    }

    TimedKeyReader reader_;
    JourneyState journey_;
    int ticks_ = 0;
};

Studies selectStudies(const Studies& catalogue, const std::string& selection, const JourneyState& start) {
    // One replay serves the whole selection. Its key items must therefore rise from first to last,
    // even with catalogue names between them.
    KeyReplay replay(start);
    Studies chosen;
    std::istringstream items(selection);
    for (std::string item; std::getline(items, item, ',');) {
        if (item.starts_with("key-")) {
            chosen.push_back(replay.study(item));
            continue;
        }
        // The first record with exactly this name is taken, without trimming spaces. A name listed
        // twice is added twice.
        const auto found = std::ranges::find(catalogue, item, &StudyRecord::name);
        if (found == catalogue.end()) throw std::runtime_error("Unknown study " + item);
        chosen.push_back(*found);
    }
    return chosen;
}

void keepVariant(Studies& studies, const RunOptions& options) {
    // These filters add up: each one works on what the one before has left.
    if (options.compareOnly) keepCompareStudies(studies);
    if (options.quickOnly)
        std::erase_if(studies, [](const StudyRecord& study) {
            return std::ranges::find(QuickSet, study.name) == std::end(QuickSet);
        });
    if (options.oneStudy) {
        keepShotStudy(studies, options.runId);
        if (studies.empty()) throw std::runtime_error("Unknown study");
    }
}

void checkProfileStudies(const Studies& studies, bool selected) {
    if (!selected || studies.size() > 16) throw std::runtime_error("Select 1-16 lit studies.");
    if (std::ranges::any_of(studies, [](const StudyRecord& study) { return study.light != 0; }))
        throw std::runtime_error("Profile uses ordinary lighting.");
}

}  // namespace

Studies buildStudyList(const RunOptions& options, const JourneyState& start) {
    Studies studies = buildStudyCatalog(start, options.blind);
    // The look studies can be found only through a selection. A blind run ignores the selection
    // and may still take the preview set.
    if (options.hasSelection && !options.blind) {
        std::ranges::move(lookStudies(start), std::back_inserter(studies));
        studies = selectStudies(studies, options.selection, start);
    } else if (options.preview) {
        keepPreviewStudies(studies);
    }
    keepVariant(studies, options);
    if (studies.empty()) throw std::runtime_error("No matching study");
    if (options.profile) checkProfileStudies(studies, options.hasSelection);
    return studies;
}
