#include "platform/device/Device.h"
#include "sdk/crosspromo/waterfall/MoreGamesWaterfallSource.h"
#include "tests/sdk/crosspromo/CrossPromoTest.h"

namespace Veltrane::CrossPromo {
namespace {

constexpr const char* Nowhere = "http://127.0.0.1:1";  // no server listens on this port

TEST_F(CrossPromoTest, HandsOutAnAdvertisementWhoseFilesAreAllThere) {
    Start(server.Url(""));
    EXPECT_TRUE(service->IsAdAvailable(AdUnit::Interstitial));
    auto ad = service->GetAd(AdUnit::Interstitial);
    ASSERT_TRUE(ad) << testing::PrintToString(log.Texts(LogLevel::Error));
    auto info = *ad->DisplayedAdInfo();
    EXPECT_EQ(info.promotedAppName, "Tumblecab");
    EXPECT_EQ(info.adData->campaignId, "sample-default");
    EXPECT_EQ(ReadFile(info.adData->localHostAssetUrl()), "a file");
    EXPECT_EQ(ReadFile(info.adData->localContentAssetUrl()), "a file");
    EXPECT_THAT(info.Clicks(), ElementsAre(AllOf(HasSubstr("campaign=sample-default"), Not(HasSubstr("{")))));
}

TEST_F(CrossPromoTest, ShowsTheOfflineCopyWhileTheServerIsAway) {
    Start(server.Url(""));
    Start(Nowhere);
    EXPECT_TRUE(service->IsAppOffline());
    EXPECT_TRUE(service->IsAdAvailable(AdUnit::Interstitial));
    auto ad = service->GetAd(AdUnit::Interstitial);
    ASSERT_TRUE(ad);
    EXPECT_EQ(ad->DisplayedAdInfo()->adData->campaignId, "sample-offline");
}

TEST_F(CrossPromoTest, ShowsTheOfflineCopyWhileThereIsNoConnection) {
    Start(server.Url(""));
    Start(Nowhere);
    EXPECT_TRUE(service->IsAppOffline());
    Device::Current().facts.reachability = Reachability::None;
    EXPECT_TRUE(service->IsAdAvailable(AdUnit::Interstitial));
    auto ad = service->GetAd(AdUnit::Interstitial);
    ASSERT_TRUE(ad);
    EXPECT_EQ(ad->DisplayedAdInfo()->adData->campaignId, "sample-offline");
}

TEST_F(CrossPromoTest, GoesOnWithAPlacementsGamesWhenOneLinkIsNotAnswered) {
    Start(server.Url(""));
    NetworkHandler::Create()->SendGetAsync("http://127.0.0.1:1/seen", "[CP]").Detach();
    Settle();
    ASSERT_TRUE(NetworkHandler::Offline());
    auto ad = service->GetAd(AdUnit::Interstitial);
    ASSERT_TRUE(ad);
    EXPECT_NE(ad->DisplayedAdInfo()->adData->campaignId, "sample-offline");
}

TEST_F(CrossPromoTest, KeepsTheOfflineCopyWhenAnAnswerCantBeRead) {
    Start(server.Url(""));
    for (auto answer : {"{ broken", "null"}) {
        Set(queue, answer);
        Start(server.Url(""));
        EXPECT_FALSE(service->GetAd(AdUnit::Interstitial));
        EXPECT_TRUE(service->GetAd(AdUnit::Interstitial, CrossPromoConfigNode::OfflineQueueName));
        Start(Nowhere);
        Device::Current().facts.reachability = Reachability::None;
        EXPECT_TRUE(service->GetAd(AdUnit::Interstitial)) << answer;
    }
}

TEST_F(CrossPromoTest, PassesOverAnAdvertisementWhoseFileIsMissing) {
    Start(server.Url(""));
    auto first = *service->GetAd(AdUnit::Interstitial)->DisplayedAdInfo();
    Set(refused, {first.adData->remoteHostAssetUrl().substr(server.Url("").size())});
    std::filesystem::remove_all(folder / "persistent");
    Start(server.Url(""));
    auto ad = service->GetAd(AdUnit::Interstitial);
    ASSERT_TRUE(ad);
    EXPECT_NE(ad->DisplayedAdInfo()->promotedAppName, first.promotedAppName);
}

TEST_F(CrossPromoTest, FetchesOthersWhileAFileCantBeHad) {
    Start(server.Url(""));
    auto first = *service->GetAd(AdUnit::Interstitial)->DisplayedAdInfo();
    Set(brokenFile, first.adData->remoteHostAssetUrl().substr(server.Url("").size()));
    std::filesystem::remove_all(folder / "persistent");
    Start(server.Url(""));
    auto ad = service->GetAd(AdUnit::Interstitial);
    ASSERT_TRUE(ad);
    EXPECT_NE(ad->DisplayedAdInfo()->promotedAppName, first.promotedAppName);
    EXPECT_LE(CallsOf(brokenFile), 2) << "again at once";
    Set(brokenFile, "");
    app->Advance(10s);
    Settle();
    EXPECT_EQ(CallsOf(first.adData->remoteHostAssetUrl().substr(server.Url("").size())), 3);
}

TEST_F(CrossPromoTest, FetchesFilesOnceTheConnectionHolds) {
    Set(isBroken, true);
    Start(server.Url(""));
    EXPECT_FALSE(service->GetAd(AdUnit::Interstitial));
    Set(isBroken, false);
    app->Advance(10s);
    Settle();
    EXPECT_TRUE(service->GetAd(AdUnit::Interstitial));
}

TEST_F(CrossPromoTest, FetchesOnlySoManyFilesAtATime) {
    Start(server.Url(""));
    auto calls = server.Calls().size();
    auto& downloads = service->AssetsDownloadManager();
    downloads.MaximumActiveDownloads = 2;
    for (auto file : {"/1", "/2", "/3", "/4", "/5"})
        downloads.QueueAssetDownload(server.Url(file), true, std::make_shared<AdData>(), 2);
    MainThread::Current().WaitForBackground();
    EXPECT_EQ(server.Calls().size(), calls + 2);
    Settle();
    EXPECT_EQ(server.Calls().size(), calls + 5);
}

TEST_F(CrossPromoTest, PromotesNothingThatIsInstalled) {
    android.InstalledApps = {"com.quillfen.tumblecab"};
    Start(server.Url(""));
    auto ad = service->GetAd(AdUnit::Interstitial);
    ASSERT_TRUE(ad);
    EXPECT_NE(ad->DisplayedAdInfo()->promotedAppId, "com.quillfen.tumblecab");
    AdData installed;
    installed.internalIdentifier = "com.quillfen.tumblecab";
    EXPECT_FALSE(service->CanShowAd(installed));
    installed.ignoreWhitelist = true;
    EXPECT_TRUE(service->CanShowAd(installed)) << "unless its campaign wants that";
    service->AdFilter()->AddToFilter(AdFilterArgs("another"));
    EXPECT_FALSE(service->CanShowAd(AdFilterArgs("another")));
}

TEST_F(CrossPromoTest, AsksForCampaignsAgainAfterARestartOfTheSdk) {
    Start(server.Url(""));
    auto calls = CallsOf("/api/runtime/queue");
    Core::Deinitialize([] { Core::Initialize(); });
    Settle();
    EXPECT_EQ(CallsOf("/api/runtime/queue"), calls * 2);
    EXPECT_TRUE(Core::GetService<CrossPromoService>()->GetAd(AdUnit::Interstitial));
}

TEST_F(CrossPromoTest, KeepsTheWishForCampaignsUntilItRuns) {
    Start(server.Url(""));
    CrossPromoService another;
    another.PrepareQueues();
    auto calls = CallsOf("/api/runtime/queue");
    another.InitializeService();
    Settle();
    EXPECT_GT(CallsOf("/api/runtime/queue"), calls);
}

TEST_F(CrossPromoTest, AsksForThePageOfGamesUntilThereIsOne) {
    std::atomic<int> asked = 0;
    HttpServer games([&](const HttpCall& call) -> HttpReply {
        if (!call.target.ends_with("MoreGamesQueue")) return {404};
        if (++asked == 1) return {.body = "<html>Log in first"};
        return {.body = R"({"htmlUrl":"page","clickTargets":{"game":{"googlePlay":{"url":"store"}}}})"};
    });
    Start(games.Url(""));
    auto source = std::make_shared<WaterfallSource::MoreGamesWaterfallSource>();
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(source->ContentFetched(), i > 1);
        source->QueryForMoreGames("app", "");
        Settle();
    }
    EXPECT_EQ(asked, 2);
    EXPECT_THAT(log.Texts(LogLevel::Error), Not(Contains(HasSubstr("(More Games)"))));
}

}  // namespace
}  // namespace Veltrane::CrossPromo
