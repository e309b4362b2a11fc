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

/// A person's health, and what happens to his body: hits, falls, getting up again, death.
class Health : public Component, public TouchListener, public WalkerListener {
public:
    static void Describe(TypeBuilder<Health>& type);

    AuthoredCalls OnHitEvent, OnHitByBullet, OnDeadEvent, OnKnockedOverEvent;
    WeakRef<Navigator> navMeshAgent;
    WeakRef<ThirdPersonController> thirdPersonController;
    float maxHealth = 100, currentHealth = 100;
    bool regenerateHealth = false;
    float regenerateHealthDelay = 0;  ///< seconds until health starts to come back; each hit resets it
    Ref<SceneObject> healthBar;
    bool isDeath = false;
    bool isKnockedOver = false;
    bool deathOnStart = false;
    Ref<SceneObject> ragdollMainRigidbody;  ///< the hips, which carry all other limbs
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
    /// Sets the maximum and the current health. The current health stays as it is if none is left.
    void UpdateHealth(float health);
    float normalizedCurrentHealth() const { return currentHealth / maxHealth; }
    bool IsUnconscious() const { return isKnockedOver || isDeath; }
    bool IsLying() const { return isLying; }  ///< whether he has fallen and isn't up again yet
    bool IsStanding() const { return !IsUnconscious() && !isLying; }  ///< whether he can walk and act
    void DropMoney();  ///< drops money, a diamond or nothing, by chance; works only once

    // Falling, dying and getting up again
    void SetRigidbody(SceneObject* ragdoll, bool state, const Vector3& currentVehicleVelocity);
    void NPCDie();
    /// `vehicleType` is 1 for a car and 2 for an aeroplane. With any other value, the person stays on the
    /// ground until StandUp() is called.
    void FallFromVehicle(int32_t vehicleType, const Vector3& currentVehicleVelocity);
    void StandUp();
    void EndFall();  ///< lets him stand up at once if he lies on the ground and is alive
    /// Lets a bot fall over without injury, because a car pushes against it. Does nothing for the player.
    void GiveWay();
    void BombExplosionAnimation();
    void Death();
    void FallingDown();
    void RpcPlayAnimation(std::string Animation);
    void ThrowAway(const Vector3& direction);  ///< pushes the person away; he stays upright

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
    static Routine Respawn(Health& self);  ///< despite its name, ends the mission in defeat, after a pause

    bool IsBot() const;
    void Flinch(const Vector3& direction);
    void Die(AttackType attackType, bool fromPlayer);
    void Land();
    void RpcRespawn();  ///< only takes him out of his vehicle, despite its name
    void ShowFailPage();

    void Run(Routine routine);  ///< ends the current sequence and starts this one
    void SetAnimated(bool value);
    void LetFall();  ///< starts the ragdoll if isLimp is set and the Animator is off
    void ShowShade(bool value);
    bool CanRise(float speed) const;
    bool IsOnGround() const;
    void FreeLimbs();
    void RiseFromGround();     ///< moves the person to where his body lies, and starts to get up
    void ActAgain();           ///< ends the fall of a person who has got up
    void LeaveVehicleFlags();  ///< takes the person out of his vehicle, if he is in one
    void SetWalking(bool value);
    void SetCapsule(bool value);
    void SetAgent(bool value);
    void DropRig();
    Ragdoll* Limbs() const;

    Routine sequence;
    bool isLimp = false;  ///< if true, the body falls as a ragdoll as soon as the Animator is off
    Vector3 limpVelocity;
    bool isLying = false, isFailShown = false;
};

}  // namespace Game
