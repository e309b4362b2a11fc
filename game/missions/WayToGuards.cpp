#include "game/missions/WayToGuards.h"

#include "game/world/bots/CombatZone.h"
#include "game/world/people/Player.h"
#include "platform/core/TypeSource.h"

namespace Game {

void WayToGuards::Describe(TypeBuilder<WayToGuards>& type) { type.Field<&WayToGuards::zone>(); }

void WayToGuards::OnFrame() {
    auto player = Player::Instance->Get();
    if (!zone || !player) return;
    auto isInside = CombatZone::CurrentZone->Get() == zone.Get();
    auto guard = isInside ? zone->NearestGuard(player->Owner().Position()) : nullptr;
    Owner().SetPosition(guard ? guard->Position() : zone->Owner().Position());
}

void RegisterWayToGuards(TypeRegistry& types) { AddComponent<WayToGuards>(types, "Game.WayToGuards"); }

}  // namespace Game
