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

/// Controls a bot: a pedestrian, shooter, boxer or guard. The BotKind of its `botType` decides what it does.
/// The player's object has a disabled PlayerAI, too, because FindEnemy() finds only objects with a PlayerAI.
class PlayerAI : public Component {
public:
    enum class BotTypeEnum { Pedestrian, PatrolShooter, Boxer, GuardShooter };
    enum class ActionsEnum { None, Walking, Shooting, Idle, Running, FearfulRunning, Boxing };
    static void Describe(TypeBuilder<PlayerAI>& type);

    /// If set, the bot stands still or runs, instead of deciding by itself what to do.
    bool forceIdle = false, forceRunning = false;
    BotTypeEnum botType = BotTypeEnum::Pedestrian;
    ActionsEnum CurrentAction = ActionsEnum::None;
    float currentActionTime = 0;  ///< seconds until the bot decides again what to do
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
    float distanceToTarget = 1.5f;  ///< metres; the bot has arrived when it is this close to its goal
    bool keepShooting = false;
    bool findClosestEnemy = false;  ///< not used; scene files may contain it
    Ref<SceneObject> protectedObject;
    Vector3 protectedObjectOffset;  ///< place where a guard stands, relative to protectedObject
    int32_t allyGroupID = 1;        ///< bots don't fight members of their own group
    bool stopAfterOutOfVehicle = false, runToWaypointAfterOutOfVehicle = false;
    Quaternion randomRotation;
    Vector3 shootDirection;
    int32_t seatID = 0;
    Vector3 tmpPos;
    float enemyTargetCheckInterval = 0;   ///< seconds until a guard looks for enemies again
    bool take = false;                    ///< whether the bot was already sent to _targetedVehicle
    std::vector<Collider*> hitColliders;  ///< used only by FindEnemy(); may dangle afterwards

    static LayerMask People();  ///< the layers of the player and of bots
    Animator* animator();
    PlayerInteraction* playerInteraction();

    void Initializing();
    void ChangeBotType(BotTypeEnum newType);
    void ChangeAction(ActionsEnum newAction);
    void SetEnemyTarget(SceneObject* enemyTransform);
    Health* FindClosestEnemy(LayerMask layerMask, float distance);
    /// The conscious enemy within `distance` metres for whom `cost` returns the lowest value. Null if there
    /// is none, or if all values are infinite.
    Health* FindEnemy(LayerMask layerMask, float distance, const std::function<float(const Health&)>& cost);
    bool IsAfterPlayer() const;  ///< whether the bot's enemy is the player or his vehicle
    void MakePeace();            ///< turns the bot into a pedestrian without an enemy
    void TakedDamage(float damage);
    /// Goes to a waypoint. `movement` is "Walking" or "Running".
    void SetNextWaypoint(AIWaypointSystem* waypoint, const std::string& movement);
    void SetNavmeshTarget(SceneObject* destination);
    void SetMovePosition(const Vector3& position, float moveSpeed);

    void Stop();
    void Idle();
    void Moving(float moveSpeed);
    void RunToCar();
    void FearfulWalk();
    void Shooting();

    // Called by events in scene files
    void ForceIdle();
    void ForceIdleState(bool state);
    void ForceFearfulRunning();
    void StartKeepShooting();
    void SetProtectedObject(const Ref<SceneObject>& obj) { protectedObject = obj; }
    void SetCurretWaypoint(const Ref<AIWaypointSystem>& waypoint);
    void CheckBullets() {}         ///< does nothing; scene files may call it
    void CheckFearfulWalking() {}  ///< does nothing; scene files may call it

    // Vehicles
    /// Runs to a free seat if `freeSeat` is true, else to the driver's seat.
    void GetInTheVehicle(VehicleSync* vehicle, bool freeSeat);
    void ServerEvent_GotKickedOutOfCar();  ///< called whenever the bot leaves a seat, for any reason
    void ForceExitVehicle();
    void RunOutOfVehicle();

    // Fear
    void HandsUp();
    void EndHandsUp();
    void FleeFrom(const Vector3& danger);  ///< runs away from `danger` for 20 seconds
    /// For 20 seconds, the bot chooses only waypoints that lead away from `danger`. Doesn't make it run.
    void KeepAwayFrom(const Vector3& danger);
    void EndHandsUpRoutine();  ///< calls EndHandsUp() after 3.14 seconds
    void EndFearfulness();     ///< clears isfearful after 30 seconds
    void EndFearfulWalking();  ///< clears isfearfulWalking after 5 seconds
    void EndFastDriving();     ///< lets the bot drive normally again after 20 seconds

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

    // Public only for BotKind
    static constexpr float WalkingSpeed = 2, RunningSpeed = 6;  ///< m/s
    Vector3 decidedAt;                                          ///< a pedestrian's place at his last decision
    bool IsUnconscious() const;
    float DistanceTo(const Vector3& place) const;
    Vector3 Forward() const;
    bool FollowForcedOrder();  ///< obeys forceIdle or forceRunning; returns false if neither is set
    void GoToNextWaypoint(const char* movement);

private:
    bool IsHandcuffed();
    bool CanWalk() const;  ///< whether its Navigator is active

    void Wait();
    void CheckActionState();
    void TravelingToTarget();
    void DestinationTargetReached();
    void SettleSpeed();

    void OnReachedDesiredVehicle();
    void OnReachedDefaultTarget();
    void OnArrival(void (PlayerAI::*then)());  ///< calls `then` when the bot reaches its goal
    void After(float seconds, void (PlayerAI::*then)());
    void RaiseArmsInFlight();
    void CalmDown() { isfearful = false; }
    void CalmSteps() { isfearfulWalking = false; }
    void CalmDriving();
    void EndFlight();
    SceneObject* FallbackPoint() const;  ///< where bots run after leaving a vehicle

    void SetRigWeight(float weight);
    void SetLayers(float arms, float fear);  ///< sets the weights of the animator's layers 1 and 2
    void Resume(float speed);
    void TurnToEnemy(SceneObject& who);

    Vector3 avoided;         ///< place of the danger that the bot avoids
    double avoidsUntil = 0;  ///< game time until which the bot avoids `avoided`
};
void DescribeType(TypeBuilder<PlayerAI::BotTypeEnum>& type);
void DescribeType(TypeBuilder<PlayerAI::ActionsEnum>& type);

}  // namespace Game
