/*
 * Checks rotations, Euler angles, view directions and poses by applying them to vectors and
 * comparing where these end up. That avoids comparing quaternions or angles directly where several
 * of them mean the same rotation.
 */
#include <gtest/gtest.h>

#include "platform/core/Math.h"

namespace platform {
namespace {

// Measures the distance between the two points, not each coordinate. A result that is not a number
// fails too, because it is never less than the tolerance.
void ExpectNear(const Vector3& a, const Vector3& b, float tolerance = 1e-4f) {
    EXPECT_LT((a - b).Length(), tolerance)
        << a.x << ' ' << a.y << ' ' << a.z << " beside " << b.x << ' ' << b.y << ' ' << b.z;
}

TEST(MathTest, TurnsLeftHanded) {
    ExpectNear(Quaternion::FromEuler({0, 90, 0}) * Vector3{0, 0, 1}, {1, 0, 0});   // to the right
    ExpectNear(Quaternion::FromEuler({90, 0, 0}) * Vector3{0, 0, 1}, {0, -1, 0});  // down
    ExpectNear(Quaternion::FromEuler({0, 0, 90}) * Vector3{1, 0, 0}, {0, 1, 0});
}

TEST(MathTest, EulerAnglesComeBack) {
    const Vector3 exact[] = {{0, 0, 0}, {10, 20, 30}, {0, 270, 0}, {300, 350, 5}, {0, 180, 0}, {45, 0, 359}};
    for (auto& angles : exact) ExpectNear(Quaternion::FromEuler(angles).ToEuler(), angles, 0.01f);

    // Other angles, also straight up and down, come back as angles in [0, 360) that give the same rotation.
    for (float x = -180; x <= 180; x += 15) {
        for (float y = -180; y <= 180; y += 45) {
            for (float z = -180; z <= 180; z += 45) {
                auto rotation = Quaternion::FromEuler({x, y, z});
                // The angles may differ from those put in: 120, 0, 0 is the same rotation as 60,
                // 180, 180. Straight up or down, y and z turn about the same axis, so many pairs
                // fit.
                auto angles = rotation.ToEuler();
                for (auto angle : {angles.x, angles.y, angles.z}) EXPECT_TRUE(angle >= 0 && angle < 360);
                auto again = Quaternion::FromEuler(angles);
                // Two axes are enough, as the third follows from them.
                ExpectNear(again * Vector3{0, 0, 1}, rotation * Vector3{0, 0, 1}, 0.003f);
                ExpectNear(again * Vector3{0, 1, 0}, rotation * Vector3{0, 1, 0}, 0.003f);
            }
        }
    }
}

TEST(MathTest, LooksAlongAnyDirection) {
    const Vector3 directions[] = {{0, 0, 1}, {0, 0, -1}, {1, 0, 0}, {-1, 0.5f, -1},
                                  {0, 1, 0}, {0, -3, 0}, {1, 2, -3}};
    // Straight up and down are among these, where the usual upward direction gives no hint how to
    // roll.
    for (auto& direction : directions) {
        auto rotation = Quaternion::LookAlong(direction);
        ExpectNear(rotation * Vector3{0, 0, 1}, Normalized(direction));
        EXPECT_GE((rotation * Vector3{0, 1, 0}).y, -1e-5f);  // never upside down
    }
    // A zero vector has no direction and gives the default rotation.
    EXPECT_EQ(Quaternion::LookAlong({}), Quaternion());
}

TEST(MathTest, APoseAndItsInverseCancel) {
    auto pose = Matrix4::FromPose({1, 2, 3}, Quaternion::FromEuler({10, 20, 30}), {2, 1, 0.5f});
    // Scale and rotation leave the origin where it is, so this shows the translation alone.
    ExpectNear(pose.Apply({0, 0, 0}), {1, 2, 3});
    ExpectNear(pose.Inverse().Apply(pose.Apply({4, 5, 6})), {4, 5, 6});
    ExpectNear((pose * pose.Inverse()).Apply({4, 5, 6}), {4, 5, 6});
}

}  // namespace
}  // namespace platform
