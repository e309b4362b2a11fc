#include "game/shell/stores/GarageController.h"

#include <algorithm>

#include "game/base/FindWindow.h"
#include "game/base/Remark.h"
#include "game/base/Show.h"
#include "game/missions/MissionStage.h"
#include "game/shell/stores/CarStoreWindow.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/ExplodedVehicle.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/scene/World.h"

namespace Game {

void GarageController::Describe(TypeBuilder<GarageController>& type) {
    type.Field<&GarageController::vehicleTemplates>()
        .Field<&GarageController::playerTeleportPosition>()
        .Method("ReloadGarage", &GarageController::ReloadGarage)
        .Method("MovePlayerToGarage", &GarageController::MovePlayerToGarage);
}

void GarageController::OnStart() {
    CarStoreWindow::OnVehicleBoughtEvent.Add(this, &GarageController::HandleOnVehicleBoughtEvent);
    ReloadGarage();
}

bool GarageController::IsAt(const SceneObject& vehicle, const SceneObject& original) const {
    constexpr float Room = 6;  // metres from the parking place; a vehicle farther away isn't parked there
    return (original.LocalPosition() - Owner().ToWorld().Inverse().Apply(vehicle.Position())).Length() < Room;
}

/// Whether the vehicle was driven away. False if it was brought back to one of the parking places.
bool GarageController::IsTaken(const SceneObject& vehicle) const {
    auto seats = vehicle.Find<VehicleSync>();
    return seats && seats->wasUsed && std::ranges::none_of(vehicleTemplates, [&](auto& original) {
               return original && IsAt(vehicle, *original);
           });
}

/// False for an exploded vehicle, which remains for a while as an inactive object.
static bool IsWhole(const SceneObject& vehicle) {
    auto health = vehicle.Find<VehicleHealth>();
    return !health || !health->isVehicleDestroyed;
}

/// Makes room for `fetched`, a vehicle that was just created on its parking place. If `parked` stands there,
/// it is moved into the gap beside that place, on the side where the player doesn't stand.
static void PutAside(SceneObject& parked, const SceneObject& fetched) {
    // Metres: a parked vehicle that is closer than `Room` is put `Aside` metres beside the fetched one.
    constexpr float Aside = 5, Room = 4.5f;
    if ((parked.Position() - fetched.Position()).Length() > Room) return;
    parked.SetPosition(fetched.ToWorld().Apply({-Aside, 0, 0}));
    parked.SetRotation(fetched.Rotation());
}

/// Copies the original to its parking place. A vehicle that already stands there is destroyed, or moved aside
/// if the running mission needs it.
SceneObject* GarageController::MakeVehicle(const SceneObject& original,
                                           const std::vector<VehicleSync*>& around) {
    auto vehicle = World().Copy(original, &Owner());
    for (auto parked : around) {
        auto& object = parked->Owner();
        if (!IsAt(object, original)) continue;
        MissionStage::Needs(*parked) ? PutAside(object, *vehicle) : object.Destroy();
    }
    vehicle->SetActive(true);
    auto store = FindWindow<CarStoreWindow>();
    if (auto seats = vehicle->Find<VehicleSync>())
        seats->isLockedNoBought = !(store && store->IsBought(vehicle->Name()));
    return vehicle;
}

void GarageController::ReloadGarage() {
    for (auto& vehicle : vehclesInstance) {
        if (vehicle && !IsTaken(*vehicle)) vehicle->Destroy();
    }
    vehclesInstance.clear();
    SetAllActive(vehicleTemplates, false);
    auto around = World().FindAll<VehicleSync>();  // only once: this takes long in a large city
    for (auto& original : vehicleTemplates)
        vehclesInstance.push_back(original ? MakeVehicle(*original, around) : nullptr);
}

/// Brings the vehicle back to its parking place if it was left elsewhere or destroyed.
void GarageController::FetchVehicle(size_t index) {
    if (index >= vehclesInstance.size()) return;
    auto& vehicle = vehclesInstance[index];
    if (vehicle && IsWhole(*vehicle) && IsAt(*vehicle, *vehicleTemplates[index])) return;
    if (vehicle) vehicle->Destroy();
    for (auto wreck : World().FindAll<ExplodedVehicle>()) {
        if (IsAt(wreck->Owner(), *vehicleTemplates[index])) wreck->Owner().Destroy();
    }
    vehicle = MakeVehicle(*vehicleTemplates[index], World().FindAll<VehicleSync>());
}

void GarageController::MovePlayerToGarage(std::string_view vehicleTemplateName) {
    auto player = Player::Instance->Get();
    if (!player) return;
    interval = 0;  // check in the next frame which vehicles are near the player
    auto found = std::ranges::find_if(vehicleTemplates, [&](auto& original) {
        return original && original->Name().find(vehicleTemplateName) != std::string::npos;
    });
    auto index = static_cast<size_t>(found - vehicleTemplates.begin());
    auto hasSpot = index < vehicleTemplates.size() && index < playerTeleportPosition.size() &&
                   playerTeleportPosition[index];
    player->Teleport(hasSpot ? playerTeleportPosition[index]->Position() : Owner().Position());
    if (hasSpot) player->Owner().SetRotation(playerTeleportPosition[index]->Rotation());
    FetchVehicle(index);
    Remark::Make("at_garage");
}

void GarageController::HandleOnVehicleBoughtEvent(const std::string& vehicleTemplateName) {
    // Do this first: the player may sit in a vehicle that ReloadGarage() destroys.
    MovePlayerToGarage(vehicleTemplateName);
    ReloadGarage();
}

void GarageController::OnFrame() {
    interval -= World().Time().Delta();
    if (interval > 0) return;
    interval = 1;
    auto player = Player::Instance->Get();
    if (!player) return;
    constexpr float Near = 100;  // metres; vehicles farther away from the player are hidden
    auto place = player->Owner().Position();
    for (auto& vehicle : vehclesInstance) {
        if (vehicle && IsWhole(*vehicle)) vehicle->SetActive((vehicle->Position() - place).Length() < Near);
    }
}

void RegisterGarageController(TypeRegistry& types) {
    AddComponent<GarageController>(types, "Game.GarageController");
}

}  // namespace Game
