#include "game/money/Balances.h"
#include "game/shell/windows/MessageWindows.h"
#include "platform/input/Input.h"
#include "tests/game/monetisation/AdvertisementsTest.h"

namespace Game {

TEST_F(AdvertisementsTest, AVideoPaysOnceAndTheGameStandsStillUntilThen) {
    binding->ShowVideo(Bonus::video_atm_reward);
    binding->ShowVideo(Bonus::video_button_reward);  // ignored: another video is awaited
    app.Advance(1s);
    EXPECT_EQ(TestVideos::shown, std::vector<std::string>{"video_atm_reward"});
    EXPECT_EQ(Clock::Current().Scale(), 0);
    EXPECT_TRUE(Audio::Current().silence.Any());
    EXPECT_FALSE(binding->ShowInterstitialAd(false)) << "nothing comes between";
    TestVideos::last->result->WasRewarded = true;
    TestVideos::last->Close();
    EXPECT_EQ(paid, std::vector{Bonus::video_atm_reward});
    EXPECT_TRUE(refused.empty());
    EXPECT_EQ(Clock::Current().Scale(), 1);
    EXPECT_FALSE(Audio::Current().silence.Any());
}

TEST_F(AdvertisementsTest, AfterARewardNoInterstitialComesForAWhile) {
    for (auto isDue : {true, false}) {
        Deliver({{"_GAME_INTERSTITIAL_RESET_AFTER_VIDEO", isDue ? "false" : "true"}});
        ASSERT_TRUE(binding->IsInterstitialDue());
        Balances::TicketsAmount = 1;
        binding->ShowVideo(Bonus::video_atm_reward);
        EXPECT_EQ(binding->IsInterstitialDue(), isDue);
    }
}

TEST_F(AdvertisementsTest, WhoDoublesHisPayOftenEnoughGetsItFreeOnce) {
    Deliver({{"_GAME_RV_FREE_REWARD_INTERVAL_KEY", "2"}});
    for (auto isFree : {false, false, true}) {
        EXPECT_EQ(binding->ItsFreeRV(), isFree);
        Balances::TicketsAmount = 1;
        binding->ShowVideo(Bonus::mission_completed_reward);
    }
    binding->ResetResultScreenVideoCounter();
    EXPECT_FALSE(binding->ItsFreeRV());
}

TEST_F(AdvertisementsTest, AListenerThatFailsKeepsNobodyElseFromHisReward) {
    auto others = 0;
    ScopedConnection careless =
        IAdvertisements::OnVideoWatchedAction.Add([](auto) { throw std::runtime_error("no more"); });
    ScopedConnection careful = IAdvertisements::OnVideoWatchedAction.Add([&](auto) { ++others; });
    Balances::TicketsAmount = 1;
    binding->ShowVideo(Bonus::video_atm_reward);
    EXPECT_EQ(others, 1);
}

TEST_F(AdvertisementsTest, WhoClosesItEarlyIsNotPaid) {
    auto& message = MakeWindow<QuestionWindow>(QuestionWindow::WindowKey);
    TimeHold pauseMenu;
    pauseMenu.Take();
    binding->ShowVideo(Bonus::video_atm_reward);
    app.Advance(1s);
    message.Apologize("not_saved", "Your progress can't be saved.");
    app.Advance(1s);
    TestVideos::last->Close();
    EXPECT_EQ(message.Reason(), "not_saved") << "nobody has read it yet";
    EXPECT_TRUE(paid.empty());
    EXPECT_EQ(refused, std::vector{Bonus::video_atm_reward});
    EXPECT_FALSE(binding->IsVideoAwaited());
    EXPECT_EQ(Clock::Current().Scale(), 0) << "the menu is still open";
}

TEST_F(AdvertisementsTest, ARefusalKeepsAMessageThatIsJustOpening) {
    auto& message = MakeWindow<QuestionWindow>(QuestionWindow::WindowKey);
    binding->ShowVideo(Bonus::video_atm_reward);
    app.Advance(1s);
    message.Apologize("not_saved", "Your progress can't be saved.");
    TestVideos::last->Close();
    EXPECT_EQ(message.Reason(), "not_saved");
}

TEST_F(AdvertisementsTest, ARewardThatIsReportedAfterTheEndTakesTheRefusalBack) {
    auto& message = MakeWindow<QuestionWindow>(QuestionWindow::WindowKey);
    for (auto isReplaced : {false, true}) {
        binding->ShowVideoWithoutTicket(Bonus::video_atm_reward);
        app.Advance(1s);
        TestVideos::last->Close();
        app.Advance(500ms);
        EXPECT_TRUE(message.IsVisible());
        if (isReplaced) message.Apologize("not_saved", "Your progress can't be saved.");
        TestVideos::last->result->WasRewarded = true;
        TestVideos::last->SetState(AdState::Finished);
        app.Advance(500ms);
        EXPECT_EQ(message.IsVisible(), isReplaced);
        EXPECT_EQ(Balances::TicketsAmount, isReplaced ? 2 : 1);
    }
}

TEST_F(AdvertisementsTest, AVideoHasSomeSecondsToGetReady) {
    TestVideos::isReady = false;
    binding->ShowVideo(Bonus::video_atm_reward);
    app.Advance(6400ms);
    EXPECT_TRUE(refused.empty());
    app.Advance(200ms);
    EXPECT_EQ(refused, std::vector{Bonus::video_atm_reward});
    EXPECT_EQ(Clock::Current().Scale(), 1);
}

TEST_F(AdvertisementsTest, ATicketPaysAtOnceAndLeavesAnotherVideoItsOwnReward) {
    binding->ShowVideo(Bonus::mission_completed_reward);
    app.Advance(1s);
    Balances::TicketsAmount = 1;
    binding->ShowVideo(Bonus::video_atm_reward);
    EXPECT_EQ(paid, std::vector{Bonus::video_atm_reward});
    EXPECT_EQ(Clock::Current().Scale(), 0);
    TestVideos::last->result->WasRewarded = true;
    TestVideos::last->Close();
    EXPECT_EQ(paid.back(), Bonus::mission_completed_reward);
    EXPECT_EQ(paid.size(), 2u);
}

/// A partner's page stays open when another scene is loaded. The reward may be earned at any time: before the
/// video is closed, at the same moment, or later.
TEST_F(AdvertisementsTest, AWatchedVideoPaysOnceWhenItsSceneEnds) {
    constexpr int InItsScene = 0, BetweenScenes = 1, InTheNextScene = 2, Later = 3, Never = 4;
    for (int closed = InItsScene; closed <= InTheNextScene; ++closed) {
        for (int earned = InItsScene; earned <= Never; ++earned) {
            auto reach = [&](int now) {
                if (earned == now) TestVideos::last->result->WasRewarded = true;
                if (closed == now || (earned == now && closed < now)) TestVideos::last->Close();
            };
            binding->ShowVideo(Bonus::video_atm_reward);
            app.Advance(1s);
            reach(InItsScene);
            app.Advance(1s);
            binding->Owner().DestroyNow();
            binding = nullptr;
            app.Advance(1s);
            reach(BetweenScenes);
            binding = World::Current().Create("Binding")->Add<ZQPluginsBinding>();
            app.Advance(1s);
            reach(InTheNextScene);
            app.Advance(1s);
            reach(Later);
            EXPECT_EQ(int(paid.size()) + Balances::TicketsAmount, earned == Never ? 0 : 1)
                << "earned " << earned << ", closed " << closed;
            Balances::TicketsAmount = 0;
            paid.clear();
            app.Advance(1s);
        }
    }
}

/// If the next scene requests a video before the partner has opened the one for the previous scene, it gets
/// that video.
TEST_F(AdvertisementsTest, AVideoThatTwoScenesHaveRequestedPaysOnce) {
    for (auto isEarnedEarly : {false, true}) {
        paid.clear();
        TestVideos::answer = AdState::Default;
        binding->ShowVideo(Bonus::video_atm_reward);
        app.Advance(1s);
        binding->Owner().DestroyNow();
        binding = World::Current().Create("Binding")->Add<ZQPluginsBinding>();
        app.Advance(1s);
        binding->ShowVideo(Bonus::video_button_reward);
        TestVideos::last->SetState(AdState::Showing);
        app.Advance(1s);
        TestVideos::last->result->WasRewarded = true;
        if (isEarnedEarly) app.Advance(1s);
        TestVideos::last->Close();
        EXPECT_EQ(paid, std::vector{Bonus::video_button_reward});
        EXPECT_EQ(Balances::TicketsAmount, 0);
        app.Advance(1s);
    }
}

/// The phone may end the program before the video is closed. Then the ticket is all that is left.
TEST_F(AdvertisementsTest, AnEarnedRewardIsATicketUntilTheVideoIsClosed) {
    for (int video = 1; video <= 2; ++video) {
        binding->ShowVideo(Bonus::video_atm_reward);
        app.Advance(1s);
        EXPECT_EQ(Balances::TicketsAmount, 0);
        TestVideos::last->result->WasRewarded = true;
        app.Advance(1s);
        EXPECT_EQ(Balances::TicketsAmount, 1);
        binding->ShowVideo(Bonus::video_button_reward);  // ignored: that ticket stands for the awaited video
        TestVideos::last->Close();
        EXPECT_EQ(Balances::TicketsAmount, 0);
        EXPECT_EQ(paid.size(), size_t(video));
        app.Advance(1s);
    }
}

/// A partner may show another video after the requested one. The controller then reports the first reward as
/// late.
TEST_F(AdvertisementsTest, AFurtherVideoAddsNoSecondTicketForTheFirst) {
    binding->ShowVideo(Bonus::video_atm_reward);
    app.Advance(1s);
    TestVideos::last->result->WasRewarded = true;
    app.Advance(1s);
    TestVideos::last->result = std::make_shared<Veltrane::Advertisements::RewardedAdResult>("");
    TestVideos::last->SetState(AdState::Showing);
    app.Advance(1s);
    TestVideos::last->Close();
    EXPECT_EQ(refused.size(), 1u);
    EXPECT_EQ(Balances::TicketsAmount, 1);
}

TEST_F(AdvertisementsTest, AnSdkThatEndsLeavesNobodyWaiting) {
    for (auto isEarned : {false, true}) {
        refused.clear();
        binding->ShowVideo(Bonus::video_atm_reward);
        app.Advance(1s);
        TestVideos::last->result->WasRewarded = isEarned;
        app.Advance(1s);
        Core::Deinitialize();
        app.Advance(1s);
        EXPECT_EQ(refused.size(), isEarned ? 0u : 1u);
        EXPECT_EQ(paid.size(), isEarned ? 1u : 0u);
        EXPECT_EQ(Balances::TicketsAmount, 0);
        EXPECT_EQ(Clock::Current().Scale(), 1);
        Core::Initialize();
        app.Advance(1s);
    }
}

/// The first request, which gets no answer, times out after ten seconds. That must not end the second
/// one.
TEST_F(AdvertisementsTest, AnAnswerToAnEarlierRequestEndsNoLaterOne) {
    TestVideos::answer = AdState::Default;
    binding->ShowVideo(Bonus::video_atm_reward);
    app.Advance(5s);
    Core::Deinitialize();
    Core::Initialize();
    TestVideos::answer = AdState::Showing;
    binding->ShowVideo(Bonus::video_button_reward);
    app.Advance(10s);
    EXPECT_EQ(refused, std::vector{Bonus::video_atm_reward});
    TestVideos::last->result->WasRewarded = true;
    TestVideos::last->Close();
    EXPECT_EQ(paid, std::vector{Bonus::video_button_reward});
}

/// The game goes on however long the player looks at the partner's page.
TEST_F(AdvertisementsTest, TheGameGoesOnWhenAPartnerForgetsTheEndOfHisVideo) {
    for (auto hasPaid : {false, true}) {
        paid.clear();
        refused.clear();
        binding->ShowVideo(Bonus::video_atm_reward);
        app.Advance(100s);
        EXPECT_TRUE(binding->IsVideoAwaited());
        TestVideos::last->result->WasRewarded = hasPaid;
        TestVideos::last->ClosePage();
        app.Advance(1s);
        EXPECT_TRUE(binding->IsVideoAwaited()) << "he may need a moment for his answer";
        app.Advance(1500ms);
        EXPECT_EQ(paid.size(), hasPaid ? 1u : 0u);
        EXPECT_EQ(refused.size(), hasPaid ? 0u : 1u);
        EXPECT_EQ(Clock::Current().Scale(), 1);
        TestVideos::last->Close();  // the partner reports the end after all
        EXPECT_EQ(paid.size() + refused.size(), 1u);
        app.Advance(1s);
    }
    EXPECT_EQ(Balances::TicketsAmount, 0);
}

TEST_F(AdvertisementsTest, WhatIsWatchedAfterItsRequestWasRefusedGivesATicket) {
    TestVideos::answer = AdState::Default;
    binding->ShowVideo(Bonus::video_atm_reward);
    app.Advance(11s);
    EXPECT_EQ(refused.size(), 1u);
    for (auto isWatched : {false, true}) {
        TestVideos::last->SetState(AdState::Showing);
        app.Advance(9s);
        TestVideos::last->result->WasRewarded = isWatched;
        for (int i = 0; i < 2; ++i) TestVideos::last->Close();
        EXPECT_EQ(Balances::TicketsAmount, isWatched ? 1 : 0);
    }
    EXPECT_EQ(refused.size(), 1u);
    EXPECT_TRUE(paid.empty());
}

}  // namespace Game
