#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"

namespace Game::VectorExtensionMethods {

inline Vector2 xy(const Vector3& v) { return {v.x, v.y}; }
inline Vector3 WithX(const Vector3& v, float x) { return {x, v.y, v.z}; }
inline Vector3 WithY(const Vector3& v, float y) { return {v.x, y, v.z}; }
inline Vector3 WithZ(const Vector3& v, float z) { return {v.x, v.y, z}; }
inline Vector2 WithX(Vector2 v, float x) { return {x, v.y}; }
inline Vector2 WithY(Vector2 v, float y) { return {v.x, y}; }
inline Vector3 WithZ(Vector2 v, float z) { return {v.x, v.y, z}; }

Vector3 RandomVector3(const Vector3& a, const Vector3& b);  ///< each component lies between those of a and b
/// Returns `v` scaled to a length of 1, or zero if `v` is shorter than a hundredth of a millimetre.
Vector3 Direction(const Vector3& v);
Vector3 NearestPointOnAxis(const Vector3& axisDirection, const Vector3& point, bool isNormalized = false);
Vector3 NearestPointOnLine(const Vector3& lineDirection, const Vector3& point, const Vector3& pointOnLine,
                           bool isNormalized = false);

}  // namespace Game::VectorExtensionMethods
