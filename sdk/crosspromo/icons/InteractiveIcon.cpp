#include "sdk/crosspromo/icons/InteractiveIcon.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/core/Core.h"
#include "sdk/crosspromo/CrossPromoService.h"
#include "sdk/crosspromo/pages/WebViewPlugin.h"
#include "sdk/log/Log.h"

namespace Veltrane::CrossPromo {

InteractiveIcon::InteractiveIcon(std::string assetUrl, CrossPromo::DisplayedAdInfo adInfo)
    : CampaignAd(WebViewPlugin::MakeAdId(), std::move(adInfo)), asset(std::move(assetUrl)) {}

void InteractiveIcon::Show() {
    if (RefuseWhenDestroyed()) return;
    iconDisplay =
        std::make_unique<IconDisplay>(identifier, asset, [this](bool success) { OnIconDisplayed(success); });
}

void InteractiveIcon::OnIconDisplayed(bool success) {
    auto self = shared_from_this();
    isVisible = success;
    if (!success) {
        CrossPromoService::DiscardFile(asset);
        return ShowFailed.RaiseLogged(ListenerError);
    }
    Impress();
    Shown.RaiseLogged(ListenerError);
}

void InteractiveIcon::Click() {
    Log::InfoFormat("CP Interactive icon {0} has been clicked.", identifier);
    CampaignAd::Click();
}

void InteractiveIcon::Hide() {
    if (std::exchange(isVisible, false)) Hidden.RaiseLogged(ListenerError);
}

void InteractiveIcon::Destroy() {
    isVisible = false;
    if (!std::exchange(isDestroyed, true))
        Log::InfoFormat("[CP] Icon with id {0} has been unloaded.", identifier);
    if (iconDisplay) iconDisplay->Dispose();
}

void InteractiveIconsController::Describe(TypeBuilder<InteractiveIconsController>& type) {
    type.With(ServesAdUnit{AdUnit::InteractiveIcon});
}

std::shared_ptr<IAd> InteractiveIconsController::GetAdForPlacement(const std::string& placement) {
    auto queue = IsAvailable() ? FindQueue(placement) : nullptr;
    if (!queue) return nullptr;
    auto isFree = [this](const AdData& ad) {
        return !icons.FindIf([&](const InteractiveIcon& icon) {
            return !icon.IsUnloaded() && icon.PromotedAppId() == ad.internalIdentifier;
        });
    };
    // A search without a result is repeated each second. So it must not move the queue on, and only requests
    // the files of a game that has no icon yet.
    while (queue->HasReady(isFree)) {
        auto ad = queue->GetNextReadyQueueElement(false, true);
        if (!ad) break;  // the promoted app has just been installed
        if (!isFree(*ad)) {
            queue->Advance();
            continue;
        }
        auto icon = std::make_shared<InteractiveIcon>(ad->localContentAssetUrl(),
                                                      DisplayedAdInfo::FromAdData(ad, placement));
        icons.Add(icon);
        Log::InfoFormat("[CP] Add icon id to icons. Id: {0} Uri: {1}.", icon->identifier,
                        ad->localContentAssetUrl());
        Log::InfoFormat("[CP] Created interactive icon ad with content at index {0} out of {1}.",
                        ad->ContentIndex + 1, ad->contents.size());
        queue->Advance();
        return icon;
    }
    queue->QueueNextAdForDownload(isFree);
    return nullptr;
}

void RegisterInteractiveIcon(TypeRegistry& types) {
    types.Add<InteractiveIconsController, IAdUnitController>(
        "Veltrane.CrossPromo.InteractiveIconsController");
}

}  // namespace Veltrane::CrossPromo
