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

/// What trucks carry.
namespace CargoType {
constexpr std::string_view Rubble = "rubble", BuildingMaterials = "building materials";
}

/// A truck's load, of one kind at a time, and how it looks: pieces on its bed, and a bar above while it grows
/// or shrinks. It isn't stored: after a load of the scene all trucks are empty.
class TransportingVehicleController : public Component, public Cargo {
public:
    /// How a kind of cargo looks: a mesh that swells, or pieces that appear one after the other.
    struct MaterialsLayout {
        static void Describe(TypeBuilder<MaterialsLayout>& type);
        std::string materialType;
        Ref<BlendShapes> skinnedMeshRenderer;
        Ref<SceneObject> materialParents;
        std::vector<Ref<SceneObject>> materialParts;  ///< the parent's children, when there are none

        void SetProgress(float progress);
        void SetActive(bool active);
    };
    static void Describe(TypeBuilder<TransportingVehicleController>& type);

    /// The truck that a collider belongs to, when that is on one of the layers.
    static TransportingVehicleController* Of(const Collider& collider, LayerMask layers);

    std::vector<MaterialsLayout> materialsLayouts;
    float baseCargoSize = 10;
    Ref<SceneObject> loadoutAnimation, loadoutContainer, loadingIcon, unlocadingIcon,
        loadoutProgressBarScaller;

    std::string currentCargoType;  ///< empty without cargo
    float cargoLoadedSize = 0;
    WeakRef<DemolitionBuilding> rubbleSource;  ///< whose rubble came last

    float MaxCargoSize() const { return baseCargoSize + UpgradeController::loadoutValue; }
    float CargoLoadingLimitPerSecond() const { return MaxCargoSize() / 5; }
    float Portion() const { return CargoLoadingLimitPerSecond() / 10; }  ///< that most places move at once
    float CurrentFillNormalized() const override;
    bool hasCargo() const { return cargoLoadedSize > 0; }
    bool IsEmpty() const { return cargoLoadedSize <= 0; }
    bool IsFull() const { return cargoLoadedSize >= MaxCargoSize(); }
    float LeftEmptyCargoSize() const { return MaxCargoSize() - cargoLoadedSize; }
    float VehicleSpeed() const;  ///< km/h
    std::optional<Vector3> NextStop(std::string_view missionType) const override;

    bool LoadCargo(std::string_view cargoType, float newCargoSize);  ///< all of it or nothing
    float UnloadCargo(float unloadingCargoSize);  ///< whatever is on board; gives how much that was
    void ClearCargo(std::string_view cargoType);  ///< of that kind; of any when it is empty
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
    bool isLoading = false;  ///< was heard loading, and not yet unloading
    float weight = 0;        ///< the fill, smoothed
    Routine scaling;
};

}  // namespace Game
