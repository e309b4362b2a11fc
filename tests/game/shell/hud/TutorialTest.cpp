#include "game/money/Balances.h"
#include "game/shell/hud/TutorialGangster.h"
#include "game/shell/hud/TutorialManager.h"
#include "game/world/controls/UIVirtualJoystick.h"
#include "platform/canvas/MiddleOf.h"
#include "tests/game/shell/hud/HudTest.h"

namespace Game {
namespace {

class TutorialTest : public HudTest {
protected:
    void Walk() {
        auto stick = Part("On foot/Stick").Find<UIVirtualJoystick>();
        stick->Pull({0, 1});
        stick->Pull({});
    }
    static bool IsStepDone(const std::string& name) { return StoredFlag{name + "_Completed", FlagForm::One}; }
};

TEST_F(TutorialTest, WalkingLeadsToTheFirstMission) {
    EXPECT_TRUE(TutorialManager::IsTutorialActive);
    EXPECT_TRUE(IsShown("Walking"));
    EXPECT_FALSE(IsShown("Status/Missions"));
    Walk();
    EXPECT_FALSE(TutorialManager::IsTutorialActive);
    EXPECT_FALSE(IsShown("Walking"));
    EXPECT_TRUE(IsStepDone(TutorialManager::UseJoystick));
    app.Advance(1s);
    EXPECT_TRUE(IsShown("Status/Missions"));
    EXPECT_EQ(TutorialManager::CurrentStep.Get(), TutorialManager::NoStep);
    app.Advance(2s);
    EXPECT_EQ(TutorialManager::CurrentStep.Get(), TutorialManager::TakeFirstMission);
    MissionController::OnMissionActivatedEvent.Raise(0);
    EXPECT_TRUE(IsStepDone(TutorialManager::TakeFirstMission));
    EXPECT_FALSE(TutorialManager::IsTutorialActive);
}

TEST_F(TutorialTest, WhoEndsTheGameDuringAStepSeesItAgain) {
    Core::UI->UnregisterWindow(window.Get());
    hud->Destroy();
    Open();
    app.Advance(1s);
    EXPECT_TRUE(IsShown("Walking") && TutorialManager::IsTutorialActive);
}

TEST_F(TutorialTest, WhoGetsIntoACarFirstLearnsToDrive) {
    Ride(true);
    app.Advance(1s);
    EXPECT_FALSE(IsShown("Walking"));
    EXPECT_TRUE(IsShown("Driving"));
    EXPECT_FALSE(TutorialManager::IsTutorialActive) << "the phone stays silent";
    Ride(false);
    app.Advance(1s);
    EXPECT_FALSE(IsShown("Driving"));
}

TEST_F(TutorialTest, TheStickPullsFromItsMiddle) {
    auto& stick = Part("On foot/Stick");
    auto middle = MiddleOf(stick);
    auto pullAt = [&](float x, float y) {
        PointerEvent event;
        event.position = {x, y};
        stick.Find<UIVirtualJoystick>()->OnPress(event);
        auto pull = hud->FindBelow<GameInput>()->moveDirection;
        stick.Find<UIVirtualJoystick>()->OnRelease(event);
        return pull;
    };
    EXPECT_LT(pullAt(middle.x, middle.y).Length(), 0.01f);
    auto upwards = pullAt(middle.x, Rectangle::Of(stick).Corners()[1].y);
    EXPECT_NEAR(upwards.x, 0, 0.01f);
    EXPECT_GE(upwards.y, 1);
}

TEST_F(TutorialTest, WhoHasFoundTheMissionsIsNotShownThem) {
    MissionController::AnyMissionWasActivated = true;
    Walk();
    app.Advance(3s);
    EXPECT_EQ(TutorialManager::CurrentStep.Get(), TutorialManager::NoStep);
}

TEST_F(TutorialTest, ADoneStepSwitchesNothingButIsCurrent) {
    Walk();
    auto steps = TutorialManager::Instance->Get();
    steps->ShowStep(TutorialManager::UseJoystick);
    EXPECT_FALSE(IsShown("Walking") || TutorialManager::IsTutorialActive);
    EXPECT_EQ(TutorialManager::CurrentStep.Get(), TutorialManager::UseJoystick);
    steps->HideStep(TutorialManager::TakeFirstMission);
    EXPECT_FALSE(IsStepDone(TutorialManager::TakeFirstMission));
    steps->ShowStep(steps->tutorialSteps[1]);  // only a step shown by its name becomes the current one
    EXPECT_TRUE(TutorialManager::IsTutorialActive);
    EXPECT_EQ(TutorialManager::CurrentStep.Get(), TutorialManager::UseJoystick);
}

TEST_F(TutorialTest, MoneyForTheFirstTurboIsGivenOnce) {
    MissionController::IsBonusMissionActive = true;
    for (int i = 0; i < 3; ++i) MissionController::OnMissionActivatedEvent.Raise(0);
    EXPECT_EQ(Balances::MoneyAmount, 50);
    EXPECT_TRUE(Part("Turbo/Hand").IsActiveSelf());
    hud->FindBelow<TutorialGangster>()->HideTutorialUpgradeVehicleButtons();
    MissionController::OnMissionActivatedEvent.Raise(0);
    EXPECT_FALSE(Part("Turbo/Hand").IsActiveSelf());
}

}  // namespace
}  // namespace Game
