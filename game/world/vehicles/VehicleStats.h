#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Signal.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// The upgrade levels of a machine, for example an excavator, and its buttons: "get in" if the player owns
/// the machine, else "buy".
class VehicleStats : public Component {
public:
    static void Describe(TypeBuilder<VehicleStats>& type);

    int32_t startingEngineLevel = 1, startingLoadoutLevel = 1;
    int32_t maxEngineLevel = 50, maxLoadoutLevel = 50;
    Ref<SceneObject> vehicleButtons;
    Ref<SceneObject> usageIcons;  ///< shown while nobody drives the machine
    int32_t allowVehicleButtonsUponMission = 0;
    bool isTransportVehicle = false, isDemolitionVehicle = false, isBulldozerVehicle = false;
    Ref<SceneObject> getInButton, buyButton;

    int EngineLevel() const;
    int LoadoutLevel() const;
    bool IsUnlocked() const;
    void UpdateButtonsView();
    void ShowUsageIcons(bool value);

    void OnCreate() override;
    void OnEnable() override { StartRoutine(Refresh(*this)); }
    void OnStart() override;

private:
    static Routine Refresh(VehicleStats& stats);
};

}  // namespace Game
