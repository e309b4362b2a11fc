#include "game/shell/stores/GarageController.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "game/world/vehicles/VehicleSync.h"
#include "tests/game/shell/stores/StoresTest.h"

namespace Game {
namespace {

class GarageControllerTest : public StoresTest {
protected:
    GarageControllerTest() {
        MakeStore(std::vector{MakeVehicle("Taxi", 500), MakeVehicle("Bus", 900)});
        player = World::Current().Create("Player")->Add<Player>();
        Player::Instance = player;
        auto object = World::Current().CreateInactive("Garage");
        garage = object->Add<GarageController>();
        for (auto name : {"Taxi", "Bus"}) {
            auto vehicle = World::Current().CreateInactive(name);
            vehicle->Add<VehicleSync>();
            vehicle->Add<VehicleHealth>();
            vehicle->SetPosition(Vector3{10, 0, 0} * static_cast<float>(garage->vehicleTemplates.size()));
            garage->vehicleTemplates.push_back(vehicle);
        }
        auto spot = World::Current().Create("Spot");
        spot->SetPosition({5, 0, 5});
        spot->SetRotation(Quaternion::AngleAxis(90, {0, 1, 0}));
        garage->playerTeleportPosition = {spot};
        object->SetPosition({50, 0, 0});
        object->SetActive(true);
        app.Advance(20ms);
    }
    VehicleSync& Seats(size_t index) { return *garage->vehclesInstance[index]->Find<VehicleSync>(); }
    Ref<Player> player;
    Ref<GarageController> garage;
};

TEST_F(GarageControllerTest, UnlocksWhatWasBoughtAndKeepsWhatWasDriven) {
    ASSERT_EQ(garage->vehclesInstance.size(), 2u);
    EXPECT_TRUE(Seats(0).isLockedNoBought);
    WeakRef<SceneObject> driven = garage->vehclesInstance[1], waiting = garage->vehclesInstance[0];
    Seats(1).wasUsed = true;
    driven->SetPosition({90, 0, 0});
    MakeVehicle("Taxi", 500).Buy();
    EXPECT_FALSE(Seats(0).isLockedNoBought);
    EXPECT_TRUE(Seats(1).isLockedNoBought);
    EXPECT_EQ(player->Owner().Position(), (Vector3{5, 0, 5}));
    EXPECT_NEAR(player->Owner().Rotation().ToEuler().y, 90, 0.01f) << "he faces the vehicle";
    MakeVehicle("Bus", 900).Buy();  // the garage has no spot for it
    EXPECT_EQ(player->Owner().Position(), (Vector3{50, 0, 0}));
    app.Advance(20ms);
    EXPECT_TRUE(driven);
    EXPECT_FALSE(waiting);
}

TEST_F(GarageControllerTest, PutsNoneIntoOneThatWasOnlyTried) {
    WeakRef<SceneObject> tried = garage->vehclesInstance[1];
    Seats(1).wasUsed = true;
    MakeVehicle("Taxi", 500).Buy();
    app.Advance(20ms);
    EXPECT_FALSE(tried);
}

TEST_F(GarageControllerTest, AVehicleWaitsForWhoComesForIt) {
    WeakRef<SceneObject> left = garage->vehclesInstance[0], exploded = garage->vehclesInstance[1];
    Seats(0).wasUsed = true;
    left->SetPosition({90, 0, 0});
    exploded->Find<VehicleHealth>()->DestroyVehicle();
    app.Advance(2s);
    EXPECT_FALSE(exploded->IsActive());
    garage->MovePlayerToGarage("Taxi");
    garage->MovePlayerToGarage("Bus");
    app.Advance(2s);
    EXPECT_FALSE(left);
    for (size_t i = 0; i < 2; ++i) {
        EXPECT_EQ(garage->vehclesInstance[i]->Position().x, i == 0 ? 50 : 60);
        EXPECT_TRUE(garage->vehclesInstance[i]->IsActive());
    }
}

TEST_F(GarageControllerTest, WhatWasParkedInItsPlaceMakesRoom) {
    auto stolen = World::Current().Create("Stolen");
    stolen->Add<VehicleSync>();
    stolen->SetPosition({62, 0, 0});
    WeakRef<SceneObject> stranger = stolen, taxi = garage->vehclesInstance[0];
    Seats(0).wasUsed = Seats(1).wasUsed = true;
    taxi->SetPosition({59, 0, 0});
    garage->vehclesInstance[1]->SetPosition({200, 0, 0});
    garage->MovePlayerToGarage("Bus");
    app.Advance(20ms);
    EXPECT_FALSE(stranger || taxi);
    garage->MovePlayerToGarage("Taxi");
    app.Advance(20ms);
    for (size_t i = 0; i < 2; ++i) EXPECT_EQ(garage->vehclesInstance[i]->Position().x, i == 0 ? 50 : 60);
}

TEST_F(GarageControllerTest, ShowsOnlyWhatIsNear) {
    garage->vehclesInstance[0]->SetPosition({99, 0, 0});
    garage->vehclesInstance[1]->SetPosition({100, 0, 0});
    player->Owner().SetPosition({});
    app.Advance(1s);
    EXPECT_TRUE(garage->vehclesInstance[0]->IsActive());
    EXPECT_FALSE(garage->vehclesInstance[1]->IsActive());
}

}  // namespace
}  // namespace Game
