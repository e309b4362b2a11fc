#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Makes its object grow and shrink in a loop.
class AnimationScale : public Component {
public:
    static void Describe(TypeBuilder<AnimationScale>& type);

    float scaleFactor = 1.2f;
    float duration = 0.5f;  ///< seconds to grow, and again to shrink

    void OnStart() override;
    void OnFrame() override;

private:
    Vector3 from;
    float time = 0;
};

}  // namespace Game
