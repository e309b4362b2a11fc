#pragma once

#include "platform/scene/SceneObject.h"

namespace Game {

/// The arrow that shows the player the way. Vehicles call it when the player gets in or out.
class IHintArrow {
public:
    virtual ~IHintArrow() = default;
    /// Shows the arrow over the object `above`, a part of a vehicle. If `above` is null, the arrow stays
    /// over the player, but a little higher than for a walker.
    virtual void SetVehicleView(platform::SceneObject* above) = 0;
    virtual void SetPlayerView() = 0;  ///< shows the arrow over the player, who is on foot
    /// The direction in which a driver has to go from a place on a road. Not normalized. Zero if the
    /// arrow isn't shown or finds no way.
    virtual platform::Vector3 LeadsFrom(const platform::Vector3& road) = 0;
};

}  // namespace Game
