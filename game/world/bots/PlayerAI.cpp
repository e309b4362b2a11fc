#include "game/world/bots/PlayerAI.h"

#include <algorithm>
#include <limits>

#include "game/base/GameState.h"
#include "game/base/LayerMasks.h"
#include "game/base/Listed.h"
#include "game/base/Smoothing.h"
#include "game/world/bots/AIWaypointSystem.h"
#include "game/world/bots/kinds/BotKind.h"
#include "game/world/people/AimRig.h"
#include "game/world/people/Health.h"
#include "game/world/people/MMAModule.h"
#include "game/world/people/ManageTPController.h"
#include "game/world/people/Player.h"
#include "game/world/people/ThirdPersonController.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleSync.h"
#include "game/world/weapons/Weapon.h"
#include "game/world/weapons/WeaponsController.h"
#include "platform/animation/Animator.h"
#include "platform/core/Random.h"
#include "platform/core/TypeSource.h"
#include "platform/navigation/Navigator.h"
#include "platform/physics/Physics.h"
#include "platform/scene/World.h"

// Every few seconds, a bot decides what to do. In each frame, it does it. Its BotKind defines the behaviour.
// OnFrame() calls:
//
//     CheckActionState()    every few seconds: BotKind::Decide(), which usually calls ChangeAction()
//     BotKind::Act()        for example turns to the enemy and shoots
//     TravelingToTarget()   walks or runs to the goal, and then chooses the next waypoint
//
// PlayerAIVehicleUse.cpp contains the use of vehicles, and PlayerAIFear.cpp the behaviour of frightened bots.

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
        .Field<&PlayerAI::_targetedVehicle>()
        .Field<&PlayerAI::takeFreeSeat>()
        .Field<&PlayerAI::allowAIWaypoint>()
        .Field<&PlayerAI::_targetedWaypoint>()
        .Field<&PlayerAI::HasHandsUp>()
        .Field<&PlayerAI::isfearful>()
        .Field<&PlayerAI::isfearfulWalking>()
        .Field<&PlayerAI::maxMoveSpeed>()
        .Field<&PlayerAI::distanceToTarget>()
        .Field<&PlayerAI::keepShooting>()
        .Field<&PlayerAI::findClosestEnemy>()
        .Field<&PlayerAI::protectedObject>()
        .Field<&PlayerAI::protectedObjectOffset>()
        .Field<&PlayerAI::allyGroupID>()
        .Field<&PlayerAI::stopAfterOutOfVehicle>()
        .Field<&PlayerAI::runToWaypointAfterOutOfVehicle>()
        .Method("ForceIdle", &PlayerAI::ForceIdle)
        .Method("ForceIdleState", &PlayerAI::ForceIdleState)
        .Method("ForceFearfulRunning", &PlayerAI::ForceFearfulRunning)
        .Method("FearfulWalk", &PlayerAI::FearfulWalk)
        .Method("StartKeepShooting", &PlayerAI::StartKeepShooting)
        .Method("SetProtectedObject", &PlayerAI::SetProtectedObject)
        .Method("SetCurretWaypoint", &PlayerAI::SetCurretWaypoint)
        .Method("CheckBullets", &PlayerAI::CheckBullets)
        .Method("CheckFearfulWalking", &PlayerAI::CheckFearfulWalking)
        .Method("RunOutOfVehicle", &PlayerAI::RunOutOfVehicle)
        .Method("ForceExitVehicle", &PlayerAI::ForceExitVehicle)
        .Method("HandsUp", &PlayerAI::HandsUp)
        .Method("EndHandsUp", &PlayerAI::EndHandsUp)
        .Method("EndHandsUpRoutine", &PlayerAI::EndHandsUpRoutine)
        .Method("EndFearfulness", &PlayerAI::EndFearfulness)
        .Method("EndFearfulWalking", &PlayerAI::EndFearfulWalking)
        .Method("EndFastDriving", &PlayerAI::EndFastDriving)
        .Method("ChangeBotType", &PlayerAI::ChangeBotType)
        .Method("ChangeAction", &PlayerAI::ChangeAction)
        .Method("SetMovePosition", &PlayerAI::SetMovePosition)
        .Method("Stop", &PlayerAI::Stop)
        .Method("Idle", &PlayerAI::Idle)
        .Method("Moving", &PlayerAI::Moving)
        .Method("RunToCar", &PlayerAI::RunToCar)
        .Method("SetEnemyTarget",
                [](PlayerAI& bot, const Ref<SceneObject>& enemy) { bot.SetEnemyTarget(enemy); })
        .Method("SetNavmeshTarget", [](PlayerAI& bot, const Ref<SceneObject>& place) {
            if (place) bot.SetNavmeshTarget(place);
        });
}

// Initialization

void PlayerAI::OnCreate() {
    Listed<PlayerAI>::Add(*this);
    agent = Owner().FindBelow<Navigator>();
    TPController = Find<ManageTPController>();
    weaponsController = Find<WeaponsController>();
    mmaModule = Find<MMAModule>();
    health = Find<Health>();
    _playerInteraction = Find<PlayerInteraction>();
}

void PlayerAI::OnStart() {
    Initializing();
    if (agent) agent->moves = agent->turns = true;
}

Animator* PlayerAI::animator() {
    if (!_animator) _animator = Find<Animator>();
    return _animator;
}

PlayerInteraction* PlayerAI::playerInteraction() {
    if (!_playerInteraction) _playerInteraction = Find<PlayerInteraction>();
    return _playerInteraction;
}

void PlayerAI::Initializing() {
    if (isInitialized) return;
    if (auto controller = Find<ThirdPersonController>()) controller->SetEnabled(false);
    if (auto manager = Find<ManageTPController>()) manager->SetEnabled(false);
    if (animator()) animator()->Set("MotionSpeed", 1);
    Stop();
    isSetAsAi = true;
    if (_targetedVehicle) {
        GetInTheVehicle(_targetedVehicle, takeFreeSeat);
    } else if (_targetedWaypoint) {
        SetNextWaypoint(_targetedWaypoint, "Walking");
    } else {
        Idle();
    }
    isInitialized = true;
    BotKind::Of(botType).Equip(*this);
}

void PlayerAI::ChangeBotType(BotTypeEnum newType) {
    BotKind::Of(newType).Become(*this);
    botType = newType;
}

// The bot's state, and the search for enemies

LayerMask PlayerAI::People() { return MaskOf("Player") | MaskOf("Bot"); }

/// Despite its name, also true while the bot is conscious but lies on the ground.
bool PlayerAI::IsUnconscious() const { return health && !health->IsStanding(); }
bool PlayerAI::IsHandcuffed() { return playerInteraction() && playerInteraction()->isHandcuffed; }
bool PlayerAI::CanWalk() const { return agent && agent->IsActive(); }
Vector3 PlayerAI::Forward() const { return Owner().Rotation() * Vector3{0, 0, 1}; }
float PlayerAI::DistanceTo(const Vector3& place) const { return (place - Owner().Position()).Length(); }

bool PlayerAI::IsAfterPlayer() const { return enemyTarget && Player::IsPlayer(*enemyTarget); }

Health* PlayerAI::FindClosestEnemy(LayerMask layerMask, float distance) {
    return FindEnemy(layerMask, distance,
                     [this](const Health& who) { return DistanceTo(who.Owner().Position()); });
}

Health* PlayerAI::FindEnemy(LayerMask layerMask, float distance,
                            const std::function<float(const Health&)>& cost) {
    hitColliders = Physics::Current().Within(Owner().Position(), distance, layerMask);
    Health* best = nullptr;
    auto least = std::numeric_limits<float>::infinity();
    for (auto collider : hitColliders) {
        auto& object = collider->Owner();
        auto found = object.Find<Health>();
        auto mind = found && !found->IsUnconscious() ? object.Find<PlayerAI>() : nullptr;
        if (!mind || mind->allyGroupID == allyGroupID || mind->IsHandcuffed()) continue;
        auto own = cost(*found);
        if (own >= least) continue;
        least = own;
        best = found;
    }
    return best;
}

// Updates in each frame

void PlayerAI::OnFrame() {
    if (IsUnconscious()) return;
    if (IsHandcuffed()) {
        SettleSpeed();
        return;
    }
    if (GameState::IsPlayerAway && IsAfterPlayer()) return Wait();
    CheckActionState();
    if (_targetedVehicle && !std::exchange(take, true)) GetInTheVehicle(_targetedVehicle, false);
    BotKind::Of(botType).Act(*this);
    TravelingToTarget();
    if (HasHandsUp && animator() && animator()->State(2) == "FearfulRunning") {
        animator()->SetLayerWeight(2, 1);
        animator()->Play("HandsUp");
    }
    SettleSpeed();
}

/// Lets the bot stand still while its enemy, the player, is in a menu. As soon as the menu closes, the bot
/// decides again what to do.
void PlayerAI::Wait() {
    currentActionTime = 0;
    Idle();
    SettleSpeed();
}

/// Changes the agent's speed gradually to moveSpeedTarget, and passes the actual speed to the animator.
void PlayerAI::SettleSpeed() {
    constexpr float Acceleration = 12;
    if (!agent) return;
    agent->speed = MoveTowards(agent->speed, std::min(moveSpeedTarget, maxMoveSpeed),
                               Acceleration * World().Time().Delta());
    if (animator()) animator()->Set("Speed", agent->IsActive() ? agent->Velocity().Length() : 0);
}

// Decisions

void PlayerAI::CheckActionState() {
    currentActionTime -= World().Time().Delta();
    if (currentActionTime <= 0) BotKind::Of(botType).Decide(*this);
}

void PlayerAI::ChangeAction(ActionsEnum newAction) {
    auto& kind = BotKind::Of(botType);
    kind.Begin(*this, newAction);
    CurrentAction = newAction;
    currentActionTime = kind.Persistence(*this);
}

void PlayerAI::SetEnemyTarget(SceneObject* enemyTransform) {
    enemyTarget = enemyTransform;
    BotKind::Of(botType).MeetEnemy(*this);
}

void PlayerAI::MakePeace() {
    SetEnemyTarget(nullptr);
    ChangeBotType(BotTypeEnum::Pedestrian);
    Stop();
}

void PlayerAI::TakedDamage(float) { BotKind::Of(botType).Suffer(*this); }

bool PlayerAI::FollowForcedOrder() {
    if (forceIdle) {
        ChangeAction(ActionsEnum::Idle);
    } else if (forceRunning) {
        ChangeAction(ActionsEnum::Running);
    }
    return forceIdle || forceRunning;
}

// Waypoints and goals

void PlayerAI::TravelingToTarget() {
    if (CurrentAction != ActionsEnum::Walking && CurrentAction != ActionsEnum::Running) return;
    if (!_travellingToTarget || HasHandsUp) return;
    if (!isStopped && CanWalk()) agent->GoTo(targetPosition);
    if (DistanceTo(targetPosition) < distanceToTarget) DestinationTargetReached();
}

void PlayerAI::DestinationTargetReached() {
    if (enemyTarget) return BotKind::Of(botType).ReachEnemy(*this);
    OnDestinationTargetReachedEvent.Raise();
    GoToNextWaypoint(forceRunning ? "Running" : "Walking");
}

void PlayerAI::GoToNextWaypoint(const char* movement) {
    if (!currentWaypoint) return;
    auto isAvoiding = World().Time().Time() < avoidsUntil;
    auto next = isAvoiding ? currentWaypoint->GetNextAwayFrom(avoided)
                           : currentWaypoint->GetNextAIWaypoint(Forward());
    if (isAvoiding && next == currentWaypoint) return Idle();  // all next waypoints lead to the danger
    SetNextWaypoint(next, movement);
}

void PlayerAI::SetNextWaypoint(AIWaypointSystem* waypoint, const std::string& movement) {
    currentWaypoint = waypoint;
    if (!waypoint) return;
    targetPosition = waypoint->GetRandomPosition();
    if (CanWalk()) agent->GoTo(targetPosition);
    _travellingToTarget = true;
    if (movement == "Running") {
        Moving(maxMoveSpeed);
    } else if (movement == "Walking" && !isfearful && !isfearfulWalking) {
        Moving(WalkingSpeed);
    }
}

void PlayerAI::SetNavmeshTarget(SceneObject* destination) {
    if (!destination) return;
    targetPosition = destination->Position();
    if (agent) agent->GoTo(targetPosition);
    _travellingToTarget = true;
}

void PlayerAI::SetMovePosition(const Vector3& position, float moveSpeed) {
    ChangeAction(ActionsEnum::Running);
    if (CanWalk() && agent->IsHalted()) agent->GoTo(position);
    targetPosition = position;
    _travellingToTarget = true;
    Moving(moveSpeed);
}

void PlayerAI::SetCurretWaypoint(const Ref<AIWaypointSystem>& waypoint) {
    if (allowAIWaypoint) currentWaypoint = waypoint;
}

// Standing, walking and running

void PlayerAI::SetRigWeight(float weight) {
    if (TPController && TPController->PlayerRig) TPController->PlayerRig->weight = weight;
}

void PlayerAI::SetLayers(float arms, float fear) {
    if (!animator()) return;
    animator()->SetLayerWeight(0, 1);
    animator()->SetLayerWeight(1, arms);
    animator()->SetLayerWeight(2, fear);
}

void PlayerAI::Stop() {
    SetLayers(0, 0);
    SetRigWeight(0);
    if (animator()) animator()->ResetTrigger("FearfulRunning");
    Idle();
}

void PlayerAI::Idle() {
    isStopped = true;
    moveSpeedTarget = 0;
    if (!animator()) return;
    animator()->ResetTrigger("FearfulWalk");
    animator()->Set("MotionSpeed", 0);
    animator()->Set("Grounded", 1);
}

void PlayerAI::Resume(float speed) {
    isStopped = false;
    moveSpeedTarget = speed;
    if (CanWalk() && agent->IsHalted()) agent->Halt(false);
    if (animator()) animator()->Set("Grounded", 1);
}

void PlayerAI::Moving(float moveSpeed) {
    Resume(moveSpeed);
    SetRigWeight(0);
    SetLayers(0, 0);
    if (!animator()) return;
    animator()->ResetTrigger("FearfulWalk");
    animator()->Play("FearfulRunning");
}

void PlayerAI::RunToCar() {
    Resume(RunningSpeed);
    if (!animator()) return;
    animator()->ResetTrigger("FearfulWalk");
    animator()->ResetTrigger("FearfulRunning");
    animator()->SetLayerWeight(2, 0);
}

// Shooting

void PlayerAI::TurnToEnemy(SceneObject& who) {
    constexpr float Quickness = 20;
    auto way = Normalized(enemyTarget->Position() - Owner().Position());
    TurnTowards(who, way, Quickness * World().Time().Delta());
}

void PlayerAI::Shooting() {
    if (!enemyTarget || IsUnconscious() || IsHandcuffed()) return;
    Idle();
    if (animator()) animator()->SetLayerWeight(1, 1);
    auto weapon = weaponsController ? weaponsController->currentWeapon.Get() : nullptr;
    if (!weapon) return;
    if (auto who = weapon->playerTransform()) TurnToEnemy(*who);
    SetRigWeight(1);
    auto hand = TPController ? TPController->SecondHandRig_target.Get() : nullptr;
    if (hand && weapon->LeftHandPosition) {
        hand->SetPosition(weapon->LeftHandPosition->Position());
        hand->SetLocalRotation(weapon->LeftHandRotation);
    }
    weapon->isAiming = true;
    if (!weaponsController->CanShoot()) return;

    constexpr float Spread = 0.5f;  // degrees; largest random deviation of a shot about each axis
    auto& chance = Random::Current();
    if (animator()) animator()->Play(weapon->WeaponAimTriggerName);
    auto x = chance.Range(-Spread, Spread), y = chance.Range(-Spread, Spread);
    randomRotation = Quaternion::FromEuler({x, y, chance.Range(-Spread, Spread)});
    auto muzzle = weapon->CurrentWeaponBulletSpawnPoint.Get();
    shootDirection = enemyTarget->Position() - (muzzle ? *muzzle : weapon->Owner()).Position();
    if (enemyTarget->Layer() == Layers::ByName("Player")) shootDirection.y += 1;
    weaponsController->ShootBullet(randomRotation * Normalized(shootDirection));
    if (animator()) animator()->Play(weapon->WeaponShootAnimationName);
}

// Orders from events in scene files

void PlayerAI::ForceIdle() {
    forceIdle = true;
    forceRunning = false;
    maxMoveSpeed = 0;
    Idle();
    if (animator()) animator()->SetLayerWeight(2, 0);
}

void PlayerAI::ForceIdleState(bool state) {
    forceIdle = state;
    if (state) ChangeAction(ActionsEnum::Idle);
}

void PlayerAI::StartKeepShooting() {
    if (botType != BotTypeEnum::PatrolShooter) return;
    ChangeAction(ActionsEnum::Shooting);
    keepShooting = true;
    forceIdle = forceRunning = false;
}

void RegisterPlayerAI(TypeRegistry& types) {
    types.Add<PlayerAI::BotTypeEnum>("Game.PlayerAI.BotTypeEnum");
    types.Add<PlayerAI::ActionsEnum>("Game.PlayerAI.ActionsEnum");
    AddComponent<PlayerAI>(types, "Game.PlayerAI");
}

}  // namespace Game
