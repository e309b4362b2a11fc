#pragma once

#include <vector>

#include "game/base/Static.h"
#include "game/base/Stored.h"
#include "game/demolition/Pace.h"
#include "game/missions/MissionProgressInterface.h"
#include "platform/core/Routine.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/AuthoredCalls.h"
#include "platform/scene/Layers.h"

namespace platform {
class BlendShapes;
}

namespace Game {

class DemolitionBuilding;
class TransportingVehicleController;

/// A building site with a zone where trucks unload materials. Once the old houses on its plot are gone, the
/// delivered materials let a new house appear, in pieces or as meshes that grow. In the end, the finished
/// building replaces them:
///
///     under way ──all material, or all steps──▶ completed (stored) ──celebration──▶ site inactive
///
/// The amount of delivered material isn't stored: after the scene is reloaded, an unfinished site needs all
/// of it again.
class ConstructionBuildingController : public Component,
                                       public MissionProgressInterface,
                                       public TouchListener {
public:
    static void Describe(TypeBuilder<ConstructionBuildingController>& type);

    static inline Static<double> BuildingTime{0};  ///< real time until which BuildingInProgress() is true
    static bool BuildingInProgress();
    static void SetBuildingInProgress(bool value);  ///< true lasts for one second, unless it is set again

    AuthoredCalls OnBuildingCompletedEvent, OnBuildingAnimationsFinishedEvent;
    float materialNeededSize = 100;
    LayerMask triggerLayerMask = Layers::All;
    /// Old houses on the plot. Construction begins when they are demolished and cleared away.
    std::vector<Ref<DemolitionBuilding>> preDemolitionBuildings;
    std::vector<Ref<SceneObject>> finalBuildings;     ///< shown when the building is completed
    std::vector<Ref<SceneObject>> buildStepsParents;  ///< shown one by one: each parent, then all below it
    /// Meshes that grow one after the other.
    std::vector<Ref<BlendShapes>> skinnedMeshRenderersBuildingSteps;
    Ref<SceneObject> missionCompletedEffectsContainer, constructionHighlights;
    Vector3 cameraOffset;
    bool showAnimationOnCompleted = true;

    bool isCompleted = false;
    float materialDeliveredSize = 0;
    std::vector<Ref<SceneObject>> buildSteps;  ///< all objects from buildStepsParents

    StoredFlag IsBuildingCompleted() const;
    bool IsReadyForConstruction() const;
    void SetFinalStage();
    void CompleteBuilding();
    void Reset();
    float GetMissionProgress(std::string_view missionType) const override;

    void OnEnable() override;
    void OnFrame() override;
    void OnInside(Collider& other) override;

private:
    float Delivered() const;  ///< share of the needed material, 0 to 1
    bool IsSupplied() const { return Delivered() >= 0.995f; }
    bool IsDue(int step, int steps) const;
    bool GoesOn(int step, int steps) const;
    static Routine ShowPieces(ConstructionBuildingController& site);
    static Routine GrowMeshes(ConstructionBuildingController& site);
    static Routine Celebrate(ConstructionBuildingController& site);

    WeakRef<TransportingVehicleController> supplier;  ///< the truck that unloaded last
    Pace unloadingInterval, lastAudioTime, interval;
};

}  // namespace Game
