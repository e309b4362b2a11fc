#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Copies the height and rotation of another wheel.
class FakeWheel : public Component {
public:
    static void Describe(TypeBuilder<FakeWheel>& type);

    Ref<SceneObject> referenceWheel;

    void OnLateFrame() override;
};

}  // namespace Game
