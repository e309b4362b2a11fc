#include "game/world/vehicles/UIVehicleStats.h"

#include "game/money/UpgradeController.h"
#include "game/world/vehicles/VehicleStats.h"
#include "platform/core/Text.h"

namespace Game {

void UIVehicleStats::Describe(TypeBuilder<UIVehicleStats>& type) {
    type.Field<&UIVehicleStats::engineLevelTxt>().Field<&UIVehicleStats::loadoutLevelTxt>();
}

void UIVehicleStats::OnCreate() {
    vehicleStats = Owner().FindUpward<VehicleStats>();
    UpgradeController::OnUpgradeIncreased.Add(this, [this](const std::string&) { ShowLevels(); });
}

void UIVehicleStats::ShowLevels() {
    if (!vehicleStats) return;
    auto show = [](auto& mesh, int32_t level) {
        auto text = NumberText(level);
        if (!mesh || mesh->text == text) return;
        mesh->text = text;
        mesh->Update();
    };
    show(engineLevelTxt, vehicleStats->EngineLevel());
    show(loadoutLevelTxt, vehicleStats->LoadoutLevel());
}

void RegisterUIVehicleStats(TypeRegistry& types) {
    AddComponent<UIVehicleStats>(types, "Game.UIVehicleStats");
}

}  // namespace Game
