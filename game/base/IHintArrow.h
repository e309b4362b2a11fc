#pragma once

#include "platform/scene/SceneObject.h"

namespace Game {

/// The arrow that shows the player the way, for those who know where he is: on foot or in a vehicle.
class IHintArrow {
public:
    virtual ~IHintArrow() = default;
    virtual void SetVehicleView(platform::SceneObject* above) = 0;  ///< none: above where it is
    virtual void SetPlayerView() = 0;
    /// Which way a driver who stands on a road has to go; zero when he is free to choose.
    virtual platform::Vector3 LeadsFrom(const platform::Vector3& road) = 0;
};

}  // namespace Game
