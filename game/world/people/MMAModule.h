#pragma once

#include <string>
#include <string_view>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Animator;
class Navigator;
}  // namespace platform

namespace Game {

class Health;
class Player;
class PlayerAI;

/// Lets a person punch and kick. The animation clips call AnimEvent() at the moment of the hit.
class MMAModule : public Component {
public:
    static void Describe(TypeBuilder<MMAModule>& type);

    float defaultDmg = 10;
    bool isHitting = false;
    bool moduleEnabled = false;  ///< whether the person fights by himself, without the player's buttons
    /// Set while another fighter stands in the way: the person then walks on although his enemy is in reach.
    bool makesRoom = false;
    WeakRef<Player> player;
    WeakRef<Health> enemy;
    WeakRef<Health> enemyToHit;  ///< target of the current blow
    WeakRef<Animator> animator;
    double hitDelay = 0;  ///< real time before which no blow starts (not a duration, despite its name)
    float fightDist = 1.6f;
    WeakRef<Navigator> navMeshAgent;
    WeakRef<PlayerAI> playerAI;
    /// Whether the person moved by more than a metre in the last frame, because other code placed him
    /// elsewhere. This interrupts his blow.
    bool isMoving = false;
    float layer2WeightTarget = 0, layer2Weight = 0;
    double navMeshAgentInterval = 0;  ///< game time of the next update of the Navigator, despite its name
    double checkInterval = 0;         ///< real time of the next search for an enemy, despite its name
    Vector3 lastPos;
    float dmg = 0;

    void Initialze();
    void ChangeModuleState(bool state);
    bool IsBot() const;
    bool IsEnemyVeryClose(float multiplier) const;
    bool IsEnemyAlive() const;
    bool IsHitDelay() const;
    bool CanMMAHit() const;
    bool IsEnemyNear(float distance) const;
    bool HasOpponent() const;  ///< whether the enemy is an opponent, and not just a passer-by
    void SetEnemy(SceneObject* target);
    void CheckEnemy(float distance);

    void RotateTowardsEnemy(float speed);
    void RotateInstantTowardsEnemy();
    void ThrowPunch();
    void StartPunch();
    void ThrowSinglePunch();
    void AnimEvent(std::string info);
    bool HitEnemy(Health* target);  ///< returns false when the blow missed
    float GetDmg() const;

    void OnCreate() override;
    void OnFrame() override;

private:
    bool IsStanding() const;  ///< whether he stands and is free to fight
    bool IsInReach(const Health* who, float multiplier) const;
    Health* FindClosest(float distance) const;
    /// Whether `who` attacks this person, guards the current combat zone or has to be arrested. Everybody
    /// else is a passer-by.
    bool IsOpponent(const Health& who) const;
    Health* FindFaced(float distance) const;
    Vector3 FlatWayToEnemy() const;
    void TurnBy(float share);
    void Swing();
    void EndSwing();
    void ForgetBlow();  ///< cancels the blow that was requested from the Animator
    bool IsSwingCutOff();

    WeakRef<Health> health;
    // The Animator's states before and during the blow
    std::string_view stateBefore, swingState;
    bool hasBegun = false;
    double swungAt = 0;
};

}  // namespace Game
