#include "game/shell/stores/GarageController.h"

#include <algorithm>

#include "game/shell/stores/CarStoreWindow.h"
#include "game/shell/values/FindWindow.h"
#include "game/shell/values/Show.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/scene/World.h"

namespace Game {

void GarageController::Describe(TypeBuilder<GarageController>& type) {
    type.Field<&GarageController::vehicleTemplates>()
        .Field<&GarageController::playerTeleportPosition>()
        .Method("ReloadGarage", &GarageController::ReloadGarage);
}

void GarageController::OnStart() {
    purchases = CarStoreWindow::OnVehicleBoughtEvent.Add(this, &GarageController::HandleOnVehicleBoughtEvent);
    ReloadGarage();
}

void GarageController::ReloadGarage() {
    for (auto& vehicle : vehclesInstance) {
        auto seats = vehicle ? vehicle->Find<VehicleSync>() : nullptr;
        if (vehicle && !(seats && seats->wasUsed)) vehicle->Destroy();
    }
    vehclesInstance.clear();
    SetAllActive(vehicleTemplates, false);
    auto store = FindWindow<CarStoreWindow>();
    for (auto& original : vehicleTemplates) {
        if (!original) continue;
        auto vehicle = World().Copy(*original, &Owner());
        vehclesInstance.push_back(vehicle);
        vehicle->SetActive(true);
        if (auto seats = vehicle->Find<VehicleSync>())
            seats->isLockedNoBought = !(store && store->IsBought(vehicle->Name()));
    }
}

void GarageController::MovePlayerToGarage(std::string_view vehicleTemplateName) {
    auto player = Player::Instance->Get();
    if (!player) return;
    auto found = std::ranges::find_if(vehicleTemplates, [&](auto& original) {
        return original && original->Name().find(vehicleTemplateName) != std::string::npos;
    });
    auto index = static_cast<size_t>(found - vehicleTemplates.begin());
    auto hasSpot = index < vehicleTemplates.size() && index < playerTeleportPosition.size() &&
                   playerTeleportPosition[index];
    if (!hasSpot) {
        player->Teleport(Owner().Position());
        return;
    }
    auto& spot = *playerTeleportPosition[index];
    player->Teleport(spot.Position());
    player->Owner().SetRotation(spot.Rotation());
}

void GarageController::HandleOnVehicleBoughtEvent(const std::string& vehicleTemplateName) {
    ReloadGarage();
    MovePlayerToGarage(vehicleTemplateName);
}

void GarageController::OnFrame() {
    interval -= World().Time().Delta();
    if (interval > 0) return;
    interval = 1;
    auto player = Player::Instance->Get();
    if (!player) return;
    constexpr float Near = 100;  // metres
    auto place = player->Owner().Position();
    for (auto& vehicle : vehclesInstance) {
        if (vehicle) vehicle->SetActive((vehicle->Position() - place).Length() < Near);
    }
}

void RegisterGarageController(TypeRegistry& types) {
    AddComponent<GarageController>(types, "Game.GarageController");
}

}  // namespace Game
