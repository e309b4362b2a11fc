#pragma once

#include "game/base/Static.h"
#include "platform/scene/Component.h"

namespace Game {

/// Sets how many people there are in the streets. VehiclesDensity has no effect yet.
class RemoteParametersController : public Component {
public:
    static void Describe(TypeBuilder<RemoteParametersController>& type);
    static inline Static<int32_t> PedestriansDensity{10}, VehiclesDensity{10};

    void GetRemoteParameters() {}  ///< does nothing: the numbers are fixed
};

}  // namespace Game
