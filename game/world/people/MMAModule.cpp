#include "game/world/people/MMAModule.h"

#include <algorithm>
#include <limits>

#include "game/base/PlaySound.h"
#include "game/base/Smoothing.h"
#include "game/world/bots/CombatZone.h"
#include "game/world/bots/PlayerAI.h"
#include "game/world/people/Health.h"
#include "game/world/people/OnFoot.h"
#include "game/world/people/Player.h"
#include "game/world/people/VectorExtensionMethods.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/weapons/Weapon.h"
#include "game/world/weapons/WeaponsController.h"
#include "platform/animation/Animator.h"
#include "platform/core/Random.h"
#include "platform/core/TypeSource.h"
#include "platform/navigation/Navigator.h"
#include "platform/physics/Physics.h"
#include "platform/scene/World.h"

namespace Game {

void MMAModule::Describe(TypeBuilder<MMAModule>& type) {
    type.Field<&MMAModule::defaultDmg>()
        .Field<&MMAModule::fightDist>()
        .Method("AnimEvent", &MMAModule::AnimEvent)
        .Method("ThrowPunch", &MMAModule::ThrowPunch)
        .Method("ChangeModuleState", &MMAModule::ChangeModuleState);
}

void MMAModule::OnCreate() { Initialze(); }

void MMAModule::Initialze() {
    navMeshAgent = Find<Navigator>();
    player = Find<Player>();
    animator = Find<Animator>();
    playerAI = Find<PlayerAI>();
    health = Find<Health>();
    lastPos = Owner().Position();
}

// Checking whether the person can fight, and whether an enemy is in reach

bool MMAModule::IsBot() const { return !player || !player->isPlayer; }

bool MMAModule::IsStanding() const {
    if (health && !health->IsStanding()) return false;
    auto interaction = player ? player->playerInteraction.Get() : nullptr;
    if (!interaction) return true;
    return !interaction->isHandcuffed && !interaction->isPuttingHandcuff && !interaction->ride.IsOn();
}

/// Whether `who` is closer than `multiplier` times fightDist. False if he is null or his object is inactive.
bool MMAModule::IsInReach(const Health* who, float multiplier) const {
    return who && who->IsActive() &&
           (who->Owner().Position() - Owner().Position()).Length() < fightDist * multiplier;
}
bool MMAModule::IsEnemyVeryClose(float multiplier) const { return IsInReach(enemy, multiplier); }

/// Whether the enemy can still be fought. False if he is unconscious or a prisoner.
bool MMAModule::IsEnemyAlive() const {
    if (!enemy || enemy->IsUnconscious()) return false;
    return !enemy->playerInteraction || !enemy->playerInteraction->isHandcuffed;
}
bool MMAModule::IsHitDelay() const { return hitDelay > World().Time().RealTime(); }

bool MMAModule::CanMMAHit() const {
    return !IsHitDelay() && !isHitting && IsEnemyVeryClose(1) && IsEnemyAlive() && moduleEnabled &&
           IsStanding();
}

Health* MMAModule::FindClosest(float distance) const {
    return playerAI ? playerAI->FindClosestEnemy(PlayerAI::People(), distance) : nullptr;
}

bool MMAModule::IsEnemyNear(float distance) const { return FindClosest(distance) != nullptr; }

/// Whether a wall keeps the fighter from hitting the target. An obstacle counts only if it is in front of
/// both shoulders and as high as the arms: people can hit over fences and around lamp posts.
static bool IsWallBetween(const SceneObject& fighter, const SceneObject& target) {
    constexpr float ArmHeight = 1.25f, Shoulder = 0.25f;
    auto from = fighter.Position() + Vector3{0, ArmHeight, 0}, way = target.Position() - fighter.Position();
    auto direction = Normalized(way);
    auto isHeld = [&](float aside) {
        Vector3 start = from + Vector3{direction.z, 0, -direction.x} * aside;
        auto hit = Physics::Current().Cast({start, direction, way.Length()}, ~PlayerAI::People());
        return hit && !hit->collider->AttachedTo();
    };
    return isHeld(Shoulder) && isHeld(-Shoulder);
}

// Choosing the enemy

void MMAModule::ChangeModuleState(bool state) {
    if (moduleEnabled == state) return;
    moduleEnabled = state;
    if (state) return;
    isMoving = false;  // OnFrame() doesn't update it while the module is off
    ForgetBlow();
    if (animator) animator->ResetTrigger("Guard");
    if (navMeshAgent) navMeshAgent->SetEnabled(true);
}

void MMAModule::SetEnemy(SceneObject* target) {
    if (!target) {
        enemy = nullptr;
    } else if (auto found = target->Find<Health>()) {
        enemy = found;
    }
}

/// Whether `who` is an opponent, and not just a passer-by. Opponents are
///
///     people who attack this person
///     guards of the combat zone that the player is in
///     people whom a mission wants arrested, even if they only run away
bool MMAModule::IsOpponent(const Health& who) const {
    if (who.playerInteraction && !who.playerInteraction->HandcuffedEvent.calls.empty()) return true;
    auto mind = who.playerAI.Get();
    auto zone = CombatZone::CurrentZone->Get();
    return (mind && mind->enemyTarget == &Owner()) || (zone && zone->IsGuard(who.Owner()));
}

bool MMAModule::HasOpponent() const { return IsEnemyAlive() && IsOpponent(*enemy); }

/// The opponent whom the player faces most directly. If there is none, a passer-by right in front of him.
Health* MMAModule::FindFaced(float distance) const {
    // `Before` is the cosine of the largest angle to a passer-by. The lowest rating wins: `Passing`
    // is added to that of a passer-by, so that opponents are preferred.
    constexpr float Before = 0.7f, Passing = 2;
    if (!playerAI) return nullptr;
    auto forward = Owner().Rotation() * Vector3{0, 0, 1};
    return playerAI->FindEnemy(PlayerAI::People(), distance, [&](const Health& who) {
        auto way = who.Owner().Position() - Owner().Position();
        auto facing = Dot(forward, VectorExtensionMethods::Direction({way.x, 0, way.z}));
        if (IsOpponent(who)) return 1 - facing;
        return facing > Before ? 1 + Passing - facing : std::numeric_limits<float>::infinity();
    });
}

void MMAModule::CheckEnemy(float distance) {
    if (!IsBot()) {
        if (!isHitting) enemy = FindFaced(distance);
        return;
    }
    if (!IsEnemyVeryClose(1) || !IsEnemyAlive()) enemy = nullptr;
    if (!enemy) enemy = FindClosest(distance);
}

// Turning towards the enemy

Vector3 MMAModule::FlatWayToEnemy() const {
    if (!enemy) return {};
    auto way = enemy->Owner().Position() - Owner().Position();
    return VectorExtensionMethods::Direction({way.x, 0, way.z});
}

void MMAModule::TurnBy(float share) { TurnTowards(Owner(), FlatWayToEnemy(), share); }

void MMAModule::RotateTowardsEnemy(float speed) {
    if (!isHitting && !isMoving && IsEnemyAlive() && IsStanding()) TurnBy(2 * World().Time().Delta() * speed);
}

void MMAModule::RotateInstantTowardsEnemy() {
    constexpr float Quickness = 30;
    if (!isMoving && IsEnemyAlive() && IsStanding()) TurnBy(Quickness * World().Time().Delta());
}

// Punches and kicks

void MMAModule::ThrowPunch() {
    constexpr float Near = 20;
    if (isHitting || isMoving || !IsEnemyAlive() || !IsStanding() || !IsEnemyNear(Near)) return;
    RotateTowardsEnemy(1);
    StartPunch();
}

void MMAModule::StartPunch() {
    constexpr float Facing = 0.7f;  // cosine of the largest angle at which he punches
    if (!enemy) return;
    auto way = FlatWayToEnemy();
    auto forward = Owner().Rotation() * Vector3{0, 0, 1};
    if (Dot(way, VectorExtensionMethods::Direction({forward.x, 0, forward.z})) < Facing) return;
    Swing();
    TurnBy(1);
}

void MMAModule::ThrowSinglePunch() {
    constexpr float Near = 2, AtOnce = 100000;
    if (isHitting || isMoving || !IsStanding() || IsHitDelay()) return;
    CheckEnemy(Near);
    if (IsBot() || HasOpponent()) RotateTowardsEnemy(AtOnce);
    Swing();
}

void MMAModule::Swing() {
    constexpr float Kicks = 0.4f;  // share of all blows that are kicks
    auto& chance = Random::Current();
    isHitting = true;
    layer2WeightTarget = 0;
    enemyToHit = enemy;
    stateBefore = animator ? animator->State() : "";
    hasBegun = false;
    swungAt = World().Time().Time();
    if (!animator) return;
    animator->SetLayerWeight(1, 0);
    animator->SetLayerWeight(2, 0);
    if (chance.Unit() < Kicks) {
        animator->Set("Kick", static_cast<float>(chance.Range(0, 4)));
    } else {
        animator->Set("Punch", static_cast<float>(chance.Range(0, 5)));
    }
    animator->ResetTrigger("Guard");
}

void MMAModule::EndSwing() {
    isHitting = false;
    enemyToHit = nullptr;
    ForgetBlow();
}

void MMAModule::ForgetBlow() {
    if (!animator) return;
    animator->Set("Kick", -1);
    animator->Set("Punch", -1);
}

/// Whether the blow's clip ended before it hit, for example because the person fell or got into a car, or
/// whether the clip never started.
bool MMAModule::IsSwingCutOff() {
    constexpr double Patience = 0.5;  // seconds within which the clip has to start
    if (!animator || !animator->IsActive()) return true;
    if (hasBegun) return animator->State() != swingState;
    // The blow has begun when the Animator has changed to another state. OnFoot doesn't count: the Animator
    // passes through it between two blows.
    hasBegun = animator->State() != stateBefore && animator->State() != OnFoot;
    swingState = animator->State();
    if (hasBegun) ForgetBlow();  // or the Animator would start the blow again later
    return !hasBegun && World().Time().Time() > swungAt + Patience;
}

void MMAModule::AnimEvent(std::string info) {
    constexpr float Reach = 1.3f, Rest = 0.1f;
    // The person's enemy may have changed since the blow began. Both the new enemy and the blow's target must
    // be in reach.
    auto canHit = IsEnemyVeryClose(Reach) && IsInReach(enemyToHit, Reach) && IsEnemyAlive() && IsStanding() &&
                  !isMoving && info.find("Hit") != std::string::npos;
    if (!canHit || !HitEnemy(enemyToHit)) PlaySound("swing", &Owner());
    EndSwing();
    hitDelay = World().Time().RealTime() + Rest;
}

bool MMAModule::HitEnemy(Health* target) {
    if (!target || target->isDeath || !IsEnemyAlive() || IsWallBetween(Owner(), target->Owner()))
        return false;
    dmg = GetDmg();
    auto way = VectorExtensionMethods::Direction(target->Owner().Position() - Owner().Position());
    target->TakeDamage(dmg, AttackType::MMA, way, false);
    if (target->IsUnconscious()) enemy = nullptr;
    return true;
}

float MMAModule::GetDmg() const {
    auto weapons = player ? player->weaponsController.Get() : nullptr;
    auto harm = defaultDmg;
    if (weapons && weapons->currentWeapon) harm = std::max(harm, weapons->currentWeapon->GetMeleeWeapon());
    return IsBot() ? harm : harm * Player::PowerMultiplier();
}

void MMAModule::OnFrame() {
    if (isHitting && (!IsStanding() || IsSwingCutOff())) EndSwing();
    if (!IsStanding()) return;
    auto& clock = World().Time();
    if (!IsBot() && clock.RealTime() > checkInterval) {
        constexpr float Interval = 0.1f, Near = 2.5f;
        checkInterval = clock.RealTime() + Interval;
        CheckEnemy(Near);
    }
    if (!moduleEnabled) return;

    if (navMeshAgent) {
        constexpr float Interval = 0.4f;
        auto isDue = clock.Time() > navMeshAgentInterval;
        if (isDue) navMeshAgentInterval = clock.Time() + Interval;
        auto walks = isDue || makesRoom || !IsEnemyVeryClose(1);
        auto body = !walks && navMeshAgent->IsEnabled() ? Find<Body>() : nullptr;
        // Stop him, or he would slide on into his enemy.
        if (body) body->SetVelocity({0, body->Velocity().y, 0});
        navMeshAgent->SetEnabled(walks);
    }

    constexpr float Leap = 1, Easing = 4;
    auto place = Owner().Position();
    isMoving = (place - lastPos).Length() > Leap;
    lastPos = place;
    if (isMoving && isHitting) {
        if (animator) animator->Play(OnFoot);
        layer2Weight = 0;
        EndSwing();
    }
    if (isMoving || isHitting) layer2WeightTarget = 0;
    layer2Weight = MoveTowards(layer2Weight, layer2WeightTarget, Easing * clock.Delta());
    if (animator) {
        if (isMoving || isHitting) animator->ResetTrigger("Guard");
        animator->SetLayerWeight(2, layer2Weight);
    }
}

void RegisterMMAModule(TypeRegistry& types) { AddComponent<MMAModule>(types, "Game.MMAModule"); }

}  // namespace Game
