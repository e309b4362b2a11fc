#pragma once

#include <btBulletDynamicsCommon.h>
#include <cmath>
#include <memory>
#include <vector>

#include "platform/core/Math.h"

namespace platform {

// The sizes of a busy town with 506 buildings, 200 people and up to 50 cars that keep moving. `Block` and
// `Building` are widths in metres, `Step` is the length of a physics step in seconds. The town has `Wide`
// times `Deep` blocks.
constexpr float Block = 44, Building = 24, Step = 0.02f;
constexpr int Wide = 23, Deep = 22, People = 200;
constexpr int SettlingSteps = 100;

inline Vector3 Crossing(int x, int z) { return {(x - Wide / 2) * Block, 0, (z - Deep / 2) * Block}; }
inline Vector3 BuildingAt(int i) { return Crossing(i % Wide, i / Wide) + Vector3{Block / 2, 10, Block / 2}; }
inline Vector3 PersonAt(int i) { return Crossing(i % 10 * 2, i / 10) + Vector3{0, 0.92f, 0}; }
inline Vector3 CarAt(int i) { return Crossing(1 + i % 10 * 2, 1 + i / 10 * 4) + Vector3{0, 0.6f, 0}; }
inline Vector3 Strolling(float turn) { return {1.5f * std::cos(turn), 0, 1.5f * std::sin(turn)}; }
/// The torque on each wheel in Nm, for a speed in m/s.
inline float Throttle(float speed) { return speed < 5 ? 150.0f : 0; }
constexpr float Steering = 18;
constexpr Vector3 Hubs[] = {{-0.8f, 0, 1.25f}, {0.8f, 0, 1.25f}, {-0.8f, 0, -1.25f}, {0.8f, 0, -1.25f}};

/// A physics world that uses the Bullet library directly, without our physics module. It owns the shapes and
/// bodies, because Bullet only keeps pointers to them.
struct BulletWorld {
    BulletWorld() { world.setForceUpdateAllAabbs(false); }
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
    ~BulletWorld() {
        for (auto& body : bodies) world.removeRigidBody(body.get());
    }

    btDefaultCollisionConfiguration settings;
    btCollisionDispatcher dispatcher{&settings};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &settings};
    std::vector<std::unique_ptr<btCollisionShape>> shapes;
    std::vector<std::unique_ptr<btRigidBody>> bodies;
};

/// The busy town, simulated by Bullet directly, with Bullet's own cars. Changes to our physics module don't
/// affect its time, so benchmarks can be compared with it.
class BulletTown : BulletWorld {
public:
    explicit BulletTown(int carCount) {
        auto box = [](const btVector3& size) { return std::make_unique<btBoxShape>(size / 2); };
        Put(box({1100, 1, 1100}), {0, -0.5f, 0}, 0);
        for (int i = 0; i < Wide * Deep; ++i) Put(box({Building, 20, Building}), BuildingAt(i), 0);
        for (int i = 0; i < People; ++i) {
            people.push_back(&Put(std::make_unique<btCapsuleShape>(0.3f, 1.2f), PersonAt(i), 70));
            people.back()->setAngularFactor(0);
        }
        btRaycastVehicle::btVehicleTuning tuning;
        tuning.m_suspensionStiffness = 23;
        tuning.m_suspensionCompression = tuning.m_suspensionDamping = 3;
        tuning.m_frictionSlip = 2;
        for (int i = 0; i < carCount; ++i) {
            auto hull = std::make_unique<btCompoundShape>();
            auto part = box({1.8f, 0.9f, 4.4f});
            hull->addChildShape(btTransform(btQuaternion::getIdentity(), {0, 0.3f, 0}), part.get());
            shapes.push_back(std::move(part));
            auto& body = Put(std::move(hull), CarAt(i), 1500);
            body.setActivationState(DISABLE_DEACTIVATION);
            auto& car = *cars.emplace_back(std::make_unique<btRaycastVehicle>(tuning, &body, &raycaster));
            car.setCoordinateSystem(0, 1, 2);
            for (auto& hub : Hubs) {
                car.addWheel({hub.x, hub.y, hub.z}, {0, -1, 0}, {-1, 0, 0}, 0.25f, 0.35f, tuning, hub.z > 0);
                if (hub.z > 0) car.setSteeringValue(Steering * DegreesToRadians, car.getNumWheels() - 1);
            }
            world.addAction(&car);
        }
    }
    ~BulletTown() {
        for (auto& car : cars) world.removeAction(car.get());
    }

    void RunStep() {
        auto way = Strolling(turn += 0.005f);
        for (auto person : people) {
            person->activate();
            person->setLinearVelocity({way.x, person->getLinearVelocity().y(), way.z});
        }
        for (auto& car : cars) {
            auto force = Throttle(car->getRigidBody()->getLinearVelocity().length()) / 0.35f;
            for (int i = 0; i < 4; ++i) car->applyEngineForce(force, i);
        }
        world.stepSimulation(Step, 0);
    }

private:
    btDefaultVehicleRaycaster raycaster{&world};
    std::vector<btRigidBody*> people;
    std::vector<std::unique_ptr<btRaycastVehicle>> cars;
    float turn = 0;
};

}  // namespace platform
