#include "game/world/people/VectorExtensionMethods.h"

#include "game/world/people/Extensions.h"

namespace Game::VectorExtensionMethods {

Vector3 Direction(const Vector3& v) {
    constexpr float Least = 1e-5f;
    auto length = v.Length();
    return length > Least ? v * (1 / length) : Vector3();
}

Vector3 RandomVector3(const Vector3& a, const Vector3& b) { return Extensions::Random(a, b); }

Vector3 NearestPointOnAxis(const Vector3& axisDirection, const Vector3& point, bool isNormalized) {
    auto axis = isNormalized ? axisDirection : Direction(axisDirection);
    return axis * Dot(point, axis);
}

Vector3 NearestPointOnLine(const Vector3& lineDirection, const Vector3& point, const Vector3& pointOnLine,
                           bool isNormalized) {
    return pointOnLine + NearestPointOnAxis(lineDirection, point - pointOnLine, isNormalized);
}

}  // namespace Game::VectorExtensionMethods
