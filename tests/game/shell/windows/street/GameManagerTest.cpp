#include "game/money/Balances.h"
#include "game/shell/stores/CharactersWindow.h"
#include "game/shell/windows/MessageWindows.h"
#include "game/shell/windows/RateMeWindow.h"
#include "tests/game/missions/MissionsTest.h"

namespace Game {
namespace {

class GameManagerTest : public MissionsTest {
protected:
    static void AddChoiceOfCharacter() {
        auto object = World::Current().Create("Choice");
        Rectangle::Of(*object);
        object->Add<ElementGroup>();
        auto window = object->Add<ChooseCharacterWindow>();
        window->key = "Choice";
        Core::UI->RegisterWindow(*window);
    }
    static bool IsOpen() {
        return GameManager::Ins->Get()->WasFirstWindowAsked() && Window<LoadingWindow>().IsHidden();
    }
    /// The keys of the visible windows.
    static std::string Seen() {
        std::string seen;
        for (auto name : {"Loading Window", "MainMenuWindow", "GameplayWindow", "Choice"}) {
            auto window = Core::UI->GetWindow(name);
            if (window && !window->IsHidden()) seen += std::string(seen.empty() ? "" : ", ") + name;
        }
        return seen;
    }
};

TEST_F(GameManagerTest, OpensTheFirstWindowThatTheSceneAndThePlayerNeed) {
    constexpr int Never = -1;
    struct Case {
        bool hasChoice, hasMenu, wantsGame;
        int stored;
        const char *atOnce, *afterLoading;
        int storedThen;
    };
    for (auto& [hasChoice, hasMenu, wantsGame, stored, atOnce, afterLoading, storedThen] : {
             Case{false, true, true, Never, "Loading Window, GameplayWindow", "GameplayWindow", 0},
             Case{false, true, true, 0, "Loading Window, MainMenuWindow", "MainMenuWindow", 0},
             Case{false, true, false, Never, "Loading Window, MainMenuWindow", "MainMenuWindow", 0},
             Case{false, false, false, Never, "Loading Window, GameplayWindow", "GameplayWindow", 0},
             Case{true, true, true, Never, "Loading Window", "Choice", Never},
             Case{true, true, true, 1, "Loading Window", "MainMenuWindow", 1},
             Case{true, false, true, 1, "Loading Window", "GameplayWindow", 1},
         }) {
        SCOPED_TRACE(std::string(atOnce) + ", then " + afterLoading);
        auto key = hasChoice ? "IsFirstShow" : "IsFirstShowWithoutChoice";
        StoredInt firstShow(key, Never);
        Storage::Current().Delete(key);
        if (stored != Never) firstShow = stored;
        ASSERT_TRUE(World::Current().LoadNow("Street"));
        GameManager::Ins->Get()->showGameplayWindowOnFirstShow = wantsGame;
        if (!hasMenu) Window<MainMenuWindow>().Owner().DestroyNow();
        if (hasChoice) AddChoiceOfCharacter();
        Pass(0.02);
        EXPECT_EQ(Seen().find("Loading Window"), 0) << "the first frame shows the scene";
        Pass(1);
        EXPECT_EQ(Seen(), atOnce);
        Pass(4);
        EXPECT_EQ(Seen(), afterLoading);
        EXPECT_EQ(firstShow, storedThen);
    }
}

TEST_F(GameManagerTest, WhoHasChosenIsNotAskedAgainAfterASceneWithoutTheChoice) {
    ChooseCharacterWindow::IsFirstShow = false;
    for (auto hasChoice : {false, true}) {
        ASSERT_TRUE(World::Current().LoadNow("Street"));
        if (hasChoice) AddChoiceOfCharacter();
        Pass(5);
        EXPECT_EQ(Seen(), "MainMenuWindow");
    }
}

TEST_F(GameManagerTest, WaitsForTheSdkInTheProgramsFirstScene) {
    Core::Reset();
    ASSERT_TRUE(World::Current().LoadNow("Street"));
    Pass(1);
    Core::Initialize();
    Pass(1);
    EXPECT_EQ(Seen(), "Loading Window, MainMenuWindow");
}

TEST_F(GameManagerTest, KnowsWhetherThePlayerPlays) {
    EXPECT_TRUE(WaitFor([] { return Window<MainMenuWindow>().IsVisible(); }));
    EXPECT_TRUE(GameState::IsPlayerAway);
    ASSERT_TRUE(GoOut());
    EXPECT_FALSE(GameState::IsPlayerAway);
    ASSERT_TRUE(IsCalled());
    EXPECT_FALSE(GameState::IsPlayerAway) << "he needn't answer";
    Window<PhoneHUD>().ReceivedCall();
    Pass(10);
    EXPECT_TRUE(GameState::IsPlayerAway) << "he reads what the mission is about";
    Window<MissionWindow>().Hide();
    ASSERT_TRUE(GoOut());
    EXPECT_FALSE(GameState::IsPlayerAway);
    app->NotifyFocus(false);
    EXPECT_TRUE(GameState::IsPlayerAway) << "he uses another program";
    Pass(60);
    app->NotifyFocus(true);
    EXPECT_FALSE(GameState::IsPlayerAway);
    Pass(5);
    EXPECT_NEAR(MissionController::MissionStartTime.SecondsSince(), 5, 1.5);
    Window<MainMenuWindow>().Show();
    Pass(20);
    Missions().ActivateMission(1);  // from the list of missions
    ASSERT_TRUE(GoOut());
    EXPECT_NEAR(MissionController::MissionStartTime.SecondsSince(), 0, 1.5);
}

TEST_F(GameManagerTest, OnlyTriesAfterAFirstOneAreCounted) {
    for (auto [before, after] : {std::pair{0, 0}, {3, 4}}) {
        MissionController::PlayerMissionsAttempts = before;
        WeakRef<GameManager> manager = GameManager::Ins;
        ASSERT_TRUE(WaitFor(&IsOpen));
        GameManager::Ins->Get()->PauseGameButton();
        EXPECT_EQ(Clock::Current().Scale(), 0);
        GameManager::Ins->Get()->ReloadLevelDelay(2);  // seconds of real time
        Pass(1.9);
        EXPECT_TRUE(manager);
        EXPECT_TRUE(WaitFor([&] { return !manager; }));
        EXPECT_EQ(MissionController::PlayerMissionsAttempts, after);
        Pass(1);
    }
}

TEST_F(GameManagerTest, OfAllThatStopsTheTimeOnlyAPageGoesOnInTheNextScene) {
    ASSERT_TRUE(WaitFor(&IsOpen));
    Ref rating = &Window<RateMeWindow>();
    rating->ShowWithoutTransition();
    ASSERT_TRUE(WaitFor([&] { return rating->IsVisible(); }));
    GameManager::Ins->Get()->PauseGameButton();
    TimeHold page;  // as a CoverPage has, which stays when another scene is loaded
    page.Take();

    ASSERT_TRUE(World::Current().LoadNow("Street"));
    Pass(0.1);
    EXPECT_EQ(Clock::Current().Scale(), 0);
    page.Release();
    EXPECT_EQ(Clock::Current().Scale(), 1);
}

TEST_F(GameManagerTest, KeepsWhatWasEarnedWhenTheProgramIsKilled) {
    Balances::MoneyAmount = 250;
    Pass(3);
    Kill();
    Start();
    EXPECT_EQ(Balances::MoneyAmount, 250);
}

TEST_F(GameManagerTest, NobodyPausesASceneThatLoads) {
    for (int frames : {0, 1, 2, 3, 4, 50}) {
        SCOPED_TRACE(frames);
        ASSERT_TRUE(WaitFor(&IsOpen));
        GameManager::Ins->Get()->ReloadLevel();
        Pass(0.02 * frames);
        GameManager::Ins->Get()->PauseGameButton();
        EXPECT_FALSE(GameManager::IsGamePaused);
        Pass(0.2);
        EXPECT_EQ(Clock::Current().Scale(), 1);
    }
}

}  // namespace
}  // namespace Game
