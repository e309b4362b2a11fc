#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/TypeOf.h"
#include "platform/scene/Component.h"

namespace Game {

/// A camera for looking at the city without a player. Arrow keys move it forward and back and turn it, Page
/// Up and Page Down move it up and down, W and S tilt it, and Shift makes it move faster.
class FlyingCamera : public Component {
public:
    static void Describe(TypeBuilder<FlyingCamera>& type);

    float speed = 12;  ///< m/s

    void OnFrame() override;
};

}  // namespace Game
