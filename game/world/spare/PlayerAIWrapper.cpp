#include "game/world/spare/PlayerAIWrapper.h"

#include "game/world/bots/AIWaypointSystem.h"
#include "game/world/bots/PlayerAI.h"
#include "platform/core/TypeSource.h"
#include "platform/navigation/Navigator.h"
#include "platform/physics/Walker.h"

namespace Game {

void PlayerAIWrapper::Describe(TypeBuilder<PlayerAIWrapper>& type) {
    type.Method("Teleport", &PlayerAIWrapper::Teleport)
        .Method("MoveToAIWaypoint", [](PlayerAIWrapper& bot, const Ref<AIWaypointSystem>& waypoint) {
            bot.MoveToAIWaypoint(waypoint);
        });
}

PlayerAI* PlayerAIWrapper::PlayerAI() {
    if (!playerAI) playerAI = Find<Game::PlayerAI>();
    return playerAI;
}

void PlayerAIWrapper::MoveToAIWaypoint(AIWaypointSystem* waypoint) {
    if (!PlayerAI() || !waypoint) return;
    playerAI->_targetedWaypoint = waypoint->GetNextAIWaypoint({});
    playerAI->SetNextWaypoint(waypoint, "Running");
    Teleport(waypoint->Owner().Position());
}

void PlayerAIWrapper::Teleport(const Vector3& newPosition) {
    auto walker = Find<Walker>();
    if (walker) walker->SetEnabled(false);
    Owner().SetPosition(newPosition);
    if (PlayerAI() && playerAI->agent) playerAI->agent->Warp(newPosition);
    if (walker) walker->SetEnabled(true);
}

void RegisterPlayerAIWrapper(TypeRegistry& types) {
    AddComponent<PlayerAIWrapper>(types, "Game.PlayerAIWrapper");
}

}  // namespace Game
