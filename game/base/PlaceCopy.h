#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Gives an object the position and rotation of the object `place`.
void PutAt(SceneObject& object, const SceneObject& place);

/// Copies an object to a position. The copy is active if the original is.
SceneObject* CopyTo(const SceneObject& original, const Vector3& position, const Quaternion& rotation,
                    SceneObject* parent = nullptr);

/// Places an active copy of an effect, a wreck or the like. The original's own rotation is added to
/// `rotation`. The copy is destroyed after `lasts` seconds; 0: never. Returns null if the original is
/// null.
SceneObject* PlaceCopy(const SceneObject* original, const Vector3& position, const Quaternion& rotation,
                       float lasts = 0);

}  // namespace Game
