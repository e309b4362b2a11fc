#include "game/world/bots/CombatZone.h"

#include <algorithm>

#include "game/base/LayerMasks.h"
#include "game/world/bots/PlayerAI.h"
#include "game/world/people/Health.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "platform/core/TypeSource.h"
#include "platform/scene/World.h"

namespace Game {

void CombatZone::Describe(TypeBuilder<CombatZone>& type) {
    type.Field<&CombatZone::OnCombatZoneCleaned>().Field<&CombatZone::layerMask>().Method(
        "FreeGuards", &CombatZone::FreeGuards);
}

void CombatZone::OnCreate() {
    for (auto guard : Owner().FindAllBelow<PlayerAI>(true)) guards.emplace_back(guard);
}

static bool IsKnockedOver(const WeakRef<PlayerAI>& guard) {
    if (!guard) return true;
    auto interaction = guard->playerInteraction();
    auto health = guard->Find<Health>();  // guard->health is null if he was never active
    return (health && health->isDeath) || (interaction && interaction->isHandcuffed);
}

bool CombatZone::AllGuardsKnockedOver() const { return std::ranges::all_of(guards, IsKnockedOver); }

bool CombatZone::IsGuard(const SceneObject& who) const {
    return std::ranges::any_of(guards, [&](auto& guard) { return guard && &guard->Owner() == &who; });
}

size_t CombatZone::GuardsLeft() const {
    return guards.size() - static_cast<size_t>(std::ranges::count_if(guards, IsKnockedOver));
}

const CombatZone* CombatZone::At(const Vector3& place) {
    auto isFoughtFor = [&](auto zone) { return !zone->cleaned && zone->IsAround(place); };
    auto found = std::ranges::find_if(*Active, isFoughtFor);
    return found == Active->end() ? nullptr : *found;
}

bool CombatZone::IsAround(const Vector3& place) const {
    auto volume = Find<Collider>();
    if (!volume) return false;
    auto [lower, upper] = volume->WorldExtent();
    return place.x > lower.x && place.x < upper.x && place.z > lower.z && place.z < upper.z;
}

const SceneObject* CombatZone::NearestGuard(const Vector3& place, const SceneObject* last) const {
    const SceneObject* nearest = nullptr;
    auto away = [&](const SceneObject& guard) {
        return (guard.Position() - place).Length() * (&guard == last ? 0.5f : 1);
    };
    for (auto& guard : guards) {
        if (IsKnockedOver(guard)) continue;
        if (!nearest || away(guard->Owner()) < away(*nearest)) nearest = &guard->Owner();
    }
    return nearest;
}

bool CombatZone::IsPlayer(const Collider& body) const {
    return IsInZone(layerMask, body.Owner()) && Player::IsPlayer(body.Owner());
}

void CombatZone::TurnGuardsOn(SceneObject* enemy) {
    for (auto& guard : guards) {
        if (guard) guard->SetEnemyTarget(enemy);
    }
}

void CombatZone::NoticePlayer() {
    CurrentZone = this;
    hasPlayer = true;
    playerSeenAt = World().Time().Time();
}

void CombatZone::OnFrame() {
    // OnLeave() isn't called if the player's object is deactivated or teleported. Therefore, he has also left
    // if OnInside() wasn't called for this many seconds.
    constexpr double Gone = 0.5;
    if (hasPlayer && World().Time().Time() - playerSeenAt > Gone) Leave();
    CheckCleaned();
}

void CombatZone::OnEnter(Collider& body) {
    if (!IsPlayer(body)) return;
    NoticePlayer();
    TurnGuardsOn(&body.Owner());
}

void CombatZone::OnInside(Collider& body) {
    if (!IsPlayer(body)) return;
    NoticePlayer();
    CheckCleaned();
}

void CombatZone::OnLeave(Collider& body) {
    if (IsPlayer(body)) Leave();
}

void CombatZone::OnDisable() {
    std::erase(*Active, this);
    Leave();
}

void CombatZone::Leave() {
    hasPlayer = false;
    if (CurrentZone->Get() == this) CurrentZone = nullptr;
    TurnGuardsOn(nullptr);
}

void CombatZone::CheckCleaned() {
    constexpr double Interval = 0.5;
    auto now = World().Time().RealTime();
    if (cleaned || now <= checkInterval) return;
    checkInterval = now + Interval;
    if (!AllGuardsKnockedOver()) return;
    cleaned = true;
    OnCombatZoneCleaned.Run();
}

void RegisterCombatZone(TypeRegistry& types) { AddComponent<CombatZone>(types, "Game.CombatZone"); }

}  // namespace Game
