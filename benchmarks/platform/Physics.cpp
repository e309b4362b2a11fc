// A physics step of a busy town: 506 buildings, 200 people and 50 cars that keep moving. Beside it the same
// bodies in Bullet alone, with its own cars. The aim: at most 1.3 times.

#include "platform/physics/Physics.h"

#include <benchmark/benchmark.h>
#include <btBulletDynamicsCommon.h>
#include <memory>
#include <vector>

#include "platform/core/Clock.h"
#include "platform/physics/TouchListener.h"
#include "platform/physics/Wheel.h"
#include "platform/scene/World.h"

namespace platform {
namespace {

constexpr float Block = 44, Building = 24, Step = 0.02f;
constexpr int Wide = 23, Deep = 22, People = 200;
constexpr int SettlingSteps = 100;

Vector3 Crossing(int x, int z) { return {(x - Wide / 2) * Block, 0, (z - Deep / 2) * Block}; }
Vector3 PersonAt(int i) { return Crossing(i % 10 * 2, i / 10) + Vector3{0, 0.92f, 0}; }
Vector3 CarAt(int i) { return Crossing(1 + i % 10 * 2, 1 + i / 10 * 4) + Vector3{0, 0.6f, 0}; }
Vector3 Strolling(float turn) { return {1.5f * std::cos(turn), 0, 1.5f * std::sin(turn)}; }
float Throttle(float speed) { return speed < 5 ? 150.0f : 0; }  // Nm on each wheel
constexpr float Steering = 18;
const Vector3 Hubs[] = {{-0.8f, 0, 1.25f}, {0.8f, 0, 1.25f}, {-0.8f, 0, -1.25f}, {0.8f, 0, -1.25f}};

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

/// A world in which only steps pass.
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
        auto middle = Crossing(i % Wide, i / Wide) + Vector3{Block / 2, 10, Block / 2};
        town.Put(middle, {Building, 20, Building})->SetActive(true);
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

/// Owns what Bullet only points to.
struct PlainTown {
    btRigidBody& Put(std::unique_ptr<btCollisionShape> shape, const Vector3& place, float mass) {
        btVector3 inertia(0, 0, 0);
        if (mass > 0) shape->calculateLocalInertia(mass, inertia);
        auto body = std::make_unique<btRigidBody>(mass, nullptr, shape.get(), inertia);
        btTransform pose(btQuaternion::getIdentity(), {place.x, place.y, place.z});
        body->setWorldTransform(pose);
        body->setInterpolationWorldTransform(pose);
        world.addRigidBody(body.get());
        shapes.push_back(std::move(shape));
        bodies.push_back(std::move(body));
        return *bodies.back();
    }
    ~PlainTown() {
        for (auto& car : cars) world.removeAction(car.get());
        for (auto& body : bodies) world.removeRigidBody(body.get());
    }

    btDefaultCollisionConfiguration settings;
    btCollisionDispatcher dispatcher{&settings};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &settings};
    btDefaultVehicleRaycaster raycaster{&world};
    std::vector<std::unique_ptr<btCollisionShape>> shapes;
    std::vector<std::unique_ptr<btRigidBody>> bodies;
    std::vector<std::unique_ptr<btRaycastVehicle>> cars;
};

void StepOfTownInBullet(benchmark::State& state, int cars) {
    PlainTown town;
    town.world.setForceUpdateAllAabbs(false);
    auto box = [](const btVector3& size) { return std::make_unique<btBoxShape>(size / 2); };
    town.Put(box({1100, 1, 1100}), {0, -0.5f, 0}, 0);
    for (int i = 0; i < Wide * Deep; ++i) {
        auto middle = Crossing(i % Wide, i / Wide) + Vector3{Block / 2, 10, Block / 2};
        town.Put(box({Building, 20, Building}), middle, 0);
    }
    std::vector<btRigidBody*> people;
    for (int i = 0; i < People; ++i) {
        people.push_back(&town.Put(std::make_unique<btCapsuleShape>(0.3f, 1.2f), PersonAt(i), 70));
        people.back()->setAngularFactor(0);
    }
    btRaycastVehicle::btVehicleTuning tuning;
    tuning.m_suspensionStiffness = 23;
    tuning.m_suspensionCompression = tuning.m_suspensionDamping = 3;
    tuning.m_frictionSlip = 2;
    for (int i = 0; i < cars; ++i) {
        auto hull = std::make_unique<btCompoundShape>();
        auto part = box({1.8f, 0.9f, 4.4f});
        hull->addChildShape(btTransform(btQuaternion::getIdentity(), {0, 0.3f, 0}), part.get());
        town.shapes.push_back(std::move(part));
        auto& body = town.Put(std::move(hull), CarAt(i), 1500);
        body.setActivationState(DISABLE_DEACTIVATION);
        auto& car =
            *town.cars.emplace_back(std::make_unique<btRaycastVehicle>(tuning, &body, &town.raycaster));
        car.setCoordinateSystem(0, 1, 2);
        for (auto& hub : Hubs) {
            car.addWheel({hub.x, hub.y, hub.z}, {0, -1, 0}, {-1, 0, 0}, 0.25f, 0.35f, tuning, hub.z > 0);
            if (hub.z > 0) car.setSteeringValue(Steering * DegreesToRadians, car.getNumWheels() - 1);
        }
        town.world.addAction(&car);
    }
    float turn = 0;
    auto step = [&] {
        auto way = Strolling(turn += 0.005f);
        for (auto person : people) {
            person->activate();
            person->setLinearVelocity({way.x, person->getLinearVelocity().y(), way.z});
        }
        for (auto& car : town.cars) {
            auto force = Throttle(car->getRigidBody()->getLinearVelocity().length()) / 0.35f;
            for (int i = 0; i < 4; ++i) car->applyEngineForce(force, i);
        }
        town.world.stepSimulation(Step, 0);
    };
    for (int i = 0; i < SettlingSteps; ++i) step();
    for (auto _ : state) step();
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
    PlainTown town;
    town.world.setForceUpdateAllAabbs(false);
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
