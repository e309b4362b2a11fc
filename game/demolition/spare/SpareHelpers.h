#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// A wheel that turns by how far it moves over the ground, whichever way.
class FakeWheel2 : public Component {
public:
    static void Describe(TypeBuilder<FakeWheel2>&) {}
    void OnFrame() override;

private:
    Vector3 lastPos;
    float velocity = 0;  ///< m/s
    float v = 0;         ///< degrees rolled
};

/// It does nothing.
class ConstructionCompacterController : public Component {
public:
    static void Describe(TypeBuilder<ConstructionCompacterController>&) {}
};

}  // namespace Game
