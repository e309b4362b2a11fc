#include "game/base/IAdvertisements.h"
#include "game/missions/MissionGenericRacing.h"
#include "game/money/Balances.h"
#include "game/world/controls/CameraManager.h"
#include "game/world/effects/EffectWrapper.h"
#include "game/world/items/PlayerInventoryModule.h"
#include "game/world/loot/ATMController.h"
#include "game/world/weapons/Weapon.h"
#include "platform/canvas/Button.h"
#include "platform/canvas/Canvases.h"
#include "platform/canvas/ElementGroup.h"
#include "platform/canvas/Graphic.h"
#include "platform/canvas/MiddleOf.h"
#include "platform/device/Screen.h"
#include "platform/input/Input.h"
#include "platform/physics/Collider.h"
#include "platform/pictures/Picture.h"
#include "platform/render/Camera.h"
#include "tests/game/shell/hud/HudTest.h"

namespace Game {
namespace {

class GameplayWindowTest : public HudTest {
protected:
    std::string ShownControls() {
        std::string shown;
        for (auto name : {"On foot", "On foot/Shoot", "On foot/Beat", "On foot/Weapons", "On foot/Handcuffs",
                          "At the wheel/Get out"}) {
            if (Part(name).IsActiveSelf())
                shown += std::string(name).substr(std::string(name).find('/') + 1) + " ";
        }
        return shown;
    }
    /// Adds the panel of upgrades to the window, as in a scene without a main menu.
    SceneObject& AddUpgrades() {
        auto panel = World::Current().Create("Upgrades", &window->Owner());
        window->upgradeButtonsAnimation = panel->Add<Veltrane::Effects::Effect>();
        window->upgradeButtonsAnimation->durationTime = 0.2f;
        panel->SetActive(false);
        return *panel;
    }
};

TEST_F(GameplayWindowTest, AThumbThatTremblesStillPressesAButton) {
    auto& button = *Part("On foot/Gestures").Find<Button>();
    int clicks = 0;
    button.Clicked.Add([&] { ++clicks; });
    auto middle = MiddleOf(button.Owner());
    auto& input = Input::Current();
    auto tap = [&] {
        input.PointerDown(middle, 1);
        app.Advance(20ms);
        input.PointerMove({middle.x + 3, middle.y}, 1);
        app.Advance(20ms);
        EXPECT_EQ(hud->FindBelow<GameInput>()->lookDirection, Vector2());
        input.PointerUp({middle.x + 3, middle.y}, 1);
        app.Advance(20ms);
    };
    tap();
    EXPECT_EQ(clicks, 1);
    Part("On foot/Emotes/Wheel").SetActive(true);
    tap();
    EXPECT_EQ(clicks, 2) << "it closes what it has opened";
}

/// The controls must stay free on the narrowest screens, too.
TEST_F(GameplayWindowTest, WhoSpeaksLeavesTheControlsFree) {
    MissionController::CurrentMission = 3;
    PlayerInventoryModule::ShootingAllowed = true;
    window->ShowTutorialGirlPrompt("window/teach_look");
    auto area = [this](std::string_view path) {
        auto corners = Rectangle::Of(Part(path)).Corners();
        return Rect{corners[0].x, corners[0].y, corners[2].x - corners[0].x, corners[2].y - corners[0].y};
    };
    for (auto width : {960, 1152, 1280, 1680}) {
        Screen::Current().Resize(width, 720);
        app.Advance(40ms);
        auto words = area("Prompt");
        EXPECT_GT(words.width, 350) << width;
        for (auto path : {"On foot/Stick", "On foot/Gestures", "On foot/Beat", "On foot/Handcuffs",
                          "On foot/Shoot", "At the wheel/Wheel", "At the wheel/Gear", "At the wheel/Brake"}) {
            auto control = area(path);
            auto isAside = control.x + control.width < words.x || control.x > words.x + words.width;
            EXPECT_TRUE(isAside || control.y > words.y + words.height) << path << ' ' << width;
        }
    }
}

/// If the view sped up with the thumb, nobody could aim with it.
TEST_F(GameplayWindowTest, AThumbLooksAsQuicklyAsItIsMovedFar) {
    MissionController::CurrentMission = 1;
    PlayerInventoryModule::ShootingAllowed = true;
    app.Advance(40ms);
    for (auto name : {"On foot", "On foot/Shoot"}) {
        auto at = MiddleOf(Part(name));
        auto unit = (Part("On foot/Span").ToWorld().Apply({1, 0, 0}) - Part("On foot/Span").Position()).x;
        auto& input = Input::Current();
        input.PointerDown(at, 1);
        app.Advance(20ms);
        for (auto [way, look] : {std::pair{0.3f, 0.3f}, {-0.5f, -0.5f}, {3.0f, 1.0f}}) {
            input.PointerMove({at.x + way * unit, at.y}, 1);
            app.Advance(20ms);
            EXPECT_NEAR(GameInput::Ins->Get()->lookDirection.x, look, 0.01f) << name;
        }
        input.PointerUp(at, 1);
        app.Advance(20ms);
    }
}

TEST_F(GameplayWindowTest, ShowsTheControlsThatFit) {
    struct Case {
        bool rides, aims;
        int32_t mission;
        std::string shown;
    };
    PlayerInventoryModule::ShootingAllowed = true;
    for (auto& [rides, aims, mission, shown] : std::vector<Case>{
             {false, false, 0, "On foot Shoot "},
             {false, false, 1, "On foot Shoot Beat Weapons "},
             {false, false, 2, "On foot Shoot Beat Weapons Handcuffs "},
             {false, true, 3, "On foot Shoot Weapons "},
             {true, false, 3, "Get out "},
         }) {
        Ride(rides);
        GameInput::Ins->Get()->aim = aims;
        MissionController::CurrentMission = mission;
        app.Advance(20ms);
        EXPECT_EQ(ShownControls(), shown);
    }
    window->allowShowGetOUTButton = false;
    app.Advance(20ms);
    EXPECT_EQ(ShownControls(), "");
}

TEST_F(GameplayWindowTest, ButtonsShowTheWeaponThatTheyUse) {
    auto& player = MakePlayer();
    auto add = [&](const char* name) {
        auto weapon = World::Current().Create(name, &player.Owner())->Add<Weapon>();
        weapon->sign = std::make_shared<Picture>(1, 1);
        player.weapons.push_back(weapon);
        return weapon->sign;
    };
    auto rocket = add("rocket"), knife = add("knife"), fists = add("fists");
    PlayerInventoryModule::ShootingAllowed = true;
    GameState::EquipedGunName = "rocket";
    GameState::EquipedMeleeWeaponName = "knife";
    app.Advance(20ms);
    EXPECT_EQ(Part("On foot/Shoot/Icon").Find<Image>()->Shown(), rocket);
    EXPECT_EQ(Part("On foot/Beat/Icon").Find<Image>()->Shown(), knife);
    GameState::EquipedMeleeWeaponName = "fists";
    app.Advance(20ms);
    EXPECT_EQ(Part("On foot/Beat/Icon").Find<Image>()->Shown(), fists);
}

/// The letters name keys, so players who use touch don't need them.
TEST_F(GameplayWindowTest, ShowsLettersWhileAKeyboardIsInUse) {
    MissionController::CurrentMission = 1;
    auto isLetterShown = [&] {
        app.Advance(40ms);
        return IsShown("On foot/Beat/Letter/Cap");
    };
    EXPECT_FALSE(isLetterShown());
    Input::Current().Tap(Key::W);
    EXPECT_TRUE(isLetterShown());
    Input::Current().PointerDown({1, 1}, 1);
    EXPECT_FALSE(isLetterShown());
}

TEST_F(GameplayWindowTest, OffersOtherGamesOnlyToStrollers) {
    auto isOffered = [this] {
        app.Advance(50ms);
        return IsShown("Promotion/Icon");
    };
    EXPECT_FALSE(isOffered()) << "a new player";
    IAdvertisements::EndReview();
    MissionController::PlayerMissionsAttempts = 1;
    EXPECT_TRUE(isOffered());
    EXPECT_EQ(Part("Promotion/Icon").Find<ElementGroup>()->Alpha(), 0) << "there is none yet";
    Ride(true);
    EXPECT_FALSE(isOffered());
    Ride(false);
    MissionController::IsMissionInitialized = true;
    EXPECT_FALSE(isOffered());
    MissionController::IsMissionInitialized = false;
    EXPECT_TRUE(isOffered());
}

TEST_F(GameplayWindowTest, WhoSatDownBeforeItCameUpFindsTheWheel) {
    Core::UI->UnregisterWindow(window.Get());
    hud->Destroy();
    Ride(true);
    Open();
    EXPECT_TRUE(IsShown("At the wheel"));
}

TEST_F(GameplayWindowTest, TheWheelComesWhenThePlayerSits) {
    Ride(true);
    app.Advance(300ms);
    Ride(true);  // vehicles report this twice
    EXPECT_FALSE(IsShown("At the wheel"));
    app.Advance(300ms);
    EXPECT_TRUE(IsShown("At the wheel"));
    Ride(false);
    EXPECT_FALSE(IsShown("At the wheel"));
    Ride(true);
    app.Advance(300ms);
    Ride(false);
    app.Advance(1s);
    EXPECT_FALSE(IsShown("At the wheel"));
}

TEST_F(GameplayWindowTest, AControlKeepsItsTouchFromTheWorldBehindIt) {
    auto manager = World::Current().Create("Cameras")->Add<CameraManager>();
    manager->vehicleCamera = World::Current().Create("Camera")->Add<Camera>();
    auto wall = World::Current().Create("Cash machine as large as the screen");
    wall->SetPosition({0, 0, 10});
    wall->SetLayer(Layers::ByName("Vehicles"));
    wall->Add<Collider>()->size = {100, 100, 1};
    wall->Find<Collider>()->Reshape();
    wall->Add<ATMController>();
    MissionController::CurrentMission = 1;
    app.Advance(40ms);
    auto reachesWorld = [&](Vector2 pixel) {
        GameInput::Ins->Get()->hits.clear();
        Input::Current().PointerDown(pixel);
        app.Advance(20ms);
        Input::Current().PointerUp(pixel);
        app.Advance(20ms);
        return !GameInput::Ins->Get()->hits.empty();
    };
    auto beat = MiddleOf(Part("On foot/Beat"));
    auto size = Screen::Current().Size();
    ASSERT_EQ(&Canvases::Current().TouchedAt(beat)->Owner(), &Part("On foot/Beat"));
    EXPECT_FALSE(reachesWorld(beat));
    EXPECT_TRUE(reachesWorld(size * 0.5f));  // the middle of the screen turns the view
}

TEST_F(GameplayWindowTest, AKeyLetsNobodyOutWhileTheButtonIsHidden) {
    int asked = 0;
    ScopedConnection asking = GameInput::OnGetOutButtonStateChanged.Add([&](bool) { ++asked; });
    Ride(true);
    for (auto isAllowed : {false, true}) {
        window->allowShowGetOUTButton = isAllowed;
        app.Advance(1s);
        Input::Current().Tap(Key::E);
        app.Advance(20ms);
        EXPECT_EQ(asked, isAllowed ? 1 : 0);
    }
}

TEST_F(GameplayWindowTest, BalancesCountUpToWhatThereIs) {
    Balances::MoneyAmount = 1000;
    Balances::TicketsAmount = 7;
    app.Advance(100ms);
    auto money = std::stoi(window->moneyAmountLabel->Text());
    EXPECT_GT(money, 0);
    EXPECT_LT(money, 1000);
    EXPECT_EQ(window->ticketsAmountLabel->Text(), "7");
    app.Advance(3s);
    EXPECT_EQ(window->moneyAmountLabel->Text(), "1000");
    for (auto money : {9'000'001, 9'000'000, 0}) {
        Balances::MoneyAmount = money;
        app.Advance(10s);
        EXPECT_EQ(window->moneyAmountLabel->Text(), std::to_string(money));
    }
}

TEST_F(GameplayWindowTest, UpgradesOpenOnceAMissionWasTried) {
    auto& panel = AddUpgrades();
    window->ShowMainMenuUI();
    EXPECT_FALSE(window->upgradeButtonState);
    MissionController::PlayerMissionsAttempts = 1;
    window->ShowMainMenuUI();
    EXPECT_TRUE(window->upgradeButtonState && panel.IsActive());
    window->StartGameplayButton();
    EXPECT_FALSE(window->upgradeButtonState);
    window->ShowMainMenuUI();  // while the window is still closing
    app.Advance(1s);
    EXPECT_TRUE(panel.IsActive());
    window->StartGameplayButton();
    app.Advance(1s);
    EXPECT_FALSE(panel.IsActive());
    MissionController::IsBonusMissionActive = true;
    window->ShowMainMenuUI();
    EXPECT_FALSE(window->upgradeButtonState || panel.IsActive());
}

TEST_F(GameplayWindowTest, AStripThatHasComeBackStays) {
    auto strip = World::Current().Create("Strip", &window->Owner());
    auto effect = strip->Add<Veltrane::Effects::Effect>();
    effect->durationTime = 0.2f;
    auto wrapper = strip->Add<EffectWrapper>();
    for (auto isShown : {true, false, true}) {
        wrapper->SetState(isShown);
        app.Advance(1s);
        EXPECT_EQ(strip->IsActive(), isShown);
    }
    effect->Play();
    app.Advance(1s);
    EXPECT_TRUE(strip->IsActive());
}

TEST_F(GameplayWindowTest, TurboIsOfferedUntilTenSecondsAfterTheStartOfABonusRace) {
    auto isOffered = [&] {
        app.Advance(20ms);
        return IsShown("Turbo");
    };
    MissionController::IsMissionInitialized = true;
    EXPECT_FALSE(isOffered());
    MissionController::IsBonusMissionActive = true;
    EXPECT_TRUE(isOffered());
    Ride(true);
    EXPECT_TRUE(isOffered());
    MissionController::IsMissionInitialized = false;
    EXPECT_FALSE(isOffered());
    MissionController::IsMissionInitialized = true;

    auto& race = *World::Current().Create("Race")->Add<MissionGenericRacing>();
    app.Advance(20s);
    EXPECT_TRUE(isOffered());
    race.StartRace();
    app.Advance(9s);
    EXPECT_TRUE(isOffered());
    app.Advance(2s);
    EXPECT_FALSE(isOffered());
}

TEST_F(GameplayWindowTest, SomebodySpeaksForAWhile) {
    window->ShowTutorialGirlPrompt("a");
    app.Advance(10s);
    window->ShowTutorialGirlPrompt("b");
    app.Advance(10s);
    EXPECT_TRUE(IsShown("Prompt"));
    window->Owner().SetActive(false);  // as when another window covers it
    app.Advance(20s);
    window->Owner().SetActive(true);
    EXPECT_TRUE(IsShown("Prompt"));
    app.Advance(6s);
    EXPECT_FALSE(IsShown("Prompt"));
}

TEST_F(GameplayWindowTest, ARemarkOnlyInterruptsWhoSpeaks) {
    auto shown = [&] { return IsShown("Prompt") ? window->tutorialGirlPromptLabel->Text() : ""; };
    window->ShowTutorialGirlPrompt("window/teach_look");
    auto said = shown();
    app.Advance(10s);
    window->Warn("towed");
    EXPECT_NE(shown(), said);
    app.Advance(4100ms);
    EXPECT_EQ(shown(), said);
    app.Advance(5s);
    EXPECT_EQ(shown(), "");
}

/// The mission's hint is repeated when the player comes back from another window, for example from the
/// vehicles.
TEST_F(GameplayWindowTest, ARemarkOfAnotherWindowComesBeforeTheHint) {
    auto shown = [&] { return IsShown("Prompt") ? window->tutorialGirlPromptLabel->Text() : ""; };
    MissionController::IsMissionInitialized = true;
    window->Say("window/teach_look", nullptr);
    auto hint = shown();
    app.Advance(16s);
    EXPECT_EQ(shown(), "");
    window->Hide();
    app.Advance(2s);
    window->Warn("at_garage");
    window->Show();
    app.Advance(2s);
    EXPECT_EQ(shown(), "at_garage");
    app.Advance(3s);
    EXPECT_EQ(shown(), hint);
}

}  // namespace
}  // namespace Game
