#include "game/shell/values/ResourcesHUD.h"
#include "tests/game/monetisation/AdvertisementsTest.h"

namespace Game {

TEST_F(AdvertisementsTest, AVideoPaysOnceAndTheGameStandsStillUntilThen) {
    binding->ShowVideo(Bonus::video_atm_reward);
    binding->ShowVideo(Bonus::video_button_reward);  // ignored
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

TEST_F(AdvertisementsTest, WhoClosesItEarlyIsNotPaid) {
    binding->ShowVideo(Bonus::video_atm_reward);
    app.Advance(1s);
    TestVideos::last->Close();
    EXPECT_TRUE(paid.empty());
    EXPECT_EQ(refused, std::vector{Bonus::video_atm_reward});
    EXPECT_FALSE(binding->IsVideoAwaited());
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
    ResourcesHUD::TicketsAmount = 1;
    binding->ShowVideo(Bonus::video_atm_reward);
    EXPECT_EQ(paid, std::vector{Bonus::video_atm_reward});
    EXPECT_EQ(Clock::Current().Scale(), 0);
    TestVideos::last->result->WasRewarded = true;
    TestVideos::last->Close();
    EXPECT_EQ(paid.back(), Bonus::mission_completed_reward);
    EXPECT_EQ(paid.size(), 2u);
}

TEST_F(AdvertisementsTest, AnSdkThatEndsLeavesNobodyWaiting) {
    binding->ShowVideo(Bonus::video_atm_reward);
    app.Advance(1s);
    Core::Deinitialize();
    app.Advance(1s);
    EXPECT_EQ(refused, std::vector{Bonus::video_atm_reward});
    EXPECT_EQ(Clock::Current().Scale(), 1);
}

/// The silence of the partner whom nobody hears any more is over ten seconds after the first request.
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

}  // namespace Game
