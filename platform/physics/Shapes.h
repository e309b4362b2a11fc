#pragma once

#include <memory>

#include "platform/core/Math.h"

class btCollisionShape;

namespace platform {

class Collider;

/// The form of a collider as Bullet knows it, scaled like its object. A moving mesh is its convex hull:
/// Bullet cannot let two hollow ones collide.
std::unique_ptr<btCollisionShape> MakeShape(const Collider& collider, const Vector3& scale, bool isMoving);

}  // namespace platform
