#pragma once

#include <vector>

#include "game/world/people/AttackType.h"
#include "platform/physics/Body.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/AuthoredCalls.h"

namespace platform {
class Animator;
class Navigator;
class Ragdoll;
}  // namespace platform

namespace Game {

class AimRig;
class Player;
class PlayerAI;
class PlayerInteraction;
class ThirdPersonController;

/// How well somebody is, and what happens to the body when it isn't: hits, falls, getting up again, death.
class Health : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<Health>& type);

    AuthoredCalls OnHitEvent, OnHitByBullet, OnDeadEvent, OnKnockedOverEvent;
    Ref<Navigator> navMeshAgent;
    Ref<ThirdPersonController> thirdPersonController;
    float maxHealth = 100, currentHealth = 100;
    bool regenerateHealth = false;
    float regenerateHealthDelay = 0;  ///< seconds until it goes on
    Ref<SceneObject> healthBar;
    bool isDeath = false;
    bool isKnockedOver = false;
    bool deathOnStart = false;
    Ref<SceneObject> ragdollMainRigidbody;  ///< the bone that the others hang on; found when not set
    std::vector<Ref<Body>> ragdollRigidbodies;
    std::vector<Ref<Collider>> ragdollColliders;
    bool waitingForFallDamage = false;
    Ref<Player> player;
    Ref<PlayerAI> playerAI;
    Ref<Animator> animator;
    Ref<PlayerInteraction> playerInteraction;
    Ref<AimRig> rig;
    bool isMen = true;
    bool droppedMoney = false;

    void TakeDamage(float amount, AttackType attackType, const Vector3& direction, bool fromPlayer);
    void UpdateHealth(float health);  ///< the most that it can be, and that much now
    float normalizedCurrentHealth() const { return currentHealth / maxHealth; }
    bool IsUnconscious() const { return isKnockedOver || isDeath; }
    bool IsLying() const { return isLying; }  ///< fallen out of a vehicle and not up again
    void DropMoney();                         ///< once, and not always

    // Sequences of the body
    void SetRigidbody(SceneObject* ragdoll, bool state, const Vector3& currentVehicleVelocity);
    void NPCDie();
    void FallFromVehicle(int32_t vehicleType, const Vector3& currentVehicleVelocity);  ///< 1 car, 2 aeroplane
    void StandUp();
    void BombExplosionAnimation();
    void Death();
    void FallingDown();
    void RpcPlayAnimation(std::string Animation);
    void ThrowAway(const Vector3& direction);  ///< runs the routine below

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnHit(const Hit& hit) override;

private:
    static Routine DeathRoutine(Health& self);
    static Routine KnockedOverRoutine(Health& self);
    static Routine EjectionFromExplodedCar(Health& self);
    static Routine StandUpCar(Health& self);
    static Routine StandUpPlane(Health& self);
    static Routine ThrowingAwayRoutine(Health& self, Vector3 direction);
    static Routine Respawn(Health& self);

    bool IsBot() const;
    void Die(AttackType attackType, bool fromPlayer);
    void Run(Routine routine);  ///< instead of the sequence of the body that runs
    void RiseFromGround();      ///< to where the body lies, with the animation for that
    void LeaveVehicleFlags();
    void SetWalking(bool canWalk);  ///< by itself: what moves the capsule
    void SetCapsule(bool isSolid);
    void StopAgent(bool disable);
    void DropRig();
    void RpcRespawn();
    void ShowFailPage();

    Routine sequence;
    bool isLying = false, isFailShown = false;
};

}  // namespace Game
