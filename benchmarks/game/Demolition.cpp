// Measures the average frame, without drawing, in the 15 seconds after two cottages of 200 parts each
// collapse. The game removes parts from the physics once they lie still. The aim is less than 1/60 second,
// and at most a quarter of the time that a frame takes when the parts aren't removed.

#include <benchmark/benchmark.h>

#include "game/demolition/DemolitionBuilding.h"
#include "platform/resources/Resources.h"
#include "tests/game/town/Town.h"

namespace Game {
namespace {

void Fall(benchmark::State& state, bool isSetDown) {
    constexpr int Frames = 900;
    for (auto _ : state) {
        Town town;
        town.app.Start("Workbench/Demolition");
        std::vector<DemolitionBuilding*> houses;
        for (float x : {30.0f, 45.0f}) {
            auto house = World::Current().Copy(*Resources::Current().LoadTemplate("Game/Demolition/Cottage"));
            house->SetPosition({x, 0, 0});
            houses.push_back(house->Find<DemolitionBuilding>());
        }
        town.Pass(1s);
        for (auto house : houses) {
            house->DestroyAll();
            house->SetEnabled(isSetDown);
        }
        auto start = std::chrono::steady_clock::now();
        for (int i = 0; i < Frames; ++i) town.Pass(16667us, 16667us);
        state.SetIterationTime(
            std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count() / Frames);
    }
}

void Ours(benchmark::State& state) { Fall(state, true); }
void NeverResting(benchmark::State& state) { Fall(state, false); }

BENCHMARK(Ours)->Name("400 parts fall/ours")->UseManualTime()->Iterations(1);
BENCHMARK(NeverResting)->Name("400 parts fall/never set down")->UseManualTime()->Iterations(1);

}  // namespace
}  // namespace Game
