#include "game/base/FindWindow.h"
#include "game/missions/MissionController.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/hud/IndicatorHintArrow.h"
#include "game/shell/hud/KestrowManager.h"
#include "game/shell/windows/MainMenuWindow.h"
#include "game/shell/windows/MissionWindow.h"
#include "game/shell/windows/PhoneHUD.h"
#include "game/shell/windows/ResultsWindow.h"
#include "game/world/controls/UIVirtualJoystick.h"
#include "game/world/people/Health.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/input/Input.h"
#include "tests/game/town/Hands.h"
#include "tests/game/town/TownTest.h"

namespace Game {
namespace {

/// A recruit's first day in the police game.
class PoliceTest : public TownTest {
protected:
    static KestrowManager& school() { return *KestrowManager::Instance->Get(); }
    static GameplayWindow& hud() { return *FindWindow<GameplayWindow>(); }
    static std::string State() { return KestrowManager::TutorialState.Get(); }

    /// Calls `act` ten times a second until the condition holds, for at most `seconds`.
    template <class Condition, class Action>
    bool Act(int seconds, Condition isSo, Action act) {
        for (int i = 0; i < 10 * seconds && !isSo(); ++i) {
            act();
            Pass(100ms);
        }
        return isSo();
    }
    template <class Condition>
    bool Await(int seconds, Condition isSo) {
        return Act(seconds, isSo, [] {});
    }

    void Begin() {
        ASSERT_TRUE(app.Start("Police"));
        Pass(2s);
        if (auto menu = FindWindow<MainMenuWindow>(); menu && menu->IsVisible()) menu->StartGameplayButton();
        ASSERT_TRUE(Await(10, [] { return hud().IsVisible(); }));
    }
    void TouchJoystick() {
        auto& stick = *school().joystick;
        ASSERT_TRUE(Await(10, [&] { return stick.IsActive(); }));
        stick.Pull({0, 1});
        Pass(500ms);
        stick.Pull({});
    }
    void AnswerPhone() {
        auto& phone = *FindWindow<PhoneHUD>();
        ASSERT_TRUE(Await(30, [&] { return phone.IsVisible(); })) << State();
        phone.ReceivedCall();
        EXPECT_TRUE(MissionController::IsMissionInitialized);
        EXPECT_FALSE(KestrowManager::IsTutorialActive()) << State();
    }

    Hands hands;
};

TEST_F(PoliceTest, LearnsToDriveToWalkAndToArrest) {
    ASSERT_NO_FATAL_FAILURE(Begin());
    ASSERT_TRUE(Await(10, [] { return Hands::Car() && PlayerInteraction::PlayerInVehicle(); }));
    // Other tests check damage by the traffic.
    Hands::Car()->Owner().Find<VehicleHealth>()->currentHealth = 1e5f;
    auto goal = school().tutorialFirstDriveContainer->FindChild("Goal")->Position();
    EXPECT_TRUE(Act(
        90, [] { return hud().getOUTButton->IsActive(); }, [&] { hands.DriveTo(goal, true); }))
        << "stuck " << hands.timesStuck << " times at " << hands.lastStuck.x << ' ' << hands.lastStuck.z
        << " near " << hands.obstacle;
    ASSERT_TRUE(Act(10, [] { return !Hands::Car(); }, [&] { hands.GetOut(); }));
    EXPECT_EQ(State(), KestrowManager::UseJoystick);
    Pass(5s);
    EXPECT_THAT(OnDisk(), testing::HasSubstr(KestrowManager::UseJoystick));

    TouchJoystick();
    EXPECT_TRUE(Await(5, [] { return school().tutorialMissionButton.front()->IsActive(); }));
    AnswerPhone();
    hud().Show();
    Pass(5s);

    auto suspect = school().handcuffTarget;
    EXPECT_FALSE(suspect->IsActive()) << "nobody can arrest him yet";
    MissionController::CurrentMission = 2;
    ASSERT_TRUE(Act(
        60, [] { return *KestrowManager::showTutorialHandcuffButton; },
        [&] { hands.WalkTo(suspect->Position()); }));
    EXPECT_TRUE(hud().handcuffButton->IsActive());
    FindWindow<MissionWindow>()->Hide();  // keys reach only visible controls
    Pass(500ms);
    // A person who happens to stand nearer is arrested first, which takes additional time.
    EXPECT_TRUE(Act(
        20, [&] { return suspect->Find<PlayerInteraction>()->isHandcuffed; },
        [&] {
            hands.WalkTo(suspect->Position());
            auto& keys = Input::Current();
            keys.IsDown(Key::C) ? keys.Release(Key::C) : keys.Press(Key::C);
        }));
    Pass(1s);
    EXPECT_FALSE(KestrowManager::showTutorialHandcuffButton);
    EXPECT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty());
}

/// Before the lesson has ended, the player can neither fight nor leave a car.
TEST_F(PoliceTest, WhateverBecomesOfTheFirstSuspectEndsTheLessonForGood) {
    KestrowManager::TutorialState = KestrowManager::None;
    MissionController::CurrentMission = 2;
    auto isTaughtAfterStart = [this] {
        EXPECT_TRUE(app.Start("Police"));
        Pass(2s);
        hud().Show();
        return Await(5, [] { return State() == KestrowManager::HandcuffButton; });
    };
    ASSERT_TRUE(isTaughtAfterStart());
    EXPECT_FALSE(hud().allowWeaponButton);
    school().handcuffTarget->Find<Health>()->TakeDamage(1000, AttackType::Car, {}, false);
    Pass(1s);
    EXPECT_EQ(State(), KestrowManager::None);
    EXPECT_TRUE(hud().allowWeaponButton);
    EXPECT_FALSE(isTaughtAfterStart());
}

/// Wherever in the lesson the program was killed, the phone rings in the end.
class PoliceRestartTest : public PoliceTest, public testing::WithParamInterface<const char*> {};

TEST_P(PoliceRestartTest, GoesOn) {
    KestrowManager::TutorialState = GetParam();
    ASSERT_NO_FATAL_FAILURE(Begin());
    for (auto lessons : {school().tutorialUseJoystick, school().tutorialMissionButton})
        EXPECT_FALSE(lessons.front()->IsActive()) << lessons.front()->Name();
    if (State() == KestrowManager::UseJoystick) TouchJoystick();
    AnswerPhone();
}

INSTANTIATE_TEST_SUITE_P(, PoliceRestartTest,
                         testing::Values(KestrowManager::UseJoystick, KestrowManager::MissionButton,
                                         KestrowManager::None));

TEST_F(PoliceTest, LosesTheFirstCar) {
    ASSERT_NO_FATAL_FAILURE(Begin());
    ASSERT_TRUE(Await(10, [] { return Hands::Car(); }));
    Pass(2s);
    Hands::Car()->Find<VehicleHealth>()->DestroyVehicle();
    Pass(100ms);
    EXPECT_EQ(State(), KestrowManager::UseJoystick);
    EXPECT_FALSE(IndicatorHintArrow::forceShow);
    auto& results = *FindWindow<ResultsWindow>();
    if (Await(15, [&] { return results.IsVisible(); })) {
        Pass(3s);
        results.ButtonNormal();
        Pass(10s);
    }
    if (auto menu = FindWindow<MainMenuWindow>(); menu && menu->IsVisible()) menu->StartGameplayButton();
    TouchJoystick();
    AnswerPhone();
}

}  // namespace
}  // namespace Game
