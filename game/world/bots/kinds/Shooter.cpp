#include "game/world/bots/kinds/BotKind.h"
#include "game/world/items/PlayerInventoryModule.h"
#include "game/world/people/Health.h"
#include "game/world/people/Player.h"

namespace Game {
namespace {

/// Whether the player is conscious and sits in a vehicle, and `enemy` is the player or this vehicle.
bool IsPlayerInVehicle(const SceneObject& enemy) {
    auto player = Player::Instance->Get();
    auto inventory = player ? player->Find<PlayerInventoryModule>() : nullptr;
    if (!inventory || !inventory->inCar() || !Player::IsPlayer(enemy)) return false;
    return !player->healthModule || !player->healthModule->IsUnconscious();
}

}  // namespace

/// FindClosestEnemy() doesn't find people in vehicles, because their colliders are off. So a bot that was
/// fighting the player keeps him as its enemy when he gets into a vehicle. Otherwise the bots would stop
/// shooting, and he could run them all over.
SceneObject* Shooter::FindTarget(PlayerAI& bot, float sight) {
    if (auto found = bot.FindClosestEnemy(PlayerAI::People(), sight)) return &found->Owner();
    auto last = bot.enemyTarget.Get();
    if (!last || !IsPlayerInVehicle(*last)) return nullptr;
    return bot.DistanceTo(last->Position()) < sight ? last : nullptr;
}

void Shooter::Fight(PlayerAI& bot) {
    if (bot.weaponsController && bot.enemyTarget && !bot.IsUnconscious()) bot.Shooting();
}

}  // namespace Game
