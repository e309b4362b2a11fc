#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class AIWaypointSystem;
class PlayerAIWrapper;

/// Each time this component is enabled, it moves the bot to a random one of the waypoints below its own
/// object.
class BotRelocate : public Component {
public:
    static void Describe(TypeBuilder<BotRelocate>& type);

    Ref<PlayerAIWrapper> playerAI;
    std::vector<WeakRef<AIWaypointSystem>> aIWaypointSystems;

    void OnEnable() override;
};

}  // namespace Game
