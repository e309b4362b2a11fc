#include "game/multiplayer/TPCameraController.h"
#include "game/multiplayer/TPCharacterController.h"
#include "platform/cameras/CameraRig.h"
#include "platform/cameras/CameraStages.h"
#include "platform/input/Input.h"
#include "platform/physics/Walker.h"
#include "platform/render/Camera.h"
#include "tests/game/GameTest.h"

namespace Game {

class WalkingTest : public GameTest {
protected:
    WalkingTest() {
        auto ground = World::Current().Create("Ground");
        ground->SetPosition({0, -0.5f, 0});
        auto solid = ground->Add<Collider>();
        solid->size = {100, 1, 100};
        solid->Reshape();
        walker = World::Current().Create("Walker");
        walker->Add<Walker>();
        camera = World::Current().Create("Camera");
        camera->Add<Camera>();
    }
    void ExpectAt(float x, float z) const {
        EXPECT_NEAR(walker->Position().x, x, 0.3f);
        EXPECT_NEAR(walker->Position().z, z, 0.3f);
    }

    Ref<SceneObject> walker, camera;
    Input& input = Input::Current();
};

TEST_F(WalkingTest, WalksTheWayTheCameraLooks) {
    camera->SetRotation(Quaternion::FromEuler({20, 90, 0}));
    walker->Add<TPCharacterController>();
    input.Press(Key::W);
    app.Advance(1s);
    ExpectAt(6, 0);
    input.Press(Key::S);  // both: nowhere
    app.Advance(1s);
    ExpectAt(6, 0);
    input.Release(Key::W);
    input.Release(Key::S);
    input.Press(Key::D);
    app.Advance(1s);
    ExpectAt(6, -6);
}

TEST_F(WalkingTest, TheMouseCirclesAroundThePlayerUnlessHeIsBusy) {
    auto rig = camera->Add<CameraRig>();
    auto orbit = std::make_shared<OrbitStage>();
    rig->stages = {orbit};
    camera->Add<TPCameraController>();
    walker->Add<TPCharacterController>();
    app.Advance(20ms);
    auto height = orbit->height;
    input.PointerMove(input.MousePosition() + Vector2{100, 10});
    app.Advance(20ms);
    EXPECT_FLOAT_EQ(orbit->angle, 90);
    EXPECT_LT(orbit->height, height);
    TimeHold coveringPage;
    coveringPage.Take();
    input.PointerMove(input.MousePosition() + Vector2{100, 0});
    app.Advance(20ms);
    EXPECT_FLOAT_EQ(orbit->angle, 90);
}

}  // namespace Game
