#include "sdk/crosspromo/pages/FullscreenPage.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/core/Core.h"
#include "sdk/crosspromo/CrossPromoService.h"
#include "sdk/crosspromo/pages/Interstitial.h"
#include "sdk/crosspromo/pages/Rewarded.h"
#include "sdk/host/BehaviourHost.h"
#include "sdk/json/Json.h"
#include "sdk/log/Log.h"
#include "sdk/util/Platform.h"

namespace Veltrane::CrossPromo {
namespace {

/// An app on a page that promotes several apps, and its tracking links. The plug-in sends this with the
/// events "click" and "impression".
struct WebEventData {
    static void Describe(TypeBuilder<WebEventData>& type) {
        type.Field<&WebEventData::links>().Field<&WebEventData::platformId>();
    }
    std::vector<std::string> links;
    std::string platformId;
};

struct WebAppImpressEvent {
    static void Describe(TypeBuilder<WebAppImpressEvent>& type) { type.Field<&WebAppImpressEvent::data>(); }
    std::vector<WebEventData> data;
};

template <class T>
std::optional<T> Read(const std::string& json) {
    try {
        return Serialization::Json::DeserializeFromString<T>(json);
    } catch (const std::exception& error) {
        Log::WarningFormat("[CP] A page has told something that can't be read: {0}", error.what());
        return std::nullopt;
    }
}

/// The value of "$platform_name$" in the pages.
const char* PlatformName() {
    switch (Platform::Current()) {
        case Platform::Android:
        case Platform::Amazon:
            return "googlePlay";
        case Platform::iOS:
            return "ios";
        default:
            return "not-supported";
    }
}

}  // namespace

FullscreenPage::FullscreenPage(const Kind& kind, CrossPromo::DisplayedAdInfo adInfo,
                               std::string localHostAssetUrl, std::string localContentAssetUrl)
    : CampaignAd(WebViewPlugin::MakeAdId(), std::move(adInfo)),
      kind(kind),
      localHostAssetUrl(std::move(localHostAssetUrl)),
      localContentAssetUrl(std::move(localContentAssetUrl)) {}

void FullscreenPage::Show() {
    if (RefuseWhenDestroyed()) return;
    WebViewPlugin::Replacements contents;
    if (!localContentAssetUrl.empty())
        contents["$asset_path_0$"] = WebViewPlugin::FileAddress(localContentAssetUrl);
    contents[CrossPromoConfigNode::VideoPauseJsCallString] = "\n";
    contents["$platform_name$"] = PlatformName();
    auto json = Serialization::Json::SerializeToString(contents);
    Log::InfoFormat("[CP] Show {0} with id {1}. Host asset {2}. Contents:{3}.", kind.name, identifier,
                    localHostAssetUrl, json);
    if (currentlyDisplayedAdInfo.isMoreGames) {
        Log::InfoFormat("[CP] MORE GAMES AS {0} DETECTED name = {1}",
                        kind.unit == AdUnit::Interstitial ? "INTERSTITIAL" : "REWARDED",
                        currentlyDisplayedAdInfo.promotedAppName);
    }
    KeepAlive();
    try {
        WebViewPlugin::Call(kind.className, kind.showMethod, {identifier, localHostAssetUrl, json});
        WebViewPlugin::SetAdEventListener(kind.className, kind.handleAdEvent);
    } catch (const JavaError& error) {
        Log::ErrorFormat("[CP] The page can't be shown: {0}", error.what());
        StopKeepingAlive();
        ShowFailed.RaiseLogged(ListenerError);
    }
}

void FullscreenPage::OnAdExecuted(bool success) {
    if (!success) {
        // The page's file may be damaged, so it is deleted and downloaded again. If the page fails again
        // after that, the cause is probably another one, so MayBeSound keeps the new file.
        constexpr auto MayBeSound = true;
        CrossPromoService::DiscardFile(localHostAssetUrl, MayBeSound);
        return ShowFailed.RaiseLogged(ListenerError);
    }
    Impress();
    Shown.RaiseLogged(ListenerError);
}

void FullscreenPage::Impress(const std::string&, const std::vector<std::string>& impressionEndpoints) {
    if (auto service = Core::GetService<CrossPromoService>())
        service->ExecuteImpression(currentlyDisplayedAdInfo, impressionEndpoints, true);
}

void FullscreenPage::Click(const std::string& appId, const std::vector<std::string>& clickEndpoints) {
    ReportClick(appId, clickEndpoints).Detach();
}

Task<> FullscreenPage::ReportClick(std::string appId, std::vector<std::string> clickEndpoints) {
    auto self = shared_from_this();
    try {
        auto service = Core::GetService<CrossPromoService>();
        if (!service) throw std::logic_error("There is no service for clicks.");
        auto isHandled = co_await service->ExecuteClickAsync(kind.unit, currentlyDisplayedAdInfo, appId,
                                                             std::move(clickEndpoints));
        currentlyDisplayedAdInfo.alreadyClicked = isHandled;
        currentlyDisplayedAdInfo.AlreadyClickedSplit().insert(appId);
        Clicked.RaiseLogged(ListenerError);
    } catch (const TaskCancelled&) {
    } catch (const std::exception& error) {
        if (kind.unit == AdUnit::Rewarded) {
            Log::ErrorFormat("[CP] Exception during click: {0}.", error.what());
        } else {
            Log::WarningFormat("[CP] Exception during click: {0}", error.what());
        }
    }
}

void FullscreenPage::HideWithResult(bool grantReward) {
    if (!Core::BehaviourHost) return;
    auto self = std::static_pointer_cast<FullscreenPage>(shared_from_this());
    Core::BehaviourHost->StartRoutine(HideInNextFrame(std::move(self), grantReward));
}

Routine FullscreenPage::HideInNextFrame(std::shared_ptr<FullscreenPage> page, bool grantReward) {
    co_yield NextFrame();
    page->isDestroyed = true;
    page->OnHidden(grantReward);
    page->Hidden.RaiseLogged(ListenerError);
}

std::shared_ptr<IAd> FullscreenPageController::GetAdForPlacement(const std::string& placement) {
    auto queue = IsAvailable() ? FindQueue(placement) : nullptr;
    if (!queue) {
        Log::InfoFormat("[CP] No waterfall queue for {0}.", placement);
        return nullptr;
    }
    Log::InfoFormat("[CP] Queue size for {0} is {1}.", placement, queue->Size());
    auto ad = queue->GetNextReadyQueueElement(true, false);
    if (!ad) {
        Log::InfoFormat("[CP] GetNextReadyQueueElement returned null, placement = {0}.", placement);
        return nullptr;
    }
    auto page = MakePage(DisplayedAdInfo::FromAdData(ad, placement), ad->localHostAssetUrl(),
                         ad->localContentAssetUrl());
    activeAds.Add(page);
    Log::InfoFormat("[CP] Created {0} ad with content at index {1} out of {2}.", kind.name,
                    ad->ContentIndex + 1, ad->contents.size());
    return page;
}

FullscreenPagePtr FullscreenPageController::Find(const std::string& adId, const char* action) const {
    if (auto found = activeAds.Find(adId)) return found;
    Log::WarningFormat("Received {0} event for {1} which is no longer available.", action, kind.name);
    return nullptr;
}

void FullscreenPageController::Handle(const std::string& adId, const std::string& eventId,
                                      const std::string& data) {
    if (eventId == "click") {
        auto page = Find(adId, "a 'clicked'");
        if (!page) return;
        if (data.empty() || data == "click") return page->Click();
        if (auto app = Read<WebEventData>(data)) page->Click(app->platformId, app->links);
    } else if (eventId == "hidden" || (eventId == "OnAdHidden" && kind.unit == AdUnit::Rewarded)) {
        OnHidden(adId, WebViewPlugin::ReadBool(data).value_or(false));
    } else if (eventId == "impression") {
        auto page = Find(adId, "a 'impress'");
        auto seen = page ? Read<WebAppImpressEvent>(data) : std::nullopt;
        if (!seen) return;
        for (auto& app : seen->data) page->Impress(app.platformId, app.links);
    } else if (eventId == "shown") {
        auto page = Find(adId, "an 'executed'");
        if (!page) return;
        // Set even if the page couldn't be shown, because the plug-in then sends "hidden", too, which resets
        // this flag.
        isCurrentlyDisplayingFullscreenAd = true;
        page->OnAdExecuted(WebViewPlugin::ReadBool(data).value_or(false));
    } else {
        Log::ErrorFormat("[CP] Unrecognized ad event {0} for {1} with id {2} and data: {3}.", eventId,
                         kind.name, adId, data);
    }
}

void FullscreenPageController::WarnNobodyListens(const FullscreenPage::Kind& kind) {
    Log::ErrorFormat("[CP] {0} event received, but the controller is not set!",
                     kind.unit == AdUnit::Interstitial ? "Interstitial" : "Rewarded");
}

void FullscreenPageController::OnHidden(const std::string& adId, bool grantReward) {
    if (auto page = Find(adId, "a 'hidden'")) {
        activeAds.Remove(adId);
        isCurrentlyDisplayingFullscreenAd = false;
        page->HideWithResult(grantReward);
    }
    for (auto [placement, queue] : queues) queue->QueueNextAdForDownload();
}

const FullscreenPage::Kind Interstitial::PageKind{Unit, "interstitial", "WebViewInterstitial",
                                                  "ShowInterstitial", &InterstitialController::HandleAdEvent};
const FullscreenPage::Kind Rewarded::PageKind{Unit, "rewarded", "WebViewRewarded", "ShowRewarded",
                                              &RewardedController::HandleAdEvent};

void RegisterFullscreenPages(TypeRegistry& types) {
    types.Add<InterstitialController, IAdUnitController>("Veltrane.CrossPromo.InterstitialController");
    types.Add<RewardedController, IAdUnitController>("Veltrane.CrossPromo.RewardedController");
}

}  // namespace Veltrane::CrossPromo
