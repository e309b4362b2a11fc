#include "game/world/bots/kinds/BotKind.h"
#include "game/world/items/PlayerInventoryModule.h"
#include "game/world/people/Health.h"
#include "game/world/people/Player.h"

namespace Game {
namespace {

/// The player, or his vehicle.
bool IsPlayerInVehicle(const SceneObject& enemy) {
    auto player = Player::Instance->Get();
    auto inventory = player ? player->Find<PlayerInventoryModule>() : nullptr;
    if (!inventory || !inventory->inCar() || !Player::IsPlayer(enemy)) return false;
    return !player->healthModule || !player->healthModule->IsUnconscious();
}

}  // namespace

/// Nothing touches who sits in a vehicle, so that no search finds him, and he could run them over in peace:
/// who was after him goes on at the vehicle.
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
