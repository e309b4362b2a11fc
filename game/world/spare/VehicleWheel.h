#pragma once

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"

namespace Game {

/// On a wheel's collider: lets the player's character pass through it.
class VehicleWheel : public Component, public TouchListener {
public:
    void OnTouching(Collider& other) override;
};

}  // namespace Game
