#include "game/world/bots/AnimalController.h"

#include "game/base/LayerMasks.h"
#include "game/base/Pick.h"
#include "game/world/bots/AIWaypointSystem.h"
#include "game/world/people/Extensions.h"
#include "game/world/sounds/AudioPlayer.h"
#include "platform/animation/Animator.h"
#include "platform/core/Random.h"
#include "platform/navigation/Navigator.h"
#include "platform/scene/World.h"

namespace Game {

void AnimalController::Describe(TypeBuilder<AnimalController>& type) {
    type.Field<&AnimalController::OnCollideAction>()
        .Field<&AnimalController::targetedWaypoint>()
        .Field<&AnimalController::roadSideWaypoint>()
        .Field<&AnimalController::distanceToTarget>()
        .Field<&AnimalController::collisionLayers>()
        .Field<&AnimalController::audioPlayer>()
        .Method("RunAway", &AnimalController::RunAway);
}

void AnimalController::OnStart() {
    agent = Find<Navigator>();
    animator = Find<Animator>();
    if (!targetedWaypoint) targetedWaypoint = AIWaypointSystem::NearestForWalkers(Owner().Position());
    if (!roadSideWaypoint) roadSideWaypoint = targetedWaypoint;
    if (!targetedWaypoint) return;
    for (int i = 0; i < 2; ++i)
        targetedWaypoint = targetedWaypoint->GetNextAIWaypoint(AIWaypointSystem::InsideBall());
    targetPosition = targetedWaypoint->GetRandomPosition();
}

void AnimalController::OnFrame() {
    changeAnimStateTime -= World().Time().Delta();
    if (changeAnimStateTime < 0) Decide();
    if (isIdle || (targetPosition - Owner().Position()).Length() >= distanceToTarget) return;
    DestinationTargetReached();
    if (agent) agent->GoTo(targetPosition);
}

void AnimalController::Decide() {
    // Probabilities that the animal now stands still, and that it makes a sound.
    constexpr float Stands = 0.5f, Calls = 0.3f;
    auto& chance = Random::Current();
    if (chance.Unit() < Stands) {
        Stand();
    } else {
        Stroll();
    }
    changeAnimStateTime = chance.Range(3.0f, 5.0f);
    if (!audioPlayer.empty() && chance.Unit() < Calls) Call();
}

void AnimalController::Move(float speed, float pace) {
    if (agent) agent->speed = speed;
    if (!animator) return;
    animator->speed = pace;
    animator->Set("Speed", speed);
}

void AnimalController::Stand() {
    isIdle = true;
    Move(0, 1);
    if (!animator) return;
    animator->ResetTrigger("Walk");
    animator->Set("Idle", static_cast<float>(Random::Current().Range(0, 5)));
}

void AnimalController::Stroll() {
    isIdle = false;
    Move(1, 2);
    if (agent) agent->GoTo(targetPosition);
    if (!animator) return;
    animator->Set("Idle", -1);
    animator->Trigger("Walk");
}

void AnimalController::Call() {
    if (auto& voice = Pick(audioPlayer)) voice->PlayAudio();
}

void AnimalController::DestinationTargetReached() {
    if (!targetedWaypoint) return;
    targetedWaypoint = targetedWaypoint->GetNextAIWaypoint(Owner().Rotation() * Vector3{0, 0, 1});
    targetPosition = targetedWaypoint->GetRandomPosition();
}

// Running away

bool AnimalController::Fears(const Collider& other) const {
    return !other.isZone && IsOn(collisionLayers, other.Owner());
}

void AnimalController::TakeFright(Collider& other) {
    if (!Fears(other)) return;
    targetedWaypoint = roadSideWaypoint;
    if (animator) animator->Trigger("Walk");
    Flee(other);
    if (std::exchange(scared, true)) return;
    if (!audioPlayer.empty()) Call();
    OnCollideAction.Run();
}

void AnimalController::Flee(const Collider& other) {
    // `Fright`: seconds for which the animal runs. `Distance`: metres from `other` to the place it runs to.
    constexpr float Fright = 6, Distance = 6;
    if (!Fears(other)) return;
    changeAnimStateTime = Fright;
    isIdle = false;
    if (animator) animator->Set("Idle", -1);
    RunAway();
    auto from = other.Owner().Position();
    targetPosition = from + Normalized(Owner().Position() - from) * Distance;
    if (agent) agent->GoTo(targetPosition);
}

void AnimalController::RunAway() {
    Move(6, 6);
    if (!agent) return;
    agent->turnSpeed = 360;
    agent->acceleration = 8;
}

void RegisterAnimalController(TypeRegistry& types) {
    AddComponent<AnimalController>(types, "Game.AnimalController");
}

}  // namespace Game
