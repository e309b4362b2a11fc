#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class AIWaypointSystem;
class PlayerAI;

/// Lets AuthoredCalls, the calls that are set in a scene, move a bot.
class PlayerAIWrapper : public Component {
public:
    static void Describe(TypeBuilder<PlayerAIWrapper>& type);

    WeakRef<Game::PlayerAI> playerAI;

    Game::PlayerAI* PlayerAI();
    /// Moves the bot to `waypoint` at once and lets it run on along the waypoints.
    void MoveToAIWaypoint(AIWaypointSystem* waypoint);
    void Teleport(const Vector3& newPosition);
};

}  // namespace Game
