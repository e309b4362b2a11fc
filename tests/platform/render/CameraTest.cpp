#include <gtest/gtest.h>

#include "platform/render/Camera.h"
#include "platform/render/Scenery.h"
#include "tests/support/TestApp.h"

namespace platform {
namespace {

class CameraTest : public testing::Test {
protected:
    CameraTest() {
        Screen::Current().Resize(200, 100);
        camera = World::Current().Create("Camera")->Add<Camera>();
        camera->fieldOfView = 90;
        camera->Owner().SetPosition({10, 0, 0});
        camera->Owner().SetLocalEuler({0, 90, 0});  // looks along x
    }

    static void ExpectNear(const Vector3& value, const Vector3& expected) {
        EXPECT_LT((value - expected).Length(), 1e-3f) << value.x << ' ' << value.y << ' ' << value.z;
    }

    TestApp app;
    Camera* camera;
};

TEST_F(CameraTest, FindsPlacesOnTheScreenAndBack) {
    ExpectNear(camera->ToScreen({15, 0, 0}), {100, 50, 5});
    ExpectNear(camera->ToScreen({15, 5, -10}), {200, 100, 5});  // the upper right corner
    EXPECT_LT(camera->ToScreen({5, 0, 0}).z, 0);

    Vector3 place{17, 2, 3};
    auto seen = camera->ToScreen(place);
    ExpectNear(camera->ToWorld({seen.x, seen.y}, seen.z), place);
    auto ray = camera->RayThrough({seen.x, seen.y});
    ExpectNear(ray.At((place - ray.from).Length()), place);
}

TEST_F(CameraTest, TheOneInFrontIsShownThenTheOneEnabledLast) {
    auto second = World::Current().Create("Second")->Add<Camera>();
    auto& scenery = Scenery::Current();
    EXPECT_EQ(scenery.CurrentCamera(), second);
    camera->depth = 1;
    EXPECT_EQ(scenery.CurrentCamera(), camera);
    camera->SetEnabled(false);
    EXPECT_EQ(scenery.CurrentCamera(), second);
    second->SetEnabled(false);
    EXPECT_EQ(scenery.CurrentCamera(), nullptr);
}

}  // namespace
}  // namespace platform
