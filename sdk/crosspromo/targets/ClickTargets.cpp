#include "sdk/crosspromo/targets/ClickTargets.h"

#include "platform/core/TypeRegistry.h"
#include "platform/device/Device.h"
#include "platform/web/Address.h"
#include "sdk/crosspromo/targets/AndroidStore.h"
#include "sdk/crosspromo/targets/SendLink.h"
#include "sdk/host/BehaviourHost.h"
#include "sdk/log/Log.h"

namespace Veltrane::CrossPromo {
namespace {

enum Status { Ok = 200, MovedPermanently = 301, Found = 302 };

std::string NameOf(int status) {
    switch (status) {
        case Ok:
            return "OK";
        case 400:
            return "BadRequest";
        case 403:
            return "Forbidden";
        case 404:
            return "NotFound";
        case 500:
            return "InternalServerError";
        case 503:
            return "ServiceUnavailable";
        default:
            return std::to_string(status);
    }
}

void LogFailure(const std::exception& error) {
    Log::ErrorFormat("[CP] Could not execute target on Android due to exception: {0}", error.what());
}

}  // namespace

Task<bool> ClickTarget::ExecuteClick(AdUnit, IAdInfo& adInfo) {
    Click.RaiseLogged("Error after a click on an ad: ", adInfo);
    co_return true;
}

Task<bool> ClickTarget::ExecuteClick(AdUnit, IAdInfo& adInfo, std::string, std::vector<std::string>) {
    Click.RaiseLogged("Error after a click on an ad: ", adInfo);
    co_return true;
}

Task<std::string> ClickTarget::HandleRedirectClickEvent(std::string url) {
    for (int redirects = 0; redirects <= MostRedirects; ++redirects) {
        auto answer = co_await SendLink(url, false);
        if (answer.problem == WebProblem::BadAddress) {
            Log::WarningFormat("[CP] Click tracking failed, for this is no web address: {0}", url);
            co_return "";
        }
        if (answer.problem != WebProblem::None) {
            Log::InfoFormat(
                "[CP] Exception on httpClient.SendAsync in click tracking is likely caused by connectivity "
                "issues. Exception: {0}",
                answer.reason);
            Log::InfoFormat("[CP] Cached a click tracking link: {0}", url);
            unsent->cachedRequests.AddRequest(url);
            co_return "";
        }
        if (Core::BehaviourHost) Core::BehaviourHost->StartRoutine(FireCachedRequests(unsent));
        if (answer.status == Ok) {
            Log::InfoFormat("[CP] Click tracking succeeded with response code {0}. Url: {1}",
                            NameOf(answer.status), url);
            co_return "";
        }
        auto goesOn = answer.status == MovedPermanently || answer.status == Found;
        auto location = goesOn ? answer.FindHeader("Location") : nullptr;
        auto target = location ? ResolveAddress(url, *location) : std::nullopt;
        if (!target) {
            Log::WarningFormat("[CP] Click tracking failed with response code {0}. Url: {1}",
                               NameOf(answer.status), url);
            co_return "";
        }
        if (MatchStoreUrl(*target)) co_return *target;
        url = *target;
    }
    Log::WarningFormat("[CP] Click tracking failed after {0} redirects. Url: {1}", MostRedirects, url);
    co_return "";
}

Task<std::string> ClickTarget::FollowAll(std::vector<std::string> urls) {
    std::string storeLink;
    for (auto& url : urls) {
        auto found = co_await HandleRedirectClickEvent(url);
        if (storeLink.empty()) storeLink = found;
    }
    co_return storeLink;
}

Routine ClickTarget::FireCachedRequests(std::shared_ptr<Unsent> unsent) {
    if (std::exchange(unsent->isCacheRunning, true)) co_return;
    while (auto url = unsent->cachedRequests.ConsumeRequest()) {
        auto sending = SendLink(*url, true);
        co_yield sending;
    }
    unsent->isCacheRunning = false;
}

Task<bool> ClickTargetWeb::ExecuteClick(AdUnit adUnit, IAdInfo& adInfo) {
    if (!adInfo.AlreadyClicked()) co_await FollowAll(adInfo.Clicks());
    if (!adInfo.WebUrl().empty()) Device::Current().OpenWebAddress(adInfo.WebUrl());
    co_return co_await ClickTarget::ExecuteClick(adUnit, adInfo);
}

bool ClickTargetAndroid::MatchStoreUrl(std::string_view url) const {
    return url.find(AndroidStore::GooglePlayStore) != std::string_view::npos;
}

Task<bool> ClickTargetAndroid::ExecuteClick(AdUnit, IAdInfo& adInfo) {
    Click.RaiseLogged("Error after a click on an ad: ", adInfo);
    try {
        std::string storeLink;
        if (!adInfo.AlreadyClicked()) storeLink = co_await FollowAll(adInfo.Clicks());
        auto open = [](const std::string& link) {
            return !link.empty() && Device::Current().OpenWebAddress(link);
        };
        if (open(adInfo.DirectClickLink())) co_return true;
        if (!storeLink.empty()) {
            AndroidStore::OpenStore(adInfo.VendorBundleId(), storeLink, false);
        } else if (open(adInfo.StoreUrl())) {
            co_return true;
        } else if (!adInfo.IsInstalled()) {
            AndroidStore::OpenStore(adInfo);
        } else {
            AndroidStore::OpenAppDirectly(adInfo.BundleId());
        }
        co_return true;
    } catch (const TaskCancelled&) {
        throw;
    } catch (const std::exception& error) {
        LogFailure(error);
    }
    co_return false;
}

Task<bool> ClickTargetAndroid::ExecuteClick(AdUnit, IAdInfo& adInfo, std::string appId,
                                            std::vector<std::string> trackingEndpoints) {
    Click.RaiseLogged("Error after a click on an ad: ", adInfo);
    try {
        auto storeLink = co_await FollowAll(std::move(trackingEndpoints));
        if (storeLink.empty()) {
            AndroidStore::OpenStore(appId, adInfo.VendorBundleId(), adInfo.UtmSource());
        } else {
            AndroidStore::OpenStore(adInfo.VendorBundleId(), storeLink, false);
        }
        co_return true;
    } catch (const TaskCancelled&) {
        throw;
    } catch (const std::exception& error) {
        LogFailure(error);
    }
    co_return false;
}

void RegisterClickTargets(TypeRegistry& types) {
    types.Add<ClickTargetAndroid, IClickTarget>("Veltrane.CrossPromo.ClickTargetAndroid");
    types.Add<ClickTargetWeb, IClickTarget>("Veltrane.CrossPromo.ClickTargetWeb");
}

}  // namespace Veltrane::CrossPromo
