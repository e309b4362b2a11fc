#pragma once

#include <algorithm>

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"

// How values come closer to others from frame to frame.

namespace platform {
class SceneObject;
}

namespace Game {

inline float Share(float value) { return std::clamp(value, 0.0f, 1.0f); }
inline float Mix(float from, float to, float share) { return from + (to - from) * Share(share); }
inline Vector3 Mix(const Vector3& from, const Vector3& to, float share) {
    return from + (to - from) * Share(share);
}
/// By at most so much, and exactly there in the end.
inline float MoveTowards(float from, float to, float most) {
    return std::abs(to - from) <= most ? to : from + (to > from ? most : -most);
}
/// Along the shorter arc; degrees.
inline float MixAngle(float from, float to, float share) {
    return from + std::remainder(to - from, 360.0f) * Share(share);
}
float AngleBetween(Vector2 a, Vector2 b);  ///< degrees from 0 to 180; 0 when one of them is zero
Quaternion Mix(const Quaternion& from, const Quaternion& to, float share);
/// Turns who stands upright by a share of the way to where a direction leads.
void TurnTowards(SceneObject& who, const Vector3& direction, float share);
/// Turns what points up to where the direction of length 1 points.
Quaternion FromUpTo(const Vector3& direction);

/// Gets there in about the given time, without a jerk and without passing it. The velocity is kept for the
/// next call.
float Smooth(float current, float target, float& velocity, float smoothTime, float seconds);
Vector3 Smooth(const Vector3& current, const Vector3& target, Vector3& velocity, float smoothTime,
               float seconds);

}  // namespace Game
