#pragma once

#include <string_view>
#include <vector>

#include "game/base/Static.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class VehicleSync;

/// The garage, where one of each vehicle in the store is parked. The vehicles that the player hasn't bought
/// are locked.
class GarageController : public Component {
public:
    static void Describe(TypeBuilder<GarageController>& type);

    static inline Static<WeakRef<GarageController>> Instance;

    std::vector<Ref<SceneObject>> vehicleTemplates;
    std::vector<Ref<SceneObject>> playerTeleportPosition;  ///< beside the vehicle of the same index

    std::vector<WeakRef<SceneObject>> vehclesInstance;
    float interval = 1;  ///< seconds until the next check which vehicles are near the player

    void ReloadGarage();  ///< replaces all vehicles except those that were driven away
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
