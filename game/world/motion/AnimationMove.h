#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Moves its object away and back again, for ever.
class AnimationMove : public Component {
public:
    static void Describe(TypeBuilder<AnimationMove>& type);

    Vector3 moveOffset;
    float duration = 1;  ///< seconds one way

    void OnStart() override;
    void OnFrame() override;

private:
    Vector3 from;
    float time = 0;
};

}  // namespace Game
