#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/Component.h"

namespace Game {

/// How well fed a player is: `value`, at most 100, falls to 0 by one in each interval. Nothing happens at 0.
class PlayerNutritionModule : public Component {
public:
    static void Describe(TypeBuilder<PlayerNutritionModule>& type);

    int32_t value = 0;
    float _intervalInSeconds = 0, _timeLeft = 0;

    void OnFrame() override;
};

}  // namespace Game
