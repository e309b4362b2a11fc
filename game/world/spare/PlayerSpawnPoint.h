#pragma once

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"

namespace Game {

/// A zone that knows whether somebody stands in it.
class PlayerSpawnPoint : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<PlayerSpawnPoint>&) {}

    bool isPlayerInTrigger = false;

    void OnInside(Collider& other) override;
};

/// Marks the ground of a world.
class WorldGround : public Component {
public:
    static void Describe(TypeBuilder<WorldGround>&) {}
};

}  // namespace Game
