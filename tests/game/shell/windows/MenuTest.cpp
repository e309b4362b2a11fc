#include "game/base/Deeds.h"
#include "game/missions/IMissionScreens.h"
#include "game/monetisation/ZQPluginsBinding.h"
#include "game/shell/stores/AchievementsWindow.h"
#include "game/shell/stores/CharactersWindow.h"
#include "game/shell/windows/GameManager.h"
#include "game/shell/windows/MissionWindow.h"
#include "platform/canvas/Button.h"
#include "platform/render/Scenery.h"
#include "sdk/audio/ICoreAudioSource.h"
#include "tests/game/shell/windows/MenusTest.h"

namespace Game {
namespace {

using MenuTest = MenusTest;

TEST_F(MenuTest, ANewPlayerIsLedToHisFirstMission) {
    ASSERT_TRUE(The<MainMenuWindow>().IsVisible());
    EXPECT_TRUE(IsSeen("Main menu/Hand"));
    EXPECT_FALSE(IsSeen("Main menu/Upgrade buttons"));
    auto play = At("Main menu/Play").Find<Button>();
    EXPECT_FALSE(play->Reacts());
    Touch("Main menu/Play");
    Pass(1s);
    EXPECT_TRUE(The<MainMenuWindow>().IsVisible());

    Touch("Main menu/Missions");
    Pass(1s);
    auto& missions = The<MissionsWindow>();
    ASSERT_TRUE(missions.IsVisible());
    auto isHandSeen = [&] { return missions.missions[0]->Owner().FindChild("Start/Hand")->IsActive(); };
    EXPECT_TRUE(isHandSeen());
    ASSERT_EQ(missions.missions.size(), 4);
    EXPECT_TRUE(missions.missions[0]->takeMissionButton->IsActive());
    EXPECT_FALSE(missions.missions[1]->takeMissionButton->IsActive());

    missions.missions[0]->ActivateMissionButton();
    EXPECT_FALSE(missions.missions[0]->takeMissionButton->IsActive());
    EXPECT_FALSE(isHandSeen());
    Pass(3s);
    EXPECT_TRUE(The<GameplayWindow>().IsVisible());
    EXPECT_TRUE(MissionController::IsMissionInitialized);

    Open(The<MainMenuWindow>());
    EXPECT_FALSE(IsSeen("Main menu/Hand"));
    EXPECT_TRUE(play->Reacts());
    Touch("Main menu/Play");
    Pass(1s);
    EXPECT_TRUE(The<GameplayWindow>().IsVisible());
}

TEST_F(MenuTest, TheSceneMayChangeWhileAWindowOpens) {
    Touch("Main menu/Menu keys/Settings");
    World::Current().Load("Workbench/Menus");
    Pass(5s);
    EXPECT_TRUE(The<MainMenuWindow>().IsVisible());
}

TEST_F(MenuTest, AMissionTakenByPhoneEndsTheHandsToo) {
    MissionController::AnyMissionWasActivated = true;
    Open(The<GameplayWindow>());
    Open(The<MainMenuWindow>());
    EXPECT_FALSE(IsSeen("Main menu/Hand"));
    Touch("Main menu/Play");
    Pass(1s);
    EXPECT_TRUE(The<MissionsWindow>().IsVisible());
    Touch("Missions/Panel/Close");
    Pass(1s);
    EXPECT_TRUE(The<GameplayWindow>().IsVisible());
    Open(The<MainMenuWindow>());
    Touch("Main menu/Play");
    Pass(1s);
    GoBack();
    EXPECT_TRUE(The<GameplayWindow>().IsVisible());
    Open(The<MainMenuWindow>());
    Touch("Main menu/Missions");
    Pass(1s);
    GoBack();
    EXPECT_TRUE(The<MissionsWindow>().IsHidden() && The<MainMenuWindow>().IsVisible());
}

TEST_F(MenuTest, WhoClosesAMissionsOfferIsBackInTheGame) {
    Open(The<GameplayWindow>());
    auto mission = MissionController::Ins->Get()->GetMissionDetails(1);
    ASSERT_TRUE(mission);
    IMissionScreens::Instance->ShowOrHideOffer(mission);
    Pass(1s);
    EXPECT_FALSE(The<GameplayWindow>().IsVisible());
    GoBack();
    EXPECT_TRUE(The<GameplayWindow>().IsVisible());
}

TEST_F(MenuTest, TheUpgradesComeAfterTheFirstResults) {
    auto& menu = The<MainMenuWindow>();
    Open(The<GameplayWindow>());
    MissionController::PlayerMissionsAttempts = 1;
    menu.Show();
    auto level = menu.Owner().FindChild("Upgrade buttons/Health/Level");
    for (int frame = 0; !level->IsActive() && frame < 50; ++frame) Pass(20ms);
    EXPECT_EQ(level->Find<TextBox>()->Text(), "Level 0") << "at first sight";
    Pass(1s);
    EXPECT_TRUE(menu.upgradeButtonState);
    Open(The<GameplayWindow>());
    EXPECT_FALSE(menu.upgradeButtonState);
    MissionController::IsBonusMissionActive = true;
    Open(menu);
    EXPECT_FALSE(menu.upgradeButtonState);
}

TEST_F(MenuTest, ThePauseEndsInTheGame) {
    Open(The<GameplayWindow>());
    MissionController::AnyMissionWasActivated = true;
    MissionController::IsMissionInitialized = true;
    GameManager::Ins->Get()->PauseGameButton();
    Pass(1s);
    EXPECT_EQ(Clock::Current().Scale(), 0);
    GoBack();  // the back key must not close this window
    EXPECT_TRUE(The<MainMenuWindow>().IsVisible());
    Touch("Main menu/Play");
    Pass(1s);
    EXPECT_TRUE(The<GameplayWindow>().IsVisible());
    EXPECT_EQ(Clock::Current().Scale(), 1);
}

TEST_F(MenuTest, TheBackKeyEndsWhatLiesOverAWindowFirst) {
    Open(The<MissionsWindow>());
    using Messages = std::initializer_list<Veltrane::UI::UIElement*>;
    for (auto message : Messages{&The<QuestionWindow>(), &The<RateMeWindow>()}) {
        Open(*message);
        GoBack();
        EXPECT_TRUE(message->IsHidden());
        EXPECT_TRUE(The<MissionsWindow>().IsVisible());
    }
    GoBack();
    EXPECT_TRUE(The<MissionsWindow>().IsHidden());
}

// Each list is opened from the menu and closed by its button, by the back key, and while it is still
// opening.
TEST_F(MenuTest, ListsOpenAndCloseInAnyWay) {
    auto& menu = The<MainMenuWindow>();
    MissionController::AnyMissionWasActivated = true;
    struct {
        std::string key, name;
    } cases[] = {{"Settings", "Settings"}, {"Language", "Language"},     {"Vehicles", "Vehicles"},
                 {"Weapons", "Weapons"},   {"Trophies", "Achievements"}, {"Characters", "Characters Window"}};
    for (auto& [key, name] : cases) {
        SCOPED_TRACE(name);
        auto& window = *Core::UI->GetWindow(name);
        auto open = [&](auto duration) {
            Touch("Main menu/Menu keys/" + key);
            Pass(duration);
        };
        open(1s);
        EXPECT_TRUE(window.IsVisible());
        Touch(name + "/Panel/Close");
        Touch(name + "/Panel/Close");
        Pass(1s);
        EXPECT_TRUE(window.IsHidden() && menu.IsVisible());
        open(1s);
        GoBack();
        EXPECT_TRUE(window.IsHidden() && menu.IsVisible());
        open(100ms);
        Touch("Main menu/Menu keys/" + key);
        GoBack();
        Pass(1s);
        EXPECT_NE(window.IsVisible(), menu.IsVisible());
        if (window.IsVisible()) GoBack();
        EXPECT_TRUE(menu.IsVisible());
    }
}

TEST_F(MenuTest, WhatIsOnSaleCanBeBought) {
    Balances::MoneyAmount = 1'000'000;
    Balances::RedDiamondsAmount = 10'000;
    MissionController::AnyMissionWasActivated = true;
    MissionController::PlayerMissionsAttempts = 1;
    Open(The<GameplayWindow>());
    Open(The<MainMenuWindow>());
    struct Purse {
        int32_t money = Balances::MoneyAmount, diamonds = Balances::RedDiamondsAmount;
        bool operator==(const Purse&) const = default;
    };
    Pass(1s);
    EXPECT_TRUE(At("Main menu/First upgrade").IsActive());  // the button of this lesson lies over the card
    Touch("Main menu/Upgrade buttons/Health");
    EXPECT_EQ(StoredInt("upgrade_health"), 1);
    EXPECT_FALSE(At("Main menu/First upgrade").IsActive());

    struct {
        std::string key, name, choice, priceKey;
    } cases[] = {{"Vehicles", "Vehicles", "", "Money key"},
                 {"Weapons", "Weapons", "", "Money key"},
                 {"Characters", "Characters Window", "Panel/Content/Faces/Entries/Surfer", "Money key"},
                 {"Characters", "Characters Window", "Panel/Content/Faces/Entries/Tilda", "Diamond key"}};
    for (auto& [key, name, choice, priceKey] : cases) {
        SCOPED_TRACE(name + " " + choice);
        Touch("Main menu/Menu keys/" + key);
        Pass(1s);
        if (!choice.empty()) Touch(name + "/" + choice);
        auto findKey = [&] {
            auto keys = At(name).FindAllBelow<Button>();
            auto found = std::ranges::find(keys, priceKey, [](auto it) { return it->Owner().Name(); });
            return found == keys.end() ? nullptr : &(*found)->Owner();
        };
        Purse before;
        auto price = findKey();
        ASSERT_TRUE(price);
        Touch(*price);
        EXPECT_NE(Purse(), before);
        EXPECT_FALSE(price->IsActive());
        GoBack();
        EXPECT_TRUE(The<MainMenuWindow>().IsVisible());
    }

    Deeds::Tell("detective", 1000);
    Touch("Main menu/Menu keys/Trophies");
    Pass(1s);
    int32_t diamonds = Balances::RedDiamondsAmount;
    for (auto button : At("Achievements").FindAllBelow<Button>()) {
        if (button->Owner().Name() == "Claim") Touch(button->Owner());
    }
    EXPECT_GT(Balances::RedDiamondsAmount, diamonds);
}

TEST_F(MenuTest, SettingsAreKept) {
    auto& settings = The<SettingsWindow>();
    Open(settings);
    struct {
        const StoredFlag& setting;
        std::string row;
    } cases[] = {{SettingsWindow::AudioEnabled, "Sound"},
                 {SettingsWindow::VibrationEnabled, "Vibration"},
                 {SettingsWindow::HighQuality, "Fine picture"}};
    for (auto& [setting, row] : cases) {
        SCOPED_TRACE(row);
        auto toggle = "Settings/Panel/Content/List/Entries/" + row + "/Toggle";
        EXPECT_TRUE(setting && IsSeen(toggle + "/On"));
        Touch(toggle);
        EXPECT_FALSE(setting || IsSeen(toggle + "/On"));
        EXPECT_EQ(Core::Audio->IsMuted(), row == "Sound");
        EXPECT_EQ(Audio::Current().silence.Any(), row == "Sound");
        EXPECT_EQ(Scenery::Current().settings.shadowDistance, row == "Fine picture" ? 40 : 60);
        Touch(toggle);
        EXPECT_TRUE(setting && IsSeen(toggle + "/On"));
    }
    EXPECT_FALSE(Core::Audio->IsMuted());
    StoredInt("AudioEnabled") = 5;
    EXPECT_FALSE(SettingsWindow::AudioEnabled);
    SettingsWindow::HighQuality = false;
    World::Current().Load("Workbench/Menus");
    Pass(5s);
    EXPECT_EQ(Scenery::Current().settings.shadowDistance, 40) << "after the next start";
}

using ColdStartTest = TownTest;

/// The world's sounds begin with the scene, before any window is ready.
TEST_F(ColdStartTest, WithSoundOffNothingIsHeardFromTheFirstFrameOn) {
    SettingsWindow::AudioEnabled = false;
    ASSERT_TRUE(app.Start("Workbench/Menus"));
    EXPECT_TRUE(Audio::Current().silence.Any());
    Pass(5s);
    EXPECT_TRUE(Audio::Current().silence.Any());
}

TEST_F(ColdStartTest, TheSoundSettingHoldsInScenesWithoutASettingsWindow) {
    ASSERT_TRUE(app.Start("Workbench/Menus"));
    Pass(2s);
    for (auto isOff : {true, false}) {
        FindWindow<SettingsWindow>()->ButtonChangeAudio();
        for (auto scene : {"Island", "Workbench/Menus"}) {
            World::Current().LoadNow(scene);
            EXPECT_EQ(Audio::Current().silence.Any(), isOff) << scene;
            Pass(2s);
            EXPECT_EQ(Audio::Current().silence.Any(), isOff) << scene;
        }
    }
}

TEST_F(MenuTest, LanguagesStandInTheWantedOrder) {
    auto& window = The<LanguageWindow>();
    auto names = [](const LanguageWindow& shown) {
        std::vector<std::string> all;
        for (auto& button : shown.buttons) all.push_back(button->languageName);
        return all;
    };
    EXPECT_THAT(names(window), testing::ElementsAre("English", "German", "Arabic", "Hebrew"));
    Open(window);
    Touch("Language/Panel/Content/List/Entries/Arabic");
    EXPECT_EQ(Core::Localization->ActiveLanguage()->Name(), "Arabic");
    EXPECT_EQ(LanguageWindow::ChoosedLanguage.Get(), "Arabic");
    for (auto& button : window.buttons)
        EXPECT_EQ(button->toggleOn->IsActive(), button->languageName == "Arabic") << button->languageName;

    auto other = World::Current().CreateInactive("Other")->Add<LanguageWindow>();
    other->languageOrder = {"Hebrew", "Elvish", "German"};
    other->languageButtonTemplate = World::Current().Create("Button", &other->Owner())->Add<LanguageButton>();
    other->Init();
    EXPECT_THAT(names(*other), testing::ElementsAre("Hebrew", "German", "English", "Arabic"));
}

TEST_F(MenuTest, AChosenLanguageMayBeMissing) {
    LanguageWindow::ChoosedLanguage = "Elvish";
    World::Current().Load("Workbench/Menus");
    Pass(5s);
    auto& window = The<LanguageWindow>();
    ASSERT_EQ(window.buttons.size(), 4);
    EXPECT_EQ(LanguageWindow::ChoosedLanguage.Get(), "English");
    window.languagesCount = 1;
    LanguageWindow::ShowSliderOnID = 0;
    Open(window);
    EXPECT_EQ(window.scrollRect->Position().y, 0);
}

TEST_F(MenuTest, WhatWasChosenOutlivesAKilledProgram) {
    Open(The<LanguageWindow>());
    Pass(3s);  // within this time, all earlier changes are saved
    Touch("Language/Panel/Content/List/Entries/Arabic");
    EXPECT_THAT(OnDisk(), testing::Not(testing::HasSubstr("Arabic")));
    Pass(3s);
    EXPECT_THAT(OnDisk(), testing::HasSubstr("Arabic"));
    Core::Localization->SetActiveLanguage("English");  // as after a start without the SDK's own data
    World::Current().Load("Workbench/Menus");
    Pass(5s);
    EXPECT_EQ(Core::Localization->ActiveLanguage()->Name(), "Arabic");
}

TEST_F(MenuTest, ThePhoneIsAnsweredOnce) {
    auto& phone = The<PhoneHUD>();
    Open(The<GameplayWindow>());
    int vibrations = 0;
    Device::Current().Vibrating.Add([&] { ++vibrations; });
    Open(phone);
    EXPECT_TRUE(IsSeen("Phone/Aside/Phone/Hand") && phone.ringing);
    The<MissionsWindow>().ShowStartNextMissionTutorial();
    GoBack();
    EXPECT_TRUE(phone.IsHidden() && !phone.ringing);
    EXPECT_TRUE(MissionController::IsMissionInitialized);
    EXPECT_TRUE(The<MissionsWindow>().IsVisible());
    EXPECT_FALSE(The<MissionsWindow>().missions[0]->Owner().FindChild("Start/Next hand")->IsActive());
    phone.ReceivedCall();
    Pass(1s);
    EXPECT_TRUE(The<MissionsWindow>().IsVisible());

    Touch("Mission/Dialog/Go");
    Pass(1s);
    EXPECT_TRUE(The<GameplayWindow>().IsVisible());
    SettingsWindow::VibrationEnabled = false;
    Open(phone);
    EXPECT_FALSE(IsSeen("Phone/Aside/Phone/Hand"));
    EXPECT_EQ(vibrations, 1);
}

TEST_F(MenuTest, ThePhoneIsHeardWhereItIsSeen) {
    auto& phone = The<PhoneHUD>();
    auto& game = The<GameplayWindow>();
    Open(game);
    Open(phone);
    ASSERT_TRUE(phone.ringing);
    auto first = phone.ringing->Volume();
    Open(The<MainMenuWindow>());
    EXPECT_FALSE(phone.ringing);
    Open(game);
    ASSERT_TRUE(phone.ringing);
    EXPECT_EQ(phone.ringing->Volume(), first);
    Pass(10s);
    EXPECT_LT(phone.ringing->Volume(), first / 2);
    Touch("Phone/Aside/Phone/Answer");
    Pass(1s);
    Open(The<MainMenuWindow>());
    Open(game);
    EXPECT_FALSE(phone.ringing) << "nobody calls any more";
}

TEST_F(MenuTest, EnterAndSpacePressTheLargeKeyThatIsThere) {
    MissionController::AnyMissionWasActivated = true;
    auto& menu = The<MainMenuWindow>();
    Open(The<GameplayWindow>());
    Input::Current().Press(Key::Space);
    Open(menu);
    Pass(1s);
    EXPECT_TRUE(menu.IsVisible()) << "he had not seen it yet";
    Input::Current().Release(Key::Space);
    Pass(60ms);
    Input::Current().Tap(Key::Space);
    Pass(1s);
    ASSERT_TRUE(The<MissionsWindow>().IsVisible());
    Input::Current().Tap(Key::Enter);
    Pass(2s);
    EXPECT_TRUE(MissionController::IsMissionInitialized && The<GameplayWindow>().IsVisible());
}

TEST_F(MenuTest, EnterTakesThePlainRewardButNeverAsksForAVideo) {
    ZQPluginsBinding::EndReview();
    auto videos = 0;
    ZQPluginsBinding::videoPlayer = [&](auto, auto) { ++videos; };
    MissionController::PlayerMissionsAttempts = 2;
    Open(The<GameplayWindow>());
    auto& results = The<ResultsWindow>();
    results.ShowResultPage(true);
    Pass(1s);
    ASSERT_TRUE(results.IsVisible() && IsSeen("Results/Page/Keys/Video key/Reward/Video"));
    Input::Current().Tap(Key::Enter);
    Pass(100ms);
    Input::Current().Press(Key::Enter);
    Pass(3s);
    EXPECT_TRUE(results.IsVisible()) << "he has held it since before there was a plain reward";
    Input::Current().Release(Key::Enter);
    Pass(100ms);
    EXPECT_EQ(Balances::MoneyAmount, 0);
    for (auto list : results.Owner().FindAllBelow<Stack>()) list->Arrange();
    Input::Current().Tap(Key::Enter);
    Pass(1s);
    EXPECT_TRUE(results.IsHidden());
    EXPECT_GT(Balances::MoneyAmount, 0);
    EXPECT_EQ(videos, 0);
}

TEST_F(MenuTest, ArrowsChooseWhoOneIsAndEnterTakesThat) {
    auto& choice = The<ChooseCharacterWindow>();
    Open(choice);
    for (auto list : choice.Owner().FindAllBelow<Stack>()) list->Arrange();
    auto strike = [this](Key key) {
        Input::Current().Tap(key);
        Pass(500ms);
    };
    strike(Key::Enter);
    EXPECT_TRUE(choice.IsVisible()) << "nobody was marked yet";
    strike(Key::Right);
    strike(Key::Right);
    strike(Key::Left);
    The<WaitingWindow>().ShowWithoutTransition();
    strike(Key::Enter);  // at the moment in which another window covers it
    EXPECT_TRUE(choice.IsVisible());
    The<WaitingWindow>().HideWithoutTransition();
    Pass(100ms);
    strike(Key::Right);
    strike(Key::Enter);
    Pass(1s);
    EXPECT_TRUE(The<GameplayWindow>().IsVisible());
    EXPECT_EQ(CharactersController::ChoosedCharacter, 1);
}

TEST_F(MenuTest, WhatLiesOverTheGameCanBeTouchedAfterALookAtTheMenu) {
    auto& game = The<GameplayWindow>();
    auto lookAway = [&] {
        Open(The<MainMenuWindow>());
        EXPECT_FALSE(The<PhoneHUD>().phone->IsActive()) << "below the keys of the menu";
        Open(game);
    };
    Open(game);
    Open(The<PhoneHUD>());
    lookAway();
    Touch("Phone/Aside/Phone/Answer");
    EXPECT_TRUE(The<PhoneHUD>().IsHidden());
    Pass(1s);
    ASSERT_TRUE(The<MissionWindow>().IsVisible());
    lookAway();
    Touch("Core UI/Canvas main/SafeArea/Mission/Dialog/Go");
    Pass(1s);
    EXPECT_TRUE(The<MissionWindow>().IsHidden() && game.IsVisible());
}

TEST_F(MenuTest, OnlyTheGameLetsTouchesThroughToTheStreet) {
    auto size = Screen::Current().Size();
    for (auto window : Core::UI->GetWindows()) {
        if (!dynamic_cast<Veltrane::UI::StandardWindow*>(window) || dynamic_cast<GameplayWindow*>(window) ||
            dynamic_cast<EmptyWindow*>(window))
            continue;
        SCOPED_TRACE(window->Owner().Name());
        Open(*window);
        for (auto x : {0.01f, 0.5f, 0.7f}) {
            for (auto y : {0.01f, 0.3f, 0.6f}) {
                EXPECT_TRUE(Canvases::Current().TouchedAt({size.x * x, size.y * y})) << x << " " << y;
            }
        }
    }
}

TEST_F(MenuTest, AskingForARatingHoldsTheTime) {
    auto& rating = The<RateMeWindow>();
    RateMeWindow::ForceShowRateMeWindow = true;
    Open(rating);
    EXPECT_FALSE(RateMeWindow::ForceShowRateMeWindow) << "it would be asked after each mission";
    EXPECT_EQ(Clock::Current().Scale(), 0);
    Touch("Rate me/Dialog/Rate");
    Pass(1s);
    EXPECT_TRUE(rating.IsHidden() && RateMeWindow::Rated);
    EXPECT_EQ(Clock::Current().Scale(), 1);
}

TEST_F(MenuTest, ARatingIsAskedForNowAndThen) {
    auto& rating = The<RateMeWindow>();
    MissionController::CurrentMission = 3;
    EXPECT_FALSE(rating.CanShowRateMeWindow());  // the app is in review
    ZQPluginsBinding::EndReview();
    struct {
        int32_t first, interval;
        std::vector<int32_t> due;
    } cases[] = {{3, 5, {3, 8, 13}}, {8, 5, {8, 13}}, {5, 0, {5}}, {-1, 5, {}}, {3, -1, {}}};
    for (auto& [first, interval, due] : cases) {
        rating.FIRST_RATE_ME_POPUP_ATTEMPT = first;
        rating.RATE_ME_POPUP_ATTEMPT_INTERVAL = interval;
        std::vector<int32_t> asked;
        for (int32_t mission = 0; mission < 15; ++mission) {
            MissionController::CurrentMission = mission;
            if (rating.CanShowRateMeWindow()) asked.push_back(mission);
            EXPECT_EQ(rating.CanShowRateMeWindow(), RateMeWindow::ForceShowRateMeWindow);
            RateMeWindow::ForceShowRateMeWindow = false;
        }
        EXPECT_EQ(asked, due) << first << " " << interval;
    }
}

TEST_F(MenuTest, EachSceneLoadsInItsOwnTime) {
    Open(The<LoadingWindow>());
    Pass(1s);
    World::Current().Load("Workbench/Menus");
    Pass(2s);
    EXPECT_TRUE(The<LoadingWindow>().IsVisible());
    Pass(2s);
    EXPECT_TRUE(The<LoadingWindow>().IsHidden() && The<MainMenuWindow>().IsVisible());
}

}  // namespace
}  // namespace Game
