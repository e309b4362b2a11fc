#pragma once

#include "game/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

// Where people stand after a ride, so that nobody ends up in a wall, in the ground or on his head.

/// At the point, or when that is taken, on the other side of the vehicle, behind or before it, or on its
/// roof.
void StandOnFreeGround(SceneObject& person, const SceneObject& point, const SceneObject* vehicle);

/// Upright where the animation has left his hips.
void StandWhereHeLies(SceneObject& person);

}  // namespace Game
