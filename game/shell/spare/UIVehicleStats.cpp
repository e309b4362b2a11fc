#include "game/shell/spare/UIVehicleStats.h"

#include "game/world/vehicles/VehicleStats.h"
#include "platform/core/Text.h"

namespace Game {
namespace {

void ShowLevel(Veltrane::Localization::TextMesh* mesh, int32_t& shown, int32_t level) {
    if (!mesh || std::exchange(shown, level) == level) return;
    mesh->text = NumberText(level);
    mesh->Update();
}

}  // namespace

void UIVehicleStats::Describe(TypeBuilder<UIVehicleStats>& type) {
    type.Field<&UIVehicleStats::engineLevelTxt>().Field<&UIVehicleStats::loadoutLevelTxt>();
}

void UIVehicleStats::OnCreate() { vehicleStats = Owner().FindUpward<VehicleStats>(); }

void UIVehicleStats::OnFrame() {
    if (!vehicleStats) return;
    ShowLevel(engineLevelTxt, engineLevel, vehicleStats->EngineLevel());
    ShowLevel(loadoutLevelTxt, loadoutLevel, vehicleStats->LoadoutLevel());
}

void RegisterUIVehicleStats(TypeRegistry& types) {
    AddComponent<UIVehicleStats>(types, "Game.UIVehicleStats");
}

}  // namespace Game
