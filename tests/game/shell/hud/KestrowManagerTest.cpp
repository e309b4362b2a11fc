#include "game/shell/hud/IndicatorHintArrow.h"
#include "game/shell/hud/KestrowManager.h"
#include "game/shell/stores/CharactersWindow.h"
#include "game/world/controls/ButtonVehicle.h"
#include "tests/game/shell/hud/HudTest.h"

namespace Game {
namespace {

class KestrowManagerTest : public HudTest {
protected:
    KestrowManagerTest() {
        auto object = World::Current().CreateInactive("Tutorial");
        tutorial = object->Add<KestrowManager>();
        for (auto hints : {&tutorial->tutorialUseJoystick, &tutorial->tutorialMissionButton,
                           &tutorial->tutorialHandcuffButton})
            hints->push_back(World::Current().Create("Hint"));
        object->SetActive(true);
        app.Advance(1s);
    }
    /// One letter for each thing that is allowed: missions, handcuffs, the other buttons, getting
    /// into vehicles.
    std::string Allowed() const {
        return std::string(window->allowShowMissionsButton ? "m" : "-") +
               (window->allowHandcuffButton ? "h" : "-") + (window->allowShowGarageButton ? "o" : "-") +
               (ButtonVehicle::forceHideGetInButton ? "-" : "v");
    }
    bool IsShown(const std::vector<Ref<SceneObject>>& hints) const { return hints.front()->IsActive(); }

    Ref<KestrowManager> tutorial;
};

TEST_F(KestrowManagerTest, LeadsFromTheFirstDriveToTheFirstMission) {
    EXPECT_TRUE(KestrowManager::IsTutorialActive());
    EXPECT_EQ(Allowed(), "---v");
    tutorial->FirstDriveCarGetOutStage();
    EXPECT_TRUE(window->allowShowGetOUTButton);

    GameInput::Ins->Get()->ChangeGetOUTInput(true);
    EXPECT_EQ(KestrowManager::TutorialState.Get(), KestrowManager::UseJoystick);
    EXPECT_TRUE(IsShown(tutorial->tutorialUseJoystick));
    EXPECT_EQ(Allowed(), "----");

    tutorial->HideTutorial(KestrowManager::UseJoystick);
    EXPECT_FALSE(KestrowManager::IsTutorialActive());
    EXPECT_EQ(Allowed(), "mhov");
    app.Advance(4s);
    EXPECT_EQ(KestrowManager::TutorialState.Get(), KestrowManager::MissionButton);
    EXPECT_TRUE(IsShown(tutorial->tutorialMissionButton));
    EXPECT_EQ(Allowed(), "m---");

    MissionController::OnMissionActivatedEvent.Raise(0);
    EXPECT_FALSE(KestrowManager::IsTutorialActive() || IsShown(tutorial->tutorialMissionButton));
    EXPECT_EQ(Allowed(), "mhov");
}

TEST_F(KestrowManagerTest, TheFirstDriveWaitsForTheChoiceOfACharacter) {
    MakeWindow<ChooseCharacterWindow>("Choice");
    IndicatorHintArrow::forceShow = false;
    tutorial->ShowTutorial(KestrowManager::FirstDrive);
    app.Advance(2s);
    EXPECT_FALSE(IndicatorHintArrow::forceShow);
    ChooseCharacterWindow::OnCharacterSelected.Raise(0);
    app.Advance(1s);
    EXPECT_TRUE(IndicatorHintArrow::forceShow);
}

TEST_F(KestrowManagerTest, HandcuffsAreOfferedWithinReach) {
    MakePlayer();
    auto suspect = World::Current().Create("Suspect");
    for (auto [metres, isNear] : {std::pair{2.5f, false}, {2.49f, true}, {3.0f, false}}) {
        suspect->SetPosition({0, 0, metres});
        tutorial->ShowTutorialHandcuffButton(suspect);
        EXPECT_EQ(Allowed(), "mh-v");
        app.Advance(600ms);
        EXPECT_EQ(KestrowManager::showTutorialHandcuffButton, isNear) << metres;
        EXPECT_EQ(IsShown(tutorial->tutorialHandcuffButton), isNear);
    }
    tutorial->HideTutorialHandcuffButton();
    EXPECT_EQ(Allowed(), "mhov");
}

TEST_F(KestrowManagerTest, WhatTheSceneBeforeHidIsShownAgain) {
    tutorial->ShowTutorial(KestrowManager::MissionButton);
    EXPECT_EQ(Allowed(), "m---");
    tutorial->Owner().DestroyNow();
    World::Current().Create("Tutorial")->Add<KestrowManager>();
    app.Advance(100ms);
    EXPECT_FALSE(KestrowManager::IsTutorialActive());
    EXPECT_EQ(Allowed(), "mhov");
}

TEST_F(KestrowManagerTest, LeavesNothingToAnotherGame) {
    MakePlayer();
    tutorial->ShowTutorialHandcuffButton(World::Current().Create("Suspect"));
    app.Advance(600ms);
    tutorial->ShowTutorial(KestrowManager::FirstDrive);
    EXPECT_FALSE(IsShown(tutorial->tutorialHandcuffButton)) << "only one hint at a time";
    app.Advance(600ms);
    tutorial->ShowTutorial(KestrowManager::MissionButton);
    ASSERT_TRUE(ButtonVehicle::forceHideGetInButton && KestrowManager::showTutorialHandcuffButton &&
                IndicatorHintArrow::forceShow);
    tutorial->Owner().DestroyNow();
    EXPECT_FALSE(ButtonVehicle::forceHideGetInButton);
    EXPECT_FALSE(KestrowManager::showTutorialHandcuffButton);
    EXPECT_FALSE(IndicatorHintArrow::forceShow);
}

}  // namespace
}  // namespace Game
