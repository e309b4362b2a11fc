#include "game/demolition/TransportingVehicleController.h"

#include <algorithm>
#include <cmath>

#include "game/base/LayerMasks.h"
#include "game/base/PlaySound.h"
#include "game/base/Show.h"
#include "game/demolition/ConstructionBuildingController.h"
#include "game/demolition/DemolitionBuilding.h"
#include "game/demolition/DestroyingMachineController.h"
#include "game/demolition/WarehouseController.h"
#include "game/world/controls/CameraFollow.h"
#include "platform/animation/Tween.h"
#include "platform/core/TypeSource.h"
#include "platform/models/BlendShapes.h"
#include "platform/scene/World.h"

namespace Game {

using MaterialsLayout = TransportingVehicleController::MaterialsLayout;

// How the cargo looks

void MaterialsLayout::Describe(TypeBuilder<MaterialsLayout>& type) {
    type.Field<&MaterialsLayout::materialType>()
        .Field<&MaterialsLayout::skinnedMeshRenderer>()
        .Field<&MaterialsLayout::materialParents>()
        .Field<&MaterialsLayout::materialParts>();
}

void MaterialsLayout::SetProgress(float progress) {
    if (skinnedMeshRenderer) {
        skinnedMeshRenderer->SetWeight(0, progress * 100);
        Game::SetActive(skinnedMeshRenderer, progress > 0);
        return;
    }
    if (!materialParents) return;
    if (materialParts.empty()) {
        auto children = materialParents->Children();
        materialParts.assign(children.begin(), children.end());
    }
    auto shown = std::nearbyint(static_cast<float>(materialParts.size()) * progress);
    for (size_t i = 0; i < materialParts.size(); ++i)
        Game::SetActive(materialParts[i], static_cast<float>(i) < shown);
}

void MaterialsLayout::SetActive(bool active) {
    if (skinnedMeshRenderer) {
        Game::SetActive(skinnedMeshRenderer, active);
    } else {
        Game::SetActive(materialParents, active);
    }
}

void TransportingVehicleController::OnFrame() {
    auto fill = CurrentFillNormalized();
    for (auto& layout : materialsLayouts) {
        auto isOnBoard = layout.materialType == currentCargoType;
        weight += (fill - weight) * std::min(World().Time().Delta() * 5, 1.0f);
        layout.SetProgress(isOnBoard ? weight : 0);
        layout.SetActive(isOnBoard && hasCargo());
    }
    if (loadoutContainer && loadoutContainer->IsActive()) ShowFill(fill);
}

void TransportingVehicleController::ShowFill(float share) {
    if (loadoutProgressBarScaller) loadoutProgressBarScaller->SetLocalScale({share, 1, 1});
}

void TransportingVehicleController::ShowLoadoutProgressBar(bool loading) {
    constexpr float Lasts = 2;  // seconds for which the bar stays after the last portion
    auto isShown = HasPendingCall("HideLoadoutProgressBar");
    SetActive(loadoutContainer, true);
    SetActive(loadingIcon, loading);
    SetActive(unlocadingIcon, !loading);
    if (!isShown) Scale(1, false);
    CancelCalls("HideLoadoutProgressBar");
    CallLater("HideLoadoutProgressBar", Lasts);
}

void TransportingVehicleController::HideLoadoutProgressBar() {
    CancelCalls("HideLoadoutProgressBar");
    if (loadoutAnimation) Scale(0, true);
}

void TransportingVehicleController::Scale(float to, bool isHiding) {
    constexpr float Duration = 0.4f;
    StopRoutine(scaling);
    if (!loadoutAnimation) return;
    Tween tween{.from = loadoutAnimation->LocalScale().x, .to = to, .seconds = Duration};
    tween.ease = isHiding ? Ease::BackIn : Ease::BackOut;
    auto show = [this](float scale) {
        if (loadoutAnimation) loadoutAnimation->SetLocalScale(Vector3{1, 1, 1} * scale);
    };
    auto ended = [this, isHiding] {
        if (!isHiding) return;
        for (auto& part : {loadoutContainer, loadingIcon, unlocadingIcon}) SetActive(part, false);
        ShowFill(0);
    };
    if (Owner().IsActive()) {
        scaling = StartRoutine(RunTween(tween, show, ended));
    } else {
        show(to);
        ended();
    }
}

// The cargo

void TransportingVehicleController::Describe(TypeBuilder<TransportingVehicleController>& type) {
    using T = TransportingVehicleController;
    type.Field<&T::materialsLayouts>()
        .Field<&T::baseCargoSize>()
        .Field<&T::loadoutAnimation>()
        .Field<&T::loadoutContainer>()
        .Field<&T::loadingIcon>()
        .Field<&T::unlocadingIcon>()
        .Field<&T::loadoutProgressBarScaller>()
        .Method("ShowLoadoutProgressBar", &T::ShowLoadoutProgressBar)
        .Method("HideLoadoutProgressBar", &T::HideLoadoutProgressBar)
        .Method("LoadCargo", &TransportingVehicleController::LoadCargo)
        .Method("UnloadCargo", &TransportingVehicleController::UnloadCargo)
        .Method("ClearCargo", &TransportingVehicleController::ClearCargo);
}

TransportingVehicleController* TransportingVehicleController::Of(const Collider& collider, LayerMask layers) {
    return IsOn(layers, collider.Owner()) ? collider.Owner().FindUpward<TransportingVehicleController>()
                                          : nullptr;
}

float TransportingVehicleController::CurrentFillNormalized() const {
    return MaxCargoSize() > 0 ? cargoLoadedSize / MaxCargoSize() : 0;
}

float TransportingVehicleController::VehicleSpeed() const {
    return vehicleRigidbody ? vehicleRigidbody->Velocity().Length() * 3.6f : 0;
}

bool TransportingVehicleController::LoadCargo(std::string_view cargoType, float newCargoSize) {
    constexpr float CameraHeight = 18;
    if (newCargoSize <= 0 || IsFull()) return false;
    if (LeftEmptyCargoSize() < newCargoSize || !CargoCompatibility(cargoType)) return false;
    if (!std::exchange(isLoading, true)) PlaySound("loading", &Owner());
    currentCargoType = cargoType;
    cargoLoadedSize = std::min(cargoLoadedSize + newCargoSize, MaxCargoSize());
    CameraFollow::ForceMinHeight(1, CameraHeight);
    ShowLoadoutProgressBar(true);
    return true;
}

float TransportingVehicleController::UnloadCargo(float unloadingCargoSize) {
    if (hasCargo()) ShowLoadoutProgressBar(false);
    auto removed = std::min(cargoLoadedSize, unloadingCargoSize);
    cargoLoadedSize -= removed;
    if (std::exchange(isLoading, false)) PlaySound("loading", &Owner());
    if (cargoLoadedSize == 0) currentCargoType.clear();
    return removed;
}

void TransportingVehicleController::ClearCargo(std::string_view cargoType) {
    if (!cargoType.empty() && cargoType != currentCargoType) return;
    cargoLoadedSize = 0;
    currentCargoType.clear();
    HideLoadoutProgressBar();
}

bool TransportingVehicleController::CargoCompatibility(std::string_view cargoType) const {
    return currentCargoType.empty() || currentCargoType == cargoType;
}

bool TransportingVehicleController::IsAnyCargo(std::string_view cargoType) const {
    return currentCargoType == cargoType && hasCargo();
}

// Where to drive next

bool TransportingVehicleController::CanTakeNoMoreRubble() const {
    return IsFull() || (IsAnyCargo(CargoType::Rubble) && rubbleSource && rubbleSource->AllRubbleTaken());
}

std::optional<Vector3> TransportingVehicleController::NextStop(std::string_view missionType) const {
    auto forRubble = missionType == "transport_rubble";
    auto forMaterials = missionType == "transport_construction_materials";
    // A truck that has begun to unload should go on until it is empty, even if it has left the zone.
    auto isUnloading = hasCargo() && !isLoading;
    auto hasToUnload =
        forRubble ? isUnloading || CanTakeNoMoreRubble() : forMaterials && IsAnyCargo(CargoType::Rubble);
    auto shredder = DestroyingMachineController::Ins->Get();
    if (hasToUnload && shredder) return shredder->TargetPosition();
    auto warehouse = WarehouseController::Ins->Get();
    auto mayLoad = !IsFull() && !isUnloading && !ConstructionBuildingController::BuildingInProgress();
    if (forMaterials && warehouse && mayLoad) return warehouse->TargetPosition();
    return {};
}

void RegisterTransportingVehicleController(TypeRegistry& types) {
    types.Add<MaterialsLayout>("Game.TransportingVehicleController+MaterialsLayout");
    AddComponent<TransportingVehicleController>(types, "Game.TransportingVehicleController");
}

}  // namespace Game
