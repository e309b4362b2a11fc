#include "game/multiplayer/TPCameraController.h"
#include "game/multiplayer/TPCharacterController.h"
#include "platform/cameras/CameraRig.h"
#include "platform/cameras/CameraStages.h"
#include "tests/game/WalkerTest.h"

namespace Game {

using WalkingTest = WalkerTest;

TEST_F(WalkingTest, WalksTheWayTheCameraLooks) {
    camera->SetRotation(Quaternion::FromEuler({20, 90, 0}));
    walker->Add<TPCharacterController>();
    input.Press(Key::W);
    app.Advance(1s);
    ExpectAt(6, 0);
    input.Press(Key::S);  // opposite keys cancel each other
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
