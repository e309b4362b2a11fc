#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Signal.h"
#include "sdk/localization/TextMesh.h"

namespace Game {

class VehicleStats;

/// Shows the upgrade levels of a machine as texts on the machine.
class UIVehicleStats : public Component {
public:
    static void Describe(TypeBuilder<UIVehicleStats>& type);

    Ref<Veltrane::Localization::TextMesh> engineLevelTxt, loadoutLevelTxt;
    WeakRef<VehicleStats> vehicleStats;  ///< of the machine that this object is part of

    void OnCreate() override;
    void OnStart() override { ShowLevels(); }

private:
    void ShowLevels();
};

}  // namespace Game
