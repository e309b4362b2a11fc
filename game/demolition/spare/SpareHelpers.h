#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Rolls a wheel by the distance it moves over the ground. It always rolls forward, even when it moves back.
class FakeWheel2 : public Component {
public:
    static void Describe(TypeBuilder<FakeWheel2>&) {}
    void OnFrame() override;

private:
    Vector3 lastPos;
    float velocity = 0;  ///< m/s
    float v = 0;         ///< degrees by which it turned in the last frame
};

/// Has no function. It exists so that scene files may contain it.
class ConstructionCompacterController : public Component {
public:
    static void Describe(TypeBuilder<ConstructionCompacterController>&) {}
};

}  // namespace Game
