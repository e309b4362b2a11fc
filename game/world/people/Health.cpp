#include "game/world/people/Health.h"

#include <algorithm>

#include "game/base/Alarm.h"
#include "game/base/Deeds.h"
#include "game/base/FindWindow.h"
#include "game/base/GameState.h"
#include "game/base/MultiProjectTypeConfig.h"
#include "game/base/PlaceCopy.h"
#include "game/base/PlaySound.h"
#include "game/world/bots/PlayerAI.h"
#include "game/world/items/PlayerInventoryModule.h"
#include "game/world/people/AimRig.h"
#include "game/world/people/MMAModule.h"
#include "game/world/people/ManageTPController.h"
#include "game/world/people/OnFoot.h"
#include "game/world/people/Player.h"
#include "game/world/people/ThirdPersonController.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "platform/animation/Animator.h"
#include "platform/core/Random.h"
#include "platform/core/TypeSource.h"
#include "platform/navigation/Navigator.h"
#include "platform/render/PictureView.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"

// Damage to a person's health, and what follows from it. How his body falls and gets up again is in
// HealthSequences.cpp.

namespace Game {

void Health::Describe(TypeBuilder<Health>& type) {
    type.Field<&Health::OnHitEvent>()
        .Field<&Health::OnHitByBullet>()
        .Field<&Health::OnDeadEvent>()
        .Field<&Health::OnKnockedOverEvent>()
        .Field<&Health::maxHealth>()
        .Field<&Health::regenerateHealth>()
        .Field<&Health::healthBar>()
        .Field<&Health::deathOnStart>()
        .Field<&Health::ragdollMainRigidbody>()
        .Field<&Health::rig>()
        .Field<&Health::isMen>()
        .Method("UpdateHealth", &Health::UpdateHealth)
        .Method("DropMoney", &Health::DropMoney)
        .Method("FallFromVehicle", &Health::FallFromVehicle)
        .Method("StandUp", &Health::StandUp)
        .Method("BombExplosionAnimation", &Health::BombExplosionAnimation)
        .Method("Death", &Health::Death)
        .Method("FallingDown", &Health::FallingDown)
        .Method("RpcPlayAnimation", &Health::RpcPlayAnimation)
        .Method("ThrowingAwayRoutine", &Health::ThrowAway)
        .Method("TakeDamage", &Health::TakeDamage);
}

void Health::OnCreate() {
    player = Find<Player>();
    animator = Find<Animator>();
    navMeshAgent = Find<Navigator>();
    thirdPersonController = Find<ThirdPersonController>();
    playerAI = Find<PlayerAI>();
    playerInteraction = Find<PlayerInteraction>();
    currentHealth = maxHealth;
}

void Health::OnStart() {
    if (auto manager = Find<ManageTPController>(); manager && !rig) rig = manager->PlayerRig;
    if (healthBar) healthBar->SetActive(false);
    constexpr float Deadly = 1e9f;
    if (deathOnStart) TakeDamage(Deadly, AttackType::Gun, {}, false);
}

void Health::UpdateHealth(float health) {
    maxHealth = health;
    if (currentHealth > 0) currentHealth = health;
}

bool Health::IsBot() const { return playerAI && playerAI->isSetAsAi; }

void Health::TakeDamage(float amount, AttackType attackType, const Vector3& direction, bool fromPlayer) {
    constexpr float Quiet = 5;  // seconds without a hit until health starts to come back
    if (isDeath) return;
    if (GameState::IsPlayerAway && player && player->isPlayer) amount = 0;
    regenerateHealthDelay = Quiet;
    currentHealth -= amount;
    auto isBot = IsBot();
    if (isBot) playerAI->TakedDamage(amount);
    PlaySound(isMen ? "man_hit" : "woman_hit", &Owner());
    Alarm::OnRaisedEvent.Raise(Owner().Position());

    if (attackType == AttackType::CarExploded) {
        Run(EjectionFromExplodedCar(*this));
    } else if (currentHealth <= 0) {
        Die(attackType, fromPlayer);
    } else if (isBot && attackType == AttackType::Car && !isKnockedOver) {
        Run(KnockedOverRoutine(*this));
    } else if (isBot && attackType == AttackType::MMA &&
               playerAI->botType == PlayerAI::BotTypeEnum::Pedestrian) {
        playerAI->ChangeBotType(PlayerAI::BotTypeEnum::Boxer);
        auto target = Player::Instance->Get();
        playerAI->SetEnemyTarget(target ? &target->Owner() : nullptr);
    }
    if (attackType == AttackType::Gun || attackType == AttackType::MMA) Flinch(direction);
    if (attackType == AttackType::Gun) OnHitByBullet.Run();
    OnHitEvent.Run();
}

/// Plays a short reaction to a hit. Does nothing unless the person stands still: while he walks, the reaction
/// would look like a stumble, and it would interrupt a blow.
void Health::Flinch(const Vector3& direction) {
    constexpr float Standing = 0.5f, Fade = 0.08f;
    if (IsUnconscious() || !animator || animator->State() != OnFoot) return;
    if (animator->Get("Speed") > Standing) return;
    auto isFromBehind = Dot(direction, Owner().Rotation() * Vector3{0, 0, 1}) > 0;
    animator->Play(isFromBehind ? "HitBack" : "HitFront", Fade);
}

void Health::Die(AttackType attackType, bool fromPlayer) {
    isDeath = true;
    OnDeadEvent.Run();
    if (playerInteraction) {
        playerInteraction->StepOutAtOnce();  // take him out of his vehicle, or he would die sitting upright
        playerInteraction->OnPlayerImmobilized.Run();
    }
    if (IsBot()) {
        NPCDie();
        if (attackType == AttackType::Gun && fromPlayer) {
            auto variant = MultiProjectTypeConfig::MultiProjectType();
            if (variant == Variant38) Deeds::Tell("marksman");
            if (variant == Variant41) Deeds::Tell("brutality");
        }
        DropMoney();
    } else {
        GameState::OnPlayerDied.Raise();
        StartRoutine(Respawn(*this));
    }
    Run(DeathRoutine(*this));
}

Routine Health::Respawn(Health& self) {
    co_yield Seconds(2);
    self.RpcRespawn();
    co_yield Seconds(1);
    self.ShowFailPage();
}

void Health::RpcRespawn() {
    auto inventory = Find<PlayerInventoryModule>();
    if (player && player->isPlayer && inventory && inventory->inCar() && playerInteraction)
        playerInteraction->InstantExitVehicle();
}

void Health::ShowFailPage() {
    if (!std::exchange(isFailShown, true)) GameState::OnDeathEnded.Raise();
}

void Health::DropMoney() {
    constexpr float Money = 0.65f, Diamond = 0.8f;
    if (std::exchange(droppedMoney, true)) return;
    auto drawn = Random::Current().Unit();
    if (drawn >= Diamond) return;
    auto pickup = Resources::Current().LoadTemplate(drawn < Money ? "DroppedMoney" : "DroppedRubin");
    if (pickup) CopyTo(*pickup, Owner().Position() + Vector3{0, 1.5f, 1}, Owner().Rotation());
}

void Health::OnFrame() {
    auto seconds = World().Time().Delta();
    regenerateHealthDelay -= seconds;
    auto recovers = regenerateHealth && regenerateHealthDelay < 0 && !isDeath && currentHealth > 0;
    if (recovers && currentHealth < maxHealth) currentHealth = std::min(currentHealth + seconds, maxHealth);
    if (healthBar) {
        auto share = normalizedCurrentHealth();
        auto isShown = !IsUnconscious() && share > 0 && share < 1;
        healthBar->SetActive(isShown);
        auto view = healthBar->Find<PictureView>();
        if (view) view->filled = share;
        if (!view && isShown) healthBar->SetLocalScale({share, 1, 1});
    }
    if (IsUnconscious()) DropRig();
}

void Health::Land() {
    constexpr float Harm = 100;
    if (std::exchange(waitingForFallDamage, false)) TakeDamage(Harm, AttackType::Plane, {}, false);
}

void RegisterHealth(TypeRegistry& types) { AddComponent<Health>(types, "Game.Health"); }

}  // namespace Game
