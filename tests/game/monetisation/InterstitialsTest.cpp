#include "game/monetisation/GameplayInterstitials.h"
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
        Device::Current().facts.appVersion = installed;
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

    app.Advance(59s);  // since it was closed
    for (int request = 1; request <= 2; ++request) EXPECT_FALSE(binding->TryShowInterstitialAd());
    EXPECT_FALSE(binding->IsInterstitialDue());
    app.Advance(2s);
    EXPECT_TRUE(binding->IsInterstitialDue());
    EXPECT_TRUE(binding->TryShowInterstitialAd());
}

TEST_F(AdvertisementsTest, EitherRuleWillDoWhenTheMakersSaySo) {
    Deliver({{"_GAME_INTERSTITIAL_INTERVAL_DEPENDENCY", "or"},
             {"_GAME_END_AD_INTERVAL", "3"},
             {"_GAME_END_AD_START_TIME_INTERVAL", "30"}});
    EXPECT_FALSE(binding->TryShowInterstitialAd());
    EXPECT_FALSE(binding->TryShowInterstitialAd());
    EXPECT_TRUE(binding->TryShowInterstitialAd());
}

TEST_F(AdvertisementsTest, BreaksComeByPlayedTimeAndOnlyInTheFirstMissions) {
    World::Current().Create("Breaks")->Add<GameplayInterstitials>();
    Deliver({{"_GAME_FORCED_INTERSTITIAL_FIRST_SHOWING", "30"},
             {"_GAME_FORCED_INTERSTITIAL_INTERVAL", "100"},
             {"_GAME_FORCED_INTERSTITIAL_UNTIL_MISSION", "4"}});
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

TEST_F(AdvertisementsTest, APartnerWhoForgetsToCloseHoldsUpNoLaterOne) {
    Deliver({{"_GAME_END_AD_TIME_INTERVAL", "5"}, {"_GAME_INTERSTITIAL_BLOCK_BANNER", "true"}});
    ASSERT_TRUE(binding->TryShowInterstitialAd());
    app.Advance(10s);
    binding->TryShowInterstitialAd();
    EXPECT_FALSE(Audio::Current().silence.Any());
    EXPECT_TRUE(ZQPluginsBinding::interstitialShownAtLeastOnce);
    TestInterstitials::last->Close();
    app.Advance(10s);
    EXPECT_TRUE(binding->TryShowInterstitialAd());
}

/// What the first SDK gave says nothing any more.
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

}  // namespace Game
