#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Animator;
}

namespace Game {

class VehicleDriver;

/// Animates the two caterpillar tracks of a machine. The faster the machine drives, the faster they run.
class VehiclesCaterpillar : public Component {
public:
    static void Describe(TypeBuilder<VehiclesCaterpillar>& type);

    Ref<Animator> caterpillar1Animation, caterpillar2Animation;
    WeakRef<VehicleDriver> vehicleDriver;

    void OnCreate() override;
    void OnFrame() override;
};

}  // namespace Game
