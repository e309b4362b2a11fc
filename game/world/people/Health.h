#pragma once

#include <vector>

#include "game/world/people/AttackType.h"
#include "platform/physics/Body.h"
#include "platform/physics/TouchListener.h"
#include "platform/physics/Walker.h"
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
class Health : public Component, public TouchListener, public WalkerListener {
public:
    static void Describe(TypeBuilder<Health>& type);

    AuthoredCalls OnHitEvent, OnHitByBullet, OnDeadEvent, OnKnockedOverEvent;
    WeakRef<Navigator> navMeshAgent;
    WeakRef<ThirdPersonController> thirdPersonController;
    float maxHealth = 100, currentHealth = 100;
    bool regenerateHealth = false;
    float regenerateHealthDelay = 0;  ///< seconds until it goes on
    Ref<SceneObject> healthBar;
    bool isDeath = false;
    bool isKnockedOver = false;
    bool deathOnStart = false;
    Ref<SceneObject> ragdollMainRigidbody;  ///< the bone that the others hang on; found when not set
    std::vector<WeakRef<Body>> ragdollRigidbodies;
    std::vector<WeakRef<Collider>> ragdollColliders;
    bool waitingForFallDamage = false;
    WeakRef<Player> player;
    WeakRef<PlayerAI> playerAI;
    WeakRef<Animator> animator;
    WeakRef<PlayerInteraction> playerInteraction;
    Ref<AimRig> rig;
    bool isMen = true;
    bool droppedMoney = false;

    void TakeDamage(float amount, AttackType attackType, const Vector3& direction, bool fromPlayer);
    void UpdateHealth(float health);  ///< the most that it can be, and that much now
    float normalizedCurrentHealth() const { return currentHealth / maxHealth; }
    bool IsUnconscious() const { return isKnockedOver || isDeath; }
    bool IsLying() const { return isLying; }                          ///< has fallen and isn't up again
    bool IsStanding() const { return !IsUnconscious() && !isLying; }  ///< free to do something
    void DropMoney();                                                 ///< once, and not always

    // Sequences of the body
    void SetRigidbody(SceneObject* ragdoll, bool state, const Vector3& currentVehicleVelocity);
    void NPCDie();
    void FallFromVehicle(int32_t vehicleType, const Vector3& currentVehicleVelocity);  ///< 1 car, 2 aeroplane
    void StandUp();
    void GiveWay();  ///< to a car that pushes: falls over, unhurt; the player walks away by himself
    void BombExplosionAnimation();
    void Death();
    void FallingDown();
    void RpcPlayAnimation(std::string Animation);
    void ThrowAway(const Vector3& direction);  ///< runs the routine below

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnHit(const Hit&) override { Land(); }
    void OnBump(const Bump&) override { Land(); }

private:
    static Routine DeathRoutine(Health& self);
    static Routine KnockedOverRoutine(Health& self);
    static Routine EjectionFromExplodedCar(Health& self);
    static Routine StandUpCar(Health& self);
    static Routine StandUpPlane(Health& self);
    static Routine ThrowingAwayRoutine(Health& self, Vector3 direction);
    static Routine Respawn(Health& self);

    bool IsBot() const;
    void Flinch(const Vector3& direction);
    void Die(AttackType attackType, bool fromPlayer);
    void Land();
    void RpcRespawn();
    void ShowFailPage();

    void Run(Routine routine);  ///< in place of the sequence that runs
    void SetAnimated(bool value);
    void LetFall();  ///< as soon as no animation holds the body
    void ShowShade(bool value);
    bool IsSlowerThan(float speed) const;
    bool IsOnGround() const;
    void RiseFromGround();     ///< goes to where the body lies and gets up there
    void LeaveVehicleFlags();  ///< for everybody who asks whether it is in a vehicle
    void SetWalking(bool value);
    void SetCapsule(bool value);
    void SetAgent(bool value);
    void DropRig();
    Ragdoll* Limbs() const;

    Routine sequence;
    bool isLimp = false;  ///< falls when nothing animates it
    Vector3 limpVelocity;
    bool isLying = false, isFailShown = false;
};

}  // namespace Game
