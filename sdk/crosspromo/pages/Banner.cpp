#include "sdk/crosspromo/pages/Banner.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/core/Core.h"
#include "sdk/core/Lasting.h"
#include "sdk/crosspromo/CrossPromoService.h"
#include "sdk/crosspromo/pages/WebViewPlugin.h"
#include "sdk/json/Json.h"
#include "sdk/log/Log.h"

namespace Veltrane::CrossPromo {
namespace {

constexpr const char* ClassName = "WebViewBanner";

/// The plug-in's class for banners. It must be initialized once, before any other call. All banners share one
/// listener, which is set when the first banner is shown.
struct BannerPlugin {
    BannerPlugin() { Call("Initialize"); }
    void Call(std::string_view method, const JavaArguments& arguments = {}) {
        WebViewPlugin::Call(ClassName, method, arguments);
    }
    bool hasListener = false;
};
Lasting<BannerPlugin> plugin;

bool IsFilm(std::string_view url) { return url.ends_with(".mp4"); }

}  // namespace

Banner::Banner(CrossPromo::DisplayedAdInfo adInfo, std::string localHostAssetUrl,
               std::string localContentAssetUrl)
    : CampaignAd(WebViewPlugin::MakeAdId(), std::move(adInfo)),
      localHostAssetUrl(std::move(localHostAssetUrl)),
      localContentAssetUrl(std::move(localContentAssetUrl)) {}

void Banner::Show() {
    if (RefuseWhenDestroyed()) return;
    auto service = Core::GetService<CrossPromoService>();
    if (service && service->IsFullscreenAdCurrentlyDisplayed()) {
        Log::Warning(
            "[CP] Attempted to show a banner on top of a fullscreen ad. Cannot show a banner over the "
            "fullscreen ad.");
        return ShowFailed.RaiseLogged(ListenerError);
    }
    WebViewPlugin::Replacements contents{{"$asset_path_0$", "file://" + localContentAssetUrl}};
    auto json = Serialization::Json::SerializeToString(contents);
    Log::InfoFormat("[CP] Show banner with id {0}. Host asset {1}. Contents:{2}.", identifier,
                    localHostAssetUrl, json);
    try {
        if (!plugin->hasListener) {
            WebViewPlugin::SetAdEventListener(ClassName, &BannerController::HandleAdEvent);
            plugin->hasListener = true;
        }
        KeepAlive();
        plugin->Call("ShowBanner", {identifier, localHostAssetUrl, json});
    } catch (const JavaError& error) {
        Log::ErrorFormat("[CP] The banner can't be shown: {0}", error.what());
        StopKeepingAlive();
        ShowFailed.RaiseLogged(ListenerError);
    }
}

void Banner::Hide() {
    Log::Info("[CP] Hide banner");
    plugin->Call("HideBanner");
    Hidden.RaiseLogged(ListenerError);
}

void Banner::Click() {
    Log::Info("CP Banner has been clicked.");
    CampaignAd::Click();
}

void Banner::Destroy() {
    isDestroyed = true;
    plugin->Call("UnloadBanner");
}

void Banner::OnBannerExecuted(bool success) {
    if (success) {
        Impress();
        Shown.RaiseLogged(ListenerError);
    } else {
        // The picture or the HTML page may be damaged, so both are deleted and downloaded again. If a banner
        // fails again after that, MayBeSound keeps the page, because all banners need it.
        constexpr auto MayBeSound = true;
        CrossPromoService::DiscardFile(localContentAssetUrl);
        CrossPromoService::DiscardFile(localHostAssetUrl, MayBeSound);
        ShowFailed.RaiseLogged(ListenerError);
        Destroy();
    }
}

void BannerController::Describe(TypeBuilder<BannerController>& type) {
    type.With(ServesAdUnit{AdUnit::Banner});
}

void BannerController::SetWaterfallsData(const std::vector<WaterfallEntry>& entries) {
    std::vector<WaterfallEntry> shown;
    for (auto entry : entries) {
        if (entry.contents.empty()) {
            auto url = entry.contentAssetsUrl.Find("video");
            if (url && IsFilm(*url)) continue;
        } else {
            std::erase_if(entry.contents, [](const Content& content) {
                auto video = content.VideoAsset();
                return video && IsFilm(video->RemoteUri);
            });
            if (entry.contents.empty()) continue;
        }
        shown.push_back(std::move(entry));
    }
    AdUnitControllerBase::SetWaterfallsData(shown);
}

std::shared_ptr<IAd> BannerController::GetAdForPlacement(const std::string& placement) {
    auto queue = IsAvailable() ? FindQueue(placement) : nullptr;
    auto ad = queue ? queue->GetNextReadyQueueElement(true, true) : nullptr;
    if (!ad) return nullptr;
    auto banner = std::make_shared<Banner>(DisplayedAdInfo::FromAdData(ad, placement),
                                           ad->localHostAssetUrl(), ad->localContentAssetUrl());
    banners.Add(banner);
    Log::InfoFormat("[CP] Add banner id to banners. Id: {0}.", banner->identifier);
    Log::InfoFormat("[CP] Created banner ad with content at index {0} out of {1}.", ad->ContentIndex + 1,
                    ad->contents.size());
    return banner;
}

void BannerController::HandleAdEvent(const std::string& adId, const std::string& eventId,
                                     const std::string& data) {
    if (controller) return controller->Handle(adId, eventId, data);
    Log::Error("[CP] Banner event received, but the controller is not set!");
}

void BannerController::Handle(const std::string& adId, const std::string& eventId, const std::string& data) {
    Log::InfoFormat("[CP] Native callback from banner ad. adId: {0}, eventId: {1}, data: {2}.", adId, eventId,
                    data);
    auto banner = banners.Find(adId);
    if (eventId == "click") {
        if (banner) return banner->Click();
        Log::ErrorFormat("[CP] Couldn't match banner on click event! Id: {0}.", adId);
    } else if (eventId == "hidden") {
        Log::InfoFormat("[CP] Banner with id {0} hidden.", adId);
    } else if (eventId == "override") {
        Log::Warning("[CP] You've shown another banner w/o properly destroying previous banner.");
        if (banner) return banner->MarkDestroyed();
        Log::WarningFormat("[CP] Couldn't match banner on overriden event! Id: {0}.", adId);
    } else if (eventId == "unloaded") {
        Log::InfoFormat("[CP] Remove banner from banners. Id: {0}.", adId);
        if (!banner) Log::WarningFormat("[CP] Couldn't match banner on unload event! Id: {0}.", adId);
        banners.Remove(adId);
    } else if (eventId == "shown") {
        if (banner) return banner->OnBannerExecuted(WebViewPlugin::ReadBool(data).value_or(false));
        Log::ErrorFormat("[CP] Couldn't match banner on shown event! Id: {0}.", adId);
    } else {
        Log::ErrorFormat("[CP] Unrecognized ad event {0} for banner with id {1} and data: {2}.", eventId,
                         adId, data);
    }
}

void RegisterBanner(TypeRegistry& types) {
    types.Add<BannerController, IAdUnitController>("Veltrane.CrossPromo.BannerController");
}

}  // namespace Veltrane::CrossPromo
