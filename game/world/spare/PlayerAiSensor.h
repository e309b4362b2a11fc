#pragma once

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"

namespace platform {
class Animator;
}

namespace Game {

class PlayerAI;

/// The zone around a bot: it notes the player who stands in it. The bot itself doesn't mind.
class PlayerAiSensor : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<PlayerAiSensor>& type);

    Ref<Animator> playerAnimator;
    Ref<PlayerAI> playerAi;  ///< the bot's
    Ref<SceneObject> currentPlayer;

    void OnInside(Collider& other) override;
};

}  // namespace Game
