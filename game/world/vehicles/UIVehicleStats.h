#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Signal.h"
#include "sdk/localization/TextMesh.h"

namespace Game {

class VehicleStats;

/// The levels of a vehicle, written on it.
class UIVehicleStats : public Component {
public:
    static void Describe(TypeBuilder<UIVehicleStats>& type);

    Ref<Veltrane::Localization::TextMesh> engineLevelTxt, loadoutLevelTxt;
    WeakRef<VehicleStats> vehicleStats;  ///< of the vehicle around it

    void OnCreate() override;
    void OnStart() override { ShowLevels(); }

private:
    void ShowLevels();
};

}  // namespace Game
