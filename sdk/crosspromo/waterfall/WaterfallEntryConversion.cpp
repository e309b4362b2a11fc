/*
 * Turns one queue item into a waterfall entry. MakeContents() first selects the files that suit
 * the ad unit and, for full-screen ads, the screen's orientation, and pairs them into contents.
 * IsComplete() then refuses items that lack files or tracking data, and a store is chosen from the
 * click targets. Only after these checks are the entry's other members filled, so a refused item
 * yields nothing but a log message.
 */
#include "sdk/crosspromo/waterfall/WaterfallEntryConversion.h"

#include "platform/device/Screen.h"
#include "sdk/crosspromo/waterfall/CrossPromoWaterfallSourceUtils.h"
#include "sdk/json/Json.h"
#include "sdk/log/Log.h"

namespace Veltrane::CrossPromo::WaterfallSource {
namespace {

using Assets = std::vector<AssetPtr>;
using Utils = CrossPromoWaterfallSourceUtils;

/// Tries the formats in their order. Returns all files of the first format in which the item has any.
Assets Find(const QueueItem& item, std::initializer_list<std::string_view> formats) {
    Assets found;
    for (auto format : formats) {
        for (auto& asset : item.assets) {
            if (asset.adUnitFormat != format) continue;
            found.push_back(Utils::CreateFromQueueModel(asset));
        }
        // Formats are never mixed. With one landscape and three portrait files, a search for
        // landscape and then portrait returns just the landscape one.
        if (!found.empty()) break;
    }
    return found;
}

/// File formats of a full-screen ad unit. If there are no landscape files, the portrait ones are used
/// instead.
struct FullscreenFormats {
    const char *html, *htmlLandscape, *video, *videoLandscape;
};
constexpr FullscreenFormats Interstitial = {
    Utils::HtmlInterstitialFormat, Utils::HtmlInterstitialFormatLandscape, Utils::VideoInterstitialFormat,
    Utils::VideoInterstitialFormatLandscape};
constexpr FullscreenFormats Rewarded = {Utils::HtmlRewardedFormat, Utils::HtmlRewardedFormatLandscape,
                                        Utils::VideoRewardedFormat, Utils::VideoRewardedFormatLandscape};

/// Combines the first page with the first video, the second page with the second video, and so on. Pages or
/// videos without a partner are left out. Pages that promote several games are also added without a video.
std::vector<Content> MakeFullscreen(const QueueItem& item, const FullscreenFormats& formats,
                                    bool withMoreGames) {
    auto isLandscape = Screen::Current().CurrentOrientation() == Orientation::Landscape;
    // Pages and videos fall back separately. On a landscape screen, an item with landscape pages
    // but only portrait videos gets landscape pages combined with portrait videos.
    auto pages = isLandscape ? Find(item, {formats.htmlLandscape, formats.html}) : Find(item, {formats.html});
    auto videos =
        isLandscape ? Find(item, {formats.videoLandscape, formats.video}) : Find(item, {formats.video});
    std::vector<Content> contents;
    // Three pages and two videos give two contents here. The third page is used only if one of the
    // loops below takes it.
    for (size_t i = 0; i < std::min(pages.size(), videos.size()); ++i) {
        contents.emplace_back(pages[i], videos[i]);
    }
    // These loops go over all pages, so a page that already has a video gets a further content
    // without one. Since they run last, the pairs come first in the list.
    for (auto& page : pages) {
        if (page->AssetInfo->isSplitScreen) contents.emplace_back(page, nullptr);
    }
    for (auto& page : pages) {
        // Interstitials pass true for withMoreGames and rewarded ads pass false, so this flag of a
        // page has no effect for rewarded ads. The split-screen flag above counts for both.
        if (withMoreGames && page->AssetInfo->isMoreGames) contents.emplace_back(page, nullptr);
    }
    return contents;
}

/// Combines each picture with the HTML page that shows it.
std::vector<Content> MakeHosted(const Assets& pictures, const std::string& hostPage) {
    std::vector<Content> contents;
    for (auto& picture : pictures) {
        // Each picture gets a page object of its own, though all of them have the same address.
        // The picture takes the place that a video has in full-screen contents.
        auto page = std::make_shared<Asset>();
        page->RemoteUri = hostPage;
        contents.emplace_back(std::move(page), picture);
    }
    return contents;
}

// The order of the formats passed to Find() is the order of preference. An ad unit without a case
// that returns contents, such as MoreGames, gives an empty list, which IsComplete() then refuses.
std::vector<Content> MakeContents(const QueueItem& item, const ItemOrigin& origin) {
    switch (origin.adUnit) {
        case AdUnit::EmbeddedSquare: {
            std::vector<Content> contents;
            // An embedded square has no page, so the first part of each content is null.
            for (auto& video : Find(item, {Utils::EmbeddedVideoFormat}))
                contents.emplace_back(nullptr, video);
            return contents;
        }
        case AdUnit::Banner:
            // The SD files are used only if the item has no HD file.
            return MakeHosted(Find(item, {Utils::HdBannerFormat, Utils::SdBannerFormat}),
                              origin.bannerHtmlContainer);
        case AdUnit::InteractiveIcon:
            return MakeHosted(Find(item, {Utils::GifInteractiveIconsFormat, Utils::BigInteractiveIconsFormat,
                                          Utils::SmallInteractiveIconsFormat}),
                              origin.bannerHtmlContainer);
        case AdUnit::Interstitial:
            return MakeFullscreen(item, Interstitial, true);
        case AdUnit::Rewarded:
            return MakeFullscreen(item, Rewarded, false);
        case AdUnit::MoreGames:
            break;
    }
    return {};
}

// Both lists are dereferenced without a check, so call this only after IsComplete() has accepted
// the item.
void TakeLinks(WaterfallEntry& entry, const CrossPromoAnalytics& analytics) {
    for (auto& item : *analytics.onImpression) entry.impressionUrls.push_back(item.uri);
    for (auto& item : *analytics.onClick) {
        if (!item.openInForeground) {
            // The first link with an address that opens in the foreground becomes the direct link,
            // and later ones don't replace it. Background links are all collected in clickUrls.
            entry.clickUrls.push_back(item.uri);
        } else if (entry.directClickLink.empty()) {
            entry.directClickLink = item.uri;
        }
    }
}

/// Whether the advertisement can be shown. If not, logs what is missing.
bool IsComplete(const QueueItem& item, const std::vector<Content>& contents) {
    // This comes before the check of the contents, so that the log distinguishes an item without
    // files from one whose files don't suit the ad unit.
    if (item.assets.empty()) {
        Log::WarningFormat(
            "{0} Malformed ad during processing id: {1}. The ad does not contain assets, therefore it cannot "
            "be displayed and will be skipped.",
            LogPreamble, item.productId);
        return false;
    }
    if (contents.empty()) {
        Log::WarningFormat(
            "{0} The entry does not have video content! The entry will be skipped. ProductName: {1}. "
            "ProductId: {2} ",
            LogPreamble, item.productName, item.productId);
        return false;
    }
    // A single invalid content is enough to refuse the whole entry, even if the others could be
    // shown.
    if (!std::ranges::all_of(contents, &Content::IsValid)) {
        Log::WarningFormat(
            "{0} The entry has malformed data. The entry will be skipped. ProductName: {1}. ProductId: {2}",
            LogPreamble, item.productName, item.productId);
        return false;
    }
    // An item without analytics is accepted. If it has analytics, both lists must exist, even if
    // they are empty, because TakeLinks() reads both.
    if (item.analytics && !(item.analytics->onClick && item.analytics->onImpression)) {
        Log::WarningFormat("{0} Malformed ad metadata. The ad will be skipped. Error: {1}", LogPreamble,
                           "its clicks or its impressions would count for nobody.");
        return false;
    }
    return true;
}

}  // namespace

std::optional<WaterfallEntry> ConvertToWaterfallEntry(const QueueItem& item, const ItemOrigin& origin) {
    WaterfallEntry entry;
    entry.contents = MakeContents(item, origin);
    if (!IsComplete(item, entry.contents)) return std::nullopt;
    // The chosen target supplies the link, the bundle ID and the whitelist flag below, and `store`
    // becomes the vendor's bundle ID.
    auto [target, store] = Utils::ChooseStore(item.clickTargets, LogPreamble);
    if (!target) {
        Log::ErrorFormat(
            "{0} There is missing a click target. The entry will be skipped! ProductName: {1}. ProductId: "
            "{2}",
            LogPreamble, item.productName, item.productId);
        return std::nullopt;
    }

    entry.targetPlacement = origin.queueName;
    entry.displayName = item.productName;
    entry.adUnit = origin.adUnit;
    entry.campaignId = origin.campaignId;
    entry.creativeId = item.creativeId;
    entry.creativeName = item.creativeName;
    entry.mediaType = "app";
    // Icons use the same host page but get no creationId.
    if (origin.adUnit == AdUnit::Banner) entry.creationId = origin.bannerHtmlContainer;
    // This and the web address are taken whenever the item has them, whichever store was chosen
    // above.
    if (item.clickTargets.appStore) entry.appStoreProductPageId = item.clickTargets.appStore->productPageId;
    if (item.clickTargets.web) entry.webUrl = item.clickTargets.web->url;
    if (item.analytics) TakeLinks(entry, *item.analytics);

    entry.useDefaultPage = target->useDefaultPage;
    entry.storeUrl = target->url;
    // Thus utmSource is never empty, even if the target doesn't name one.
    entry.utmSource = target->utmSource.empty() ? DefaultUtm : target->utmSource;
    entry.bundleId = entry.internalId = target->bundleId;
    entry.ignoreWhitelist = target->ignoreWhitelist;
    entry.vendorBundleId = store;
    // The entry is converted to JSON inside the function, so that this work is done only if the
    // log calls it.
    Log::Info([&] {
        return Format("{0} converted waterfall entry {1}.", LogPreamble,
                      Serialization::Json::SerializeToString(entry, true));
    });
    return entry;
}

}  // namespace Veltrane::CrossPromo::WaterfallSource
