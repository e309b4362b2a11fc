#pragma once

// Vectors, rotations and matrices. Coordinates are left-handed: x right, y up, z forward. Lengths are in
// metres, angles in degrees.

#include <algorithm>
#include <array>
#include <cmath>

namespace platform {

constexpr float Pi = 3.14159274f;
constexpr float DegreesToRadians = Pi / 180;

template <class T>
class TypeBuilder;

struct Vector2 {
    static void Describe(TypeBuilder<Vector2>& type);
    float x = 0, y = 0;
    friend bool operator==(const Vector2&, const Vector2&) = default;
    friend Vector2 operator+(Vector2 a, Vector2 b) { return {a.x + b.x, a.y + b.y}; }
    friend Vector2 operator-(Vector2 a, Vector2 b) { return {a.x - b.x, a.y - b.y}; }
    friend Vector2 operator*(Vector2 a, Vector2 b) { return {a.x * b.x, a.y * b.y}; }
    friend Vector2 operator*(Vector2 a, float s) { return {a.x * s, a.y * s}; }
    float Length() const { return std::sqrt(x * x + y * y); }
};

struct Vector3 {
    static void Describe(TypeBuilder<Vector3>& type);
    float x = 0, y = 0, z = 0;
    friend bool operator==(const Vector3&, const Vector3&) = default;
    friend Vector3 operator+(const Vector3& a, const Vector3& b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend Vector3 operator-(const Vector3& a, const Vector3& b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend Vector3 operator-(const Vector3& a) { return {-a.x, -a.y, -a.z}; }
    friend Vector3 operator*(const Vector3& a, const Vector3& b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
    friend Vector3 operator*(const Vector3& a, float s) { return {a.x * s, a.y * s, a.z * s}; }
    float Length() const { return std::sqrt(x * x + y * y + z * z); }
};
inline float Dot(const Vector3& a, const Vector3& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
inline Vector3 Cross(const Vector3& a, const Vector3& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline Vector3 Normalized(const Vector3& a) {
    auto length = a.Length();
    return length > 1e-6f ? a * (1 / length) : Vector3{};
}

/// A line from a point in a given direction. The direction must have length 1.
struct Ray {
    Vector3 from, direction{0, 0, 1};
    float length = 1000;  ///< metres
    Vector3 At(float distance) const { return from + direction * distance; }
};

struct Vector4 {
    static void Describe(TypeBuilder<Vector4>& type);
    float x = 0, y = 0, z = 0, w = 0;
    friend bool operator==(const Vector4&, const Vector4&) = default;
};

/// Components are from 0 to 1. In stored data they are named "r", "g", "b" and "a".
struct Color {
    static void Describe(TypeBuilder<Color>& type);
    float red = 1, green = 1, blue = 1, alpha = 1;
    friend bool operator==(const Color&, const Color&) = default;
    friend Color operator*(const Color& a, const Color& b) {
        return {a.red * b.red, a.green * b.green, a.blue * b.blue, a.alpha * b.alpha};
    }
};

/// A rectangle: the position of its lower left corner and its size. y points up.
struct Rect {
    static void Describe(TypeBuilder<Rect>& type);
    float x = 0, y = 0, width = 0, height = 0;
    friend bool operator==(const Rect&, const Rect&) = default;
    float Right() const { return x + width; }
    float Top() const { return y + height; }
    Vector2 Size() const { return {width, height}; }
    Vector2 Center() const { return {x + width / 2, y + height / 2}; }
    bool Contains(Vector2 point) const {
        return point.x >= x && point.x < Right() && point.y >= y && point.y < Top();
    }
};

/// A rotation. Euler angles are in degrees and rotate about z first, then x, then y. ToEuler() returns angles
/// from 0 to less than 360.
struct Quaternion {
    static void Describe(TypeBuilder<Quaternion>& type);
    float x = 0, y = 0, z = 0, w = 1;
    friend bool operator==(const Quaternion&, const Quaternion&) = default;

    static Quaternion FromEuler(const Vector3& degrees);
    static Quaternion AngleAxis(float degrees, const Vector3& axis);
    static Quaternion LookAlong(const Vector3& forward, const Vector3& up = {0, 1, 0});
    Vector3 ToEuler() const;
    Quaternion Inverse() const { return {-x, -y, -z, w}; }
    friend Quaternion operator*(const Quaternion& a, const Quaternion& b);
    friend Vector3 operator*(const Quaternion& rotation, const Vector3& point);
};

/// A 4x4 matrix, stored column by column, as OpenGL expects it.
struct Matrix4 {
    std::array<float, 16> m{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
    static Matrix4 FromPose(const Vector3& position, const Quaternion& rotation, const Vector3& scale);
    static Matrix4 Perspective(float verticalDegrees, float aspect, float nearest, float farthest);
    friend Matrix4 operator*(const Matrix4& a, const Matrix4& b);
    Vector3 Apply(const Vector3& point) const;
    Matrix4 Inverse() const;  ///< valid only for matrices that FromPose() can create
};

}  // namespace platform
