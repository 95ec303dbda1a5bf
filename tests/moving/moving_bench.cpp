// The fullest frames: each must be built within 1.5 ms.
#include <benchmark/benchmark.h>

#include "moving/moving_meshes.h"
#include "world/layout/errand_spots.h"
#include "world/layout/sites.h"

namespace {

void buildFrame(benchmark::State& state, Vec3 eye, Errand mission, double time) {
    JourneyState journey;
    CameraPose camera;
    camera.eye = eye;
    camera.dir = {0.7, 0, 0.7};
    // The player stands behind the camera: the view runs along +x and +z, and the player is 2 back
    // on both axes and 1.6 lower.
    journey.playerPos = eye - Vec3{2, 1.6, 2};
    journey.shipPos = mooringPlacePosition(WindSteps);
    journey.outsideView = true;
    journey.outsideViewFade = 1;
    journey.watch = time;
    journey.ferry.mission = mission;
    // In these frames only the finished errand has a donation and a ferry time, so both follow
    // from the mission.
    journey.ferry.donated = mission == Errand::done;
    journey.ferry.ferryTime = mission == Errand::done ? 44 : 0;
    journey.ferry.mooredAt = 1;
    journey.ferry.sinceWaiting = 20;
    MeshBuilder mesh;
    // Reserved before the timed loop; clear() keeps the capacity, so a frame within these limits
    // is built without growing the vectors.
    mesh.vertices.reserve(MovingVertexLimit);
    mesh.indices.reserve(MovingIndexLimit);
    for (auto _ : state) {
        // Without clearing, each round would append its frame to the ones before.
        mesh.vertices.clear();
        mesh.indices.clear();
        benchmark::DoNotOptimize(buildMovingMeshes(mesh, journey, camera, time));
    }
    // The loop clears before it builds, so the last frame is still here to be counted.
    state.counters["vertices"] = static_cast<double>(mesh.vertices.size());
    state.counters["indices"] = static_cast<double>(mesh.indices.size());
}

void windStepsInRain(benchmark::State& state) {
    buildFrame(state, StageAnchors[1] + Vec3{-9, 3, -3}, Errand::done, 526);
}
void rainHouse(benchmark::State& state) {
    buildFrame(state, StageAnchors[0] + Vec3{-4, 3, -8}, Errand::channelRuns, 100);
}
void overTheRiver(benchmark::State& state) { buildFrame(state, {2300, 130, -1400}, Errand::unmet, 5); }
BENCHMARK(windStepsInRain)->Unit(benchmark::kMillisecond);
BENCHMARK(rainHouse)->Unit(benchmark::kMillisecond);
BENCHMARK(overTheRiver)->Unit(benchmark::kMillisecond);

}  // namespace
