#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Turns its object by the same angles in each frame.
class AnimRotation : public Component {
public:
    static void Describe(TypeBuilder<AnimRotation>& type);

    Vector3 rotateSpeed;  ///< degrees per frame about its own axes

    void OnFrame() override;
};

}  // namespace Game
