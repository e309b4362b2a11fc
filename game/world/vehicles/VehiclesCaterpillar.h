#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Animator;
}

namespace Game {

class VehicleDriver;

/// Moves the two tracks of a machine as fast as it drives.
class VehiclesCaterpillar : public Component {
public:
    static void Describe(TypeBuilder<VehiclesCaterpillar>& type);

    Ref<Animator> caterpillar1Animation, caterpillar2Animation;
    WeakRef<VehicleDriver> vehicleDriver;

    void OnCreate() override;
    void OnFrame() override;
};

}  // namespace Game
