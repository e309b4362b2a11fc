#include "game/world/spare/BotRelocate.h"

#include "game/base/Pick.h"
#include "game/world/bots/AIWaypointSystem.h"
#include "game/world/spare/PlayerAIWrapper.h"
#include "platform/core/TypeSource.h"

namespace Game {

void BotRelocate::Describe(TypeBuilder<BotRelocate>& type) { type.Field<&BotRelocate::playerAI>(); }

void BotRelocate::OnEnable() {
    aIWaypointSystems.clear();
    for (auto each : Owner().FindAllBelow<AIWaypointSystem>()) aIWaypointSystems.emplace_back(each);
    if (aIWaypointSystems.empty() || !playerAI) return;
    playerAI->MoveToAIWaypoint(Pick(aIWaypointSystems));
}

void RegisterBotRelocate(TypeRegistry& types) { AddComponent<BotRelocate>(types, "Game.BotRelocate"); }

}  // namespace Game
