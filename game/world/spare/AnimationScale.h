#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Lets its object grow and shrink again, for ever.
class AnimationScale : public Component {
public:
    static void Describe(TypeBuilder<AnimationScale>& type);

    float scaleFactor = 1.2f;
    float duration = 0.5f;  ///< seconds one way

    void OnStart() override;
    void OnFrame() override;

private:
    Vector3 from;
    float time = 0;
};

}  // namespace Game
