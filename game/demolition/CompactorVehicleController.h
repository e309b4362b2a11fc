#pragma once

#include <vector>

#include "game/base/Stored.h"
#include "game/missions/MissionProgressInterface.h"
#include "platform/core/Routine.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/AuthoredCalls.h"
#include "platform/scene/Layers.h"

namespace Game {

/// Marks road rollers.
class VehicleCompactor : public Component {
public:
    static void Describe(TypeBuilder<VehicleCompactor>&) {}
    static constexpr float CompactorEffectiveness = 1;
};

/// A stretch of road with a zone that measures how far a road roller drives on it. After the distance
/// `distanceCompactorTarget`, the road is flat, and stays so. The distance itself isn't stored: it starts
/// again at 0 when the scene is loaded.
class CompactorVehicleController : public Component, public MissionProgressInterface, public TouchListener {
public:
    static void Describe(TypeBuilder<CompactorVehicleController>& type);

    AuthoredCalls OnCompactedCompletedEvent, OnCompactedCompletedAnimationEndEvent;
    LayerMask triggerLayerMask = Layers::All;
    float distanceCompactorTarget = 100;  ///< metres to drive over the ground until it is compacted
    std::vector<Ref<SceneObject>> disableWhenCompleted, enableWhenCompleted;
    Vector3 cameraOffset;
    Ref<SceneObject> missionCompletedEffectsContainer;

    /// Metres that rollers have driven on this road, multiplied by their CompactorEffectiveness.
    float distanceCompactor = 0;

    /// Stored. If this is false when the scene is loaded, the road's object is deactivated.
    StoredFlag IsActivated() const;
    StoredFlag IsCompleted() const;
    void ActivateCompactor() { IsActivated() = true; }
    void UpdateState();
    float GetMissionProgress(std::string_view missionType) const override;

    void OnCreate() override;
    void OnInside(Collider& other) override;

private:
    void Finish();
    static Routine Celebrate(CompactorVehicleController& road);

    Vector3 lastPosition;  ///< where a roller was last seen on this road; zero if none has been here yet
};

}  // namespace Game
