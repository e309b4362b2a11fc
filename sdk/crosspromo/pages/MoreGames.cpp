/*
 * Shows a downloaded HTML page of many games as one advertisement and routes the plug-in's events
 * back to it. Show() on the ad leads to the static ShowMoreGames(), which uses the controller set
 * by Initialize(); ShowPage() then downloads the page and hands its path to the plug-in. Events
 * return through HandleAdEvent() and reach the current ad as signals, while clicks and impressions
 * are also recorded per game in adInfos. SetMoreGamesData() has to supply a URL first, or
 * GetAdForPlacement() returns null. isDisplaying blocks a second show while one is under way.
 */
#include "sdk/crosspromo/pages/MoreGames.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/assets/IAssetsService.h"
#include "sdk/core/Core.h"
#include "sdk/crosspromo/pages/WebViewPlugin.h"
#include "sdk/json/Json.h"
#include "sdk/log/Log.h"

namespace Veltrane::CrossPromo {
namespace {

constexpr const char* Preamble = "[MoreGamesController] ";
constexpr const char* ClassName = "WebViewMoreGames";

struct MoreGamesClickCallbackData {
    static void Describe(TypeBuilder<MoreGamesClickCallbackData>& type) {
        type.Field<&MoreGamesClickCallbackData::type>().Field<&MoreGamesClickCallbackData::platformId>();
    }
    std::string type, platformId;
};

struct MoreGamesImpressionCallbackData {
    static void Describe(TypeBuilder<MoreGamesImpressionCallbackData>& type) {
        type.Field<&MoreGamesImpressionCallbackData::type>()
            .Field<&MoreGamesImpressionCallbackData::platformIds>();
    }
    std::string type;
    std::vector<std::string> platformIds;
};

template <class T>
std::optional<T> Read(const std::string& json) {
    try {
        return Serialization::Json::DeserializeFromString<T>(json);
    } catch (const std::exception&) {
        return std::nullopt;
    }
}

/// Downloads the page and returns the path of the file. The task fails if the download fails. If there is no
/// assets service, it never ends, so call this function inside WithTimeout().
Task<std::string> DownloadPage(std::string url) {
    TaskSource<std::string> path;
    auto file = path.Task();
    static TaskSource<std::string> never;
    if (!Core::Assets) return never.Task();
    // Both callbacks take copies of path, because they may run after this function has returned
    // and its locals are gone.
    Core::Assets->DownloadTemporaryResource(
        url, 1, {},
        [path](Assets::IAssetFileDownloadRequest& request) { path.Succeed(request.DestinationPath()); },
        [path](Assets::IAssetFileDownloadRequest& request) {
            path.Fail(std::make_exception_ptr(std::runtime_error(
                Format("Download failed: {0} (HTTP {1})", request.Error(), request.StatusCode()))));
        });
    return file;
}

}  // namespace

MoreGames::MoreGames() : uid(WebViewPlugin::MakeAdId()) {}

std::shared_ptr<CrossPromo::DisplayedAdInfo> MoreGames::DisplayedAdInfo() const {
    Log::Warning("More Games do not support DisplayedAdInfo.");
    return std::make_shared<CrossPromo::DisplayedAdInfo>();
}

void MoreGames::AddTrackingParam(const std::string&, const std::string&) {
    Log::Warning("More Games do not support additional parameters.");
}

void MoreGames::Show() {
    // OnHidden() destroys the ad, so a caller who kept the pointer must get a new one. The refusal
    // is only logged; ShowFailed isn't raised.
    if (isDestroyed) return Log::Warning("More Games ad is already destroyed, cannot reuse");
    ShowAsync().Detach();
}

Task<> MoreGames::ShowAsync() {
    // Keeps the ad alive across the wait, even if the controller and the caller drop it meanwhile.
    auto self = shared_from_this();
    try {
        co_await MoreGamesController::ShowMoreGames();
    } catch (const TaskCancelled&) {
        throw;
    } catch (const std::exception& error) {
        // Exceptions that leave ShowPage() become ShowFailed here. Failures that it handles
        // through FailShow() end its task normally, so they aren't raised twice.
        Log::WarningFormat("MoreGames Exception during show: {0}", error.what());
        ShowFailed.RaiseLogged(ListenerError);
    }
}

void MoreGamesController::Describe(TypeBuilder<MoreGamesController>& type) {
    type.With(ServesAdUnit{AdUnit::MoreGames});
}

void MoreGamesController::Initialize() { controller = this; }

void MoreGamesController::Deinitialize() {
    Forget();
    isDisplaying = isCurrentlyDisplayingFullscreenAd = false;  // no "hidden" event will arrive any more
}

std::shared_ptr<IAd> MoreGamesController::GetAdForPlacement(const std::string&) {
    if (!IsAvailable()) return nullptr;
    // The same ad is given out until it is destroyed, so a failed show can be tried again with it.
    if (!currentAd || currentAd->IsDestroyed()) currentAd = std::make_shared<MoreGames>();
    return currentAd;
}

void MoreGamesController::SetMoreGamesData(const std::string& url, const AdInfos& infos) {
    if (url.empty()) return Log::ErrorFormat("{0} Empty content url!", Preamble);
    contentUrl = url;
    adInfos = infos;
}

Task<> MoreGamesController::ShowMoreGames() {
    if (!controller) throw std::logic_error("There is no controller.");
    return controller->ShowPage();
}

// Ends an attempt that didn't put the page on the screen. isDisplaying is cleared before the
// signal so that a listener may call Show() again at once; currentAd stays for the same reason.
void MoreGamesController::FailShow() {
    isDisplaying = false;
    if (!currentAd) return;
    Log::InfoFormat("MoreGames invoking show failed {0}", currentAd->uid);
    currentAd->ShowFailed.RaiseLogged(IAd::ListenerError);
}

Task<> MoreGamesController::ShowPage() {
    // Keeps the controller alive during the download.
    auto self = shared_from_this();
    if (isDisplaying) {
        Log::WarningFormat(
            "{0} The More Games ad is already being displayed. Calling {1} method while it is displayed "
            "won't do anything.",
            Preamble, "ShowMoreGames");
        co_return;
    }
    isDisplaying = true;
    auto ending = CrossPromoService::Ending();
    // A copy, so contentUrl keeps its original form and a call of SetMoreGamesData() during the
    // download doesn't change the address of this show.
    auto url = contentUrl;
    constexpr std::string_view Plain = "http://";
    for (size_t at; (at = url.find(Plain)) != std::string::npos;) url.replace(at, Plain.size(), "https://");
    std::string path;
    try {
        path = co_await WithTimeout(DownloadPage(url), DownloadLimit);
    } catch (const TaskTimeout&) {
        Log::WarningFormat("{0} Download timed out after {1}s", Preamble, DownloadLimit);
    } catch (const std::exception& error) {
        Log::ErrorFormat("{0} Download error: {1}", Preamble, error.what());
    }
    ending.ThrowIfCancelled();
    // The path is still empty after a failed or timed-out download, and currentAd is null if a
    // "hidden" event came meanwhile.
    if (path.empty() || !currentAd) {
        FailShow();
        co_return;
    }
    // The value holds the apps that CanShowAd() refuses, whatever the key's name suggests. It is
    // computed after the download, so it uses the newest list.
    WebViewPlugin::Replacements contents{{"$whitelist_0$", AppsToLeaveOut()}};
    auto json = Serialization::Json::SerializeToString(contents);
    Log::InfoFormat("{0} Opening MoreGames, about to Call native, path={1}.", Preamble, path);
    Log::InfoFormat("{0} Transfer content {1}.", Preamble, json);
    try {
        WebViewPlugin::Call(ClassName, "ShowMoreGames", {currentAd->uid, path, json});
        WebViewPlugin::SetAdEventListener(ClassName, &MoreGamesController::HandleAdEvent);
    } catch (...) {
        // Lets the page be shown again. FailShow() isn't called, because the rethrown exception
        // makes ShowAsync() raise ShowFailed.
        isDisplaying = false;
        throw;
    }
}

// Joins the ids of the refused apps: if CanShowAd() is false for a and c but true for b, the
// result is "a, c". Without a service no app is left out, and the result is empty.
std::string MoreGamesController::AppsToLeaveOut() const {
    auto service = Core::GetService<CrossPromoService>();
    std::string apps;
    for (auto [appId, info] : adInfos) {
        if (!service || service->CanShowAd(AdFilterArgs(appId))) continue;
        if (!apps.empty()) apps += ", ";
        apps += appId;
    }
    return apps;
}

// Static, so the plug-in's listener holds no pointer to a controller. Events that arrive after
// Forget() has cleared the pointer are dropped.
void MoreGamesController::HandleAdEvent(const std::string& adId, const std::string& eventId,
                                        const std::string& data) {
    if (controller) controller->Handle(adId, eventId, data);
}

void MoreGamesController::Handle(const std::string& adId, const std::string& eventId,
                                 const std::string& data) {
    Log::InfoFormat("{0} More Games callback eventId:{1} data:{2}  adId:{3}.", Preamble, eventId, data, adId);
    if (eventId == "click") {
        OnClick(data);
    } else if (eventId == "hidden") {
        OnHidden();
    } else if (eventId == "impression") {
        OnImpression(data);
    } else if (eventId == "shown") {
        if (auto success = WebViewPlugin::ReadBool(data)) return OnShown(*success);
        Log::ErrorFormat("{0} Shown error parsing parameter {1}.", Preamble, data);
    } else {
        Log::ErrorFormat("{0} Unrecognized event {1} for {2} with data {3}.", Preamble, eventId, adId, data);
    }
}

void MoreGamesController::OnClick(const std::string& data) {
    Log::InfoFormat("{0} Registered click {1}.", Preamble, data);
    auto click = Read<MoreGamesClickCallbackData>(data);
    if (!click) return Log::ErrorFormat("{0} error deserializing callback data {1}.", Preamble, data);
    ClickApp(click->platformId).Detach();
    if (currentAd) currentAd->Click();
}

// The id is taken by value because a reference parameter of a coroutine could dangle once
// OnClick() has returned.
Task<> MoreGamesController::ClickApp(std::string appId) {
    auto self = shared_from_this();
    auto found = adInfos.Find(appId);
    if (!found) {
        Log::ErrorFormat("{0} Could not find click target for {1}.", Preamble, appId);
        co_return;
    }
    // Works on a copy, since a pointer into adInfos could become invalid while the click is
    // awaited.
    auto info = *found;
    auto service = Core::GetService<CrossPromoService>();
    auto filter = service ? service->AdFilter() : nullptr;
    info.isInstalled = filter && !filter->IsTargetAppNotInstalled(AdFilterArgs(appId));
    Log::InfoFormat("{0} Will await HandleClick {1}.", Preamble, appId);
    try {
        // Holds the target for the whole wait, even if SetClickTarget() replaces it.
        auto target = clickTarget;
        if (!target) throw std::logic_error("There is nobody to carry out clicks.");
        if (co_await target->ExecuteClick(AdUnit::MoreGames, info)) info.alreadyClicked = true;
    } catch (const TaskCancelled&) {
        throw;
    } catch (const std::exception& error) {
        Log::ErrorFormat(
            "{0} Exception of type {1} message {2} when calling HandleClickTracking for product {3}.",
            Preamble, "error", error.what(), appId);
    }
    auto kept = adInfos.Find(appId);  // SetMoreGamesData() may have replaced the list during the click
    if (!kept) co_return;
    // Reached after a failed click too, so the fresh isInstalled is stored either way.
    kept->isInstalled = info.isInstalled;
    kept->alreadyClicked = info.alreadyClicked;
}

void MoreGamesController::OnImpression(const std::string& data) {
    Log::InfoFormat("{0} Registered impression {1}.", Preamble, data);
    auto seen = Read<MoreGamesImpressionCallbackData>(data);
    if (!seen)
        return Log::ErrorFormat("{0} Encountered error deserializing callback data {1}.", Preamble, data);
    Log::InfoFormat("{0} Impression data count = {1} first item {2}.", Preamble, seen->platformIds.size(),
                    seen->platformIds.empty() ? "" : seen->platformIds.front());
    auto service = Core::GetService<CrossPromoService>();
    // std::exchange() returns the old flag, so for the new ids a, a the first pass reads false and
    // reports, and the second reads true and skips. Without a service the flag isn't touched, and
    // a later event can still report the game.
    for (auto& appId : seen->platformIds) {
        auto info = adInfos.Find(appId);
        if (!info) {
            Log::ErrorFormat("{0} Could not find analytics data for {1}.", Preamble, appId);
        } else if (service && !std::exchange(info->alreadyImpressed, true)) {
            service->ExecuteImpression(*info, info->Impressions(), false);
        }
    }
}

void MoreGamesController::OnHidden() {
    isDisplaying = isCurrentlyDisplayingFullscreenAd = false;
    Log::InfoFormat("{0} OnHidden isTemporaryHide={1}.", Preamble, false);
    // Detached and destroyed before Hidden is raised, so a listener that asks for an ad at once
    // gets a new one instead of this.
    auto hidden = std::exchange(currentAd, nullptr);
    if (!hidden) return;
    Log::InfoFormat("MoreGames invoking hidden {0}", hidden->uid);
    hidden->Destroy();
    hidden->Hidden.RaiseLogged(IAd::ListenerError);
}

void MoreGamesController::OnShown(bool success) {
    Log::InfoFormat("{0} More Games shown with result of {1}.", Preamble, success);
    isCurrentlyDisplayingFullscreenAd = success;
    if (!success) return FailShow();
    if (!currentAd) return;
    Log::InfoFormat("MoreGames invoking shown {0}", currentAd->uid);
    currentAd->Shown.RaiseLogged(IAd::ListenerError);
}

void RegisterMoreGames(TypeRegistry& types) {
    types.Add<MoreGamesController, IAdUnitController>("Veltrane.CrossPromo.MoreGamesController");
}

}  // namespace Veltrane::CrossPromo
