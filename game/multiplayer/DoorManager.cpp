#include "game/multiplayer/DoorManager.h"

#include "platform/animation/Animator.h"
#include "platform/core/TypeSource.h"
#include "platform/physics/Collider.h"

namespace Game {

void DoorManager::Describe(TypeBuilder<DoorManager>& type) {
    type.Field<&DoorManager::isDoorOpen>(Synchronised())
        .Field<&DoorManager::door>()
        .Field<&DoorManager::animator>()
        .Field<&DoorManager::doorOpenTriggerName>()
        .Field<&DoorManager::doorCloseTriggerName>();
}

void DoorManager::OnEnable() {
    if (!animator) animator = Find<Animator>();
    Show();
    if (isDoorOpen && IsHosted()) StartRoutine(CloseOnceEmpty());
}

void DoorManager::OnInside(Collider& visitor) {
    if (!IsHosted() || visitor.Owner().Tag() != "Player") return;
    isVisited = true;
    if (isDoorOpen) return;
    isDoorOpen = true;
    Show();
    StartRoutine(CloseOnceEmpty());
}

/// Closes the door when nobody is inside any more. OnLeave wouldn't do: it isn't called for a player who
/// is destroyed inside.
Routine DoorManager::CloseOnceEmpty() {
    constexpr float Interval = 0.1f;  // seconds; OnInside() is called more often than this
    do {
        isVisited = false;
        co_yield Seconds(Interval);
    } while (isVisited);
    isDoorOpen = false;
    Show();
}

void DoorManager::Show() {
    if (isShownOpen == isDoorOpen || !animator) return;
    isShownOpen = isDoorOpen;
    // An open leaf isn't solid: it would push people aside as it swings, and could shut them in.
    if (auto leaf = door ? door->Find<Collider>() : nullptr) leaf->SetEnabled(!isDoorOpen);
    animator->ResetTrigger(isDoorOpen ? doorCloseTriggerName : doorOpenTriggerName);
    animator->Trigger(isDoorOpen ? doorOpenTriggerName : doorCloseTriggerName);
}

void RegisterDoorManager(TypeRegistry& types) {
    AddComponent<DoorManager, Networked>(types, "Game.DoorManager");
}

}  // namespace Game
