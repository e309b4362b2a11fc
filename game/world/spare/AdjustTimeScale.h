#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class TextBox;
}

namespace Game {

/// Lets the mouse wheel slow time down.
class AdjustTimeScale : public Component {
public:
    static void Describe(TypeBuilder<AdjustTimeScale>&) {}

    WeakRef<TextBox> textMesh;  ///< beside it

    void OnStart() override;
    void OnFrame() override;
    void OnApplicationQuit() override;
};

}  // namespace Game
