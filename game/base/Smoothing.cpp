/*
 * Moves floats, vectors and rotations towards a target by a share or over time. The rotation Mix()
 * and TurnTowards() take a share from 0 to 1 and remember nothing. Smooth() carries its state in
 * the caller's `velocity`, so each moving value needs its own. The vector version runs the float
 * version once per axis.
 */
#include "game/base/Smoothing.h"

#include "platform/scene/SceneObject.h"

namespace Game {

float AngleBetween(Vector2 a, Vector2 b) {
    constexpr float Least = 1e-15f;
    auto lengths = std::sqrt((a.x * a.x + a.y * a.y) * (b.x * b.x + b.y * b.y));
    // Avoids a division by zero for vectors without a direction.
    if (lengths < Least) return 0;
    // Rounding can push the quotient just past 1, where acos would return NaN.
    return std::acos(std::clamp((a.x * b.x + a.y * b.y) / lengths, -1.0f, 1.0f)) / DegreesToRadians;
}

Quaternion Mix(const Quaternion& from, const Quaternion& to, float share) {
    share = Share(share);
    // A quaternion and its negative are the same rotation. Flipping the sign takes the shorter
    // way.
    auto sign = from.x * to.x + from.y * to.y + from.z * to.z + from.w * to.w < 0 ? -1.0f : 1.0f;
    auto mix = [&](float a, float b) { return a + (sign * b - a) * share; };
    Quaternion mixed{mix(from.x, to.x), mix(from.y, to.y), mix(from.z, to.z), mix(from.w, to.w)};
    auto length = std::sqrt(mixed.x * mixed.x + mixed.y * mixed.y + mixed.z * mixed.z + mixed.w * mixed.w);
    // Unit quaternions never get here: after the flip, their mix is at least about 0.7 long.
    if (length < 1e-6f) return to;
    return {mixed.x / length, mixed.y / length, mixed.z / length, mixed.w / length};
}

void TurnTowards(SceneObject& who, const Vector3& direction, float share) {
    auto forward = Mix(who.Rotation() * Vector3{0, 0, 1}, direction, share);
    // Without height, the object stays upright. Opposite directions mixed by 0.5 cancel out, and
    // then the rotation stays as it is.
    forward.y = 0;
    if (forward.Length() > 1e-3f) who.SetRotation(Quaternion::LookAlong(Normalized(forward)));
}

Quaternion FromUpTo(const Vector3& direction) {
    auto axis = Cross({0, 1, 0}, direction);
    auto angle = std::atan2(axis.Length(), direction.y) / DegreesToRadians;
    // Straight up or down, the cross product is zero and gives no axis. The x axis then serves for
    // the turn by 0 or 180 degrees.
    return Quaternion::AngleAxis(angle, axis.Length() > 1e-6f ? Normalized(axis) : Vector3{1, 0, 0});
}

float Smooth(float current, float target, float& velocity, float smoothTime, float seconds) {
    if (seconds <= 0) return current;
    auto w = 2 / std::max(smoothTime, 1e-4f), x = w * seconds;
    // Approximates exp(-x) and stays between 0 and 1 for long frames too. From 0 to 10 with
    // smoothTime 1 and 0.5 seconds, x is 1, `fading` 0.368 and the result about 2.6.
    auto fading = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    auto change = current - target;
    auto step = (velocity + w * change) * seconds;
    velocity = (velocity - w * step) * fading;
    auto result = target + (change + step) * fading;
    // Both comparisons agree when the result has passed the target. Then it stops there, without
    // leftover velocity.
    if ((target > current) != (result > target)) return result;
    velocity = 0;
    return target;
}

Vector3 Smooth(const Vector3& current, const Vector3& target, Vector3& velocity, float smoothTime,
               float seconds) {
    return {Smooth(current.x, target.x, velocity.x, smoothTime, seconds),
            Smooth(current.y, target.y, velocity.y, smoothTime, seconds),
            Smooth(current.z, target.z, velocity.z, smoothTime, seconds)};
}

}  // namespace Game
