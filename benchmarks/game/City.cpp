// A frame of the whole game but its picture: the town with 200 people and 50 cars around the player. Beside
// it what of that the physics needs. The aim: at most 1.5 times.

#include <benchmark/benchmark.h>

#include "app/ConnectSdk.h"
#include "app/StartScene.h"
#include "game/world/bots/CityCrowd.h"
#include "game/world/bots/SpawnNPC.h"
#include "game/world/bots/TrafficController.h"
#include "platform/app/App.h"
#include "platform/core/EngineLog.h"
#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"
#include "platform/physics/Physics.h"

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

class BusyCity {
public:
    BusyCity() : app(Setup()) {
        constexpr float Around = 200;  // metres
        ConnectSdk(app);
        RegisterStartTypes(TypeRegistry::Instance());
        app.Start("Town");
        Pass(50);
        traffic = World::Current().FindAny<TrafficController>();
        traffic->count = Cars;
        traffic->farthest = Around + 50;
        people = World::Current().FindAny<SpawnNPC>();
        people->Find<CityCrowd>()->farthest = people->activatePedestriansInDistance = Around;
        people->SpawnNPCs(People);
        Pass(1500);
        World::Current().SimulateWith(&physics);
    }
    void Pass(int frames) {
        for (; frames > 0; --frames) {
            time->Advance(std::chrono::milliseconds(20));
            app.BeginFrame();
            app.EndFrame();
        }
    }
    bool IsBusy() const {
        return people->activePedestrians() > People * 0.9 && traffic->CurrentDensity() > Cars * 0.9;
    }

private:
    AppSetup Setup() {
        AppSetup setup;
        auto manual = std::make_unique<ManualTime>();
        time = manual.get();
        setup.time = std::move(manual);
        setup.randomSeed = 1;
        setup.device = {};
        setup.device.isBatchMode = true;
        return setup;
    }

    LogCapture log;
    ManualTime* time = nullptr;
    App app;
    Ref<TrafficController> traffic;
    Ref<SpawnNPC> people;

public:
    Stopwatch physics;
};

void Frame(benchmark::State& state, bool isPhysicsAlone) {
    static BusyCity city;  // it takes a while to fill
    if (!city.IsBusy()) state.SkipWithError("the city is too empty");
    for (auto _ : state) {
        auto before = city.physics.passed;
        auto start = std::chrono::steady_clock::now();
        city.Pass(1);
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
