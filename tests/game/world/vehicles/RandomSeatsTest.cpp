#include <gmock/gmock.h>
#include <random>

#include "tests/game/world/vehicles/VehiclesTest.h"

namespace Game {
namespace {

/// Random events for three people, two cars and two machines. When all is quiet again, every living
/// person either sits in a car that knows him, or stands outside and is free.
class RandomSeatsTest : public VehiclesTest {
protected:
    size_t Draw(size_t of) { return chance() % of; }
    void Tell(const std::string& what) { story += what + "\n"; }
    void HappenToPerson(PlayerInteraction& who, VehicleSync* car);
    void HappenToCar(VehicleSync& car);
    void CheckPerson(const PlayerInteraction& who);
    void CheckCar(const VehicleSync& car);

    std::mt19937 chance;
    std::string story;
    void ChangeMachines(PlayerInteraction& player);

    std::vector<Ref<VehicleSync>> cars;
    std::vector<Ref<VehicleDriver>> machines;
    std::vector<Ref<PlayerInteraction>> people;
};

void RandomSeatsTest::HappenToPerson(PlayerInteraction& who, VehicleSync* car) {
    auto& name = who.Owner().Name();
    auto what = Draw(who.IsPlayer() ? 8 : 10);
    if (what < 4 && car) {
        Tell(name + " gets into " + car->Owner().Name());
        auto isFree = !who.inVehicle() && !who._transformToStickTo() && who.health->IsStanding();
        if (who.IsPlayer()) {
            who.GetInVehicle(car);
        } else if (isFree) {
            who.RequestEntering(*car, Draw(3) ? 0 : 1, false, false);
        }
    } else if (what < 7) {
        Tell(name + " gets out");
        who.IsPlayer() ? who.GetOutVehicle() : who.RequestExiting();
    } else if (what == 7) {
        Tell(name + " is taken out");
        who.InstantExitVehicle();
    } else if (what == 8) {
        Tell(name + " is shot");
        who.health->TakeDamage(1000, AttackType::Gun, {}, false);
    } else {
        Tell(name + " is gone");
        who.Owner().Destroy();
    }
}

/// Moves the person from wherever he is into one of the machines, or out of it.
void RandomSeatsTest::ChangeMachines(PlayerInteraction& player) {
    auto& wanted = machines[Draw(2)];
    if (auto own = player._myVehicleDriver(); own && Draw(4)) {
        Tell("Player leaves " + own->Owner().Name());
        own->DriverExit(player);
    }
    if (!wanted) return;
    if (Draw(12) == 0) {
        Tell(wanted->Owner().Name() + " is removed");
        wanted->Owner().Destroy();
    } else if (Draw(4)) {
        Tell("Player gets into " + wanted->Owner().Name());
        player.GetInVehicle(wanted);
    }
}

void RandomSeatsTest::HappenToCar(VehicleSync& car) {
    auto& owner = car.Owner();
    auto what = Draw(3);
    Tell(owner.Name() + std::array{" is removed", " is hidden or shown", " explodes"}[what]);
    auto health = car.Find<VehicleHealth>();
    if (what == 0) owner.Destroy();
    if (what == 1 && !health->isVehicleDestroyed) owner.SetActive(!owner.IsActive());
    if (what == 2) health->TakeDamage(200, false, false);
}

void RandomSeatsTest::CheckPerson(const PlayerInteraction& who) {
    if (who.health->isDeath || who.health->currentHealth <= 0) return;
    auto car = who._myVehicle();
    auto seat = car ? car->GetSeatIDPlayer(who) : -1;
    EXPECT_EQ(who.inVehicle(), car || who._myVehicleDriver());
    EXPECT_EQ(who.inVehicle(), who.Find<PlayerInventoryModule>()->inCar());
    EXPECT_TRUE(!car || (seat >= 0 && car->_seats[static_cast<size_t>(seat)].PlayerSitting()));
    EXPECT_FALSE(who._transformToStickTo());
    if (!who.IsPlayer()) return;
    EXPECT_EQ(who.inVehicle(), PlayerInteraction::PlayerInVehicle());
    for (auto& each : cars) EXPECT_TRUE(!each || each->isPlayerInside() == (each.Get() == car));
    for (auto& each : machines) {
        if (!each) continue;
        EXPECT_EQ(each->isDriverInside(), each.Get() == who._myVehicleDriver());
        EXPECT_EQ(each->rigid->IsKinematic(), !each->isDriverInside());
    }
}

void RandomSeatsTest::CheckCar(const VehicleSync& car) {
    if (!car.Owner().IsActive()) return;
    for (auto& seat : car._seats) {
        auto who = seat.Player() ? seat.Player()->Find<PlayerInteraction>() : nullptr;
        EXPECT_TRUE(who || !seat.PlayerSitting());
        EXPECT_TRUE(!who || who->health->isDeath || who->_myVehicle() == &car);
    }
    auto driver = car._seats[0].Player() ? car._seats[0].Player()->Find<PlayerInteraction>() : nullptr;
    EXPECT_EQ(car._vehicle->canDrive, driver && driver->IsPlayer());
    EXPECT_EQ(car._vehicle->isControlledByCarAi, driver && !driver->IsPlayer());
}

TEST_F(RandomSeatsTest, NobodyIsHeldAndNoCarDrivesByItself) {
    constexpr unsigned Rounds = 200;
    for (unsigned round = 0; round < Rounds && !HasFailure(); ++round) {
        chance.seed(round);
        story.clear();
        cars = {&MakeCar(), &MakeCar(2, {8, 0.1f, 0})};
        cars[1]->Owner().SetName("Other car");
        machines = {&MakeMachine("Roller", {-12, 0.5f, 0}), &MakeMachine("Crane", {-20, 0.5f, 0})};
        people = {&MakePerson("Player", true), &MakePerson("Bot", false), &MakePerson("Other bot", false)};
        for (auto left = 3 + Draw(8); left > 0; --left) {
            auto& car = cars[Draw(2)];
            auto& who = people[Draw(2) ? 0 : Draw(3)];
            if (people[0] && Draw(4) == 0) {
                ChangeMachines(*people[0]);
            } else if (Draw(5) == 0) {
                if (car) HappenToCar(*car);
            } else if (who) {
                HappenToPerson(*who, car.Get());
            }
            app.Advance(std::chrono::milliseconds(Draw(Draw(3) ? 1200 : 6000)));
        }
        app.Advance(25s);
        SCOPED_TRACE(story);
        EXPECT_THAT(log.Texts(LogLevel::Error), testing::Each(testing::Not(testing::HasSubstr("routine"))));
        for (auto& who : people) {
            if (who) CheckPerson(*who);
        }
        for (auto& car : cars) {
            if (car) CheckCar(*car);
        }
        for (auto& who : people) {
            if (who) who->Owner().Destroy();
        }
        for (auto& car : cars) {
            if (car) car->Owner().Destroy();
        }
        for (auto& machine : machines) {
            if (machine) machine->Owner().Destroy();
        }
        app.Advance(100ms);
    }
}

}  // namespace
}  // namespace Game
