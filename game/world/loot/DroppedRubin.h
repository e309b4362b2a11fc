#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// A red diamond that lies about and flies to the player who comes near.
class DroppedRubin : public Component {
public:
    static void Describe(TypeBuilder<DroppedRubin>& type);

    int32_t rubinAmount = 1;  ///< diamonds

    bool collected = false;
    float checkInterval = 0;  ///< seconds to the next look for the player

    void TakeAnimation();  ///< flies to where the player is now, then counts

    void OnFrame() override;

private:
    void Take();
};

}  // namespace Game
