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
        return people->activePedestrians() > People * 0.8 && traffic->CurrentDensity() > Cars * 0.8;
    }

    Stopwatch physics;

private:
    Ref<TrafficController> traffic;
    Ref<SpawnNPC> people;
};

struct FrameTime {
    double whole, physics;  ///< seconds
};

/// Half a minute of the city: how full it is where the player stands changes all the time, so both sides of
/// the comparison are taken from the same frames.
const std::vector<FrameTime>& Frames() {
    static const auto frames = [] {
        BusyCity city;
        std::vector<FrameTime> times;
        while (city.IsBusy() && times.size() < 1500) {
            auto before = city.physics.passed;
            auto start = std::chrono::steady_clock::now();
            city.Pass(20ms);
            std::chrono::duration<double> whole = std::chrono::steady_clock::now() - start;
            times.push_back({whole.count(), (city.physics.passed - before).count()});
        }
        return times;
    }();
    return frames;
}

void Tell(benchmark::State& state, double FrameTime::*part) {
    auto& frames = Frames();
    if (frames.size() < 1500) state.SkipWithError("the city is too empty");
    auto frame = frames.begin();
    for (auto _ : state) state.SetIterationTime((*frame++).*part);
}
void WholeFrame(benchmark::State& state) { Tell(state, &FrameTime::whole); }
void PhysicsOfFrame(benchmark::State& state) { Tell(state, &FrameTime::physics); }

BENCHMARK(WholeFrame)->Name("Frame of the city, 200 people, 50 cars/ours")->Iterations(1500)->UseManualTime();
BENCHMARK(PhysicsOfFrame)
    ->Name("Frame of the city, 200 people, 50 cars/its physics")
    ->Iterations(1500)
    ->UseManualTime();

}  // namespace
}  // namespace Game
