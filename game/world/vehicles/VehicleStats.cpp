#include "game/world/vehicles/VehicleStats.h"

#include <algorithm>

#include "game/base/FindWindow.h"
#include "game/base/GameState.h"
#include "game/base/IVehicleStore.h"
#include "game/money/UpgradeController.h"

namespace Game {

namespace {

int LevelWith(int32_t starting, int32_t most, std::string_view upgrade) {
    auto upgrades = UpgradeController::Instance->Get();
    auto level = starting + (upgrades ? upgrades->GetUpgradeLevel(upgrade) : 0);
    return level <= 0 ? 1 : std::min(level, most);
}

}  // namespace

void VehicleStats::Describe(TypeBuilder<VehicleStats>& type) {
    type.Field<&VehicleStats::startingEngineLevel>()
        .Field<&VehicleStats::startingLoadoutLevel>()
        .Field<&VehicleStats::maxEngineLevel>()
        .Field<&VehicleStats::maxLoadoutLevel>()
        .Field<&VehicleStats::vehicleButtons>()
        .Field<&VehicleStats::usageIcons>()
        .Field<&VehicleStats::allowVehicleButtonsUponMission>()
        .Field<&VehicleStats::isTransportVehicle>()
        .Field<&VehicleStats::isDemolitionVehicle>()
        .Field<&VehicleStats::isBulldozerVehicle>()
        .Field<&VehicleStats::getInButton>()
        .Field<&VehicleStats::buyButton>()
        .Method("UpdateButtonsView", &VehicleStats::UpdateButtonsView);
}

void VehicleStats::OnCreate() {
    ShowUsageIcons(true);
    IVehicleStore::OnVehicleBoughtEvent.Add(this, [this](const std::string&) { UpdateButtonsView(); });
}

void VehicleStats::OnStart() { CallLater("UpdateButtonsView", 0.1f); }

Routine VehicleStats::Refresh(VehicleStats& stats) {
    co_yield Seconds(0.3f);
    stats.UpdateButtonsView();
    while (true) {
        co_yield Seconds(1);
        auto isAllowed = GameState::CurrentMission >= stats.allowVehicleButtonsUponMission;
        if (stats.vehicleButtons) stats.vehicleButtons->SetActive(isAllowed && !GameState::IsGamePaused);
        stats.UpdateButtonsView();
    }
}

int VehicleStats::EngineLevel() const { return LevelWith(startingEngineLevel, maxEngineLevel, "engine"); }
int VehicleStats::LoadoutLevel() const { return LevelWith(startingLoadoutLevel, maxLoadoutLevel, "loadout"); }

bool VehicleStats::IsUnlocked() const {
    auto store = FindWindow<IVehicleStore>();
    return store && store->IsBought(Owner().Name());
}

void VehicleStats::UpdateButtonsView() {
    auto isUnlocked = IsUnlocked();
    if (getInButton) getInButton->SetActive(isUnlocked);
    if (buyButton) buyButton->SetActive(!isUnlocked);
}

void VehicleStats::ShowUsageIcons(bool value) {
    if (usageIcons) usageIcons->SetActive(value);
}

void RegisterVehicleStats(TypeRegistry& types) { AddComponent<VehicleStats>(types, "Game.VehicleStats"); }

}  // namespace Game
