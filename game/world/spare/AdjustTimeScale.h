#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Changes the speed of the game time with the mouse wheel. If its object has a text, the text shows the
/// speed.
class AdjustTimeScale : public Component {
public:
    static void Describe(TypeBuilder<AdjustTimeScale>&) {}

    void OnFrame() override;
    void OnApplicationQuit() override;
};

}  // namespace Game
