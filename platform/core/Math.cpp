/*
 * Implements the rotations and matrices behind the scene's geometry and describes the fields of
 * the math types for stored data. Rotations are quaternions that are expected to have length 1;
 * Euler angles and directions are converted to and from them here. FromPose() turns position,
 * rotation and scale into a matrix, products combine matrices, and Apply() and Inverse() work on
 * such poses. Vectors are columns, so in a product the right factor acts first.
 */
#include "platform/core/Math.h"

#include <cstring>

#include "platform/core/TypeOf.h"

namespace platform {
namespace {

// fmod() keeps the sign of its argument, so negative results need one more turn: -90 stays -90 and
// becomes 270, while 725 becomes 5.
float InFullTurn(float degrees) {
    auto turned = std::fmod(degrees, 360.0f);
    if (turned < 0) turned += 360;
    // Rounding can turn 0 into an angle just below 360.
    return turned > 359.9999f || turned < 0.0001f ? 0.0f : turned;
}

}  // namespace

void Vector2::Describe(TypeBuilder<Vector2>& type) { type.Field<&Vector2::x>().Field<&Vector2::y>(); }

void Vector3::Describe(TypeBuilder<Vector3>& type) {
    type.Field<&Vector3::x>().Field<&Vector3::y>().Field<&Vector3::z>();
}

void Vector4::Describe(TypeBuilder<Vector4>& type) {
    type.Field<&Vector4::x>().Field<&Vector4::y>().Field<&Vector4::z>().Field<&Vector4::w>();
}

void Color::Describe(TypeBuilder<Color>& type) {
    // The names are given explicitly because they differ from those of the members.
    type.Field("r", &Color::red).Field("g", &Color::green).Field("b", &Color::blue).Field("a", &Color::alpha);
}

void Rect::Describe(TypeBuilder<Rect>& type) {
    type.Field<&Rect::x>().Field<&Rect::y>().Field<&Rect::width>().Field<&Rect::height>();
}

void Quaternion::Describe(TypeBuilder<Quaternion>& type) {
    type.Field<&Quaternion::x>().Field<&Quaternion::y>().Field<&Quaternion::z>().Field<&Quaternion::w>();
}

Quaternion operator*(const Quaternion& a, const Quaternion& b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y - a.x * b.z + a.y * b.w + a.z * b.x,
            a.w * b.z + a.x * b.y - a.y * b.x + a.z * b.w, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

// Gives the same result as rotation * point * inverse, but with two cross products instead of two
// quaternion products. This holds only for a rotation of length 1.
Vector3 operator*(const Quaternion& rotation, const Vector3& point) {
    Vector3 axis{rotation.x, rotation.y, rotation.z};
    auto twist = Cross(axis, point) * 2;
    return point + twist * rotation.w + Cross(axis, twist);
}

Quaternion Quaternion::AngleAxis(float degrees, const Vector3& axis) {
    // A quaternion holds the sine and cosine of half the angle: 90 degrees about y gives about {0,
    // 0.707, 0, 0.707}.
    auto half = degrees * DegreesToRadians / 2;
    auto scaled = Normalized(axis) * std::sin(half);
    return {scaled.x, scaled.y, scaled.z, std::cos(half)};
}

Quaternion Quaternion::FromEuler(const Vector3& degrees) {
    // The rightmost factor acts first, which gives the order z, x, y. ToEuler() relies on this
    // order.
    return AngleAxis(degrees.y, {0, 1, 0}) * AngleAxis(degrees.x, {1, 0, 0}) *
           AngleAxis(degrees.z, {0, 0, 1});
}

Vector3 Quaternion::ToEuler() const {
    auto sinX = 2 * (w * x - y * z);
    Vector3 radians;
    if (std::abs(sinX) > 0.999999f) {  // gimbal lock: y and z turn about the same axis, so z can be 0
        // For example, FromEuler({90, 30, 0}) has sinX = 1 and y / w = tan(15 degrees), so y is 2
        // * 15 = 30 again. With a z angle, the result differs from the input but is the same
        // rotation.
        radians = {std::copysign(Pi / 2, sinX), 2 * std::atan2(y, w), 0};
    } else {
        radians = {std::asin(sinX), std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y)),
                   std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z))};
    }
    auto degrees = radians * (1 / DegreesToRadians);
    return {InFullTurn(degrees.x), InFullTurn(degrees.y), InFullTurn(degrees.z)};
}

Quaternion Quaternion::LookAlong(const Vector3& forward, const Vector3& up) {
    auto z = Normalized(forward);
    // Normalized() returns zero for a vector that is too short to have a direction; the result is
    // then no rotation.
    if (z == Vector3{}) return {};
    auto x = Normalized(Cross(up, z));
    // The cross product vanishes if forward is parallel to up. With the default up, the x axis is
    // perpendicular to forward in that case.
    if (x == Vector3{}) x = {1, 0, 0};
    auto y = Cross(z, x);
    auto trace = x.x + y.y + z.z;
    // Each branch computes one component from a square root and divides by it to get the others.
    // The conditions pick one that isn't near 0. Looking along {0, 0, -1} gives x = {-1, 0, 0}, y
    // = {0, 1, 0} and trace = -1, so the branch for y is taken: s = 4 and the result is {0, 1, 0,
    // 0}, half a turn about y.
    if (trace > 0) {
        auto s = std::sqrt(trace + 1) * 2;
        return {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
    }
    if (x.x > y.y && x.x > z.z) {
        auto s = std::sqrt(1 + x.x - y.y - z.z) * 2;
        return {s / 4, (y.x + x.y) / s, (z.x + x.z) / s, (y.z - z.y) / s};
    }
    if (y.y > z.z) {
        auto s = std::sqrt(1 + y.y - x.x - z.z) * 2;
        return {(y.x + x.y) / s, s / 4, (z.y + y.z) / s, (z.x - x.z) / s};
    }
    auto s = std::sqrt(1 + z.z - x.x - y.y) * 2;
    return {(z.x + x.z) / s, (z.y + y.z) / s, s / 4, (x.y - y.x) / s};
}

Matrix4 Matrix4::FromPose(const Vector3& position, const Quaternion& rotation, const Vector3& scale) {
    // The rotated and scaled axes, written out because this is faster than rotating three vectors.
    auto [rx, ry, rz, rw] = rotation;
    auto twice = scale * 2;
    Vector3 x{scale.x - (ry * ry + rz * rz) * twice.x, (rz * rw + rx * ry) * twice.x,
              (rx * rz - ry * rw) * twice.x};
    Vector3 y{(rx * ry - rz * rw) * twice.y, scale.y - (rx * rx + rz * rz) * twice.y,
              (rx * rw + ry * rz) * twice.y};
    Vector3 z{(ry * rw + rx * rz) * twice.z, (ry * rz - rx * rw) * twice.z,
              scale.z - (rx * rx + ry * ry) * twice.z};
    return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, position.x, position.y, position.z, 1}};
}

Matrix4 Matrix4::Perspective(float verticalDegrees, float aspect, float nearest, float farthest) {
    auto scale = 1 / std::tan(verticalDegrees * DegreesToRadians / 2);
    auto depth = farthest - nearest;
    // The 1 in the third column copies z to w, so that the division by w makes distant things
    // smaller. Depth then runs from -1 to 1: with nearest = 1 and farthest = 3 the entries are 2
    // and -3, so z = 1 gives -1 / 1 = -1 and z = 3 gives 3 / 3 = 1.
    return {{scale / aspect, 0, 0, 0, 0, scale, 0, 0, 0, 0, (farthest + nearest) / depth, 1, 0, 0,
             -2 * farthest * nearest / depth, 0}};
}

// Computes whole columns, because the processor can multiply and add four floats at once.
Matrix4 operator*(const Matrix4& a, const Matrix4& b) {
    using Column = float __attribute__((vector_size(16)));
    Column of[4], columns[4];
    // Copied because the array needn't have the 16-byte alignment that a Column requires.
    std::memcpy(of, a.m.data(), sizeof of);
#pragma GCC unroll 4
    for (int i = 0; i < 4; ++i) {
        auto by = &b.m[4 * i];
        // Column i of the product is a applied to column i of b, that is, a's columns weighted by
        // its four numbers.
        columns[i] = of[0] * by[0] + of[1] * by[1] + of[2] * by[2] + of[3] * by[3];
    }
    Matrix4 result;
    std::memcpy(result.m.data(), columns, sizeof columns);
    return result;
}

// Treats the point as having w = 1 and ignores the fourth row, so it doesn't do the division that
// a Perspective() matrix needs.
Vector3 Matrix4::Apply(const Vector3& p) const {
    return {m[0] * p.x + m[4] * p.y + m[8] * p.z + m[12], m[1] * p.x + m[5] * p.y + m[9] * p.z + m[13],
            m[2] * p.x + m[6] * p.y + m[10] * p.z + m[14]};
}

Matrix4 Matrix4::Inverse() const {
    Vector3 x{m[0], m[1], m[2]}, y{m[4], m[5], m[6]}, z{m[8], m[9], m[10]}, position{m[12], m[13], m[14]};
    auto determinant = Dot(x, Cross(y, z));
    // A scale of 0 on some axis can't be undone; the result is then the identity matrix.
    if (determinant == 0) return {};
    auto rowX = Cross(y, z) * (1 / determinant), rowY = Cross(z, x) * (1 / determinant),
         rowZ = Cross(x, y) * (1 / determinant);
    // The rows undo the axes, and the last column undoes the position. With scale 2 and position
    // {4, 0, 0}, the determinant is 8, rowX is {4, 0, 0} / 8 = {0.5, 0, 0} and the new x position
    // is -2.
    return {{rowX.x, rowY.x, rowZ.x, 0, rowX.y, rowY.y, rowZ.y, 0, rowX.z, rowY.z, rowZ.z, 0,
             -Dot(rowX, position), -Dot(rowY, position), -Dot(rowZ, position), 1}};
}

}  // namespace platform
