/*
 * Adapts the cross-promotion service to the states of an ad unit provider. Prepare() fetches an
 * advertisement at once or starts a task that polls until the service has one; ShowAd() fetches
 * again, passes on the tracking parameters and shows it. GetAndSubscribeAd() ties the
 * advertisement's signals to the handlers, which fill the result and set the next state. Derived
 * classes supply the result object through CreateResult(). These steps share currentPlacement, so
 * a later call with another placement also redirects a running wait.
 */
#pragma once

#include "sdk/ads/IAdUnitProvider.h"
#include "sdk/ads/StateEventBase.h"
#include "sdk/core/Core.h"
#include "sdk/crosspromo/CrossPromoService.h"
#include "sdk/log/Log.h"

namespace Veltrane::Advertisements::CrossPromoProvider {

/// Base of the providers that offer our own campaigns to an ad unit, in addition to paid advertisements. The
/// states (see AdState) after a call of Prepare() or Show() are:
///
///     Prepare():  Preparing ── Ready, as soon as there is an advertisement (checked twice a second)
///     Show():     WillShow ─┬─ Showing ── Clicked, if the player clicks ── Finished
///                           └─ ShowFailed
template <class T>
class CrossPromoProviderBase : public StateEventBase, public IAdUnitProvider<T>, public ICrossPromoProvider {
public:
    /// Seconds between two checks: whether the SDK is initialized, and whether an advertisement is ready.
    static constexpr float StartDelay = 0.02f, RetryDelay = 0.5f;
    ~CrossPromoProviderBase() override { ending.Cancel(); }

    void Initialize() override {}
    void Deinitialize() override { ending.Cancel(); }
    void Prepare(const std::string& placement) override;
    void Show(const std::string& placement) override { ShowAd(placement); }
    bool IsReady() const override;
    double ExpectedRevenue() const override { return 0; }
    void AddTrackingParameter(const std::string& key, const std::string& value) override {
        trackingParams[key] = value;
    }
    std::shared_ptr<T> CurrentResult() override {
        // Made on first use, with the placement known at that time. ShowAd() and a failed show
        // reset it, so the flags of one show don't carry over to the next.
        if (!currentResult) {
            Log::InfoFormat("[{0}] Creating result", LogPrefix());
            currentResult = CreateResult(currentPlacement);
        }
        return currentResult;
    }

protected:
    using AdUnit = CrossPromo::AdUnit;
    explicit CrossPromoProviderBase(AdUnit adUnit) : adUnit(adUnit) {}
    virtual std::shared_ptr<T> CreateResult(const std::string& placement) = 0;
    virtual void OnAdShownHandler();
    virtual void OnHiddenHandler();
    bool ShowAd(const std::string& placement);  ///< false if no advertisement could be shown

    std::shared_ptr<CrossPromo::IAd> currentAd;

private:
    static CrossPromo::CrossPromoService* Service() {
        return Core::GetService<CrossPromo::CrossPromoService>();
    }
    std::string LogPrefix() const { return ClassNameOf(*this); }
    bool GetAndSubscribeAd();
    void UnSubscribeAd() { events.clear(); }
    void OnClickedHandler();
    void OnFailedToShowHandler();
    Task<> StartWaitTask(CancellationToken token);
    Task<> WaitForAdReady(CancellationToken token);
    void ReportReadiness(bool hasAd) { SetState(hasAd ? AdState::Ready : AdState::PrepareFailed); }

    const AdUnit adUnit;
    /// Parameters for the tracking links of the next advertisement that is shown.
    OrderedMap<std::string, std::string> trackingParams;
    std::vector<ScopedConnection> events;  ///< connections to the signals of currentAd
    std::shared_ptr<T> currentResult;
    std::string currentPlacement;
    std::optional<Task<>> waitTask;
    CancellationSource ending;
};

// Asks the service, not currentAd, so it can be true before an advertisement has been fetched and
// says nothing about one already held.
template <class T>
bool CrossPromoProviderBase<T>::IsReady() const {
    auto service = Service();
    if (!service) {
        Log::Error("[Advertisements:CrossPromoProvider] No Cross-Promotion service found.");
        return false;
    }
    return currentPlacement.empty() ? service->IsAdAvailable(adUnit)
                                    : service->IsAdAvailable(adUnit, currentPlacement);
}

template <class T>
void CrossPromoProviderBase<T>::Prepare(const std::string& placement) {
    auto service = Service();
    if (!service) {
        return Log::ErrorFormat("[{0}:Prepare] No cross promo service sound, aborting", LogPrefix());
    }
    service->PrepareQueues();
    // Other states are left alone here; if no advertisement is ready, the wait task sets Preparing
    // itself.
    if (State() == AdState::PreInitialization) SetState(AdState::Preparing);
    Log::InfoFormat("[{0}:Prepare] placement : {1}", LogPrefix(), placement);
    if (!currentPlacement.empty() && currentPlacement != placement)
        Log::InfoFormat("[{0}:{1}] CrossPromo Placement changed", LogPrefix(), "Prepare");
    currentPlacement = placement;
    // If the service reports an advertisement but GetAd() then returns none, the state becomes
    // PrepareFailed.
    if (IsReady()) return ReportReadiness(GetAndSubscribeAd());
    // One wait is enough: it reads currentPlacement at every check, so it already follows the
    // placement stored above.
    if (waitTask && !waitTask->IsDone()) {
        return Log::InfoFormat("[{0}:{0}:Prepare] Wait for Ad task was not null (still waiting).",
                               LogPrefix());
    }
    waitTask = StartWaitTask(ending.Token());
}

template <class T>
Task<> CrossPromoProviderBase<T>::StartWaitTask(CancellationToken token) {
    auto name = LogPrefix();  // the provider may no longer exist when an exception is caught
    Log::InfoFormat("[{0}:{0}:StartWaitTask] Starting task.", name);
    // Cancellation is the normal end when the provider is deinitialized or destroyed, so it isn't
    // logged.
    try {
        co_await WaitForAdReady(std::move(token));
    } catch (const TaskCancelled&) {
    } catch (const std::exception& error) {
        Log::ErrorFormat("[{0}:{1}] exception: {2}", name, "StartWaitTask", error.what());
    }
}

/// Checks twice a second until an advertisement is ready. The provider cancels the token when it is
/// destroyed, so that this function ends and doesn't use the provider any more.
template <class T>
Task<> CrossPromoProviderBase<T>::WaitForAdReady(CancellationToken token) {
    while (!Core::IsInitialized()) co_await Delay(StartDelay, token);
    Log::InfoFormat("[{0}:WaitForAdReady] Starting wait for ad, state is {1}, isReady={2}", LogPrefix(),
                    NameOf(State()), IsReady());
    SetState(AdState::Preparing);
    for (int pass = 0; !IsReady(); ++pass) {
        // Pass 1 comes after about 0.5 s and pass 3 after about 1.5 s; later passes log nothing,
        // however long the wait lasts.
        if (pass == 1 || pass == 3) Log::InfoFormat("[{0}:WaitForAdReady] Waiting for ad.", LogPrefix());
        co_await Delay(RetryDelay, token);
    }
    auto hasAd = GetAndSubscribeAd();
    if (hasAd) {
        Log::InfoFormat("[{0}:{1}] WaitForAdReady completed, ad is ready. isReady= {2}", LogPrefix(),
                        LogPrefix(), IsReady());
    }
    ReportReadiness(hasAd);
}

template <class T>
bool CrossPromoProviderBase<T>::GetAndSubscribeAd() {
    // Must come first: with the old connections in place, events of the previous advertisement
    // would still change this provider's state.
    UnSubscribeAd();
    auto service = Service();
    if (!service) {
        currentAd = nullptr;
    } else if (currentPlacement.empty()) {
        currentAd = service->GetAd(adUnit);  // an advertisement for the unit's default placement
    } else {
        currentAd = service->GetAd(adUnit, currentPlacement);
    }
    Log::InfoFormat("[{0}] Getting and subscribing ad. New ad exists ? {1}", LogPrefix(),
                    currentAd != nullptr);
    if (!currentAd) return false;
    // The handlers capture a bare this, so their connections are kept in events, which is
    // destroyed with the provider.
    events.emplace_back(currentAd->Shown.Add([this] { OnAdShownHandler(); }));
    events.emplace_back(currentAd->ShowFailed.Add([this] { OnFailedToShowHandler(); }));
    events.emplace_back(currentAd->Clicked.Add([this] { OnClickedHandler(); }));
    events.emplace_back(currentAd->Hidden.Add([this] { OnHiddenHandler(); }));
    return true;
}

template <class T>
bool CrossPromoProviderBase<T>::ShowAd(const std::string& placement) {
    if (!currentPlacement.empty() && currentPlacement != placement) {
        Log::InfoFormat("[{0}:{1}] CrossPromo Placement changed : was {2} new {3}", LogPrefix(), "Show",
                        currentPlacement, placement);
    }
    // Stored before the fetch and before a new result is made, since both read it.
    currentPlacement = placement;
    Log::InfoFormat("[{0}:{1}] CrossPromo showing ad", LogPrefix(), "Show");
    currentResult = nullptr;
    // The advertisement from Prepare() isn't simply reused; the service is asked again for this
    // placement.
    if (!GetAndSubscribeAd()) {
        Log::ErrorFormat("[{0}:{0}:Show] No ad to show", LogPrefix());
        SetState(AdState::ShowFailed);
        return false;
    }
    // Set before Show(), because an advertisement may raise ShowFailed inside that call, and
    // WillShow would then overwrite the failure.
    SetState(AdState::WillShow);
    // Keeps the advertisement alive through Show(), even if a handler clears currentAd.
    auto shown = currentAd;
    // The exchange empties the list, so the parameters apply to one advertisement only. They are
    // kept if the fetch above fails.
    for (auto [key, value] : std::exchange(trackingParams, {})) shown->AddTrackingParam(key, value);
    shown->Show();
    // The first test catches an advertisement that was hidden or replaced during Show(). A failure
    // leaves currentAd in place, so the state is tested too. A failure that comes later is
    // reported only by OnFailedToShowHandler(), after true has been returned.
    return currentAd == shown && State() != AdState::ShowFailed;
}

template <class T>
void CrossPromoProviderBase<T>::OnAdShownHandler() {
    CurrentResult()->WasSuccess = true;
    Log::InfoFormat("[{0}:{0}:OnAdShownHandler] ", LogPrefix());
    SetState(AdState::Showing);
}

template <class T>
void CrossPromoProviderBase<T>::OnClickedHandler() {
    CurrentResult()->WasClicked = true;
    SetState(AdState::Clicked);
}

template <class T>
void CrossPromoProviderBase<T>::OnHiddenHandler() {
    CurrentResult()->WasSuccess = true;
    // Done before Finished is set, so code that reacts to that state doesn't find the old
    // advertisement.
    UnSubscribeAd();
    currentAd = nullptr;
    SetState(AdState::Finished);
}

template <class T>
void CrossPromoProviderBase<T>::OnFailedToShowHandler() {
    Log::InfoFormat("[{0}:{0}:OnFailedToShowHandler] ", LogPrefix());
    auto result = CurrentResult();
    result->WasSuccess = false;
    result->ErrorDescription = "[" + LogPrefix() + "] Failed to show Ad";
    UnSubscribeAd();
    SetState(AdState::ShowFailed);
    // The failed result lives on for whoever holds it, while the next call of CurrentResult()
    // makes a new one without this error.
    currentResult = nullptr;
}

}  // namespace Veltrane::Advertisements::CrossPromoProvider
