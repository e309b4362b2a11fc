#pragma once

#include "platform/scene/SceneObject.h"

namespace Game {

/// The arrow that shows the player the way. Vehicles call it when the player gets in or out.
class IHintArrow {
public:
    virtual ~IHintArrow() = default;
    /// Call this when the player gets into a vehicle. Shows the arrow over `above`, an object of the vehicle.
    /// If `above` is null, the arrow stays over the player, but higher than when he is on foot.
    virtual void SetVehicleView(platform::SceneObject* above) = 0;
    virtual void SetPlayerView() = 0;  ///< call this when the player gets out; shows the arrow over him
    /// The direction in which a driver at the position `road` must go to reach the arrow's goal. Its length
    /// isn't 1. It is zero if the arrow isn't shown or finds no way.
    virtual platform::Vector3 LeadsFrom(const platform::Vector3& road) = 0;
};

}  // namespace Game
