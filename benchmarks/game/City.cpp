// A frame of the whole game but its picture: the town with 200 people and 50 cars around the player. Beside
// it what of that the physics needs. The aim: at most 1.5 times.

#include <benchmark/benchmark.h>

#include "game/world/bots/CityCrowd.h"
#include "game/world/bots/SpawnNPC.h"
#include "game/world/bots/TrafficController.h"
#include "platform/physics/Physics.h"
#include "tests/game/town/Town.h"

namespace Game {
namespace {

constexpr int People = 200, Cars = 50;

/// Steps the physics and measures only that.
class Stopwatch : public Simulation {
public:
    void BeginSteps() override {
        Measure([&] { physics.BeginSteps(); });
    }
    void Step() override {
        Measure([&] { physics.Step(); });
    }
    void EndSteps(float share) override {
        Measure([&] { physics.EndSteps(share); });
    }

    std::chrono::duration<double> passed{};

private:
    template <class Call>
    void Measure(Call call) {
        auto start = std::chrono::steady_clock::now();
        call();
        passed += std::chrono::steady_clock::now() - start;
    }
    Physics& physics = Physics::Current();
};

class BusyCity : public Town {
public:
    BusyCity() {
        constexpr float Around = 200;  // metres
        app.Start("Town");
        Pass(1s);
        traffic = World::Current().FindAny<TrafficController>();
        traffic->count = Cars;
        traffic->farthest = Around + 50;
        people = World::Current().FindAny<SpawnNPC>();
        people->Find<CityCrowd>()->farthest = people->activatePedestriansInDistance = Around;
        people->SpawnNPCs(People);
        Pass(30s);
        World::Current().SimulateWith(&physics);
    }
    bool IsBusy() const {
        return people->activePedestrians() > People * 0.9 && traffic->CurrentDensity() > Cars * 0.9;
    }

    Stopwatch physics;

private:
    Ref<TrafficController> traffic;
    Ref<SpawnNPC> people;
};

void Frame(benchmark::State& state, bool isPhysicsAlone) {
    static BusyCity city;  // it takes a while to fill
    if (!city.IsBusy()) state.SkipWithError("the city is too empty");
    for (auto _ : state) {
        auto before = city.physics.passed;
        auto start = std::chrono::steady_clock::now();
        city.Pass(20ms);
        std::chrono::duration<double> whole = std::chrono::steady_clock::now() - start;
        state.SetIterationTime((isPhysicsAlone ? city.physics.passed - before : whole).count());
    }
}
void WholeFrame(benchmark::State& state) { Frame(state, false); }
void PhysicsOfFrame(benchmark::State& state) { Frame(state, true); }

BENCHMARK(WholeFrame)->Name("Frame of the city, 200 people, 50 cars/ours")->UseManualTime();
BENCHMARK(PhysicsOfFrame)->Name("Frame of the city, 200 people, 50 cars/its physics")->UseManualTime();

}  // namespace
}  // namespace Game
