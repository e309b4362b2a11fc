#pragma once

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"

namespace Game {

/// Lets a wheel's collider pass through the player's character, and through dropped money.
class VehicleWheel : public Component, public TouchListener {
public:
    void OnTouching(Collider& other) override;
};

}  // namespace Game
