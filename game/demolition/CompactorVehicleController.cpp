/*
 * Measures how far a roller drives inside a road's zone and completes the road at the target
 * distance. OnInside() adds up the way between calls and then calls Finish(), which stores the
 * result, switches the objects and starts Celebrate(). Two stored flags decide at the next load
 * whether the road is active and which objects it shows.
 */
#include "game/demolition/CompactorVehicleController.h"

#include <algorithm>

#include "game/base/LayerMasks.h"
#include "game/base/PlaySound.h"
#include "game/base/Show.h"
#include "game/world/controls/CameraManager.h"
#include "platform/core/TypeSource.h"
#include "platform/physics/Body.h"

namespace Game {

void CompactorVehicleController::Describe(TypeBuilder<CompactorVehicleController>& type) {
    using T = CompactorVehicleController;
    type.Field<&T::OnCompactedCompletedEvent>()
        .Field<&T::OnCompactedCompletedAnimationEndEvent>()
        .Field<&T::triggerLayerMask>()
        .Field<&T::distanceCompactorTarget>()
        .Field<&T::disableWhenCompleted>()
        .Field<&T::enableWhenCompleted>()
        .Field<&T::cameraOffset>()
        .Field<&T::missionCompletedEffectsContainer>()
        .Method("ActivateCompactor", &T::ActivateCompactor)
        .Method("UpdateState", &T::UpdateState);
}

// The key contains the object's name: roads with equal names in a scene share their flags, and
// renaming an object loses them.
StoredFlag CompactorVehicleController::IsActivated() const {
    return {"BuildingActivated " + Owner().Name(), FlagForm::One};
}
StoredFlag CompactorVehicleController::IsCompleted() const {
    return {"CompactorCompleted " + Owner().Name(), FlagForm::One};
}

void CompactorVehicleController::OnCreate() {
    UpdateState();
    // Finish() clears this flag, so a completed road is inactive after the next load.
    // ActivateCompactor() only stores the flag and doesn't activate the object itself.
    Owner().SetActive(IsActivated());
}

void CompactorVehicleController::UpdateState() {
    bool isCompleted = IsCompleted();
    SetAllActive(disableWhenCompleted, !isCompleted);
    SetAllActive(enableWhenCompleted, isCompleted);
}

float CompactorVehicleController::GetMissionProgress(std::string_view missionType) const {
    constexpr float Other = 0.333f;
    if (missionType != "roadroller") return Other;
    // A target of 0 would divide by zero below, so it counts as done. Otherwise 25 of 100 metres
    // give 0.25.
    if (IsCompleted() || distanceCompactorTarget <= 0) return 1;
    return std::clamp(distanceCompactor / distanceCompactorTarget, 0.0f, 1.0f);
}

void CompactorVehicleController::OnInside(Collider& other) {
    // Metres. If the roller has moved farther since the last call, it was outside the zone in between. Then
    // the distance doesn't count.
    constexpr float Jump = 3;
    auto body = IsOn(triggerLayerMask, other.Owner()) ? other.AttachedTo() : nullptr;
    if (!body || !body->Find<VehicleCompactor>() || IsCompleted()) return;
    auto place = body->Owner().Position();
    // The first contact only sets the starting point and adds no distance.
    if (lastPosition.Length() < 1e-5f) lastPosition = place;
    // The position is replaced even if the way is too long to count. After a jump of 40 metres,
    // the next step is measured from the new place.
    auto way = (place - std::exchange(lastPosition, place)).Length();
    if (way < Jump) distanceCompactor += way * VehicleCompactor::CompactorEffectiveness;
    if (distanceCompactor >= distanceCompactorTarget) Finish();
}

void CompactorVehicleController::Finish() {
    // Stored before the events run, so that OnInside() can't finish the road twice and handlers
    // already see it as completed.
    IsCompleted() = true;
    IsActivated() = false;
    UpdateState();
    OnCompactedCompletedEvent.Run();
    // If a handler has deactivated the road, there is no celebration, and
    // OnCompactedCompletedAnimationEndEvent doesn't run either.
    if (IsActive()) StartRoutine(Celebrate(*this));
}

Routine CompactorVehicleController::Celebrate(CompactorVehicleController& road) {
    constexpr float Lasts = 10;
    PlaySound("fanfare");
    if (auto cameras = CameraManager::Ins->Get())
        cameras->EnableMissionCompletedAnimatedCamera(&road.Owner(), Lasts, road.cameraOffset);
    SetActive(road.missionCompletedEffectsContainer, true);
    co_yield Seconds(Lasts);
    SetActive(road.missionCompletedEffectsContainer, false);
    // Nothing after this may yield, because routines stop when their object becomes inactive.
    road.Owner().SetActive(false);
    road.OnCompactedCompletedAnimationEndEvent.Run();
    road.UpdateState();
}

void RegisterCompactorVehicleController(TypeRegistry& types) {
    AddComponent<VehicleCompactor>(types, "Game.VehicleCompactor");
    AddComponent<CompactorVehicleController>(types, "Game.CompactorVehicleController");
}

}  // namespace Game
