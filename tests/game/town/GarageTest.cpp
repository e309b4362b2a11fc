#include "game/base/FindWindow.h"
#include "game/missions/MissionController.h"
#include "game/money/Balances.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/hud/TutorialManager.h"
#include "game/shell/stores/CarStoreWindow.h"
#include "game/shell/stores/CharactersWindow.h"
#include "game/shell/stores/GarageController.h"
#include "game/shell/stores/UIVehicleItem.h"
#include "game/shell/windows/GameManager.h"
#include "game/world/bots/SpawnNPC.h"
#include "game/world/bots/TrafficController.h"
#include "game/world/people/Health.h"
#include "game/world/vehicles/ExplodedVehicle.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/physics/Body.h"
#include "platform/render/MeshView.h"
#include "tests/game/town/Hands.h"
#include "tests/game/town/TownTest.h"

namespace Game {
namespace {

class GarageTest : public TownTest {
protected:
    void BeginInEmptyStreets() {
        ASSERT_TRUE(app.Start("Town"));
        Pass(5s);
        World::Current().FindAny<SpawnNPC>()->Owner().SetActive(false);
        TrafficController::Instance->Get()->Owner().SetActive(false);
        FindWindow<ChooseCharacterWindow>()->ChooseCharacterButton(1);
        Pass(2s);
    }
};

TEST_F(GarageTest, WhatIsBoughtWaitsInTheGarageToBeDriven) {
    ASSERT_NO_FATAL_FAILURE(BeginInEmptyStreets());
    TutorialManager::Instance->Get()->HideStep("Tutorial Use Joystick");
    Balances::MoneyAmount = 100'000'000;
    Balances::RedDiamondsAmount = 100'000;

    auto& store = *FindWindow<CarStoreWindow>();
    store.Show();
    Pass(1s);
    ASSERT_GE(store.uiItems.size(), 10);
    for (auto& item : store.uiItems) {
        auto& name = item->VehicleParameters.templateName;
        SCOPED_TRACE(name);
        GameManager::Ins->Get()->PauseGameButton();
        Pass(1s);
        store.Show();
        Pass(1s);
        ASSERT_TRUE(store.IsVisible());
        item->BuyButton();
        item->UseButton();
        Pass(1s);
        ASSERT_TRUE(FindWindow<GameplayWindow>()->IsVisible());
        auto& garage = GarageController::Instance->Get()->vehclesInstance;
        auto bought = std::ranges::find_if(
            garage, [&](auto& vehicle) { return vehicle->Name().find(name) != std::string::npos; });
        ASSERT_NE(bought, garage.end());
        Ref<VehicleSync> vehicle = (*bought)->Find<VehicleSync>();
        Hands hands;
        for (int looks = 0; looks < 60 && !Hands::Car(); ++looks) {
            hands.GetIn(*vehicle);
            Pass(100ms);
        }
        EXPECT_EQ(Hands::Car(), vehicle.Get());
        if (Hands::Car()) Player::Instance->Get()->playerInteraction->InstantExitVehicle();
        Pass(200ms);
    }
}

TEST_F(GarageTest, TheMissionsCarMakesRoomButStays) {
    constexpr int Ramps = 7;
    ASSERT_NO_FATAL_FAILURE(BeginInEmptyStreets());
    MissionController::Ins->Get()->ActivateMission(Ramps);
    Pass(1s);
    Ref<VehicleSync> given;
    for (auto car : World::Current().FindAll<VehicleSync>()) {
        if (car->Owner().Name() == "test_car") given = car;
    }
    ASSERT_TRUE(given);
    auto& garage = *GarageController::Instance->Get();
    auto moves = [](auto& car) { return car.template Find<Body>()->Velocity().Length() > 0.5f; };
    for (size_t i = 0; i < garage.vehicleTemplates.size(); ++i) {
        auto& original = *garage.vehicleTemplates[i];
        SCOPED_TRACE(original.Name());
        auto place = garage.vehclesInstance[i]->Position();
        garage.vehclesInstance[i]->SetPosition({-160, 0.2f, 100});  // as if the player had driven it away
        given->Owner().SetPosition(place + Vector3{1, 0.2f, 1});
        garage.MovePlayerToGarage(original.Name());
        Pass(2s);
        ASSERT_TRUE(given);
        auto& fetched = *garage.vehclesInstance[i];
        EXPECT_LT((fetched.Position() - place).Length(), 0.5f);
        EXPECT_NEAR((given->Owner().Position() - fetched.Position()).Length(), 5, 0.5f);
        EXPECT_FALSE(moves(fetched) || moves(given->Owner()));
    }
}

TEST_F(GarageTest, AWreckMakesRoomForTheNextCar) {
    ASSERT_NO_FATAL_FAILURE(BeginInEmptyStreets());
    auto& garage = *GarageController::Instance->Get();
    garage.MovePlayerToGarage("Sedan");
    Pass(500ms);
    garage.vehclesInstance[0]->Find<VehicleHealth>()->DestroyVehicle();
    Pass(2s);
    ASSERT_TRUE(World::Current().FindAny<ExplodedVehicle>());
    garage.MovePlayerToGarage("Sedan");
    Pass(1s);
    EXPECT_FALSE(World::Current().FindAny<ExplodedVehicle>());
    EXPECT_TRUE(garage.vehclesInstance[0]->IsActive());
}

TEST_F(GarageTest, WhoLiesOnTheStreetStandsInTheGarageAtOnce) {
    ASSERT_NO_FATAL_FAILURE(BeginInEmptyStreets());
    auto& player = *Player::Instance->Get();
    auto& garage = *GarageController::Instance->Get();
    player.healthModule->FallFromVehicle(1, {20, 0, 0});
    Pass(1s);
    ASSERT_TRUE(player.healthModule->IsLying());
    garage.MovePlayerToGarage("Sedan");
    Pass(500ms);
    EXPECT_TRUE(player.healthModule->IsStanding());
    Ref<VehicleSync> car = garage.vehclesInstance[0]->Find<VehicleSync>();
    player.playerInteraction->GetInVehicle(car.Get());
    Pass(10s);
    EXPECT_EQ(Hands::Car(), car.Get()) << "the end of the fall took him out";
    player.playerInteraction->StepOutAtOnce();
    EXPECT_LT((player.Owner().Position() - garage.playerTeleportPosition[0]->Position()).Length(), 5);
}

TEST_F(GarageTest, WhoBecomesSomebodyElseAtTheWheelStandsBesideTheCar) {
    ASSERT_NO_FATAL_FAILURE(BeginInEmptyStreets());
    GarageController::Instance->Get()->MovePlayerToGarage("Sedan");
    Pass(500ms);
    Ref<VehicleSync> car = GarageController::Instance->Get()->vehclesInstance[0]->Find<VehicleSync>();
    Player::Instance->Get()->playerInteraction->GetInVehicle(car.Get());
    Pass(3s);
    // He already plays this character, but pays for it only now.
    CharactersController::Ins->Get()->SelectCharacter(1);
    ASSERT_TRUE(car->isPlayerInside());
    auto shinesThroughHouses = [&] {
        return std::ranges::any_of(car->Owner().FindAllBelow<MeshView>(true), &MeshView::IsFollowed);
    };
    EXPECT_TRUE(shinesThroughHouses());
    CharactersController::Ins->Get()->SelectCharacter(2);
    Pass(1s);
    EXPECT_FALSE(car->isPlayerInside());
    EXPECT_FALSE(shinesThroughHouses());
    EXPECT_FALSE(FindWindow<GameplayWindow>()->steeringWheelHUD->IsActive());
    auto place = car->Owner().ToWorld().Inverse().Apply(Player::Instance->Get()->Owner().Position());
    EXPECT_GT(std::abs(place.x), 1);
    EXPECT_LT(std::abs(place.y), 0.3f);
}

}  // namespace
}  // namespace Game
