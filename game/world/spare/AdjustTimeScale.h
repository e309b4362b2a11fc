#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Lets the mouse wheel slow time down. A text on its object, of any kind, shows the time scale.
class AdjustTimeScale : public Component {
public:
    static void Describe(TypeBuilder<AdjustTimeScale>&) {}

    void OnFrame() override;
    void OnApplicationQuit() override;
};

}  // namespace Game
