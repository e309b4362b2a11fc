// Measures a physics step of a busy town with 506 buildings, 200 people and 50 cars that keep moving. It is
// compared with the same bodies in Bullet alone, with Bullet's own cars. The aim is at most 1.3 times the
// time that Bullet alone takes.

#include "platform/physics/Physics.h"

#include <benchmark/benchmark.h>
#include <vector>

#include "benchmarks/BulletTown.h"
#include "platform/core/Clock.h"
#include "platform/physics/TouchListener.h"
#include "platform/physics/Wheel.h"
#include "platform/scene/World.h"

namespace platform {
namespace {

class Stroller : public Component, public TouchListener {
public:
    void OnStep() override {
        auto body = Find<Body>();
        auto way = Strolling(turn += 0.005f);
        body->SetVelocity({way.x, body->Velocity().y, way.z});
    }
    void OnHit(const Hit&) override { ++hits; }
    float turn = 0;
    int hits = 0;
};

class Driver : public Component {
public:
    void OnStep() override {
        auto body = Find<Body>();
        auto motor = Throttle(body->Velocity().Length());
        for (auto wheel : body->Wheels()) wheel->motor = motor;
    }
};

/// A world with physics. Each RunStep() runs one frame with one physics step.
struct Town {
    Town() { world.SimulateWith(&physics); }
    SceneObject* Put(const Vector3& place, const Vector3& size, Form form = Form::Box) {
        auto object = world.CreateInactive("Thing");
        object->SetPosition(place);
        auto collider = object->Add<Collider>();
        collider->size = size;
        collider->form = form;
        return object;
    }
    void RunStep() {
        time.Advance(std::chrono::milliseconds(20));
        clock.BeginFrame();
        world.BeginFrame();
        world.EndFrame();
    }

    ManualTime time;
    Clock clock{time};
    Physics physics;
    World world{clock, nullptr};
};

void StepOfTown(benchmark::State& state, int cars) {
    Town town;
    town.Put({0, -0.5f, 0}, {1100, 1, 1100})->SetActive(true);
    for (int i = 0; i < Wide * Deep; ++i) {
        town.Put(BuildingAt(i), {Building, 20, Building})->SetActive(true);
    }
    for (int i = 0; i < People; ++i) {
        auto person = town.Put(PersonAt(i), {0.6f, 1.8f, 0.6f}, Form::Capsule);
        auto body = person->Add<Body>();
        body->SetMass(70);
        body->SetUpright(true);
        person->Add<Stroller>();
        person->SetActive(true);
    }
    for (int i = 0; i < cars; ++i) {
        auto car = town.Put(CarAt(i), {1.8f, 0.9f, 4.4f});
        car->Find<Collider>()->center = {0, 0.3f, 0};
        auto body = car->Add<Body>();
        body->SetMass(1500);
        body->SetMassCenter({});
        car->Add<Driver>();
        for (auto& hub : Hubs) {
            auto object = town.world.Create("Wheel", car);
            object->SetLocalPosition(hub);
            auto wheel = object->Add<Wheel>();
            wheel->asideStiffness = 2;
            wheel->steering = hub.z > 0 ? Steering : 0;
        }
        car->SetActive(true);
    }
    for (int i = 0; i < SettlingSteps; ++i) town.RunStep();
    for (auto _ : state) town.RunStep();
}

void StepOfTownInBullet(benchmark::State& state, int cars) {
    BulletTown town(cars);
    for (int i = 0; i < SettlingSteps; ++i) town.RunStep();
    for (auto _ : state) town.RunStep();
}

void StepOfAll(benchmark::State& state) { StepOfTown(state, 50); }
void StepOfAllInBullet(benchmark::State& state) { StepOfTownInBullet(state, 50); }
void StepOfPeople(benchmark::State& state) { StepOfTown(state, 0); }
void StepOfPeopleInBullet(benchmark::State& state) { StepOfTownInBullet(state, 0); }

constexpr int Crates = 2000, SecondsToSleep = 6;
Vector3 CrateAt(int i) { return {i % 50 * 2.0f, 0.5f, i / 50 * 2.0f}; }

void StepOfSleepers(benchmark::State& state) {
    Town town;
    town.Put({0, -0.5f, 0}, {1100, 1, 1100})->SetActive(true);
    for (int i = 0; i < Crates; ++i) {
        auto crate = town.Put(CrateAt(i), {1, 1, 1});
        crate->Add<Body>();
        crate->SetActive(true);
    }
    for (int i = 0; i < SecondsToSleep * 50; ++i) town.RunStep();
    for (auto _ : state) town.RunStep();
}

void StepOfSleepersInBullet(benchmark::State& state) {
    BulletWorld town;
    town.Put(std::make_unique<btBoxShape>(btVector3(550, 0.5f, 550)), {0, -0.5f, 0}, 0);
    for (int i = 0; i < Crates; ++i)
        town.Put(std::make_unique<btBoxShape>(btVector3(0.5f, 0.5f, 0.5f)), CrateAt(i), 1);
    for (int i = 0; i < SecondsToSleep * 50; ++i) town.world.stepSimulation(Step, 0);
    for (auto _ : state) town.world.stepSimulation(Step, 0);
}

BENCHMARK(StepOfSleepers)->Name("Step 2000 sleeping crates/ours");
BENCHMARK(StepOfSleepersInBullet)->Name("Step 2000 sleeping crates/bullet");
BENCHMARK(StepOfAll)->Name("Step 200 people and 50 cars/ours");
BENCHMARK(StepOfAllInBullet)->Name("Step 200 people and 50 cars/bullet");
BENCHMARK(StepOfPeople)->Name("Step 200 people/ours");
BENCHMARK(StepOfPeopleInBullet)->Name("Step 200 people/bullet");

}  // namespace
}  // namespace platform
