/*
 * Turns a journey into one line of text and back. The line holds the tag with the version, the
 * world's seed, the clock and the fields, and ends with a checksum of all that stands before its
 * last space. Writer and Reader walk through the same list, eachField, so both follow one order.
 * Reading tests the checksum, then the version, then the fields, and last asks canResume; the
 * caller's journey is replaced only when all of them agree.
 */
#include "saves/save_text.h"

#include <charconv>
#include <type_traits>
#include <utility>

#include "foundation/seed.h"
#include "saves/save_rules.h"

namespace {

constexpr std::string_view Tag = "KELVA-TIRUN.";

// The one list of what a save holds, in its order, for writing and reading. Versions only ever add fields;
// one that an older text lacks keeps its initial value.
template <class Journey, class Field>
void eachField(Journey& j, int version, Field&& field) {
    const auto fields = [&](auto&... list) { (field(list), ...); };
    const auto vector = [&](auto& v) { fields(v.x, v.y, v.z); };

    // The text has no field names, only positions: a field moved or put in between without a
    // version test would shift all that follow in older saves.
    vector(j.playerPos);
    vector(j.shipPos);
    vector(j.shipVel);
    fields(j.yaw, j.pitch, j.bank, j.heading, j.orbit, j.aboard, j.landed, j.pilot, j.mute);
    fields(j.contacts, j.contactCooldown);

    auto& support = j.support;
    fields(support.tiltX, support.tiltZ, support.height, support.found);
    fields(support.gangway, support.port, support.starboard);
    fields(support.sternFoot, support.portFoot, support.starboardFoot);
    field(j.place);

    auto& bells = j.bellState;
    fields(bells.bells, bells.rested, bells.home, bells.wind, bells.front, bells.waiting, bells.airTime);
    fields(bells.echo, bells.echoSeconds);

    fields(j.watch, j.stepPhase, j.strideWeight, j.actionCue, j.shake, j.savedPitch, j.savedOrbit);
    fields(j.restProgress, j.restLength, j.ashLoad, j.shutters, j.outsideViewFade, j.damageCooldown);
    fields(j.fallStartHeight, j.fallValueA, j.fallValueB, j.emergencyTimer, j.heldTime);
    vector(j.fallVelocity);
    fields(j.hull, j.homePlace, j.rests, j.falls, j.tows, j.repairs);
    fields(j.hold, j.shut, j.spare, j.stored, j.outsideView, j.savedPilot, j.drop, j.emergency, j.bandage);
    fields(j.lookoutVisited, j.actionCount, j.noteSeconds, j.note);

    auto& ferry = j.ferry;
    if (version >= WithErrand) {
        fields(ferry.mission, ferry.crossing, ferry.message, ferry.donated, ferry.diverted, ferry.coilPaid);
        fields(ferry.messageSeconds, ferry.sinceWaiting, ferry.screenPull, ferry.pressure, ferry.ferryTime);
        fields(ferry.lastWatch, ferry.mooredAt);
    }
    // A text of version 3 gives the errand and this field and ends there; coilDay, lamp and
    // replyTime keep their initial values.
    if (version >= WithChosenPlace) field(j.stageOverride);
    if (version >= WithRainWheel) fields(j.coilDay, j.wheelAngle, j.winding);
    if (version >= WithLamp) fields(j.brace, j.lamp, j.kindled);
    if (version >= WithSolidHall) field(j.replyTime);
}

// The same digits in every language of the system, and as many as bring back the same bits.
class Writer {
  public:
    std::string text;

    void operator()(bool flag) { text += flag ? " 1" : " 0"; }
    void operator()(double number) { append(number, std::chars_format::general, 17); }
    template <class Integer>
    void operator()(Integer number) {
        append(number);
    }
    // An enum would fit the template above too; the constraint makes this one the closer match, so
    // the code is written as its number.
    template <class Code>
    requires std::is_enum_v<Code>
    void operator()(Code code) { append(static_cast<std::underlying_type_t<Code>>(code)); }

  private:
    template <class... Format>
    void append(Format... format) {
        // The longest number, a negative one with 17 digits, a point and a three-digit exponent,
        // takes 24 characters, so to_chars does not run out of room.
        char digits[32];
        text += ' ';
        text.append(digits, std::to_chars(digits, digits + sizeof digits, format...).ptr);
    }
};

// After the first failure sound_ stays false and the later calls consume nothing, so a single
// readAll at the end is enough.
class Reader {
  public:
    explicit Reader(std::string_view text) : rest_(text) {}

    void operator()(bool& flag) {
        // For " 12" this takes " 1", and the 2 left over fails the next field, which expects a
        // space.
        sound_ = sound_ && (rest_.starts_with(" 0") || rest_.starts_with(" 1"));
        if (!sound_) return;
        flag = rest_[1] == '1';
        rest_.remove_prefix(2);
    }
    template <class Number>
    void operator()(Number& number) {
        sound_ = sound_ && rest_.starts_with(' ');
        if (!sound_) return;
        const char* end = rest_.data() + rest_.size();
        // from_chars skips no blanks and reports a number too large for its type, so both a double
        // space and an overflow fail. It does accept "nan", which the range tests have to refuse.
        const auto [next, error] = std::from_chars(rest_.data() + 1, end, number);
        sound_ = error == std::errc();
        rest_ = {next, end};
    }
    template <class Code>
    requires std::is_enum_v<Code>
    void operator()(Code& code) {
        std::underlying_type_t<Code> number{};
        (*this)(number);
        code = Code{number};
    }
    bool readAll() const { return sound_ && rest_.empty(); }

  private:
    std::string_view rest_;
    bool sound_ = true;
};

std::string checksum(std::string_view text) {
    std::uint64_t hash = 0xCBF29CE484222325;
    // The cast gives a byte above 127 the same value whether char is signed or not; the product
    // wraps at 64 bits.
    for (const char c : text) hash = (hash ^ static_cast<unsigned char>(c)) * 0x100000001B3;
    return std::to_string(hash);
}

}  // namespace

std::string formatJourneySave(const JourneyState& journey, double clock) {
    // A transfer is not among the saved fields, so a journey in the middle of one could not be
    // restored.
    if (journey.transfer.kind != 0 || helpless(journey)) return {};
    Writer writer{std::string(Tag) + std::to_string(SaveVersion)};
    writer(WorldSeed);
    writer(clock);
    eachField(journey, SaveVersion, writer);
    return sealSave(std::move(writer.text));
}

bool parseJourneySave(std::string_view text, SavedJourney& saved) {
    const std::size_t end = text.rfind(' ');
    if (text.size() > LongestText || end == text.npos) return false;
    const std::string_view payload = text.substr(0, end);
    if (text.substr(end + 1) != checksum(payload)) return false;

    if (!payload.starts_with(Tag) || payload.size() == Tag.size()) return false;
    int version = 0;
    const char* digits = payload.data() + Tag.size();
    // Without digits, or with too many for an int, version stays 0 and the next line refuses it.
    const char* rest = std::from_chars(digits, payload.data() + payload.size(), version).ptr;
    if (version < FirstVersion || version > SaveVersion) return false;

    SavedJourney read;
    std::uint64_t seed = 0;
    Reader reader({rest, payload.data() + payload.size()});
    reader(seed);
    reader(read.clock);
    eachField(read.journey, version, reader);
    // Older texts have no lastWatch; it starts at the journey's own clock, and canResume then
    // tests it like any other.
    if (version < WithErrand) read.journey.ferry.lastWatch = read.journey.watch;
    if (!reader.readAll() || seed != WorldSeed || !(read.clock >= 0 && read.clock <= LatestClock))
        return false;
    if (!canResume(read.journey, version, read.stepped)) return false;
    saved = read;
    return true;
}

std::string sealSave(std::string payload) { return payload + ' ' + checksum(payload); }
