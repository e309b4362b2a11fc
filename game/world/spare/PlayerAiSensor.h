#pragma once

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"

namespace platform {
class Animator;
}

namespace Game {

class PlayerAI;

/// A zone around a bot that records which player was last inside. The bot doesn't react to that.
class PlayerAiSensor : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<PlayerAiSensor>& type);

    Ref<Animator> playerAnimator;
    Ref<PlayerAI> playerAi;  ///< the bot that the zone belongs to
    Ref<SceneObject> currentPlayer;

    void OnInside(Collider& other) override;
};

}  // namespace Game
