#include "platform/android/Android.h"
#include "platform/device/Device.h"
#include "sdk/ads/legacy/RAZIR.h"
#include "sdk/ads/mediation/MediationUtils.h"
#include "tests/sdk/ads/FilledMediation.h"
#include "tests/sdk/ads/ScriptedProvider.h"

namespace Veltrane::Advertisements {
namespace {

using namespace std::chrono_literals;
using Mediation::MediationUtils;
using Quillfen::VezorEvidar::RAZIR;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

class RAZIRTest : public AdsTest {
protected:
    RAZIRTest() {
        MediationUtils::Reset();
        Start("{}");
        RAZIR::Instance();
        Note(RAZIR::VideoDisplayEvent, "video");
        Note(RAZIR::VideoSuccessEvent, "earned");
        Note(RAZIR::VideoCancelEvent, "cancelled");
        Note(RAZIR::VideoFailEvent, "failed");
        Note(RAZIR::VideoClickEvent, "clicked");
        Note(RAZIR::InterstitialDisplayEvent, "interstitial");
        Note(RAZIR::InterstitialClickEvent, "clicked");
        Note(RAZIR::InterstitialCloseEvent, "closed");
        Note(RAZIR::InterstitialFailEvent, "failed");
        Note(RAZIR::BannerDisplayEvent, "banner");
        Note(RAZIR::BackFromBackgroundEvent, "back");
    }
    ~RAZIRTest() override { MediationUtils::Reset(); }

    void Note(Signal<>& event, std::string name) {
        connections.emplace_back(event.Add([this, name] { told.push_back(name); }));
    }
    void FillAll() {
        kit.Fill();
        app.Advance(40ms);
        kit.calls.clear();
    }

    FilledMediation kit;
    MediationKit::Ad& ad = kit.ad;
    std::vector<std::string> told;
    std::vector<ScopedConnection> connections;
};

TEST_F(RAZIRTest, TellsEachEventOnceAlsoAfterARestart) {
    EXPECT_EQ(RAZIR::Instance(), RAZIR::Instance());
    Core::Deinitialize();
    app.Advance(1s);
    Core::Initialize();
    app.Advance(1s);
    FillAll();
    RAZIR::ShowRewarded("shop");
    kit.rewarded.Opened.Raise(ad);
    kit.rewarded.Closed.Raise(ad);
    EXPECT_THAT(told, ElementsAre("video", "cancelled"));
}

TEST_F(RAZIRTest, ShowsInterstitials) {
    EXPECT_FALSE(RAZIR::IsInterstitialReady("door"));
    FillAll();
    EXPECT_TRUE(RAZIR::IsInterstitialReady("door"));
    EXPECT_TRUE(RAZIR::IsRewardedReady("door"));
    RAZIR::ShowInterstitial("door");
    EXPECT_THAT(kit.calls, Contains("ShowInterstitial door"));
    kit.interstitial.Opened.Raise(ad);
    kit.interstitial.Clicked.Raise(ad);
    kit.interstitial.Closed.Raise(ad);
    EXPECT_THAT(told, ElementsAre("interstitial", "clicked", "closed"));
}

TEST_F(RAZIRTest, ShowsAndHidesTheBanner) {
    FillAll();
    RAZIR::ShowBanner();
    app.Advance(40ms);
    kit.banner.LoadFailed.Raise(MediationKit::Error{1, "offline"});
    EXPECT_THAT(told, ElementsAre("banner")) << "a failure is told by the same event";
    kit.banner.Loaded.Raise(ad);
    EXPECT_THAT(kit.calls, Contains("DisplayBanner"));
    RAZIR::HideBanner();
    EXPECT_EQ(kit.calls.back(), "HideBanner");
    told.clear();
    RAZIR::ShowBanner();  // a loaded banner is shown at once
    app.Advance(40ms);
    EXPECT_THAT(told, ElementsAre("banner"));
}

TEST_F(RAZIRTest, ReachesTheDevice) {
    app.NotifyPause(true);
    EXPECT_THAT(told, IsEmpty());
    app.NotifyPause(false);
    EXPECT_THAT(told, ElementsAre("back"));

    Device::Current().facts.region = "PT";
    EXPECT_EQ(RAZIR::GetDeviceRegion(), "PT");
    AndroidStandIn android;
    android.AddClass("android.content.Intent");
    std::vector<std::string> calls;
    android.Called = [&](const std::string& call) { calls.push_back(call); };
    RAZIR::ShowWifiSettings();
    EXPECT_THAT(calls, Contains(testing::StartsWith("Activity.startActivity")));
}

TEST_F(RAZIRTest, DoesWithoutTheServicesThatAreMissing) {
    RAZIR::SetCustomUserId("me");
    EXPECT_TRUE(RAZIR::HasConversionData());
    EXPECT_EQ(RAZIR::ConversionData(), nullptr);
    EXPECT_TRUE(RAZIR::ShowConsent().IsDone());
    RAZIR::ShowIdfaPopupInReview();
    RAZIR::ShowFPSCounter();
    RAZIR::HideFPSCounter();
    for (auto call : std::initializer_list<void (*)()>{
             [] { RAZIR::GetParameter("x"); }, [] { RAZIR::GetLocalParameter("x"); },
             [] { RAZIR::ShowMoreGames(); }, [] { RAZIR::IsRewardedShowed(); },
             [] { RAZIR::TrackNoRewardedVideo("x"); }, [] { RAZIR::GetAppId(); }}) {
        EXPECT_THROW(call(), NotSupportedError);
    }
}

}  // namespace
}  // namespace Veltrane::Advertisements
