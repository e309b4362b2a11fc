#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

// Finds places where people can stand after a ride, so that nobody ends up in a wall, in the ground or on his
// head.

/// Puts a person at the point. If something stands there, or there is no way out, puts him on the other side
/// of the vehicle, behind it or in front of it, on open ground further away, or at last on its roof.
void StandOnFreeGround(SceneObject& person, const SceneObject& point, const SceneObject* vehicle);

/// Puts `person` an arm's length in front of `other`, facing the same way. If there is no room in front of
/// `other`, turns `other` to a side with room. If no side has room, both stand in the same place.
void StandBefore(SceneObject& person, SceneObject& other);

/// Puts a person upright on the ground where the animation has left his hips.
void StandWhereHeLies(SceneObject& person);

}  // namespace Game
