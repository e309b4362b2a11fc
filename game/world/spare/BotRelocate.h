#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class AIWaypointSystem;
class PlayerAIWrapper;

/// Brings its bot to one of the waypoints below it whenever it is switched on.
class BotRelocate : public Component {
public:
    static void Describe(TypeBuilder<BotRelocate>& type);

    Ref<PlayerAIWrapper> playerAI;
    std::vector<WeakRef<AIWaypointSystem>> aIWaypointSystems;

    void OnEnable() override;
};

}  // namespace Game
