#pragma once

#include <memory>

#include "platform/core/Math.h"

class btCollisionShape;

namespace platform {

class Collider;

/// Creates the Bullet shape of a collider, scaled like its object. If `isMoving` is set, a mesh is replaced
/// with its convex hull, because Bullet can't let two triangle meshes collide.
std::unique_ptr<btCollisionShape> MakeShape(const Collider& collider, const Vector3& scale, bool isMoving);

}  // namespace platform
