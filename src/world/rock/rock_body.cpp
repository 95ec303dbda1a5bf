/*
 * Keeps the finished rock forms, each built on first demand in a function's static, and tells
 * which ground they cover. A static is never rebuilt, so every getter compares the body's seed
 * with WorldSeed on each call. The same test for the authored world guards the getters, the list
 * and the footprints of the Fan Table and the Long Fold.
 */
#include "world/rock/rock_body.h"

#include <stdexcept>

#include "foundation/parallel.h"
#include "foundation/seed.h"
#include "world/rock/forms.h"

namespace {

const FoldBody& ofThisWorld(const FoldBody& body, const char* message) {
    if (body.seedStamp != WorldSeed) throw std::runtime_error(message);
    return body;
}

void requireAuthoredWorld() {
    if (!isAuthoredWorld()) throw std::runtime_error("No authored fold on this watershed");
}

}  // namespace

const FoldBody& getFold() {
    static const FoldBody body = buildFold();
    return ofThisWorld(body, "World changed during Fold lifetime");
}

const FoldBody& getScarp() {
    static const FoldBody body = buildScarp();
    return ofThisWorld(body, "World changed under the scarp");
}

const FoldBody& getFanTable() {
    // Comes before the static, so that no build starts in another world.
    requireAuthoredWorld();
    static const FoldBody body = buildFanTable();
    return ofThisWorld(body, "Changed world under the three bells");
}

const FoldBody& getLongFold() {
    requireAuthoredWorld();
    static const FoldBody body = buildLongFold();
    return ofThisWorld(body, "Changed world under the three bells");
}

std::span<const StandingForm> rockForms() {
    static constexpr StandingForm forms[] = {
        {FoldForm, getFold}, {ScarpForm, getScarp}, {FanTableForm, getFanTable}, {LongFoldForm, getLongFold}};
    // The order of the table matters: first(2) must leave the Fold and the Scarp.
    return std::span(forms).first(isAuthoredWorld() ? 4 : 2);
}

void buildRockForms() {
    const std::span<const StandingForm> forms = rockForms();
    inParallel(static_cast<int>(forms.size()), [&](int first, int last) {
        // The call is made for its effect, filling the getter's static.
        for (const StandingForm& form : forms.subspan(first, last - first)) form.body();
    });
}

bool insideFoldFootprint(Vec3 point) {
    return insideBox(FoldForm, point) || insideBox(ScarpForm, point) || insideSeedFoldFootprint(point);
}

bool insideSeedFoldFootprint(Vec3 point) {
    return isAuthoredWorld() && (insideBox(FanTableForm, point) || insideBox(LongFoldForm, point));
}

// Compares bounds only, so a slanting segment that just passes a corner may count as touching.
bool segmentTouchesFoldFootprint(Vec3 a, Vec3 b) {
    return touchesBox(FoldForm, a, b) || touchesBox(ScarpForm, a, b) ||
           (isAuthoredWorld() && (touchesBox(FanTableForm, a, b) || touchesBox(LongFoldForm, a, b)));
}
