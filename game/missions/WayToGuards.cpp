#include "game/missions/WayToGuards.h"

#include "game/base/Remark.h"
#include "game/world/bots/CombatZone.h"
#include "game/world/people/Player.h"
#include "platform/core/TypeSource.h"

namespace Game {

void WayToGuards::Describe(TypeBuilder<WayToGuards>& type) { type.Field<&WayToGuards::zone>(); }

void WayToGuards::OnFrame() {
    auto player = Player::Instance->Get();
    if (!zone || !player) return;
    auto nearest = zone->NearestGuard(player->Owner().Position(), shown.Get());
    auto isInside = CombatZone::CurrentZone->Get() == zone.Get();
    auto hasLeft = nearest && CombatZone::At(nearest->Position()) != zone.Get();
    shown = isInside || hasLeft ? nearest : nullptr;
    Owner().SetPosition(shown ? shown->Position() : entrance);
    CountGuards();
}

void WayToGuards::CountGuards() {
    constexpr size_t Told = 5;  // guards left when the remarks begin; each number has its own text
    auto before = std::exchange(left, zone->GuardsLeft());
    if (left < before && left > 0 && left <= Told) Remark::Make("guards_left_" + std::to_string(left));
}

void RegisterWayToGuards(TypeRegistry& types) { AddComponent<WayToGuards>(types, "Game.WayToGuards"); }

}  // namespace Game
