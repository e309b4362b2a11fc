#pragma once

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/Layers.h"

namespace Game {

class ButtonVehicle;

/// The zone in which a driver vehicle offers its button.
class TriggerDriverEnterPoint : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<TriggerDriverEnterPoint>& type);

    LayerMask driverLayerMask = 0;
    Ref<ButtonVehicle> buttonVehicle;

    void OnInside(Collider& other) override;
};

}  // namespace Game
