#pragma once

#include "game/base/Namespaces.h"
#include "platform/physics/Walker.h"
#include "platform/scene/Layers.h"

namespace Game {

/// Lets a walker push people and light things out of its way.
class BasicRigidBodyPush : public Component, public WalkerListener {
public:
    static void Describe(TypeBuilder<BasicRigidBodyPush>& type);

    LayerMask pushLayers = 0;
    bool canPush = false;
    float strength = 1.1f;  ///< newton seconds of each push at 60 frames per second

    void OnBump(const Bump& bump) override;
};

}  // namespace Game
