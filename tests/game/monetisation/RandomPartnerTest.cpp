#include <random>

#include "game/monetisation/DisplayAppController.h"
#include "game/monetisation/DisplayAppPanel.h"
#include "game/money/Balances.h"
#include "platform/device/Screen.h"
#include "platform/files/Files.h"
#include "platform/input/Input.h"
#include "platform/videos/VideoPlayer.h"
#include "tests/game/monetisation/AdvertisementsTest.h"

namespace Game {
namespace {

constexpr const char* Page =
    R"({ "name": "Page", "layer": "UI", "components": [{ "Platform.Rectangle": {} }], "children": [
    { "name": "Media", "components": [{ "Platform.Image": {} }, { "Platform.Button": {} }] },
    { "name": "Reward" },
    { "name": "Close", "children": [
        { "name": "Key", "components": [{ "Platform.Image": {} }, { "Platform.Button": {} }] },
        { "name": "Count", "children": [
            { "name": "Ring", "components": [{ "Platform.Image": {} }] },
            { "name": "Seconds", "components": [{ "Veltrane.UI.Label": {} }] }] }] },
    { "name": "Game", "children": [
        { "name": "Icon", "children": [{ "name": "Picture", "components": [{ "Platform.Image": {} }] }] },
        { "name": "Name", "components": [{ "Veltrane.UI.Label": {} }] },
        { "name": "Text" },
        { "name": "Play", "components": [{ "Platform.Image": {} }, { "Platform.Button": {} }] }] }] })";

/// A partner that answers at random, and a player who asks for videos, leaves and comes back. Each
/// request must get one answer, nobody is paid for a video that he hasn't seen, and in the end the game
/// goes on.
class RandomPartnerTest : public AdvertisementsTest {
protected:
    RandomPartnerTest() {
        Picture picture(2, 2);
        auto bytes = picture.EncodePng();
        std::string file(reinterpret_cast<const char*>(bytes.data()), bytes.size());
        auto& resources = Resources::Current();
        resources.Provide("UI/Ads/FullScreen", Page);
        resources.Provide("picture", file);
        resources.Provide("DisplayAppTypeIDs", R"({ "appTypeIDs": ["NONE", "A_One", "V_Own"] })");
        resources.Provide("DisplayAppCrossPromoConfig", R"({ "crossPromoSettings": [
            { "AdsetName": "A", "AppTypeID": "A_One", "AppID_GP": "com.one", "AppIcon": "picture",
              "interstitialInfos": { "resources": ["picture"] } },
            { "AdsetName": "V", "AppTypeID": "V_Own", "AppID_GP": "com.veltrane.game", "AppIcon": "picture" }] })");
        panel = World::Current().Create("Panel");
        panel->Add<DisplayAppPanel>();
        ownVideos = DisplayAppController::VideoCloseEvent.Add([this] { ++seen; });
        Deliver({{"_GAME_END_AD_TIME_INTERVAL", "5"}});
    }

    int Draw(int of) { return static_cast<int>(chance() % static_cast<uint32_t>(of)); }
    void Tell(const std::string& what) { story += what + "\n"; }

    void AskForVideo() {
        auto wasAwaited = binding->IsVideoAwaited();
        auto before = paid.size();
        binding->ShowVideo(Bonus::video_atm_reward);
        auto hadTicket = paid.size() > before;
        if (hadTicket || !wasAwaited) ++requests;
        if (hadTicket) ++seen;
        Tell(hadTicket ? "a video for a ticket" : "a video");
    }

    template <class Partner>
    void Speak(const char* name) {
        constexpr AdState Words[] = {AdState::Ready,   AdState::PrepareFailed, AdState::Showing,
                                     AdState::Clicked, AdState::ShowFailed,    AdState::Finished};
        auto state = Words[Draw(6)];
        Tell(std::string(name) + " says " + std::to_string(int(state)));
        if (!Partner::last) return;
        Partner::last->SetState(state);
    }

    /// Closes the partner's video. Whether the player has seen it to its end is random.
    void CloseVideo() {
        auto partner = TestVideos::last;
        if (!partner || !partner->page) return;
        if (!partner->result) return partner->Close();  // no video was requested
        partner->result->WasRewarded = Draw(2);
        Tell(partner->result->WasRewarded ? "seen to its end" : "closed early");
        seen += partner->result->WasRewarded && binding->IsVideoAwaited();
        partner->Close();
    }

    void Back() {
        Tell("back");
        Input::Current().Tap(Key::Back);
        app.Advance(40ms);
    }

    void Happen() {
        switch (Draw(15)) {
            case 0:
            case 1:
            case 2:
                return AskForVideo();
            case 3:
                Tell("a pause in the game");
                return void(binding->TryShowInterstitialAd());
            case 4:
                return Speak<TestVideos>("video partner");
            case 5:
                return Speak<TestInterstitials>("partner");
            case 6:
                return CloseVideo();
            case 7:
                if (TestInterstitials::last && TestInterstitials::last->page)
                    TestInterstitials::last->Close();
                return;
            case 8: {
                constexpr AdState Answers[] = {AdState::Showing, AdState::ShowFailed, AdState::Default};
                TestVideos::answer = Answers[Draw(3)];
                TestInterstitials::answer = Answers[Draw(3)];
                return Tell("answers " + std::to_string(int(TestVideos::answer)));
            }
            case 9:
                TestVideos::isReady = Draw(2);
                TestInterstitials::isReady = Draw(2);
                return Tell(TestVideos::isReady ? "ready" : "not ready");
            case 10:
                app.NotifyFocus(Draw(2));
                return;
            case 11:
                Tell("a ticket");
                Balances::TicketsAmount += Draw(4) == 0;
                return;
            case 12:
                return Back();
            case 13:
                if (Draw(4)) return;
                Tell("the SDK starts anew");
                Core::Deinitialize();
                app.Advance(100ms);
                Core::Initialize();
                return;
            case 14:
                if (Draw(2)) return;
                Tell("the scene begins anew");
                requests -= binding->IsVideoAwaited();  // the request ends with its scene
                binding->Owner().Destroy();
                panel->Destroy();
                app.Advance(20ms);
                panel = World::Current().Create("Panel");
                panel->Add<DisplayAppPanel>();
                binding = World::Current().Create("Binding")->Add<ZQPluginsBinding>();
                app.Advance(20ms);
                return;
        }
    }

    /// Closes whatever is on the screen and gives outstanding answers time to arrive.
    void CalmDown() {
        Tell("calm");
        app.NotifyFocus(true);
        for (int i = 0; i < 4; ++i) {
            CloseVideo();
            if (TestInterstitials::last && TestInterstitials::last->page) TestInterstitials::last->Close();
            app.Advance(20s);
            Back();
        }
    }

    std::mt19937 chance;
    std::string story;
    ScopedConnection ownVideos;
    int requests = 0, seen = 0;
    Ref<SceneObject> panel;
};

TEST_F(RandomPartnerTest, EachRequestHasOneAnswerAndTheGameGoesOn) {
    for (uint32_t seed = 0; seed < 10 && !HasFailure(); ++seed) {
        chance.seed(seed);
        story.clear();
        paid.clear();
        refused.clear();
        requests = seen = 0;
        for (int deed = 0; deed < 40; ++deed) {
            Happen();
            app.Advance(std::chrono::milliseconds(Draw(3) ? 20 : Draw(4000)));
        }
        CalmDown();
        SCOPED_TRACE("seed " + std::to_string(seed) + "\n" + story);
        EXPECT_FALSE(binding->IsVideoAwaited());
        EXPECT_EQ(paid.size() + refused.size(), size_t(requests));
        EXPECT_LE(paid.size(), size_t(seen));
        EXPECT_EQ(Clock::Current().Scale(), 1);
        EXPECT_FALSE(Audio::Current().silence.Any());
        EXPECT_EQ(Screen::Current().sleepTimeout, Screen::SleepAsSystemSays);
        EXPECT_FALSE(Veltrane::UI::BackKeyHolds.Any());
        auto events = Core::Input ? Core::Input->EventSystem() : nullptr;
        ASSERT_TRUE(events);
        for (auto module : events->Owner().FindAll<InputModule>()) EXPECT_TRUE(module->IsEnabled());
    }
}

/// While our own advertisement between games is shown, the game must stand still, and no waiting window
/// may cover it.
TEST_F(RandomPartnerTest, OurOwnBetweenGamesHoldsTheGameUntilItIsClosed) {
    auto blocker = World::Current().Create("Blocker");
    binding->blockInputForInterstitial = blocker;
    blocker->SetActive(false);
    TestInterstitials::isReady = false;
    app.Advance(1s);
    Deliver({{"_GAME_INTERSTITIAL_WAITING_SCREEN", "true"}});
    ASSERT_TRUE(binding->TryShowInterstitialAd());
    EXPECT_FALSE(blocker->IsActive());
    EXPECT_EQ(Clock::Current().Scale(), 0);
    EXPECT_FALSE(binding->TryShowInterstitialAd());
    app.Advance(1s);
    Back();
    EXPECT_EQ(Clock::Current().Scale(), 0) << "too early";
    app.Advance(2s);
    Back();
    EXPECT_EQ(Clock::Current().Scale(), 1);
    EXPECT_FALSE(Audio::Current().silence.Any());
    EXPECT_TRUE(ZQPluginsBinding::interstitialShownAtLeastOnce);
}

TEST_F(RandomPartnerTest, OurOwnFilmMakesWayForItsGamesEndCardAndIsWatchedOnceClosed) {
    constexpr int FilmWidth = 64, CardWidth = 640;
    Resources::Current().Provide("film", Files::ReadText("tests/platform/videos/colours.mp4"));
    Resources::Current().Provide("card", Files::ReadText("assets/Promo/tumblecab/end.webm"));
    DisplayAppCrossPromoInfo films;
    films.AdsetName = "A";
    films.rewardVideoInfos.resources = {"film"};
    films.endCard = "card";
    DisplayAppCrossPromoConfig::Instance().AddAdditionalCrossPromoInfos({films});
    ASSERT_TRUE(DisplayAppController::TryShowRewardVideo());
    auto player = World::Current().FindAny<VideoPlayer>();
    ASSERT_TRUE(player);
    app.Advance(1s);
    EXPECT_EQ(player->target->Width(), FilmWidth);
    app.Advance(4s);
    EXPECT_EQ(player->target->Width(), CardWidth) << "the film takes three seconds";
    Back();
    EXPECT_EQ(seen, 0) << "too early";
    app.Advance(11s);
    EXPECT_TRUE(player->IsPlaying());
    Back();
    EXPECT_EQ(seen, 1);
}

}  // namespace
}  // namespace Game
