#include <random>

#include "game/monetisation/ZQPluginsBinding.h"
#include "game/shell/stores/AchievementsWindow.h"
#include "game/shell/stores/AdBrakeWindow.h"
#include "game/shell/stores/CarStoreWindow.h"
#include "game/shell/stores/GunStoreWindow.h"
#include "game/world/controls/GameInput.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/canvas/ScrollArea.h"
#include "tests/game/shell/windows/MenusTest.h"

namespace Game {
namespace {

/// The menus, worked by keyboard alone.
class KeyChoiceTest : public MenusTest {
protected:
    KeyChoiceTest() {
        MissionController::AnyMissionWasActivated = true;
        ZQPluginsBinding::EndReview();
        ZQPluginsBinding::videoPlayer = [this](auto, auto) { ++videos; };
        Open(The<GameplayWindow>());
    }

    void Strike(std::initializer_list<Key> keys) {
        for (auto key : keys) {
            Input::Current().Tap(key);
            Pass(60ms);
        }
    }
    /// Presses the keys. The last one opens or closes a window, so time passes after it.
    void Take(std::initializer_list<Key> keys) {
        Strike(keys);
        Pass(1s);
    }
    /// The names of the marked object and its parent. Empty if no mark is shown.
    static std::string Marked() {
        auto mark = World::Current().FindByName("Key mark(Clone)");
        return mark ? mark->Parent()->Parent()->Name() + "/" + mark->Parent()->Name() : "";
    }

    void PlayOn(const std::vector<Key>& keys);

    int videos = 0;
};

TEST_F(KeyChoiceTest, FromTheMenuThroughStoreAndSettingsIntoAMission) {
    Balances::AddMoney(2000);
    Open(The<MainMenuWindow>());
    EXPECT_EQ(Marked(), "") << "nobody has struck a key";
    Strike({Key::Left});
    EXPECT_EQ(Marked(), "Main menu/Play");
    Strike({Key::Up, Key::Left, Key::Up, Key::Up});
    ASSERT_EQ(Marked(), "Menu keys/Vehicles");
    Take({Key::Enter});
    auto& store = The<CarStoreWindow>();
    ASSERT_TRUE(store.IsVisible());
    EXPECT_EQ(Marked(), "Foot/Key") << "the one that costs nothing";

    auto list = store.Owner().FindBelow<ScrollArea>();
    Strike({Key::Right, Key::Right, Key::Right, Key::Right});
    EXPECT_GT(list->Position().x, 0) << "it follows";
    EXPECT_EQ(Marked(), "Foot/Money key");
    Strike({Key::Space});
    EXPECT_EQ(Balances::MoneyAmount, 2000);
    Strike({Key::Enter});
    EXPECT_EQ(Balances::MoneyAmount, 2000 - 900);
    EXPECT_EQ(Marked(), "Foot/Key") << "of the same card";
    Take({Key::Back});
    ASSERT_TRUE(The<MainMenuWindow>().IsVisible());
    EXPECT_EQ(Marked(), "Menu keys/Vehicles") << "where he left it";

    Take({Key::Right, Key::Right, Key::Enter});
    ASSERT_TRUE(The<SettingsWindow>().IsVisible());
    Strike({Key::Right});
    EXPECT_TRUE(SettingsWindow::AudioEnabled) << "it is on that side";
    Strike({Key::Left, Key::Down, Key::Enter});
    EXPECT_FALSE(SettingsWindow::AudioEnabled);
    EXPECT_FALSE(SettingsWindow::VibrationEnabled);
    Take({Key::Back});
    EXPECT_EQ(Marked(), "Menu keys/Settings");

    Take({Key::Down, Key::Down, Key::Enter});
    ASSERT_TRUE(The<MissionsWindow>().IsVisible());
    Take({Key::Enter});
    Pass(1s);
    EXPECT_TRUE(MissionController::IsMissionInitialized && The<GameplayWindow>().IsVisible());
}

/// The menu closes beneath the page, but stays in the history.
TEST_F(KeyChoiceTest, AWindowInTheHistoryKeepsItsChoiceBeneathAPage) {
    Open(The<MainMenuWindow>());
    Strike({Key::Left, Key::Up, Key::Left, Key::Up, Key::Up, Key::Enter});
    auto page = World::Current().CreateInactive("Page");
    page->Add<EventSystem>()->takesOver = true;
    page->SetActive(true);
    Pass(1s);
    ASSERT_TRUE(The<CarStoreWindow>().IsVisible());
    page->Destroy();
    Pass(1s);
    Take({Key::Back});
    ASSERT_TRUE(The<MainMenuWindow>().IsVisible());
    EXPECT_EQ(Marked(), "Menu keys/Vehicles");
}

TEST_F(KeyChoiceTest, WhatLiesStraightAheadComesFirst) {
    MissionController::PlayerMissionsAttempts = 5;
    Open(The<MainMenuWindow>());
    // The layout has to be updated by hand: nothing is drawn in this test.
    At("Main menu/Upgrade buttons").Find<Stack>()->Arrange();
    Strike({Key::Left, Key::Left, Key::Left, Key::Left, Key::Left});
    EXPECT_EQ(Marked(), "Upgrade buttons/Power");
    Strike({Key::Up});
    EXPECT_EQ(Marked(), "Main menu/Quarter");
    Strike({Key::Up, Key::Left, Key::Up});
    EXPECT_EQ(Marked(), "Menu keys/Vehicles");
    Strike({Key::Up});
    EXPECT_EQ(Marked(), "Menu keys/Vehicles") << "nothing is further up";
    Strike({Key::Right, Key::Right});
    EXPECT_EQ(Marked(), "Menu keys/Settings") << "though upgrades are nearer";
}

/// In the first upgrade's lesson, a button lies over the card. It disappears after the purchase.
TEST_F(KeyChoiceTest, EnterStaysAtWhatWasBought) {
    MissionController::PlayerMissionsAttempts = 5;
    Balances::AddMoney(2000);
    Open(The<MainMenuWindow>());
    // The layout has to be updated by hand: nothing is drawn in this test.
    At("Main menu/Upgrade buttons").Find<Stack>()->Arrange();
    At("Main menu/First upgrade").SetActive(true);
    Strike({Key::Left, Key::Left, Key::Left, Key::Left, Key::Left, Key::Left});
    ASSERT_EQ(Marked(), "First upgrade/Key");
    Take({Key::Enter});
    ASSERT_LT(Balances::MoneyAmount, 2000);
    EXPECT_EQ(Marked(), "Upgrade buttons/Health");
    Take({Key::Enter});
    EXPECT_TRUE(The<MainMenuWindow>().IsVisible());
}

TEST_F(KeyChoiceTest, AStoreBeginsOnItsFirstGoodsOnceAnArrowIsStruck) {
    Balances::AddMoney(2000);
    Open(The<MainMenuWindow>());
    Strike({Key::Left});
    Open(The<GunStoreWindow>());
    Take({Key::Enter});
    EXPECT_EQ(Marked(), "");
    Strike({Key::Right, Key::Enter});
    EXPECT_EQ(Balances::MoneyAmount, 2000) << "it has only just come up";
    auto first = Marked();
    EXPECT_EQ(first, "Price/Money key");
    Take({});
    Strike({Key::Enter});
    EXPECT_EQ(Balances::MoneyAmount, 2000 - 100);
}

/// The keys that work windows also drive and shoot in the game.
TEST_F(KeyChoiceTest, TheKeyThatClosesAWindowDoesNothingInTheGame) {
    ASSERT_TRUE(World::Current().LoadNow("Town"));
    Pass(4s);
    if (!The<MainMenuWindow>().IsHidden()) The<MainMenuWindow>().Hide();
    Open(The<GameplayWindow>());
    auto cars = World::Current().FindAll<VehicleSync>();
    auto isFree = [](auto car) { return !car->_seats.empty() && !car->_seats[0].Player(); };
    auto car = std::ranges::find_if(cars, isFree);
    ASSERT_NE(car, cars.end());
    Player::Instance->Get()->playerInteraction->GetInVehicle(*car);
    Pass(2s);
    ASSERT_TRUE(PlayerInteraction::PlayerInVehicle());
    for (auto key : {Key::Enter, Key::Space}) {
        Open(The<QuestionWindow>());
        Input::Current().Press(key);
        Pass(500ms);
        EXPECT_TRUE(The<QuestionWindow>().IsHidden());
        EXPECT_TRUE(PlayerInteraction::PlayerInVehicle()) << "he hasn't got out";
        EXPECT_EQ(GameInput::Ins->Get()->brakingForceInput, 0) << "nor braked";
        Input::Current().Release(key);
        Pass(1s);
    }
}

/// The player still presses the key for shooting while one window follows another. That must not press a
/// button of the new one.
TEST_F(KeyChoiceTest, WhatHasJustComeUpCantBeMeant) {
    Open(The<MainMenuWindow>());
    Strike({Key::Left});
    The<MainMenuWindow>().Hide();
    The<MissionsWindow>().Show();
    for (int frames = 0; Marked() != "Next(Clone)/Start" && frames < 50; ++frames) Pass(20ms);
    Strike({Key::Space, Key::Enter, Key::Space});
    EXPECT_FALSE(MissionController::IsMissionInitialized);
    Pass(1s);
    Take({Key::Space});
    EXPECT_TRUE(MissionController::IsMissionInitialized);
}

TEST_F(KeyChoiceTest, ListsWithoutAnythingToPressCanBeRead) {
    Open(The<AchievementsWindow>());
    auto list = The<AchievementsWindow>().Owner().FindBelow<ScrollArea>();
    Strike({Key::Down, Key::Down});
    EXPECT_GT(list->Position().y, 0);
    Strike({Key::Up});
    EXPECT_EQ(list->Position().y, 0);
}

TEST_F(KeyChoiceTest, ArrowsGoWhereThePictureSays) {
    Core::Localization->SetActiveLanguage("Arabic");
    Open(The<RateMeWindow>());
    Strike({Key::Left, Key::Right});
    EXPECT_EQ(Marked(), "Dialog/Later") << "nothing is further to the right";
    Strike({Key::Left});
    EXPECT_EQ(Marked(), "Dialog/Rate");
}

/// Only a click hides the mark. The pointer may lie over the window by chance, and its first position
/// counts as a movement.
TEST_F(KeyChoiceTest, WhoWalksByKeysSeesWhatEnterPressesUntilHeClicks) {
    Strike({Key::W});
    Open(The<RateMeWindow>());
    EXPECT_EQ(Marked(), "Dialog/Later");
    Input::Current().PointerMove({300, 300});
    Pass(60ms);
    EXPECT_EQ(Marked(), "Dialog/Later");
    Input::Current().PointerDown({1, 1});
    Pass(60ms);
    EXPECT_EQ(Marked(), "");
    Input::Current().PointerUp({1, 1});
}

TEST_F(KeyChoiceTest, ALetterAnswersTheCallAndAnotherOneAsksForTheVideo) {
    Open(The<PhoneHUD>());
    Strike({Key::R});
    EXPECT_TRUE(The<PhoneHUD>().IsHidden());
    Open(The<AdBrakeWindow>());
    Strike({Key::Enter, Key::Space, Key::R});
    EXPECT_EQ(videos, 0);
    Strike({Key::V});
    EXPECT_EQ(videos, 1);
}

/// The player keeps pressing keys of the game while a window opens. The results come last because an
/// advertisement follows them.
void KeyChoiceTest::PlayOn(const std::vector<Key>& keys) {
    Balances::AddMoney(100000);
    Balances::AddRedDiamonds(1000);
    Balances::TicketsAmount += 10;
    MissionController::PlayerMissionsAttempts = 3;
    std::mt19937 chance(1);
    for (std::string name : {"Main menu", "Vehicles", "Weapons", "Characters Window", "Store", "Results"}) {
        auto window = dynamic_cast<Veltrane::UI::UIElement*>(Core::UI->GetWindow(name));
        name == "Results" ? The<ResultsWindow>().ShowResultPage(true) : window->Show();
        for (int i = 0; i < 60; ++i) Strike({keys[chance() % keys.size()]});
        EXPECT_GE(Balances::MoneyAmount, 100000) << name;
        EXPECT_GE(Balances::RedDiamondsAmount, 1000) << name;
        EXPECT_EQ(Balances::TicketsAmount, 10) << name;
        EXPECT_EQ(videos, 0) << name;
        if (!window->IsHidden()) window->Hide();
        Pass(1s);
    }
}

TEST_F(KeyChoiceTest, WhoSteersAndShootsPaysNothing) {
    PlayOn({Key::Up, Key::Down, Key::Left, Key::Right, Key::Space, Key::F, Key::E, Key::C});
}

TEST_F(KeyChoiceTest, WhoGetsInAndOutPaysNothing) {
    PlayOn({Key::W, Key::A, Key::S, Key::D, Key::Space, Key::F, Key::E, Key::Enter});
}

}  // namespace
}  // namespace Game
