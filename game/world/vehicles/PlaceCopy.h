#pragma once

#include "game/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// An effect, a wreck or the like, switched on at a place; none without an original. It goes after so many
/// seconds, or with none of them by itself.
SceneObject* PlaceCopy(const SceneObject* original, const Vector3& position, const Quaternion& rotation,
                       float lasts = 0);

}  // namespace Game
