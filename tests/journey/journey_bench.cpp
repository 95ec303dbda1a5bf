/*
 * Times the journey's tick in low flight and between cliffs, the survey of a landing spot and the
 * planning of the start.
 */
#include <benchmark/benchmark.h>

#include "journey/landing.h"
#include "journey/start_planning.h"
#include "journey/tick.h"
#include "world/rock/rock_body.h"
#include "world/surface/surface.h"

namespace {

void flyAlong(benchmark::State& state, Vec3 place, double heading) {
    JourneyState start;
    hoverAt(start, place, heading);
    start.pilot = true;
    JourneyState journey = start;
    int tick = 0;
    for (auto _ : state) {
        // Goes back to the start after two seconds of flight or after a contact, so that the same
        // stretch is measured over and over.
        if (++tick % 120 == 0 || journey.contacts > 0) journey = start;  // before the next hill
        ControlInput input{.thrustAxis = 1, .heldShift = true};
        tickJourney(journey, input, 1.0 / 60);
    }
}
void FlyLow(benchmark::State& state) { flyAlong(state, {2300, 150, -1380}, -1.4); }
void FlyBetweenTheCliffs(benchmark::State& state) { flyAlong(state, {1900, 400, -1200}, -1.55); }

void SurveyLandingSpots(benchmark::State& state) {
    int i = 0;
    for (auto _ : state) {
        // Cycles through 200 places 0.37 m apart, so the survey isn't timed on a single spot.
        const Vec3 place{-2700.0 + 0.37 * (++i % 200), 0, -3900};
        benchmark::DoNotOptimize(surveyLandingSpot(place, topSurfaceHeightAt(place), 1));
    }
}

void PlanTheStart(benchmark::State& state) {
    // Built before the loop, so this work stays out of the measured time.
    buildRockForms();
    for (auto _ : state) planJourneyStart();
}

BENCHMARK(FlyLow);
BENCHMARK(FlyBetweenTheCliffs);
BENCHMARK(SurveyLandingSpots);
BENCHMARK(PlanTheStart)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
