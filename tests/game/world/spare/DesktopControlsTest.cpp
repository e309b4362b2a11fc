#include "game/world/spare/DemoScript.h"
#include "game/world/spare/SimpleCharacterMotor.h"
#include "platform/input/Cursor.h"
#include "platform/render/PictureView.h"
#include "tests/game/WalkerTest.h"

namespace Game {

using DesktopControlsTest = WalkerTest;

TEST_F(DesktopControlsTest, RunsWithShiftAndLooksWithTheMouse) {
    auto motor = walker->Add<SimpleCharacterMotor>();
    motor->movementAcceleration = 50;
    EXPECT_TRUE(input.holdsMouse);
    app.Advance(100ms);
    input.Press(Key::Up);
    app.Advance(1s);
    ExpectAt(0, 2);
    input.Press(Key::Shift);
    app.Advance(1s);
    ExpectAt(0, 6);
    input.PointerMove({200, 0});
    app.Advance(20ms);
    EXPECT_GT(walker->Rotation().ToEuler().y, 5);
    motor->DestroyNow();
    EXPECT_FALSE(input.holdsMouse);
}

TEST_F(DesktopControlsTest, WhereTheMouseMayGoAndWhetherOneSeesItAreChosenApart) {
    struct Case {
        CursorLockMode mode;
        bool isVisible, isHeld, isKept, isHidden;
    };
    for (auto& [mode, isVisible, isHeld, isKept, isHidden] :
         {Case{CursorLockMode::None, true, false, false, false},
          {CursorLockMode::None, false, false, false, true},
          {CursorLockMode::Confined, true, false, true, false},
          {CursorLockMode::Locked, true, true, false, false}}) {
        auto object = World::Current().CreateInactive("Motor");
        auto motor = object->Add<SimpleCharacterMotor>();
        motor->cursorLockMode = mode;
        motor->cursorVisible = isVisible;
        object->SetActive(true);
        EXPECT_EQ(input.holdsMouse, isHeld);
        EXPECT_EQ(Cursor::Current().staysInWindow, isKept);
        EXPECT_EQ(Cursor::Current().isHidden, isHidden);
        object->DestroyNow();
        EXPECT_FALSE(input.holdsMouse || Cursor::Current().staysInWindow || Cursor::Current().isHidden);
    }
}

TEST_F(DesktopControlsTest, TheRightButtonDragsTheViewRound) {
    camera->Add<CameraController360>()->sensitivity = 0.5f;
    input.PointerMove({100, 100});
    input.Press(Key::RightMouse);
    app.Advance(20ms);
    input.PointerMove({120, 90});
    app.Advance(20ms);
    EXPECT_NEAR(camera->Rotation().ToEuler().x, 5, 0.01f);
    EXPECT_NEAR(camera->Rotation().ToEuler().y, 10, 0.01f);
}

TEST_F(DesktopControlsTest, LandscapesEndAtTheirEnds) {
    auto script = World::Current().Create("Demo")->Add<DemoScript>();
    script->renderLandscape = World::Current().Create("Land")->Add<PictureView>();
    auto first = std::make_shared<Picture>(1, 1), second = std::make_shared<Picture>(1, 1);
    script->landscapes = {first, second};
    app.Advance(20ms);
    EXPECT_EQ(script->renderLandscape->picture, first);
    script->PrevLand();
    script->NextLand();
    script->NextLand();
    EXPECT_EQ(script->renderLandscape->picture, second);
    EXPECT_EQ(script->currentLand, 1);
}

}  // namespace Game
