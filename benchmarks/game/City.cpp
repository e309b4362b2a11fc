// Measures a frame of the whole game without drawing, in the town with 200 people and 50 cars around the
// player. It is compared with a physics step of as many people and cars in Bullet alone. The aim is at most
// 2.8 times the time of that step.

#include <benchmark/benchmark.h>

#include "benchmarks/BulletTown.h"
#include "game/world/bots/CityCrowd.h"
#include "game/world/bots/SpawnNPC.h"
#include "game/world/bots/TrafficController.h"
#include "tests/game/town/Town.h"

namespace Game {
namespace {

constexpr int Cars = 50;

class BusyCity : public Town {
public:
    BusyCity() {
        constexpr float Around = 200;  // metres from the player within which people are active
        app.Start("Town");
        Pass(1s);
        traffic = World::Current().FindAny<TrafficController>();
        traffic->count = Cars;
        traffic->farthest = Around + 50;
        people = World::Current().FindAny<SpawnNPC>();
        people->Find<CityCrowd>()->farthest = people->activatePedestriansInDistance = Around;
        people->SpawnNPCs(People);
        Pass(30s);
    }
    bool IsBusy() const {
        return people->activePedestrians() > People * 0.8 && traffic->CurrentDensity() > Cars * 0.8;
    }

private:
    Ref<TrafficController> traffic;
    Ref<SpawnNPC> people;
};

// Half a minute. The number of people and cars near the player changes all the time, so the average of fewer
// frames would differ from run to run.
constexpr int Frames = 1500;

void FrameOfCity(benchmark::State& state) {
    BusyCity city;
    for (auto _ : state) {
        city.Pass(20ms);
        if (!city.IsBusy()) return state.SkipWithError("the city is too empty");
    }
}
void StepOfBulletTown(benchmark::State& state) {
    BulletTown town(Cars);
    for (int i = 0; i < SettlingSteps; ++i) town.RunStep();
    for (auto _ : state) town.RunStep();
}

BENCHMARK(FrameOfCity)
    ->Name("Frame of the city, 200 people, 50 cars/ours")
    ->Iterations(Frames)
    ->Repetitions(1);
BENCHMARK(StepOfBulletTown)->Name("Frame of the city, 200 people, 50 cars/a step of as many in Bullet alone");

}  // namespace
}  // namespace Game
