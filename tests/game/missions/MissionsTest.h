#pragma once

#include "game/base/FindWindow.h"
#include "game/missions/Mission.h"
#include "game/missions/MissionController.h"
#include "game/missions/MissionGenericBase.h"
#include "game/missions/MissionTarget.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/windows/GameManager.h"
#include "game/shell/windows/MainMenuWindow.h"
#include "game/shell/windows/MissionWindow.h"
#include "game/shell/windows/MissionsWindow.h"
#include "game/shell/windows/PhoneHUD.h"
#include "game/shell/windows/ResultsWindow.h"
#include "tests/game/GameTest.h"
#include "tests/game/missions/MissionScene.h"

namespace Game {

/// A game scene with all windows and a few missions, in a program that can be killed and started again.
class MissionsTest : public ::testing::Test {
protected:
    /// Number of authored missions; id of the first endless one.
    static constexpr int Authored = 5, Endless = 100;

    MissionsTest() { Start(); }
    ~MissionsTest() override { Kill(); }

    void Start() {
        app.emplace(folder);
        Resources::Current().Provide("scenes/Street", MissionScene(Authored, Endless));
        StartSdk();
        ASSERT_TRUE(World::Current().LoadNow("Street")) << Errors();
    }
    /// Ends the program. Only what has reached the disk remains for the next start.
    void Kill() {
        constexpr auto All = std::filesystem::copy_options::recursive;
        TestFolder left;
        std::filesystem::copy(folder.Path(), left.Path(), All);
        Core::Reset();
        app.reset();
        for (auto& name : folder.Names()) std::filesystem::remove_all(folder / name);
        std::filesystem::copy(left.Path(), folder.Path(), All);
    }

    void Pass(double seconds) { app->Advance(std::chrono::duration<double>(seconds)); }
    /// Waits for the condition, for at most a minute of game time.
    template <class Condition>
    bool WaitFor(Condition condition) {
        for (int i = 0; i < 3000 && !condition(); ++i) app->Advance(20ms);
        return condition();
    }

    template <class T>
    static T& Window() {
        return *FindWindow<T>();
    }
    static MissionController& Missions() { return **MissionController::Ins; }
    static Mission& Authoreds(size_t index) { return *Missions().missions[index]; }

    // What a player does:

    /// Leaves the list of missions by the button that leads into the world.
    bool GoOut() {
        WaitFor([] { return GameManager::Ins->Get() && GameManager::Ins->Get()->WasFirstWindowAsked(); });
        Window<GameplayWindow>().Show();
        return WaitFor([] { return Window<GameplayWindow>().IsVisible(); });
    }
    bool IsCalled() {
        return WaitFor([] { return Window<PhoneHUD>().IsVisible(); });
    }
    bool AnswerAndGo() {
        if (!IsCalled()) return false;
        Window<PhoneHUD>().ReceivedCall();
        Pass(1);
        Window<MissionWindow>().Hide();
        return GoOut();
    }
    bool Reach() {
        for (auto target : World::Current().FindAll<MissionTarget>()) target->MissionCompleted();
        return AreResultsShown();
    }
    bool AreResultsShown() {
        return WaitFor([] { return Window<ResultsWindow>().IsVisible(); });
    }
    /// Claims the reward. The very first page of results has only the button for the larger reward,
    /// which then needs no video.
    void Claim() {
        auto& results = Window<ResultsWindow>();
        results.noVideoButton ? results.ButtonVideoAd() : results.ButtonNormal();
    }

    /// The errors logged since the scene began.
    std::string Errors() const {
        auto errors = log.Texts(LogLevel::Error);
        std::erase_if(errors, [](auto& error) { return error.starts_with("Could not find bidi asset"); });
        return ::testing::PrintToString(errors);
    }

    TestFolder folder;
    LogCapture log;
    std::optional<TestApp> app;
};

}  // namespace Game
