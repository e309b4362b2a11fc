#include "game/world/bots/PlayerAI.h"

#include "game/world/bots/AIWaypointSystem.h"
#include "game/world/people/Health.h"
#include "game/world/people/MMAModule.h"
#include "game/world/people/ManageTPController.h"
#include "game/world/people/WeaponsController.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/animation/Animator.h"
#include "platform/core/TypeSource.h"
#include "platform/navigation/Navigator.h"
#include "platform/physics/Physics.h"

// Only what the people's own classes need stands here: the rest of the mind is still to come.

namespace Game {

void DescribeType(TypeBuilder<PlayerAI::BotTypeEnum>& type) {
    type.Row("Pedestrian", PlayerAI::BotTypeEnum::Pedestrian)
        .Row("PatrolShooter", PlayerAI::BotTypeEnum::PatrolShooter)
        .Row("Boxer", PlayerAI::BotTypeEnum::Boxer)
        .Row("GuardShooter", PlayerAI::BotTypeEnum::GuardShooter);
}

void DescribeType(TypeBuilder<PlayerAI::ActionsEnum>& type) {
    type.Row("None", PlayerAI::ActionsEnum::None)
        .Row("Walking", PlayerAI::ActionsEnum::Walking)
        .Row("Shooting", PlayerAI::ActionsEnum::Shooting)
        .Row("Idle", PlayerAI::ActionsEnum::Idle)
        .Row("Running", PlayerAI::ActionsEnum::Running)
        .Row("FearfulRunning", PlayerAI::ActionsEnum::FearfulRunning)
        .Row("Boxing", PlayerAI::ActionsEnum::Boxing);
}

void PlayerAI::Describe(TypeBuilder<PlayerAI>& type) {
    type.Field<&PlayerAI::forceIdle>()
        .Field<&PlayerAI::forceRunning>()
        .Field<&PlayerAI::botType>()
        .Field<&PlayerAI::maxMoveSpeed>()
        .Field<&PlayerAI::allyGroupID>();
}

void PlayerAI::OnCreate() {
    agent = Owner().FindBelow<Navigator>();
    TPController = Find<ManageTPController>();
    weaponsController = Find<WeaponsController>();
    mmaModule = Find<MMAModule>();
    health = Find<Health>();
    _playerInteraction = Find<PlayerInteraction>();
}

void PlayerAI::OnStart() { Initializing(); }

Animator* PlayerAI::animator() {
    if (!_animator) _animator = Find<Animator>();
    return _animator;
}

PlayerInteraction* PlayerAI::playerInteraction() {
    if (!_playerInteraction) _playerInteraction = Find<PlayerInteraction>();
    return _playerInteraction;
}

void PlayerAI::Initializing() { isInitialized = isSetAsAi = true; }

Health* PlayerAI::FindClosestEnemy(LayerMask layerMask, float distance) {
    hitColliders = Physics::Current().Within(Owner().Position(), distance, layerMask);
    Health* closest = nullptr;
    auto nearest = std::numeric_limits<float>::infinity();
    for (auto collider : hitColliders) {
        auto& object = collider->Owner();
        auto found = object.Find<Health>();
        auto mind = found && !found->IsUnconscious() ? object.Find<PlayerAI>() : nullptr;
        if (!mind || mind->allyGroupID == allyGroupID) continue;
        auto away = (object.Position() - Owner().Position()).Length();
        if (away >= nearest) continue;
        nearest = away;
        closest = found;
    }
    return closest;
}

void PlayerAI::SetEnemyTarget(SceneObject* enemyTransform) {
    enemyTarget = enemyTransform;
    if (botType != BotTypeEnum::Boxer || !mmaModule) return;
    mmaModule->ChangeModuleState(enemyTransform != nullptr);
    mmaModule->SetEnemy(enemyTransform);
}

void PlayerAI::ChangeBotType(BotTypeEnum newType) { botType = newType; }
void PlayerAI::ChangeAction(ActionsEnum newAction) { CurrentAction = newAction; }
void PlayerAI::TakedDamage(float) {}
void PlayerAI::SetNextWaypoint(AIWaypointSystem* waypoint, const std::string&) { currentWaypoint = waypoint; }
void PlayerAI::SetNavmeshTarget(SceneObject* destination) {
    if (destination) targetPosition = destination->Position();
}
void PlayerAI::SetMovePosition(const Vector3& position, float) { targetPosition = position; }
void PlayerAI::Stop() { isStopped = true; }
void PlayerAI::Idle() { isStopped = true; }
void PlayerAI::Moving(float moveSpeed) { moveSpeedTarget = moveSpeed; }
void PlayerAI::RunToCar() {}
void PlayerAI::FearfulWalk() {}
void PlayerAI::Shooting() {}
void PlayerAI::ForceIdle() { forceIdle = true; }
void PlayerAI::ForceIdleState(bool state) { forceIdle = state; }
void PlayerAI::ForceFearfulRunning() { forceRunning = true; }
void PlayerAI::StartKeepShooting() { keepShooting = true; }
void PlayerAI::SetCurretWaypoint(AIWaypointSystem* waypoint) {
    if (allowAIWaypoint) currentWaypoint = waypoint;
}
void PlayerAI::GetInTheVehicle(VehicleSync* vehicle, bool) { _targetedVehicle = vehicle; }
void PlayerAI::ServerEvent_GotKickedOutOfCar() {}
void PlayerAI::HandsUp() {}
void PlayerAI::ForceExitVehicle() {}

void RegisterPlayerAI(TypeRegistry& types) {
    types.Add<PlayerAI::BotTypeEnum>("Game.PlayerAI.BotTypeEnum");
    types.Add<PlayerAI::ActionsEnum>("Game.PlayerAI.ActionsEnum");
    AddComponent<PlayerAI>(types, "Game.PlayerAI");
}

}  // namespace Game
