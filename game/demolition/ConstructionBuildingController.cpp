#include "game/demolition/ConstructionBuildingController.h"

#include <algorithm>
#include <cmath>

#include "game/base/PlaySound.h"
#include "game/base/Show.h"
#include "game/demolition/DemolitionBuilding.h"
#include "game/demolition/TransportingVehicleController.h"
#include "game/world/controls/CameraFollow.h"
#include "game/world/controls/CameraManager.h"
#include "game/world/vehicles/VehiclesController.h"
#include "platform/core/TypeSource.h"
#include "platform/models/BlendShapes.h"
#include "platform/physics/Collider.h"
#include "platform/scene/World.h"

namespace Game {

namespace {

constexpr float AllSteps = 4;  // seconds for all building steps together, without waiting for material

void Collect(SceneObject& object, std::vector<Ref<SceneObject>>& all) {
    all.emplace_back(&object);
    for (auto child : object.Children()) Collect(*child, all);
}

/// Sends machines on the plot back to their starting positions. They would be stuck inside the new building.
void ClearOfMachines(const SceneObject& building) {
    constexpr float HalfMachine = 2;  // metres; half the length of a machine
    auto walls = building.Find<Collider>();
    auto vehicles = VehiclesController::Instance->Get();
    if (!walls || !vehicles) return;
    auto middle = walls->WorldExtent().Center(), half = walls->WorldExtent().Size() * 0.5f;
    for (auto& machine : vehicles->vehiclesDrivers) {
        if (!machine) continue;
        auto away = machine->Owner().Position() - middle;
        if (std::abs(away.x) < half.x + HalfMachine && std::abs(away.z) < half.z + HalfMachine)
            machine->SetStartingPosition();
    }
}

}  // namespace

void ConstructionBuildingController::Describe(TypeBuilder<ConstructionBuildingController>& type) {
    using T = ConstructionBuildingController;
    type.Field<&T::OnBuildingCompletedEvent>()
        .Field<&T::OnBuildingAnimationsFinishedEvent>()
        .Field<&T::materialNeededSize>()
        .Field<&T::triggerLayerMask>()
        .Field<&T::preDemolitionBuildings>()
        .Field<&T::finalBuildings>()
        .Field<&T::buildStepsParents>()
        .Field<&T::skinnedMeshRenderersBuildingSteps>()
        .Field<&T::missionCompletedEffectsContainer>()
        .Field<&T::constructionHighlights>()
        .Field<&T::cameraOffset>()
        .Field<&T::showAnimationOnCompleted>()
        .Method("CompleteBuilding", &T::CompleteBuilding)
        .Method("SetFinalStage", &ConstructionBuildingController::SetFinalStage)
        .Method("Reset", &ConstructionBuildingController::Reset);
}

bool ConstructionBuildingController::BuildingInProgress() {
    return BuildingTime > Clock::Current().RealTime();
}

void ConstructionBuildingController::SetBuildingInProgress(bool value) {
    BuildingTime = value ? Clock::Current().RealTime() + 1 : 0;
}

StoredFlag ConstructionBuildingController::IsBuildingCompleted() const {
    return {"BuildingCompleted " + Owner().Name(), FlagForm::One};
}

bool ConstructionBuildingController::IsReadyForConstruction() const {
    return std::ranges::all_of(preDemolitionBuildings, [](auto& building) {
        return !building || building->IsDemolishedAndRubblesTaken() || !building->Owner().IsActive();
    });
}

/// Returns the delivered share of the needed material, 0 to 1. It is 1 if no material is needed.
float ConstructionBuildingController::Delivered() const {
    return materialNeededSize > 0 ? std::clamp(materialDeliveredSize / materialNeededSize, 0.0f, 1.0f) : 1;
}

float ConstructionBuildingController::GetMissionProgress(std::string_view missionType) const {
    constexpr float Other = 0.333f;
    if (missionType != "transport_construction_materials") return Other;
    return isCompleted || IsBuildingCompleted() ? 1 : Delivered();
}

/// Starts the routines that show the building steps. They stop when the site's object becomes inactive.
void ConstructionBuildingController::OnEnable() {
    buildSteps.clear();
    for (auto& parent : buildStepsParents) {
        if (parent) Collect(*parent, buildSteps);
    }
    if (IsBuildingCompleted()) return SetFinalStage();
    StartRoutine(ShowPieces(*this));
    StartRoutine(GrowMeshes(*this));
}

void ConstructionBuildingController::Reset() {
    IsBuildingCompleted() = false;
    isCompleted = false;
    materialDeliveredSize = 0;
    StopAllRoutines();
    OnEnable();
}

/// Shows the finished building, and removes the old houses, whose rubble may still lie on the plot.
void ConstructionBuildingController::SetFinalStage() {
    IsBuildingCompleted() = true;
    for (auto& building : preDemolitionBuildings) {
        if (building) building->GiveWay();
    }
    SetAllActive(buildSteps, false);
    SetAllActive(finalBuildings, true);
    SetActive(constructionHighlights, false);
    isCompleted = true;
}

void ConstructionBuildingController::OnFrame() {
    constexpr double Pause = 0.5;
    if (isCompleted || !interval.IsDue(World().Time().RealTime(), Pause)) return;
    SetActive(constructionHighlights, Delivered() < 1 && IsReadyForConstruction());
}

void ConstructionBuildingController::OnInside(Collider& other) {
    constexpr double Pause = 0.1, SoundLength = 4;
    // `Standing` is the speed in km/h below which a truck counts as standing. `CameraHeight` is in metres.
    constexpr float Standing = 5, CameraHeight = 18;
    if (isCompleted || Delivered() >= 1) return;
    auto truck = TransportingVehicleController::Of(other, triggerLayerMask);
    auto now = World().Time().RealTime();
    if (!truck || !truck->IsAnyCargo(CargoType::BuildingMaterials) || !unloadingInterval.IsDue(now, Pause))
        return;
    if (lastAudioTime.IsDue(now, SoundLength)) {
        PlaySound("building", &Owner());
        PlaySound("building_loop", &Owner());
    }
    auto got = truck->UnloadCargo(truck->CargoLoadingLimitPerSecond() / 15);
    if (got <= 0) return;
    SetBuildingInProgress(true);
    supplier = truck;
    materialDeliveredSize = std::min(materialDeliveredSize + got, materialNeededSize);
    if (Delivered() >= 1) truck->ClearCargo("");
    if (truck->VehicleSpeed() >= Standing) return;
    CameraFollow::ForceMinHeight(1, CameraHeight);
    if (auto camera = CameraFollow::Ins->Get()) camera->SetTemporaryLookAt(&Owner(), 2);
}

// Building steps

bool ConstructionBuildingController::IsDue(int step, int steps) const {
    return IsReadyForConstruction() && static_cast<float>(step) / static_cast<float>(steps) < Delivered();
}

/// Whether to go on with the building steps. Once all material is delivered, a single step is enough.
/// Building never ends before the old houses are cleared away.
bool ConstructionBuildingController::GoesOn(int step, int steps) const {
    auto isEnough = step >= steps || (step > 0 && IsSupplied());
    return !isCompleted && !(isEnough && IsReadyForConstruction());
}

Routine ConstructionBuildingController::ShowPieces(ConstructionBuildingController& site) {
    SetAllActive(site.finalBuildings, false);
    if (site.buildSteps.empty() && !site.skinnedMeshRenderersBuildingSteps.empty()) co_return;
    auto steps = std::max(static_cast<int>(site.buildSteps.size()), 1);
    for (int step = 0; site.GoesOn(step, steps);) {
        if (site.IsDue(step, steps)) {
            if (static_cast<size_t>(step) < site.buildSteps.size()) SetActive(site.buildSteps[step], true);
            ++step;
            co_yield Seconds(AllSteps / static_cast<float>(steps));
        } else {
            co_yield Seconds(1);
        }
    }
    site.CompleteBuilding();
}

Routine ConstructionBuildingController::GrowMeshes(ConstructionBuildingController& site) {
    constexpr int LeastSteps = 10;
    constexpr float Speed = 0.5f;  // share of a mesh that grows per second
    auto& all = site.skinnedMeshRenderersBuildingSteps;
    if (all.empty()) co_return;
    SetAllActive(site.finalBuildings, false);
    auto steps = std::max(static_cast<int>(all.size()), LeastSteps);
    for (int step = 0; site.GoesOn(step, steps);) {
        if (!site.IsDue(step, steps)) {
            co_yield Seconds(1);
            continue;
        }
        if (static_cast<size_t>(step) < all.size() && all[step]) {
            SetActive(all[step], true);
            for (float grown = 0; grown < 1 && all[step];) {
                grown = std::min(grown + site.World().Time().Delta() * Speed, 1.0f);
                all[step]->SetWeight(0, grown * 100);
                co_yield NextFrame();
                if (site.isCompleted) co_return;
            }
        }
        ++step;
        co_yield Seconds(AllSteps / static_cast<float>(steps));
    }
    site.CompleteBuilding();
}

/// Shows the finished building. ShowPieces() and GrowMeshes() both call this at their end, and only the first
/// call has an effect.
void ConstructionBuildingController::CompleteBuilding() {
    if (isCompleted) return;
    SetFinalStage();
    for (auto& grown : skinnedMeshRenderersBuildingSteps) {
        auto isFinal = grown && std::ranges::count(finalBuildings, &grown->Owner(), &Ref<SceneObject>::Get);
        if (!isFinal) SetActive(grown, false);
    }
    // The last step may end while a truck is still unloading. Empty it: with a load that nobody needs any
    // more, the driver couldn't change to another machine.
    if (supplier && BuildingInProgress()) supplier->ClearCargo(CargoType::BuildingMaterials);
    for (auto& building : finalBuildings) {
        if (building) ClearOfMachines(*building);
    }
    OnBuildingCompletedEvent.Run();
    if (showAnimationOnCompleted && IsActive()) StartRoutine(Celebrate(*this));
}

Routine ConstructionBuildingController::Celebrate(ConstructionBuildingController& site) {
    constexpr float Lasts = 10;
    PlaySound("fanfare");
    if (auto cameras = CameraManager::Ins->Get())
        cameras->EnableMissionCompletedAnimatedCamera(&site.Owner(), Lasts, site.cameraOffset);
    SetActive(site.missionCompletedEffectsContainer, true);
    co_yield Seconds(Lasts);
    SetActive(site.missionCompletedEffectsContainer, false);
    site.Owner().SetActive(false);
    site.OnBuildingAnimationsFinishedEvent.Run();
}

void RegisterConstructionBuildingController(TypeRegistry& types) {
    AddComponent<ConstructionBuildingController>(types, "Game.ConstructionBuildingController");
}

}  // namespace Game
