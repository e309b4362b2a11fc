#pragma once

#include <string>
#include <vector>

#include "game/base/Cargo.h"
#include "game/base/Static.h"
#include "game/money/UpgradeController.h"
#include "platform/physics/Body.h"
#include "platform/scene/Layers.h"

namespace platform {
class BlendShapes;
}

namespace Game {

class DemolitionBuilding;

namespace CargoType {
constexpr std::string_view Rubble = "rubble", BuildingMaterials = "building materials";
}

/// The cargo of a truck, of one type at a time. Shows it on the truck, and a progress bar above while loading
/// and unloading. The cargo isn't stored: trucks are empty when a scene is loaded.
class TransportingVehicleController : public Component, public Cargo {
public:
    /// How a type of cargo looks: a mesh that grows, or pieces that appear one after the other.
    struct MaterialsLayout {
        static void Describe(TypeBuilder<MaterialsLayout>& type);
        std::string materialType;
        Ref<BlendShapes> skinnedMeshRenderer;
        Ref<SceneObject> materialParents;
        std::vector<Ref<SceneObject>> materialParts;  ///< if empty, the children of materialParents are used

        void SetProgress(float progress);
        void SetActive(bool active);
    };
    static void Describe(TypeBuilder<TransportingVehicleController>& type);

    /// The truck that a collider belongs to. Null if it belongs to none or isn't on one of the layers.
    static TransportingVehicleController* Of(const Collider& collider, LayerMask layers);

    std::vector<MaterialsLayout> materialsLayouts;
    float baseCargoSize = 10;
    Ref<SceneObject> loadoutAnimation, loadoutContainer, loadingIcon, unlocadingIcon,
        loadoutProgressBarScaller;

    std::string currentCargoType;  ///< empty without cargo
    float cargoLoadedSize = 0;
    WeakRef<DemolitionBuilding> rubbleSource;  ///< the house whose rubble was loaded last

    float MaxCargoSize() const { return baseCargoSize + UpgradeController::loadoutValue; }
    float CargoLoadingLimitPerSecond() const { return MaxCargoSize() / 5; }
    float Portion() const { return CargoLoadingLimitPerSecond() / 10; }  ///< cargo per 0.1 s
    float CurrentFillNormalized() const override;
    bool hasCargo() const { return cargoLoadedSize > 0; }
    bool IsEmpty() const { return cargoLoadedSize <= 0; }
    bool IsFull() const { return cargoLoadedSize >= MaxCargoSize(); }
    float LeftEmptyCargoSize() const { return MaxCargoSize() - cargoLoadedSize; }
    float VehicleSpeed() const;  ///< km/h
    std::optional<Vector3> NextStop(std::string_view missionType) const override;

    /// Loads all of it or nothing: false if there isn't enough room, or if another type of cargo is on board.
    bool LoadCargo(std::string_view cargoType, float newCargoSize);
    /// Unloads at most `unloadingCargoSize`, whatever the type of the cargo. Returns the unloaded amount.
    float UnloadCargo(float unloadingCargoSize);
    void ClearCargo(std::string_view cargoType);  ///< removes all cargo if it has this type; empty: any type
    bool CargoCompatibility(std::string_view cargoType) const;
    bool IsAnyCargo(std::string_view cargoType) const;
    void ShowLoadoutProgressBar(bool loading);
    void HideLoadoutProgressBar();

    void OnCreate() override { vehicleRigidbody = Find<Body>(); }
    void OnDisable() override { HideLoadoutProgressBar(); }
    void OnFrame() override;

private:
    bool CanTakeNoMoreRubble() const;
    void Scale(float to, bool isHiding);
    void ShowFill(float share);

    WeakRef<Body> vehicleRigidbody;
    bool isLoading = false;  ///< true after loading, false after unloading; a sound plays when it changes
    float weight = 0;        ///< how full the truck looks, 0 to 1; follows the real value smoothly
    Routine scaling;
};

}  // namespace Game
