#pragma once

#include <algorithm>

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"

// Functions that mix two values, or move a value towards another one from frame to frame.

namespace platform {
class SceneObject;
}

namespace Game {

inline float Share(float value) { return std::clamp(value, 0.0f, 1.0f); }
inline float Mix(float from, float to, float share) { return from + (to - from) * Share(share); }
inline Vector3 Mix(const Vector3& from, const Vector3& to, float share) {
    return from + (to - from) * Share(share);
}
/// Moves a value towards `to` by at most `most`, without passing it.
inline float MoveTowards(float from, float to, float most) {
    return std::abs(to - from) <= most ? to : from + (to > from ? most : -most);
}
/// Mixes two angles in degrees, in the shorter direction around the circle.
inline float MixAngle(float from, float to, float share) {
    return from + std::remainder(to - from, 360.0f) * Share(share);
}
float AngleBetween(Vector2 a, Vector2 b);  ///< degrees from 0 to 180; 0 if one of the vectors is zero
Quaternion Mix(const Quaternion& from, const Quaternion& to, float share);
/// Turns an upright object by a share (0 to 1) towards a direction, but only a little if that lies behind it.
void TurnTowards(SceneObject& who, const Vector3& direction, float share);
/// The rotation that turns the vector (0, 1, 0) into `direction`, which must have the length 1.
Quaternion FromUpTo(const Vector3& direction);

/// Moves a value smoothly to a target in about `smoothTime` seconds, without passing it. Call it in each
/// frame: `seconds` is the time since the last call, and `velocity` must be kept for the next one.
float Smooth(float current, float target, float& velocity, float smoothTime, float seconds);
Vector3 Smooth(const Vector3& current, const Vector3& target, Vector3& velocity, float smoothTime,
               float seconds);

}  // namespace Game
