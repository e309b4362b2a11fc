#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Moves it to where the place is, and turns it alike.
void PutAt(SceneObject& object, const SceneObject& place);

/// A copy that stands at a place, as active as its original.
SceneObject* CopyTo(const SceneObject& original, const Vector3& position, const Quaternion& rotation,
                    SceneObject* parent = nullptr);

/// An effect, a wreck or the like, switched on at a place and turned with it; none without an original. It
/// goes after so many seconds, or with none of them by itself.
SceneObject* PlaceCopy(const SceneObject* original, const Vector3& position, const Quaternion& rotation,
                       float lasts = 0);

}  // namespace Game
