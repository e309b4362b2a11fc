#include <gtest/gtest.h>
#include <random>

#include "platform/render/Bounds.h"

namespace platform {
namespace {

/// For random cameras: bounds with a point on the screen are in sight, bounds far outside it are not.
TEST(SightTest, MeetsAllThatShows) {
    std::mt19937 chance(7);
    auto pick = [&](float from, float to) { return std::uniform_real_distribution(from, to)(chance); };
    auto pickPlace = [&](float reach) {
        return Vector3{pick(-reach, reach), pick(-reach, reach), pick(-reach, reach)};
    };
    int shown = 0, leftOut = 0;
    for (int round = 0; round < 20'000; ++round) {
        auto eye = pickPlace(20);
        auto rotation = Quaternion::FromEuler({pick(-90, 90), pick(0, 360), 0});
        auto toScreen = Matrix4::Perspective(pick(20, 100), pick(0.5f, 2.5f), 0.1f, 60) *
                        Matrix4::FromPose(eye, rotation, {1, 1, 1}).Inverse();
        Bounds bounds{pickPlace(60), pick(0.1f, 20)};
        auto isMet = Frustum(toScreen, eye).Intersects(bounds);

        auto point = bounds.center + Normalized(pickPlace(1)) * (bounds.radius * 0.99f);
        auto& m = toScreen.m;
        auto w = m[3] * point.x + m[7] * point.y + m[11] * point.z + m[15];
        auto at = toScreen.Apply(point);
        if (std::abs(at.x) < w && std::abs(at.y) < w && std::abs(at.z) < w) {
            ++shown;
            ASSERT_TRUE(isMet) << "round " << round;
        }
        leftOut += !isMet;
    }
    EXPECT_GT(shown, 500);
    EXPECT_GT(leftOut, 10'000);
}

}  // namespace
}  // namespace platform
