#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

// Where people stand after a ride, so that nobody ends up in a wall, in the ground or on his head.

/// At the point, or when that is taken or shut in, on the other side of the vehicle, behind or before it, on
/// open ground further away, or on its roof.
void StandOnFreeGround(SceneObject& person, const SceneObject& point, const SceneObject* vehicle);

/// An arm's length before the other, looking the same way. That one turns when somebody stands there already;
/// in his place where there is no room at all.
void StandBefore(SceneObject& person, SceneObject& other);

/// Upright where the animation has left his hips.
void StandWhereHeLies(SceneObject& person);

}  // namespace Game
