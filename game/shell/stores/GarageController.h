#pragma once

#include <string_view>
#include <vector>

#include "game/base/Static.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class VehicleSync;

/// The place where one of each vehicle of the store stands ready, locked until it is the player's.
class GarageController : public Component {
public:
    static void Describe(TypeBuilder<GarageController>& type);

    static inline Static<WeakRef<GarageController>> Instance;

    std::vector<Ref<SceneObject>> vehicleTemplates;
    std::vector<Ref<SceneObject>> playerTeleportPosition;  ///< beside the vehicle at the same place

    std::vector<WeakRef<SceneObject>> vehclesInstance;
    float interval = 1;  ///< seconds until it looks again which ones are near the player

    void ReloadGarage();  ///< those that were driven stay where they are
    void MovePlayerToGarage(std::string_view vehicleTemplateName);
    void HandleOnVehicleBoughtEvent(const std::string& vehicleTemplateName);

    void OnCreate() override { Instance = this; }
    void OnStart() override;
    void OnFrame() override;

private:
    bool IsAt(const SceneObject& vehicle, const SceneObject& original) const;
    bool IsTaken(const SceneObject& vehicle) const;
    SceneObject* MakeVehicle(const SceneObject& original, const std::vector<VehicleSync*>& around);
    void FetchVehicle(size_t index);
};

}  // namespace Game
