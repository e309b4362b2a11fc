/*
 * Starts and stops the cross-promotion parts, gives out advertisements, and passes clicks and
 * impressions on to targets. Initialization reads the configuration, creates the filter, the
 * campaign source and the targets, and then initializes the controllers that the constructor has
 * made. PrepareQueues() connects the source to these controllers. A lookup then goes to the
 * controller of the ad unit, with the offline queue as fallback. Clicks and impressions run as
 * coroutines over copies of the target lists. `ending` is cancelled on each stop and replaced on a
 * start, which tells waiting operations that their run is over.
 */
#include "sdk/crosspromo/CrossPromoService.h"

#include <unordered_set>

#include "platform/core/TypeRegistry.h"
#include "sdk/assets/IAssetsService.h"
#include "sdk/config/Config.h"
#include "sdk/core/Core.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/crosspromo/NetworkHandler.h"
#include "sdk/host/ApplicationMetadataService.h"
#include "sdk/json/ReflectionUtility.h"
#include "sdk/log/Log.h"
#include "sdk/services/IAdvertisingIdService.h"
#include "sdk/util/Platform.h"

namespace Veltrane::CrossPromo {
namespace {

/// Creates an object of each registered class that implements `Target`. The highest priority comes first.
template <class Target>
std::vector<std::shared_ptr<Target>> MakeAll() {
    std::vector<std::shared_ptr<Target>> targets;
    for (auto type : ReflectionUtility::GetInheritingTypes(TypeOf<Target>())) {
        targets.push_back(ReflectionUtility::CreateAs<Target>(*type));
    }
    // The sort is stable, so targets of equal priority keep their registration order: priorities
    // 1, 5, 5 become 5, 5, 1 with the two fives in their old order.
    std::ranges::stable_sort(targets, std::greater(), [](auto& target) { return target->Priority(); });
    return targets;
}

// Click() and Impress() may still be running when the service stops. So they own all their data and don't use
// the service.

template <class Execute>
Task<bool> Click(std::vector<std::shared_ptr<IClickTarget>> targets, std::shared_ptr<IAdInfo> info,
                 Execute execute) {
    // A target that declines or throws passes the click on to the next one. If A throws and B
    // returns true, the result is true. With no targets at all it is false.
    for (auto& target : targets) {
        try {
            // Called inside the `try`, so an exception thrown before there is a task to await is
            // handled like a failed task.
            auto click = execute(*target, *info);
            if (co_await click) co_return true;
        } catch (const TaskCancelled&) {
            // Cancellation ends the whole click and reaches the caller. It doesn't count as a
            // failed target, so no further target is tried.
            throw;
        } catch (const std::exception& error) {
            Log::WarningFormat("[CP] Click aborted with error: {0}", error.what());
        }
    }
    co_return false;
}

// Offers the impression to the targets in order until one returns true. Unlike in Click(), the
// `try` surrounds the loop: if the first target throws, the second isn't asked. Callers detach
// this task, so nobody could receive an exception; cancellation therefore ends it silently and
// other errors are logged.
template <class Execute>
Task<> Impress(std::vector<std::shared_ptr<IImpressionTarget>> targets, std::shared_ptr<IAdInfo> info,
               Execute execute) {
    try {
        for (auto& target : targets) {
            auto impression = execute(*target, *info);
            if (co_await impression) co_return;
        }
    } catch (const TaskCancelled&) {
    } catch (const std::exception& error) {
        Log::WarningFormat("[CP] Error when processing impression: {0}.", error.what());
    }
}

/// Calls `ask` with the name of the queue to use: the placement's, or the offline queue if there is no
/// network. If the placement has nothing and the servers don't answer, calls it again with the offline queue.
template <class Ask>
auto AskQueues(const std::string& placement, Ask ask) {
    constexpr auto Offline = CrossPromoConfigNode::OfflineQueueName;
    if (NetworkHandler::IsNetworkNotReachable()) return ask(Offline);
    auto answer = ask(placement);
    // The offline queue is asked only if the answer is false or null and the servers are offline
    // too. If the servers answer, an empty result stands. `ask` may thus run twice and must not
    // give up its captures in the first call.
    return answer || !NetworkHandler::Offline() ? answer : ask(Offline);
}

}  // namespace

void CrossPromoService::Describe(TypeBuilder<CrossPromoService>& type) {
    type.With(RequiredServicesAttribute::Of<Assets::IAssetsService>())
        .With(InitializeAfterServicesAttribute::Of<Privacy::IConsentService,
                                                   AdvertisingId::IAdvertisingIdService,
                                                   Metadata::IApplicationMetadataService>());
}

CrossPromoService::CrossPromoService() {
    for (auto type : ReflectionUtility::GetInheritingTypes(TypeOf<IAdUnitController>())) {
        auto serves = type->FindInherited<ServesAdUnit>();
        if (!serves) continue;
        // `at` throws std::out_of_range if a class names a unit beyond the six slots. A slot that
        // is already filled is left alone.
        auto& controller = controllers.at(static_cast<size_t>(serves->unit));
        if (!controller) controller = ReflectionUtility::CreateAs<IAdUnitController>(*type);
    }
}

// Waiting operations hold copies of the token. The cancellation lets GetAdvertisingId() end before
// it touches members that no longer exist.
CrossPromoService::~CrossPromoService() { ending.Cancel(); }

// Starting and stopping the service

void CrossPromoService::InitializeService() {
    if (isInitialized) return;
    configNode = CrossPromoConfigNode::Current();
    assetsDownloadManager.MaximumActiveDownloads = configNode->maximumConcurrentDownloads;
    // This return and the one below leave `isInitialized` false, so a later call can try again.
    if (configNode->waterfallsSource.empty()) {
        return Log::Error("Could not initialize Cross-Promotion service. The waterfall source is not set!");
    }
    auto filters = ReflectionUtility::GetInheritingTypes(TypeOf<IAdFilter>());
    if (!filters.empty()) adFilter = ReflectionUtility::CreateAs<IAdFilter>(*filters.front());
    // A missing filter doesn't stop the initialization. CanShowAd() then lets every app through.
    if (!adFilter) Log::Error("Could not find IAdFilter type in cross promotion service.");

    auto source = ReflectionUtility::GetTypeIncludingFormerNames(configNode->waterfallsSource);
    // The null check has to come first because the other two conditions dereference `source`.
    if (!source || !source->CanCreate() || !source->IsAssignableTo(TypeOf<IWaterfallsSource>())) {
        return Log::Error(
            "Could not initialize Cross-Promotion service. The waterfall source instance type is not "
            "assignable to IWaterfallsSource!");
    }
    waterfallsSource = ReflectionUtility::CreateAs<IWaterfallsSource>(*source);
    // The last stop has cancelled the old source. Without a new one, tokens from Ending() would
    // already be cancelled after a restart.
    ending = CancellationSource();
    // Runs before the controllers are initialized, so the MoreGames controller already has its
    // click target when its Initialize() is called.
    MakeTargets();
    for (auto& controller : controllers) {
        if (controller) controller->Initialize();
    }
    // Must be set before PrepareQueues(), which otherwise returns without a request.
    isInitialized = true;
    // `areQueuesWanted` is true here if PrepareQueues() was called too early or in a previous run.
    // Such a call outweighs a configuration that doesn't ask for queues.
    if (!configNode->prepareQueuesOnInit && !areQueuesWanted)
        return Log::Info("[CP] Initialized without queues.");
    Log::Info("[CP] Initialized.");
    PrepareQueues();
}

void CrossPromoService::MakeTargets() {
    impressionTargets = MakeAll<IImpressionTarget>();
    for (auto& target : impressionTargets) target->Initialize();
    if (adFilter) adFilter->Initialize();
    clickTargets = MakeAll<IClickTarget>();
    if (clickTargets.empty()) {
        Log::ErrorFormat("The platform {0} does not have a proper implementation of IClickTarget!",
                         Platform::CurrentPlatformName());
    }
    for (auto& target : clickTargets) target->Initialize();
    auto moreGames = MoreGamesController();
    // This controller gets just the target with the highest priority, so its clicks don't fall
    // through to the others as in Click().
    if (moreGames && !clickTargets.empty()) moreGames->SetClickTarget(clickTargets.front());
}

void CrossPromoService::DeinitializeService() {
    ending.Cancel();
    if (waterfallsSource) waterfallsSource->Deinitialize();
    if (!isInitialized) return;
    // The exchange empties the member before the first Deinitialize(). A click or impression
    // reported from then on finds no targets, while running ones keep their own copies.
    for (auto& target : std::exchange(impressionTargets, {})) target->Deinitialize();
    for (auto& target : std::exchange(clickTargets, {})) target->Deinitialize();
    // The controllers stay in their slots because only the constructor creates them. A restart
    // initializes the same objects again.
    for (auto& controller : controllers) {
        if (controller) controller->Deinitialize();
    }
    if (adFilter) adFilter->Deinitialize();
    assetsDownloadManager.StopAllDownloads();
    configNode = nullptr;
    // `areQueuesWanted` keeps its value, so queues that were requested once are prepared again
    // after a restart.
    isInitialized = areQueuesPrepared = false;
}

void CrossPromoService::PrepareQueues() {
    areQueuesWanted = true;
    // The order matters: an early call returns before the exchange and leaves `areQueuesPrepared`
    // false. InitializeService() then gets past this line, and the next call finds true and
    // returns.
    if (!isInitialized || std::exchange(areQueuesPrepared, true)) return;
    Log::Info("[CP] Queues preparation has been requested...");
    // The callback captures `this` and returns a pointer that the service still owns, so the
    // source must not use either after the service is gone.
    waterfallsSource->Initialize([this](AdUnit unit) { return GetAdUnitController(unit); });
    std::unordered_set<std::string> asked;
    for (auto& name : configNode->additionalQueues) {
        // A name that is listed twice is requested once: "a", "b", "a" leads to requests for "a"
        // and "b".
        if (asked.insert(name).second) waterfallsSource->PrepareQueueByName(name, false);
    }
    waterfallsSource->PrepareQueueByName(CrossPromoConfigNode::OfflineQueueName, true);
    if (auto source = dynamic_cast<IMoreGamesWaterfallSource*>(waterfallsSource.get())) {
        source->AttachMoreGamesController(MoreGamesController());
    } else {
        Log::Info("[CP] current waterfallSource does not support MoreGames.");
    }
}

// Finding advertisements to show

IAdUnitController* CrossPromoService::GetAdUnitController(AdUnit adUnit) const {
    // A negative value becomes a huge index here, so the one comparison below catches it as well.
    auto at = static_cast<size_t>(adUnit);
    if (at >= controllers.size()) throw ArgumentOutOfRangeError("adUnit");
    return controllers[at].get();
}

IMoreGamesController* CrossPromoService::MoreGamesController() const {
    // Null if the slot is empty or if its controller doesn't implement IMoreGamesController.
    // Callers must expect both.
    return dynamic_cast<IMoreGamesController*>(GetAdUnitController(AdUnit::MoreGames));
}

const AdUnitConfiguration* CrossPromoService::GetAdUnitConfiguration(AdUnit adUnit) const {
    // The pointer leads into `configNode`. Don't keep it beyond a stop, which releases the
    // configuration.
    return configNode ? &configNode->For(adUnit) : nullptr;
}

std::string CrossPromoService::DefaultPlacement(AdUnit adUnit) const {
    auto configuration = GetAdUnitConfiguration(adUnit);
    return configuration ? configuration->defaultPlacementIdentifier : "";
}

bool CrossPromoService::IsAdAvailable(AdUnit adUnit) {
    return IsAdAvailable(adUnit, DefaultPlacement(adUnit));
}

bool CrossPromoService::IsAdAvailable(AdUnit adUnit, const std::string& placement) {
    // An empty placement counts as unavailable, and no controller or queue is asked.
    auto controller = placement.empty() ? nullptr : GetAdUnitController(adUnit);
    return controller && AskQueues(placement, [controller](const std::string& queue) {
               return controller->IsAdAvailableForPlacement(queue);
           });
}

std::shared_ptr<IAd> CrossPromoService::GetAd(AdUnit adUnit) {
    return GetAd(adUnit, DefaultPlacement(adUnit));
}

std::shared_ptr<IAd> CrossPromoService::GetAd(AdUnit adUnit, const std::string& placement) {
    auto controller = GetAdUnitController(adUnit);
    if (!controller) return nullptr;
    // AskQueues() tests the returned pointer like a bool, so a null advertisement is what triggers
    // the fallback.
    return AskQueues(placement,
                     [controller](const std::string& queue) { return controller->GetAdForPlacement(queue); });
}

bool CrossPromoService::CanShowAd(const AdData& adData) const {
    return adData.ignoreWhitelist || CanShowAd(AdFilterArgs(adData.internalIdentifier, adData.name));
}

bool CrossPromoService::CanShowAd(const AdFilterArgs& args) const {
    return !adFilter || adFilter->IsTargetAppNotInstalled(args);
}

bool CrossPromoService::IsFullscreenAdCurrentlyDisplayed() const {
    return std::ranges::any_of(controllers, [](auto& controller) {
        // The cast gives null for empty slots and for controllers without fullscreen
        // advertisements, so neither counts.
        auto fullscreen = dynamic_cast<const IFullscreenAdController*>(controller.get());
        return fullscreen && fullscreen->IsCurrentlyDisplayingFullscreenAd();
    });
}

bool CrossPromoService::IsAppOffline() const {
    return NetworkHandler::Offline() || NetworkHandler::IsNetworkNotReachable();
}

// Reporting clicks and impressions

Task<bool> CrossPromoService::ExecuteClickAsync(AdUnit adUnit, std::shared_ptr<IAdInfo> info) {
    // The lambda moves into the coroutine and may run after this function has returned. It
    // therefore captures by value.
    return Click(clickTargets, std::move(info), [adUnit](IClickTarget& target, IAdInfo& adInfo) {
        return target.ExecuteClick(adUnit, adInfo);
    });
}

Task<bool> CrossPromoService::ExecuteClickAsync(AdUnit adUnit, DisplayedAdInfo info, std::string appId,
                                                std::vector<std::string> eventEndpoints) {
    auto execute = [adUnit, appId, eventEndpoints](IClickTarget& target, IAdInfo& adInfo) {
        auto tracking = adInfo.TrackingEvents();
        // Without tracking events the links are passed on unchanged. This runs anew for each
        // target that is tried.
        return target.ExecuteClick(adUnit, adInfo, appId,
                                   tracking ? tracking->ProcessUrls(eventEndpoints) : eventEndpoints);
    };
    // Targets work on this new object, so flags they set, such as `alreadyClicked`, don't reach
    // the caller's copy. Additions to `alreadyClickedSplit` do, because copies share that set.
    return Click(clickTargets, std::make_shared<DisplayedAdInfo>(std::move(info)), std::move(execute));
}

void CrossPromoService::ExecuteImpression(AdUnit adUnit, const std::shared_ptr<IAdInfo>& info,
                                          bool doAdvanceQueue) {
    auto controller = GetAdUnitController(adUnit);
    // The queue moves on before any target is asked, whatever the targets then return. `info` must
    // not be null.
    if (doAdvanceQueue && controller) controller->AdvanceQueue(info->PlacementIdentifier());
    Impress(impressionTargets, info, [adUnit](IImpressionTarget& target, IAdInfo& adInfo) {
        return target.ExecuteImpression(adUnit, adInfo);
    }).Detach();
}

void CrossPromoService::ExecuteImpression(DisplayedAdInfo adInfo, std::vector<std::string> endpoints,
                                          bool processUrls) {
    // This overload takes no ad unit and leaves the queues alone. The choice about the links is
    // handed to the target.
    auto execute = [endpoints = std::move(endpoints), processUrls](IImpressionTarget& target, IAdInfo& info) {
        return target.ExecuteImpression(info, endpoints, processUrls);
    };
    Impress(impressionTargets, std::make_shared<DisplayedAdInfo>(std::move(adInfo)), std::move(execute))
        .Detach();
}

// The advertising identifier and SelectorData

Task<std::string> CrossPromoService::GetAdvertisingId() {
    auto device = Core::GetService<AdvertisingId::IAdvertisingIdService>();
    if (!device) {
        Log::Info("[CP] Advertisement service was not available.");
        co_return cachedAdvertisingId;
    }
    // Taken before the wait, because a restart replaces `ending`. A token fetched afterwards would
    // belong to the new run and hide the stop.
    auto token = ending.Token();
    auto info = co_await device->GetAdvertisingIdInfoAsync();
    token.ThrowIfCancelled();
    if (info.ConsentStatus == Privacy::ConsentStatus::Denied) {
        ForgetAdvertisingId();  // the consent service may not have reported the refusal yet
    } else if (info.IsSupported && info.ErrorMessage.value_or("").empty() && !info.Id.empty()) {
        cachedAdvertisingId = info.Id;
    }
    co_return cachedAdvertisingId;
}

Task<std::optional<SelectorData>> CrossPromoService::GetPatternSelectorDataAsync(
    AdUnit adUnit, CancellationToken token, std::optional<float> timeout) {
    return GetPatternSelectorDataAsync(adUnit, DefaultPlacement(adUnit), std::move(token), timeout);
}

Task<std::optional<SelectorData>> CrossPromoService::GetPatternSelectorDataAsync(
    AdUnit adUnit, std::string queueName, CancellationToken token, std::optional<float> timeout) {
    // This copy keeps the source alive during the wait, even if a restart replaces the member.
    // After the wait no member is used.
    auto source = waterfallsSource;
    if (!source) {
        Log::Error("[CP] Waterfall source is not initialized.");
        co_return std::nullopt;
    }
    auto data = co_await source->GetPatternSelectorDataAsync(adUnit, queueName, std::move(token), timeout);
    if (!data) {
        Log::WarningFormat("[CP] Waterfall source returned null selector data for ad unit {0} and queue {1}.",
                           ToText(adUnit), queueName);
    }
    co_return data;
}

void RegisterCrossPromoService(TypeRegistry& types) {
    types.Add<CrossPromoService, ICoreService>("Veltrane.CrossPromo.CrossPromoService");
}

}  // namespace Veltrane::CrossPromo
