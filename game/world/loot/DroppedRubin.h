#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Red diamonds on the ground. They fly to the player when he comes near.
class DroppedRubin : public Component {
public:
    static void Describe(TypeBuilder<DroppedRubin>& type);

    int32_t rubinAmount = 1;  ///< number of diamonds

    bool collected = false;
    float checkInterval = 0;  ///< seconds until the next check whether the player is near (despite its name)

    void TakeAnimation();  ///< flies to where the player is now, then adds the diamonds

    void OnFrame() override;

private:
    void Take();
};

}  // namespace Game
