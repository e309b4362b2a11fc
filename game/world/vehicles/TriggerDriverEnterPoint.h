#pragma once

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/Layers.h"

namespace Game {

class ButtonVehicle;

/// The zone beside a machine in which the player sees the button for getting in.
class TriggerDriverEnterPoint : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<TriggerDriverEnterPoint>& type);

    LayerMask driverLayerMask = 0;
    Ref<ButtonVehicle> buttonVehicle;

    void OnInside(Collider& other) override;
};

}  // namespace Game
