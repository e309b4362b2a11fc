#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class AIWaypointSystem;
class PlayerAIWrapper;

/// Moves a bot to a random one of the waypoints below its object, whenever it is enabled.
class BotRelocate : public Component {
public:
    static void Describe(TypeBuilder<BotRelocate>& type);

    Ref<PlayerAIWrapper> playerAI;
    std::vector<WeakRef<AIWaypointSystem>> aIWaypointSystems;

    void OnEnable() override;
};

}  // namespace Game
