#include "platform/android/Android.h"
#include "sdk/ads/mediation/MediationConfigNode.h"
#include "sdk/ads/mediation/MediationUtils.h"
#include "sdk/ads/mediation/UserJourneyService.h"
#include "sdk/core/Lasting.h"
#include "sdk/services/IConsentService.h"
#include "tests/sdk/ads/FilledMediation.h"
#include "tests/sdk/ads/ScriptedProvider.h"

namespace Veltrane::Advertisements::Mediation {
namespace {

using namespace std::chrono_literals;
using testing::Contains;
using testing::ElementsAre;

/// The real ad units with a fake mediation SDK.
class MediationTest : public AdsTest {
protected:
    MediationTest() {
        MediationUtils::Reset();
        Start(R"({ "MedleyConfigNode": { "appKey": "key" } })");
        app.Advance(40ms);  // all units prepare
    }
    ~MediationTest() override { MediationUtils::Reset(); }

    void StartKit() {
        kit.Fill();
        app.Advance(40ms);
        kit.calls.clear();
    }

    FilledMediation kit;
    MediationKit::Ad& ad = kit.ad;
};

TEST_F(MediationTest, TellsTheKitAllItNeedsBeforeItStarts) {
    kit.calls.resize(11);  // the calls after these are the banner's
    EXPECT_THAT(kit.calls,
                ElementsAre("ValidateIntegration", "do_not_sell true", "Moloco_COPPA false",
                            "SetConsent false", "SetAdaptersDebug false", "is_test_suite enable",
                            "SetSegment istestwithbid", "TrackNetworkState true", "Initialize key", "", ""));
}

TEST_F(MediationTest, PaysForAVideoThatWasWatchedAndSaysWhenItWasNot) {
    StartKit();
    auto rewarded = AdvertisementsServiceExtensions::GetRewardedController(ads);
    ASSERT_TRUE(rewarded->IsReady());
    std::vector<std::string> ends;
    auto show = [&] {
        rewarded->Show([&](auto& result) { ends.push_back(result->ToString()); }, "shop");
        kit.rewarded.Opened.Raise(ad);
    };
    show();
    EXPECT_THAT(kit.calls, Contains("ShowRewarded shop"));
    kit.rewarded.Rewarded.Raise(MediationKit::Reward{"coins", 1}, ad);
    kit.rewarded.Closed.Raise(ad);
    show();
    kit.rewarded.Closed.Raise(ad);
    ASSERT_EQ(ends.size(), 2);
    EXPECT_THAT(ends[0], testing::HasSubstr("WasSuccess: True WasRewarded: True"));
    EXPECT_THAT(ends[1], testing::HasSubstr("WasSuccess: True WasRewarded: False"));

    auto late = 0;
    rewarded->RewardedLate.Add([&](auto&) { ++late; });
    kit.rewarded.Rewarded.Raise(MediationKit::Reward{"coins", 1}, ad);
    EXPECT_EQ(late, 1) << "the reward came after the video had closed";
}

TEST_F(MediationTest, RelaysWhatWasEarned) {
    StartKit();
    std::string told;
    ads->AdImpression.Add([&](auto& info) {
        told = Format("{0} {1} {2} {3} {4} {5}", info->Mediation(), info->AdNetwork(), info->AdFormat(),
                      info->AdUnitId(), info->Placement(), info->Revenue());
    });
    kit.Impression.Raise(ad);
    EXPECT_EQ(told, "Medley network format instance shop 0.02");
}

TEST_F(MediationTest, ABannerGivesWayToAFullScreenAdvertisementAndReturns) {
    StartKit();
    auto banner = AdvertisementsServiceExtensions::GetBannerController(ads);
    auto interstitial = AdvertisementsServiceExtensions::GetInterstitialController(ads);
    auto last = [&] {
        app.Advance(40ms);
        auto call = std::ranges::find_if(kit.calls.rbegin(), kit.calls.rend(),
                                         [](auto& call) { return call.ends_with("Banner"); });
        return call == kit.calls.rend() ? "" : *call;
    };
    banner->Show("menu");
    kit.banner.Loaded.Raise(ad);
    EXPECT_EQ(last(), "DisplayBanner");
    interstitial->Show();
    EXPECT_EQ(last(), "HideBanner");
    kit.interstitial.Opened.Raise(ad);
    banner->Show("menu");
    EXPECT_EQ(last(), "HideBanner") << "it must not cover the other one";
    kit.interstitial.Closed.Raise(ad);
    EXPECT_EQ(last(), "DisplayBanner");
    banner->Hide();
    EXPECT_EQ(last(), "HideBanner");
    kit.banner.Loaded.Raise(ad);
    EXPECT_EQ(last(), "HideBanner") << "it was hidden since";
}

TEST_F(MediationTest, ABannerThatDoesNotLoadIsAskedForAgainAtTheNextRefresh) {
    StartKit();
    auto loads = [&] { return std::ranges::count(kit.calls, "LoadBanner menu"); };
    AdvertisementsServiceExtensions::GetBannerController(ads)->Show("menu");
    app.Advance(40ms);
    auto first = loads();
    ASSERT_GT(first, 0);
    app.Advance(26s);
    EXPECT_EQ(loads(), first) << "it is still on its way";
    kit.banner.LoadFailed.Raise(MediationKit::Error{1, "offline"});
    app.Advance(26s);
    EXPECT_EQ(loads(), first + 1);
    kit.banner.Loaded.Raise(ad);
    EXPECT_EQ(kit.calls.back(), "DisplayBanner");
}

TEST_F(MediationTest, ABannerThatIsHiddenWhileItLoadsStaysHidden) {
    auto banner = AdvertisementsServiceExtensions::GetBannerController(ads);
    for (auto isKitStarted : {false, true}) {
        banner->Show("menu");
        if (isKitStarted) app.Advance(40ms);
        banner->Hide();
        StartKit();
        for (auto load : {1, 2}) {
            kit.banner.Loaded.Raise(ad);
            app.Advance(30s);
            EXPECT_THAT(kit.calls, testing::Not(Contains("DisplayBanner"))) << isKitStarted << load;
        }
    }
}

TEST_F(MediationTest, ABannerThatIsDestroyedWhileItLoadsIsNotShown) {
    auto banner = AdvertisementsServiceExtensions::GetBannerController(ads);
    banner->Show("menu");
    app.Advance(40ms);
    banner->Destroy();
    StartKit();
    kit.banner.Loaded.Raise(ad);
    EXPECT_THAT(kit.calls, testing::Not(Contains("DisplayBanner")));

    banner->Destroy();
    kit.calls.clear();
    banner->Show("menu");
    app.Advance(40ms);
    EXPECT_THAT(kit.calls, Contains("LoadBanner menu")) << "there is none left to show";
}

TEST_F(MediationTest, AnInterstitialThatEarnsNothingKnownIsReadyToo) {
    MediationConfigNode::Current()->interstitialDynamicSegmentation = true;
    ad.revenue.reset();
    StartKit();
    EXPECT_TRUE(AdvertisementsServiceExtensions::GetInterstitialController(ads)->IsReady());
    EXPECT_THAT(kit.calls, testing::Not(Contains(testing::StartsWith("SetSegment"))));
}

TEST_F(AdsTest, ABannerGoesWithTheFocusAndComesBackUnlessSomethingCoversTheScreen) {
    MediationUtils::Reset();
    FilledMediation kit;
    Start(R"({ "AdvertisementsConfigNode": { "destroyBannersOnFocusLost": true } })");
    app.Advance(40ms);
    kit.Fill();
    AdvertisementsServiceExtensions::GetBannerController(ads)->Show("menu");
    app.Advance(40ms);
    kit.banner.Loaded.Raise(kit.ad);
    auto afterFocus = [&] {
        app.NotifyFocus(false);
        EXPECT_EQ(kit.calls.back(), "HideBanner");
        app.NotifyFocus(true);
        return kit.calls.back();
    };
    EXPECT_EQ(afterFocus(), "DisplayBanner");
    AdvertisementsServiceExtensions::GetInterstitialController(ads)->Show();
    kit.interstitial.Opened.Raise(kit.ad);
    EXPECT_EQ(afterFocus(), "HideBanner");
    MediationUtils::Reset();
}

/// A consent service whose answers the test sets.
class ScriptedConsent : public CoreService, public Privacy::IConsentService {
public:
    using Type = Privacy::ConsentType;
    std::vector<Privacy::Consent> GetConsents(Type) const override {
        return {{Type::AdvertisingIdentifier, "", Privacy::ConsentStatus::Granted}};
    }
    Privacy::ConsentStatus GetConsentStatus(const std::string&) const override { return *status; }
    bool DidAskForConsent(Type) const override {
        return hasFailed || *status != Privacy::ConsentStatus::Unknown;
    }
    Task<Privacy::ConsentViewResult> AskForConsentAsync(Type) override { return Never(); }
    Task<Privacy::ConsentViewResult> OpenConsentManagementAsync() override { return Never(); }
    static Task<Privacy::ConsentViewResult> Never() {
        return TaskSource<Privacy::ConsentViewResult>().Task();
    }
    void Answer(Privacy::ConsentStatus value) {
        *status = value;
        ConsentChanged.Raise(Type::Legal);
    }
    void Fail() {
        hasFailed = true;
        AskForConsentFailed.Raise("no network");
    }

protected:
    void Initialize() override {}
    void Deinitialize() override {}

private:
    static inline Lasting<Privacy::ConsentStatus> status;  ///< stays over a restart, as on a device
    bool hasFailed = false;
};

void RegisterScriptedConsent() {
    TypeRegistry::Instance().Add<ScriptedConsent, CoreService, Privacy::IConsentService>(
        "Tests.ScriptedConsent");
}

TEST_F(AdsTest, TheKitStartsOnceWhenTheUserHasBeenAskedAndHearsOfLaterAnswers) {
    using Status = Privacy::ConsentStatus;
    RegisterScriptedConsent();
    MediationUtils::Reset();
    RecordingMediation kit;
    auto count = [&](std::string_view wanted) {
        return std::ranges::count_if(kit.calls, [&](auto& call) { return call.starts_with(wanted); });
    };
    Start("{}", {&TypeOf<ScriptedConsent>()});
    app.Advance(40ms);
    auto consent = Core::GetService<ScriptedConsent>();
    EXPECT_EQ(count("Initialize"), 0);
    consent->Answer(Status::Granted);
    consent->Answer(Status::Denied);
    EXPECT_EQ(count("Initialize"), 1);
    EXPECT_EQ(count("SetConsent true"), 1);
    EXPECT_EQ(count("SetConsent false"), 1);
    EXPECT_EQ(count("do_not_sell false"), 1);

    kit.Initialized.Raise();
    Core::Deinitialize();
    app.Advance(1s);
    Core::Initialize();
    app.Advance(1s);
    kit.calls.clear();
    Core::GetService<ScriptedConsent>()->Answer(Status::Granted);
    EXPECT_EQ(count("Initialize"), 0);
    EXPECT_EQ(count("SetConsent true"), 1) << "though it had an answer when it started";
    MediationUtils::Reset();
}

TEST_F(AdsTest, TheKitStartsWithoutConsentWhenTheUserCantBeAsked) {
    RegisterScriptedConsent();
    MediationUtils::Reset();
    RecordingMediation kit;
    Start("{}", {&TypeOf<ScriptedConsent>()});
    app.Advance(40ms);
    kit.calls.clear();
    Core::GetService<ScriptedConsent>()->Fail();
    EXPECT_THAT(kit.calls, Contains("SetConsent false"));
    EXPECT_THAT(kit.calls, Contains(testing::StartsWith("Initialize")));
    MediationUtils::Reset();
}

TEST_F(AdsTest, TheCompanionHearsWhoTheUserIsAlsoAfterARestart) {
    using Journey = AndroidMediationUserJourneyService;
    MediationUtils::Reset();
    RecordingMediation kit;
    AndroidStandIn android;
    android.AddClass(Journey::CompanionClass);
    android.AddClass(Journey::ConfigurationClass);
    std::string calls;
    android.Called = [&](const std::string& call) { calls += call + "\n"; };
    Start("{}", {&TypeOf<Journey>()});
    Core::GetService<IUserJourneyService>()->ChangeUserId("first");
    app.Advance(40ms);
    EXPECT_THAT(calls, testing::HasSubstr("setUserId(first)"));
    Core::Deinitialize();
    app.Advance(1s);
    Core::Initialize();
    app.Advance(1s);
    auto journey = Core::GetService<IUserJourneyService>();
    EXPECT_EQ(journey->UserId(), "first");
    journey->ChangeUserId("second");
    EXPECT_THAT(calls, testing::HasSubstr("changeUserId(second)"));
    MediationUtils::Reset();
}

TEST_F(AdsTest, FindsTheSegmentOfWhatAnAdvertisementEarns) {
    MediationConfigNode node;
    for (auto times : {1, 2}) {
        EXPECT_EQ(node.SegmentFor(0)->segmentName, "LowestValuable") << times;
        EXPECT_EQ(node.SegmentFor(100)->segmentName, "HigherValuable");
        EXPECT_EQ(node.SegmentFor(350), nullptr);
        std::ranges::reverse(node.dynamicSegments);
    }
}

}  // namespace
}  // namespace Veltrane::Advertisements::Mediation
