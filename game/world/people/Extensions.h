#pragma once

#include <string>
#include <string_view>

#include "game/base/Namespaces.h"
#include "platform/animation/Curve.h"
#include "platform/core/Clock.h"
#include "platform/core/Math.h"
#include "platform/physics/Body.h"

namespace platform {
class Animator;
class Camera;
class Rectangle;
}  // namespace platform

namespace Game {

/// A 2D vector of integers.
struct Vector2Int {
    int32_t x = 0, y = 0;
    friend bool operator==(const Vector2Int&, const Vector2Int&) = default;
};

namespace Extensions {

constexpr std::string_view DATE_TIME_FILE_FORMAT = "yyyy-MM-dd-HHmmss";

std::string KiloFormat(int32_t num);  ///< 9,999 or 12.35K or 1.23M
std::string ToFileName(const DateTime& time);

bool IsVectorZero(Vector2Int v);
bool IsVectorZero(Vector2 v);
bool IsVectorZero(const Vector3& v);

// Random values between two limits. Integers are always less than the upper limit.
int32_t Random(Vector2Int v);  ///< between its two components
Vector2Int Random(Vector2Int min, Vector2Int max);
Vector2Int Random(Vector2Int v, int32_t max);
float Random(Vector2 v);
Vector2 Random(Vector2 min, Vector2 max);
Vector2 Random(Vector2 v, float max);
Vector3 Random(const Vector3& min, const Vector3& max);
Vector3 Random(const Vector3& v, float max);

Vector3 RoundZeroValues(const Vector3& v);  ///< replaces negative components by 0

void CopyLocalValues(SceneObject& t, const SceneObject& copyFrom);
/// The first object of this name below `t`, in hierarchy order. Null when there is none.
SceneObject* FindChildRecursively(SceneObject& t, std::string_view childName, bool includeParent = false);

void AddForce(Body& body, const Vector3& force, PushKind mode = PushKind::Force, bool relative = false);
void AddTorque(Body& body, const Vector3& torque, PushKind mode = PushKind::Force, bool relative = false);
inline void AddForce(Body& body, float x, float y, float z, PushKind mode = PushKind::Force,
                     bool relative = false) {
    AddForce(body, {x, y, z}, mode, relative);
}
inline void AddTorque(Body& body, float x, float y, float z, PushKind mode = PushKind::Force,
                      bool relative = false) {
    AddTorque(body, {x, y, z}, mode, relative);
}

bool HasAnimation(const Animator& animation, std::string_view name);
/// Returns how many corners of the rectangle are on the screen.
int32_t IsVisibleCorners(Rectangle& rectangle, const Camera* camera = nullptr);
bool IsFullyVisible(Rectangle& rectangle, const Camera* camera = nullptr);
bool Equals(const Color& a, const Color& other, bool ignoreAlpha);

void MakeLinear(Curve& curve);  ///< straight lines from key to key
inline Curve& AsLinear(Curve& curve) { return MakeLinear(curve), curve; }
inline void DoLinear(Curve& curve) { MakeLinear(curve); }

}  // namespace Extensions
}  // namespace Game
