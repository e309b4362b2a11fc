#pragma once

#include "game/base/Static.h"
#include "platform/scene/Component.h"

namespace Game {

/// How many people and cars there are in the streets.
class RemoteParametersController : public Component {
public:
    static void Describe(TypeBuilder<RemoteParametersController>& type);
    static inline Static<int32_t> PedestriansDensity{10}, VehiclesDensity{10};

    void GetRemoteParameters() {}  ///< does nothing: the numbers are fixed
};

}  // namespace Game
