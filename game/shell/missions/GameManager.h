#pragma once

#include "game/Static.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Opens a game scene and knows whether the game stands still.
class GameManager : public Component {
public:
    static void Describe(TypeBuilder<GameManager>&) {}

    static inline Static<Ref<GameManager>> Ins;
    static inline Static<bool> IsGamePaused{false};

    void OnCreate() override;
};

}  // namespace Game
