#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Signal.h"
#include "platform/physics/Collider.h"
#include "platform/scene/Layers.h"

namespace platform {
class Animator;
class Navigator;
}  // namespace platform

namespace Game {

class AIWaypointSystem;
class Health;
class MMAModule;
class ManageTPController;
class PlayerInteraction;
class VehicleSync;
class WeaponsController;

/// The mind of everybody whom nobody plays: pedestrians, shooters, boxers and guards. The player carries one
/// as well, switched off, for its ally group and its eye for enemies.
class PlayerAI : public Component {
public:
    enum class BotTypeEnum { Pedestrian, PatrolShooter, Boxer, GuardShooter };
    enum class ActionsEnum { None, Walking, Shooting, Idle, Running, FearfulRunning, Boxing };
    static void Describe(TypeBuilder<PlayerAI>& type);

    bool forceIdle = false, forceRunning = false;
    BotTypeEnum botType = BotTypeEnum::Pedestrian;
    ActionsEnum CurrentAction = ActionsEnum::None;
    float currentActionTime = 0;  ///< seconds until it thinks again
    WeakRef<Navigator> agent;
    Ref<VehicleSync> _targetedVehicle;
    bool takeFreeSeat = false;
    bool allowAIWaypoint = true;
    Ref<AIWaypointSystem> _targetedWaypoint;
    WeakRef<AIWaypointSystem> currentWaypoint;
    Vector3 targetPosition;
    WeakRef<Animator> _animator;
    bool isStopped = true;
    bool isSetAsAi = false;
    bool HasHandsUp = false;
    bool isfearful = false, isfearfulWalking = false;
    bool _travellingToTarget = false;
    WeakRef<PlayerInteraction> _playerInteraction;
    Signal<> OnDestinationTargetReachedEvent;
    bool isInitialized = false;
    WeakRef<ManageTPController> TPController;
    WeakRef<WeaponsController> weaponsController;
    WeakRef<SceneObject> enemyTarget;
    WeakRef<MMAModule> mmaModule;
    WeakRef<Health> health;
    float maxMoveSpeed = 6, moveSpeedTarget = 0;  ///< m/s
    float distanceToTarget = 1.5f;                ///< metres that count as there
    bool keepShooting = false;
    bool findClosestEnemy = false;  ///< scenes may set it; it changes nothing
    Ref<SceneObject> protectedObject;
    Vector3 protectedObjectOffset;  ///< in its space
    int32_t allyGroupID = 1;        ///< nobody fights its own group
    bool stopAfterOutOfVehicle = false, runToWaypointAfterOutOfVehicle = false;
    Quaternion randomRotation;
    Vector3 shootDirection;
    int32_t seatID = 0;
    Vector3 tmpPos;
    float enemyTargetCheckInterval = 0;
    bool take = false;
    std::vector<Collider*> hitColliders;  ///< valid within the call that looked

    static LayerMask People();  ///< the layers of the player and of bots
    Animator* animator();
    PlayerInteraction* playerInteraction();

    void Initializing();
    void ChangeBotType(BotTypeEnum newType);
    void ChangeAction(ActionsEnum newAction);
    void SetEnemyTarget(SceneObject* enemyTransform);
    Health* FindClosestEnemy(LayerMask layerMask, float distance);
    /// Of the enemies that are awake within so many metres, the one with the least cost; none at infinity.
    Health* FindEnemy(LayerMask layerMask, float distance, const std::function<float(const Health&)>& cost);
    bool IsAfterPlayer() const;
    void MakePeace();  ///< fights nobody any more, unless it is hit
    void TakedDamage(float damage);
    void SetNextWaypoint(AIWaypointSystem* waypoint, const std::string& movement);
    void SetNavmeshTarget(SceneObject* destination);
    void SetMovePosition(const Vector3& position, float moveSpeed);

    void Stop();
    void Idle();
    void Moving(float moveSpeed);
    void RunToCar();
    void FearfulWalk();
    void Shooting();

    // For scenes
    void ForceIdle();
    void ForceIdleState(bool state);
    void ForceFearfulRunning();
    void StartKeepShooting();
    void SetProtectedObject(const Ref<SceneObject>& obj) { protectedObject = obj; }
    void SetCurretWaypoint(const Ref<AIWaypointSystem>& waypoint);
    void CheckBullets() {}
    void CheckFearfulWalking() {}

    // Vehicles
    void GetInTheVehicle(VehicleSync* vehicle, bool freeSeat);  ///< runs to a seat's door and asks to get in
    void ServerEvent_GotKickedOutOfCar();                       ///< leaves its seat, dragged or not
    void ForceExitVehicle();
    void RunOutOfVehicle();

    // Fear
    void HandsUp();
    void EndHandsUp();
    void FleeFrom(const Vector3& danger);  ///< for a while
    /// For somebody who runs already: for 20 seconds, no further stretch of his way leads to the danger.
    void KeepAwayFrom(const Vector3& danger);
    // Each waits first: 3.14 s, 30 s, 5 s, 20 s
    void EndHandsUpRoutine();
    void EndFearfulness();
    void EndFearfulWalking();
    void EndFastDriving();

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

    // For its BotKind
    static constexpr float WalkingSpeed = 2, RunningSpeed = 6;  ///< m/s
    Vector3 decidedAt;                                          ///< where it last thought
    bool IsUnconscious() const;
    float DistanceTo(const Vector3& place) const;
    Vector3 Forward() const;
    bool FollowForcedOrder();  ///< false when there is none
    void GoToNextWaypoint(const char* movement);

private:
    bool IsHandcuffed();
    bool CanWalk() const;  ///< its agent would take a goal

    void Wait();
    void CheckActionState();
    void TravelingToTarget();
    void DestinationTargetReached();
    void SettleSpeed();

    void OnReachedDesiredVehicle();
    void OnReachedDefaultTarget();
    void OnArrival(void (PlayerAI::*then)());  ///< once
    void After(float seconds, void (PlayerAI::*then)());
    void RaiseArmsInFlight();
    void CalmDown() { isfearful = false; }
    void CalmSteps() { isfearfulWalking = false; }
    void CalmDriving();
    void EndFlight();
    SceneObject* FallbackPoint() const;  ///< where those who leave vehicles run to

    void SetRigWeight(float weight);
    void SetLayers(float arms, float fear);  ///< weights of the animator's upper layers
    void Resume(float speed);
    void TurnToEnemy(SceneObject& who);

    Vector3 avoided;         ///< the danger that he runs from
    double avoidsUntil = 0;  ///< game time at which that danger is forgotten
};
void DescribeType(TypeBuilder<PlayerAI::BotTypeEnum>& type);
void DescribeType(TypeBuilder<PlayerAI::ActionsEnum>& type);

}  // namespace Game
