#include "sdk/crosspromo/waterfall/WaterfallEntryConversion.h"
#include "tests/sdk/crosspromo/CrossPromoTest.h"

namespace Veltrane::CrossPromo::WaterfallSource {
namespace {

class ConversionTest : public testing::Test {
protected:
    ~ConversionTest() override { Core::Reset(); }  // who asks for a service starts the SDK

    static QueueAsset Make(const std::string& format, bool isSplit = false, bool isMoreGames = false) {
        return {"url/" + format, format, "id", "name", "1", isSplit, isMoreGames};
    }
    static QueueItem Item(std::vector<QueueAsset> assets) {
        QueueItem item;
        item.productName = "Gullivant";
        item.assets = std::move(assets);
        item.clickTargets.googlePlay = std::make_shared<CrossPromoClickTarget::CrossPromoAndroidTarget>();
        item.clickTargets.googlePlay->bundleId = "google";
        return item;
    }
    /// Each content as "page+video".
    static std::vector<std::string> Convert(AdUnit unit, std::vector<QueueAsset> assets,
                                            const std::string& hostPage = "host") {
        auto entry = ConvertToWaterfallEntry(Item(std::move(assets)), {unit, "7", "default", hostPage});
        std::vector<std::string> contents;
        auto address = [](const AssetPtr& asset) {
            if (!asset) return std::string();
            return asset->RemoteUri.starts_with("url/") ? asset->RemoteUri.substr(4) : asset->RemoteUri;
        };
        for (auto& content : entry ? entry->contents : std::vector<Content>()) {
            contents.push_back(address(content.HtmlAsset()) + "+" + address(content.VideoAsset()));
        }
        return contents;
    }

    TestApp app;
    LogCapture log;
};

TEST_F(ConversionTest, PairsPagesWithVideosAndLetsOthersStandAlone) {
    Screen::Current().Resize(1920, 1080);
    auto upright = Make("htmlInterstitialFormat"), wide = Make("htmlInterstitialFormatLandscape");
    auto video = Make("videoInterstitialFormat");
    EXPECT_THAT(Convert(AdUnit::Interstitial, {upright, wide, video}),
                ElementsAre("htmlInterstitialFormatLandscape+videoInterstitialFormat"));
    auto both = Make("htmlInterstitialFormat", true, true);
    EXPECT_THAT(Convert(AdUnit::Interstitial, {both}),
                ElementsAre("htmlInterstitialFormat+", "htmlInterstitialFormat+"));
    EXPECT_THAT(Convert(AdUnit::Interstitial, {upright}), testing::IsEmpty());
    Screen::Current().Resize(1080, 1920);
    EXPECT_THAT(Convert(AdUnit::Interstitial, {upright, wide, video}),
                ElementsAre("htmlInterstitialFormat+videoInterstitialFormat"));
}

TEST_F(ConversionTest, TakesTheBestPicturesAndNeedsTheirPage) {
    auto sharp = Make("hdBannerFormat"), small = Make("sdBannerFormat");
    EXPECT_THAT(Convert(AdUnit::Banner, {small, sharp, sharp}),
                ElementsAre("host+hdBannerFormat", "host+hdBannerFormat"));
    EXPECT_THAT(Convert(AdUnit::Banner, {small}), ElementsAre("host+sdBannerFormat"));
    EXPECT_THAT(Convert(AdUnit::Banner, {sharp}, ""), testing::IsEmpty());
    EXPECT_THAT(Convert(AdUnit::EmbeddedSquare, {Make("hdEmbeddedFormat")}),
                ElementsAre("+hdEmbeddedFormat"));
}

TEST_F(ConversionTest, ChoosesTheStoreThatInstalledTheGame) {
    auto item = Item({Make("hdEmbeddedFormat")});
    auto convert = [&] {
        return ConvertToWaterfallEntry(item, {AdUnit::EmbeddedSquare, "7", "default", ""});
    };
    Device::Current().facts.installer = "com.amazon.venezia";
    EXPECT_EQ(convert()->vendorBundleId, "com.android.vending");
    item.clickTargets.amazonStore = std::make_shared<CrossPromoClickTarget::CrossPromoAndroidTarget>();
    item.clickTargets.amazonStore->bundleId = "amazon";
    item.clickTargets.amazonStore->ignoreWhitelist = true;
    EXPECT_EQ(convert()->bundleId, "amazon");
    EXPECT_TRUE(convert()->ignoreWhitelist);
    EXPECT_EQ(convert()->utmSource, "quillfen_crosspromo");
    item.clickTargets = {};
    EXPECT_FALSE(convert());
}

TEST_F(ConversionTest, OpensTheFirstForegroundLinkAndFollowsTheOthers) {
    auto item = Item({Make("hdEmbeddedFormat")});
    CrossPromoAnalytics links;
    links.onClick = {{"a", "GET", false}, {"b", "GET", true}, {"c", "GET", true}};
    links.onImpression.emplace();
    item.analytics = links;
    const ItemOrigin origin{AdUnit::EmbeddedSquare, "7", "default", ""};
    auto entry = ConvertToWaterfallEntry(item, origin);
    EXPECT_EQ(entry->directClickLink, "b");
    EXPECT_THAT(entry->clickUrls, ElementsAre("a"));
    item.analytics->onImpression.reset();
    EXPECT_FALSE(ConvertToWaterfallEntry(item, origin)) << "nobody would hear that it was seen";
}

TEST_F(ConversionTest, CompletesLinksOnTheDevice) {
    auto item = Item({Make("hdEmbeddedFormat")});
    item.creativeName = "two words";
    auto entry = ConvertToWaterfallEntry(item, {AdUnit::EmbeddedSquare, "7", "default", ""});
    TrackingEvents links(AdData::FromWaterfallEntry(*entry));
    links.AddParameter("af_sub3", "no-fill");
    EXPECT_THAT(links.ProcessUrls({"h?c={CAMPAIGN_ID}&n={CREATIVE_NAME}", "", "h/{CAMPAIGN_ID}"}),
                ElementsAre("h?c=7&n=two%20words&af_ad_id=id&af_ad=name&af_sub3=no-fill",
                            "h/{CAMPAIGN_ID}?&af_ad_id=id&af_ad=name&af_sub3=no-fill"));
    EXPECT_THAT(TrackingEvents("id", "name").ProcessUrls({"h?c={CAMPAIGN_ID}"}),
                ElementsAre("h?c=&af_ad_id=id&af_ad=name"));
}

}  // namespace
}  // namespace Veltrane::CrossPromo::WaterfallSource
