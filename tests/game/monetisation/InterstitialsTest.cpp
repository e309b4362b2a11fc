#include "game/monetisation/GameplayInterstitials.h"
#include "game/monetisation/InReviewObjectActivator.h"
#include "sdk/ui/StandardWindow.h"
#include "tests/game/monetisation/AdvertisementsTest.h"

namespace Game {

TEST_F(AdvertisementsTest, ABuildNewerThanTheStoresIsInReview) {
    struct Case {
        const char *installed, *onStore;
        bool isInReview;
    };
    for (auto [installed, onStore, isInReview] :
         {Case{"1.4", "1.3", true}, {"1,4", "1.4", false}, {"2", "2.0", false}, {"1.4", "1.4b", true}}) {
        IAdvertisements::isInReview = true;
        IAdvertisements::versionWasReaded = false;
        Device::Current().program.version = installed;
        Deliver({{ZQPluginsBinding::VERSION_ON_STORE_KEY, onStore}});
        EXPECT_EQ(IAdvertisements::isInReview, isInReview) << installed << " and " << onStore;
    }
}

TEST_F(AdvertisementsTest, WithoutANetworkItIsInReviewButForAVersionThatWasSeen) {
    TestRemoteConfigService::fail();
    EXPECT_TRUE(IAdvertisements::isInReview);
    EXPECT_FALSE(binding->TryShowInterstitialAd());
    Storage::Current().SetString(ZQPluginsBinding::VERSION_ON_STORE_KEY, "1.0");
    TestRemoteConfigService::fail();
    EXPECT_FALSE(IAdvertisements::isInReview);
}

TEST_F(AdvertisementsTest, InterruptsAfterTheFreeGamesAndThenNowAndThen) {
    Deliver({{"_GAME_END_AD_FREE_GAMES_NEXT_SESSIONS", "2"},
             {"_GAME_END_AD_INTERVAL", "2"},
             {"_GAME_END_AD_TIME_INTERVAL", "60"}});
    for (auto isShown : {false, false, true}) {
        EXPECT_EQ(binding->IsInterstitialDue(), isShown);
        EXPECT_EQ(binding->TryShowInterstitialAd(), isShown);
    }
    app.Advance(1s);
    EXPECT_EQ(TestInterstitials::shown, std::vector<std::string>{"GAME"});
    EXPECT_TRUE(Audio::Current().silence.Any());
    EXPECT_FALSE(ZQPluginsBinding::interstitialShownAtLeastOnce);
    app.Advance(30s);
    TestInterstitials::last->Close();
    EXPECT_FALSE(Audio::Current().silence.Any());
    EXPECT_TRUE(ZQPluginsBinding::interstitialShownAtLeastOnce);

    app.Advance(59s);  // counted from when the advertisement was closed
    for (int request = 1; request <= 2; ++request) EXPECT_FALSE(binding->TryShowInterstitialAd());
    EXPECT_FALSE(binding->IsInterstitialDue());
    app.Advance(2s);
    EXPECT_TRUE(binding->IsInterstitialDue());
    binding->disableAllAds = true;
    EXPECT_FALSE(binding->IsInterstitialDue() || binding->TryShowInterstitialAd());
    binding->disableAllAds = false;
    EXPECT_TRUE(binding->TryShowInterstitialAd());
}

TEST_F(AdvertisementsTest, ACoverWaitsForThePartnersPageButFiveSecondsAtMost) {
    auto blocker = World::Current().Create("Blocker");
    binding->blockInputForInterstitial = blocker;
    blocker->SetActive(false);
    TestInterstitials::answer = AdState::Default;
    Deliver({{"_GAME_INTERSTITIAL_WAITING_SCREEN", "true"}, {"_GAME_END_AD_TIME_INTERVAL", "0"}});
    for (auto comes : {true, false}) {
        ASSERT_TRUE(binding->TryShowInterstitialAd());
        app.Advance(4s);
        EXPECT_TRUE(blocker->IsActive());
        if (comes) TestInterstitials::last->SetState(AdState::Showing);
        app.Advance(2s);
        EXPECT_FALSE(blocker->IsActive());
        if (comes) TestInterstitials::last->Close();
        app.Advance(1s);
    }
}

/// The review state is checked every five seconds, because the store's version may arrive late.
TEST_F(AdvertisementsTest, WhatTheReviewHidesComesBackWithinFiveSeconds) {
    for (auto seconds : {3, 6}) {
        IAdvertisements::isInReview = true;
        auto shown = World::Current().Create("For reviewers"),
             hidden = World::Current().Create("For players");
        auto activator = World::Current().Create("Review")->Add<InReviewObjectActivator>();
        activator->objectsToEnableIfInReview = {shown};
        activator->objectsToDisableIfInReview = {hidden};
        app.Advance(std::chrono::seconds(seconds));
        EXPECT_TRUE(shown->IsActive() && !hidden->IsActive());
        IAdvertisements::isInReview = false;
        app.Advance(2s);
        EXPECT_EQ(hidden->IsActive(), seconds < 5);
        EXPECT_EQ(shown->IsActive(), seconds > 5);
    }
    for (auto isInReview : {true, false}) {
        IAdvertisements::isInReview = isInReview;
        auto shown = World::Current().Create("For reviewers");
        auto activator = World::Current().Create("Review")->Add<InReviewObjectActivator>();
        activator->objectsToEnableIfInReview = {shown};
        activator->checkCount = 0;
        app.Advance(40ms);
        EXPECT_EQ(shown->IsActive(), isInReview) << "it looks once in any case";
    }
}

TEST_F(AdvertisementsTest, EitherRuleWillDoWhenTheMakersSaySo) {
    Deliver({{"_GAME_INTERSTITIAL_INTERVAL_DEPENDENCY", "or"},
             {"_GAME_END_AD_INTERVAL", "3"},
             {"_GAME_END_AD_START_TIME_INTERVAL", "30"}});
    EXPECT_FALSE(binding->TryShowInterstitialAd());
    EXPECT_FALSE(binding->TryShowInterstitialAd());
    EXPECT_TRUE(binding->TryShowInterstitialAd());
}

TEST_F(AdvertisementsTest, NoneComesOverAnotherPage) {
    Deliver({});
    auto question = World::Current().CreateInactive("Question");
    question->Add<EventSystem>()->takesOver = true;
    question->SetActive(true);
    EXPECT_FALSE(binding->TryShowInterstitialAd());
    question->SetActive(false);
    EXPECT_TRUE(binding->TryShowInterstitialAd());
}

TEST_F(AdvertisementsTest, TheFirstOneWaitsUntilTheStartIsOver) {
    for (auto isDue : {false, true}) {
        Deliver({{"_GAME_END_AD_START_TIME_INTERVAL", "30"}});  // values delivered later start no new wait
        EXPECT_EQ(binding->IsInterstitialDue(), isDue);
        app.Advance(31s);
    }
}

TEST_F(AdvertisementsTest, BreaksComeByPlayedTimeAndOnlyInTheFirstMissions) {
    World::Current().Create("Breaks")->Add<GameplayInterstitials>();
    auto& menu = MakeWindow<Veltrane::UI::StandardWindow>("Menu");
    Deliver({{"_GAME_FORCED_INTERSTITIAL_FIRST_SHOWING", "30"},
             {"_GAME_FORCED_INTERSTITIAL_INTERVAL", "100"},
             {"_GAME_FORCED_INTERSTITIAL_UNTIL_MISSION", "4"}});
    menu.Show();
    app.Advance(60s);
    menu.Hide();
    app.Advance(29s);
    EXPECT_TRUE(TestInterstitials::shown.empty());
    app.Advance(5s);
    ASSERT_EQ(TestInterstitials::shown.size(), 1u);
    TestInterstitials::last->Close();
    app.Advance(90s);
    AdBreaks::ResetInterval();
    app.Advance(90s);
    EXPECT_EQ(TestInterstitials::shown.size(), 1u);
    Storage::Current().SetInt("CurrentMission", 4);
    AdBreaks::ResetInterval();
    app.Advance(200s);
    EXPECT_EQ(TestInterstitials::shown.size(), 1u);
}

TEST_F(AdvertisementsTest, AResultBringsNoBreakForward) {
    World::Current().Create("Breaks")->Add<GameplayInterstitials>();
    Deliver(
        {{"_GAME_FORCED_INTERSTITIAL_FIRST_SHOWING", "300"}, {"_GAME_FORCED_INTERSTITIAL_INTERVAL", "100"}});
    AdBreaks::ResetInterval();
    app.Advance(200s);
    EXPECT_TRUE(TestInterstitials::shown.empty());
}

TEST_F(AdvertisementsTest, APartnerWhoForgetsToCloseHoldsUpNoLaterOne) {
    Deliver({{"_GAME_END_AD_TIME_INTERVAL", "5"}, {"_GAME_INTERSTITIAL_BLOCK_BANNER", "true"}});
    ASSERT_TRUE(binding->TryShowInterstitialAd());
    app.Advance(10s);
    EXPECT_TRUE(Audio::Current().silence.Any());
    TestInterstitials::last->ClosePage();
    app.Advance(3s);
    EXPECT_FALSE(Audio::Current().silence.Any());
    EXPECT_TRUE(ZQPluginsBinding::interstitialShownAtLeastOnce);
    TestInterstitials::last->Close();  // the partner closes its page after all
    app.Advance(10s);
    EXPECT_TRUE(binding->TryShowInterstitialAd());
}

/// Without this rule, an interval of 0 would show an advertisement in each frame.
TEST_F(AdvertisementsTest, AnIntervalOfNothingMeansNoBreaks) {
    World::Current().Create("Breaks")->Add<GameplayInterstitials>();
    Deliver({{"_GAME_FORCED_INTERSTITIAL_FIRST_SHOWING", "1"}, {"_GAME_FORCED_INTERSTITIAL_INTERVAL", "0"}});
    app.Advance(10s);
    EXPECT_LE(ZQPluginsBinding::interstitialIntervalShowCounter, 1);
}

/// Values from the first SDK no longer apply once a second one has started.
TEST_F(AdvertisementsTest, GoesOnWithAnSdkThatWasStartedAnew) {
    Deliver({});
    ASSERT_TRUE(binding->TryShowInterstitialAd());
    Core::Deinitialize();
    app.Advance(100s);
    EXPECT_FALSE(Audio::Current().silence.Any());
    EXPECT_FALSE(binding->TryShowInterstitialAd());
    Core::Initialize();
    app.Advance(1s);
    EXPECT_TRUE(binding->TryShowInterstitialAd());
    app.Advance(1s);
    TestInterstitials::last->Close();
    EXPECT_TRUE(ZQPluginsBinding::interstitialShownAtLeastOnce);
}

/// The advertisement is closed, but the partner doesn't report it. The next one comes in another scene.
TEST_F(AdvertisementsTest, AForgottenEndDoesNotSpoilTheNextOneInAnotherScene) {
    Deliver({});
    ASSERT_TRUE(binding->ShowInterstitialAd(false));
    app.Advance(10s);
    TestInterstitials::last->ClosePage();
    binding->Owner().Destroy();
    app.Advance(100ms);
    binding = World::Current().Create("Binding")->Add<ZQPluginsBinding>();
    app.Advance(100ms);
    ASSERT_TRUE(binding->ShowInterstitialAd(false));
    app.Advance(1s);
    EXPECT_EQ(TestInterstitials::shown.size(), 2u);
    EXPECT_TRUE(Audio::Current().silence.Any());
    TestInterstitials::last->Close();
    EXPECT_FALSE(Audio::Current().silence.Any());
}

}  // namespace Game
