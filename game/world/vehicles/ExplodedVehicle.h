#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Body;
}

namespace Game {

/// A wreck whose parts fly away. It disappears after a while.
class ExplodedVehicle : public Component {
public:
    static void Describe(TypeBuilder<ExplodedVehicle>& type);

    float explosionRadius = 5;
    float minPower = 5, maxPower = 10;  ///< m/s at which the parts fly away
    float destroyAfter = 30;            ///< seconds until it disappears

    std::vector<WeakRef<Body>> vehicleParts;

    void OnStart() override;
    void OnFrame() override;
};

}  // namespace Game
