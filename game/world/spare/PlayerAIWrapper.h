#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class AIWaypointSystem;
class PlayerAI;

/// Lets scene events bring a bot to another place.
class PlayerAIWrapper : public Component {
public:
    static void Describe(TypeBuilder<PlayerAIWrapper>& type);

    WeakRef<Game::PlayerAI> playerAI;

    Game::PlayerAI* PlayerAI();
    void MoveToAIWaypoint(AIWaypointSystem* waypoint);  ///< and lets it run on from there
    void Teleport(const Vector3& newPosition);
};

}  // namespace Game
