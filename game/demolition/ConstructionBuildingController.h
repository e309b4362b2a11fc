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

/// A building site with a zone where trucks unload. Once its plot is clear, the house grows with what they
/// have brought, piece by piece or by meshes that swell, until the finished one takes its place:
///
///     under way ──all material, or all steps──▶ completed (stored) ──celebration──▶ gone; the house stays
///
/// What was delivered isn't stored.
class ConstructionBuildingController : public Component,
                                       public MissionProgressInterface,
                                       public TouchListener {
public:
    static void Describe(TypeBuilder<ConstructionBuildingController>& type);

    static inline Static<double> BuildingTime{0};  ///< real time until which something is being built
    static bool BuildingInProgress();
    static void SetBuildingInProgress(bool value);  ///< for a second

    AuthoredCalls OnBuildingCompletedEvent, OnBuildingAnimationsFinishedEvent;
    float materialNeededSize = 100;
    LayerMask triggerLayerMask = Layers::All;
    std::vector<Ref<DemolitionBuilding>> preDemolitionBuildings;  ///< that must be gone first
    std::vector<Ref<SceneObject>> finalBuildings;
    std::vector<Ref<SceneObject>> buildStepsParents;  ///< each is a step itself, then all that is below
    std::vector<Ref<BlendShapes>> skinnedMeshRenderersBuildingSteps;
    Ref<SceneObject> missionCompletedEffectsContainer, constructionHighlights;
    Vector3 cameraOffset;
    bool showAnimationOnCompleted = true;

    bool isCompleted = false;
    float materialDeliveredSize = 0;
    std::vector<Ref<SceneObject>> buildSteps;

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
    float Delivered() const;  ///< 0 to 1
    bool IsSupplied() const { return Delivered() >= 0.995f; }
    bool IsDue(int step, int steps) const;
    bool GoesOn(int step, int steps) const;
    static Routine ShowPieces(ConstructionBuildingController& site);
    static Routine GrowMeshes(ConstructionBuildingController& site);
    static Routine Celebrate(ConstructionBuildingController& site);

    WeakRef<TransportingVehicleController> supplier;  ///< who came last
    Pace unloadingInterval, lastAudioTime, interval;
};

}  // namespace Game
