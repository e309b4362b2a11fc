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

/// Punches and kicks. The clips call AnimEvent() when they hit.
class MMAModule : public Component {
public:
    static void Describe(TypeBuilder<MMAModule>& type);

    float defaultDmg = 10;
    bool isHitting = false;
    bool moduleEnabled = false;  ///< fights by itself
    bool makesRoom = false;      ///< walks on though its enemy is in reach: another one stands in its way
    WeakRef<Player> player;
    WeakRef<Health> enemy;
    WeakRef<Health> enemyToHit;  ///< whom the current swing is for
    WeakRef<Animator> animator;
    double hitDelay = 0;  ///< real time before which no swing starts
    float fightDist = 1.6f;
    WeakRef<Navigator> navMeshAgent;
    WeakRef<PlayerAI> playerAI;
    bool isMoving = false;
    float layer2WeightTarget = 0, layer2Weight = 0;
    double navMeshAgentInterval = 0;  ///< scaled time
    double checkInterval = 0;         ///< real time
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
    bool HasOpponent() const;  ///< and not just somebody who stands there
    void SetEnemy(SceneObject* target);
    void CheckEnemy(float distance);

    void RotateTowardsEnemy(float speed);
    void RotateInstantTowardsEnemy();
    void ThrowPunch();
    void StartPunch();
    void ThrowSinglePunch();
    void AnimEvent(std::string info);
    bool HitEnemy(Health* target);  ///< who cries out then; false when nobody felt it
    float GetDmg() const;

    void OnCreate() override;
    void OnFrame() override;

private:
    bool IsStanding() const;  ///< and free to fight
    bool IsInReach(const Health* who, float multiplier) const;
    Health* FindClosest(float distance) const;
    bool IsOpponent(const Health& who) const;  ///< fights against this one
    Health* FindFaced(float distance) const;
    Vector3 FlatWayToEnemy() const;
    void TurnBy(float share);
    void Swing();
    void EndSwing();
    void ForgetBlow();  ///< that the animator was asked for
    bool IsSwingCutOff();

    WeakRef<Health> health;
    // The animator's states before and in the swing
    std::string_view stateBefore, swingState;
    bool hasBegun = false;
    double swungAt = 0;
};

}  // namespace Game
