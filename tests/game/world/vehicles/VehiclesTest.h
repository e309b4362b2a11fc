#pragma once

#include "game/world/bots/CarAI.h"
#include "game/world/items/PlayerInventoryModule.h"
#include "game/world/people/Health.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/CarController.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleDriver.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/physics/Wheel.h"
#include "tests/game/GameTest.h"

namespace Game {

/// A street with simple vehicles and people without models.
class VehiclesTest : public GameTest {
protected:
    VehiclesTest() {
        auto ground = Make("Ground", {0, -0.5f, 0});
        ground->Add<Collider>()->size = {400, 1, 400};
        ground->SetActive(true);
    }

    /// Creates an inactive object, so that components added later are there when it starts.
    SceneObject* Make(const std::string& name, const Vector3& place, SceneObject* parent = nullptr) {
        auto object = World::Current().CreateInactive(name, parent);
        object->SetLocalPosition(place);
        return object;
    }
    SceneObject* Point(const std::string& name, const Vector3& place, SceneObject* parent) {
        auto point = Make(name, place, parent);
        point->SetActive(true);
        return point;
    }

    PlayerInteraction& MakePerson(const std::string& name, bool isPlayer, const Vector3& place = {0, 0, -8}) {
        auto object = Make(name, place);
        object->SetTag("Player");
        object->SetLayer(Layers::ByName(isPlayer ? "Player" : "Bot"));
        object->Add<PlayerInventoryModule>();
        object->Add<Health>();
        auto person = object->Add<PlayerInteraction>();
        auto player = object->Add<Player>();
        player->isPlayer = isPlayer;
        player->SetEnabled(isPlayer);
        object->SetActive(true);
        return *person;
    }

    /// Creates a car with four wheels and `seats` seats, each with a place beside it to get out.
    VehicleSync& MakeCar(size_t seats = 2, const Vector3& place = {0, 0.1f, 0},
                         SceneObject* parent = nullptr) {
        auto car = Make("Car", place, parent);
        car->SetLayer(Layers::ByName("Vehicles"));
        auto body = car->Add<Body>();
        body->SetMass(1500);
        body->SetMassCenter({0, 0.4f, 0});
        auto shape = car->Add<Collider>();
        shape->center = {0, 0.7f, 0};
        shape->size = {1.8f, 0.7f, 4.2f};
        auto sync = car->Add<VehicleSync>();
        auto controller = car->Add<CarController>();
        controller->motorForce = 420;
        car->Add<CarAI>();
        car->Add<VehicleHealth>();
        for (auto& at :
             {Vector3{-0.8f, 0.5f, 1.3f}, {0.8f, 0.5f, 1.3f}, {-0.8f, 0.5f, -1.3f}, {0.8f, 0.5f, -1.3f}}) {
            auto hub = Make("hub", at, car);
            controller->wheelsCollider.emplace_back(hub->Add<Wheel>());
            hub->SetActive(true);
        }
        for (size_t i = 0; i < seats; ++i) {
            auto side = i % 2 == 0 ? -1.0f : 1.0f;
            Seat seat;
            seat.DriverSeat = i == 0;
            seat.SeatPoint = Point("seat", {side * 0.4f, 0.5f, 0}, car);
            seat.EnterPoint = Point("enter", {side * 1.7f, 0, 0}, car);
            sync->_seats.push_back(seat);
        }
        if (!parent) car->SetActive(true);
        return *sync;
    }

    /// Creates a machine that is driven by a VehicleDriver.
    VehicleDriver& MakeMachine(const std::string& name, const Vector3& place) {
        auto machine = Make(name, place);
        machine->Add<Body>();
        machine->Add<Collider>();
        auto driver = machine->Add<VehicleDriver>();
        driver->driverSeat = Point("seat", {}, machine);
        machine->SetActive(true);
        return *driver;
    }

    void GetIn(VehicleSync& car, PlayerInteraction& person, int seat = 0) {
        car.RequestEntering(seat, person, false, false, false);
        app.Advance(car.EnterAnimationDuration * 1s + 40ms);
        ASSERT_TRUE(car._seats[static_cast<size_t>(seat)].PlayerSitting());
    }
};

}  // namespace Game
