#include "game/shell/stores/CarStoreWindow.h"

#include <algorithm>

#include "game/shell/values/Stored.h"

namespace Game {

void CarStoreWindow::VehicleParameter::Describe(TypeBuilder<VehicleParameter>& type) {
    type.Field<&VehicleParameter::name>().Field<&VehicleParameter::templateName>();
}

bool CarStoreWindow::VehicleParameter::IsBought() const {
    return StoredFlag("CarStoreWindow_Is_Bought" + name, FlagForm::Five);
}
void CarStoreWindow::VehicleParameter::SetBought(bool value) const {
    StoredFlag("CarStoreWindow_Is_Bought" + name, FlagForm::Five) = value;
}

void CarStoreWindow::Describe(TypeBuilder<CarStoreWindow>& type) { type.Field<&CarStoreWindow::vehicles>(); }

bool CarStoreWindow::IsBought(std::string_view templateName) const {
    auto found = std::ranges::find_if(vehicles, [&](const VehicleParameter& vehicle) {
        return templateName.find(vehicle.templateName) != std::string_view::npos;
    });
    return found != vehicles.end() && found->IsBought();
}

void RegisterCarStoreWindow(TypeRegistry& types) {
    AddComponent<CarStoreWindow, Veltrane::UI::StandardWindow>(types, "Game.CarStoreWindow");
}

}  // namespace Game
