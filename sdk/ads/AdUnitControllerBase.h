#pragma once

#include <optional>

#include "sdk/ads/AdControllers.h"
#include "sdk/ads/AdvertisementsConfigNode.h"
#include "sdk/ads/ISelector.h"
#include "sdk/ads/PrepareAsync.h"
#include "sdk/ads/TypeLabel.h"
#include "sdk/json/ReflectionUtility.h"
#include "sdk/log/Log.h"

namespace Veltrane::Advertisements {

/// Creates the selector that the configuration names for the ad unit. If that class isn't registered, creates
/// a FirstReadySelector. Returns null if this class isn't registered either. Throws if the configuration
/// names no selector.
///
/// `selectorInterface` is ISelector<T> for the ad unit's T. Cast the returned pointer to ISelector<T>.
std::shared_ptr<void> CreateSelector(const Type& resultType, const Type& selectorInterface);

/// Owns an ad unit's providers and its selector, and prepares advertisements:
///
///     selector chooses a provider → provider prepares an advertisement → Ready or PrepareFailed
///
/// When a new preparation replaces one that is still running, the callbacks wait for the new one's result.
/// Callbacks that still wait when the service stops get false.
template <class T>
class AdUnitControllerBase : public virtual IAdUnitController<T>,
                             public std::enable_shared_from_this<AdUnitControllerBase<T>> {
public:
    using Provider = std::shared_ptr<IAdUnitProvider<T>>;
    using Result = std::shared_ptr<T>;

    const AdUnitProviders<T>& Providers() const override { return providers; }
    Provider CurrentProvider() const override { return currentProvider; }
    AdState State() const override { return currentProvider ? currentProvider->State() : AdState::Default; }

    void Initialize() override;
    void Deinitialize() override;

protected:
    virtual Result GetDefaultResult() = 0;  ///< a new result for the current placement
    virtual void StateChangedHandler(AdState newState) = 0;

    std::string ClassName() const { return ClassNameOf(*this); }
    std::string SelectorName() const { return currentSelector ? ClassNameOf(*currentSelector) : "null"; }
    void SetCurrentProvider(Provider provider);
    /// Called for each state that any of the providers reports. Ignores all providers except the one that was
    /// last passed to Follow().
    virtual void OnStateReported(IAdUnitProvider<T>& provider, AdState state) {
        if (&provider != followed) return;
        lastReport = state;
        StateChangedHandler(state);
    }
    /// From now on, passes this provider's states to StateChangedHandler(), and ignores those of all other
    /// providers.
    void Follow(const IAdUnitProvider<T>& provider) {
        lastReport = AdState::Default;
        followed = &provider;
    }
    void Unfollow() { followed = nullptr; }
    /// Set `immediate` if a show waits for this preparation. Ready then isn't raised for a provider that was
    /// already ready.
    Task<> PrepareInternal(std::string placement, bool immediate);
    void SendPrepareCallback(bool isReady);
    Result GetFailedResult(const std::string& reason);
    bool IsDeinitialized() const { return cancelTokenSource && cancelTokenSource->Token().IsCancelled(); }

    std::string currentPlacement;
    bool prepareOnFinished = false;
    bool retryPrepareOnFailed = false;
    bool isCurrentlyShowing = false;
    std::shared_ptr<ISelector<T>> currentSelector;
    // Callbacks that wait for the end of a show or of a preparation. Each is called once.
    std::vector<typename IAdUnitController<T>::ResultCallback> finishedCallbacks;
    std::vector<typename IAdUnitController<T>::PrepareCallback> prepareResultCallbacks;

private:
    AdUnitProviders<T> CreateProviders(bool allowsDummies) const;
    static Task<> PrepareFirst(std::shared_ptr<AdUnitControllerBase> controller);

    AdUnitProviders<T> providers;
    Provider currentProvider;
    std::optional<CancellationSource> cancelTokenSource;  ///< cancels the newest preparation
    std::vector<ScopedConnection> stateConnections;  ///< connections to the StateChanged of all providers
    const IAdUnitProvider<T>* followed = nullptr;    ///< provider whose states are handled, or null
    /// Last state of the followed provider; Default before the first report.
    AdState lastReport = AdState::Default;
};

template <class T>
void AdUnitControllerBase<T>::Initialize() {
    currentSelector =
        std::static_pointer_cast<ISelector<T>>(CreateSelector(TypeOf<T>(), TypeOf<ISelector<T>>()));
    if (!currentSelector) {
        Log::ErrorFormat("[{0}:{1}:{2}] Selector returned from service was null.", "Advertisements",
                         ClassName(), "Initialize");
    }
    auto node = Configuration::AdvertisementsConfigNode::Current();
    auto record = node->GetConfigForAdUnit(TypeOf<T>());
    prepareOnFinished = record.AutoPrepareOnFinished();
    retryPrepareOnFailed = record.AutoPrepareOnPrepareFailed();
    providers = CreateProviders(node->useDummyProvidersOnDevice);
    for (auto& provider : providers)
        stateConnections.emplace_back(provider->StateChanged.Add(
            [this, told = provider.get()](AdState state) { OnStateReported(*told, state); }));
    if (record.autoPrepare) PrepareFirst(this->shared_from_this()).Detach();
}

template <class T>
AdUnitProviders<T> AdUnitControllerBase<T>::CreateProviders(bool allowsDummies) const {
    AdUnitProviders<T> created;
    auto& wanted = TypeOf<IAdUnitProvider<T>>();
    for (auto type : ReflectionUtility::GetInheritingTypes(wanted)) {
        if (!allowsDummies && type->IsAssignableTo(TypeOf<IDummyProvider>())) continue;
        try {
            Provider provider = ReflectionUtility::CreateAs<IAdUnitProvider<T>>(*type);
            provider->Initialize();
            created.push_back(std::move(provider));
        } catch (const std::exception& error) {
            Log::WarningFormat("[{0}:{1}]: {2} is left out: {3}", "Advertisements", ClassName(),
                               type->FullName(), error.what());
        }
    }
    return created;
}

/// The automatic first preparation. It waits until all ad units have started, and does nothing if another
/// preparation has begun by then.
template <class T>
Task<> AdUnitControllerBase<T>::PrepareFirst(std::shared_ptr<AdUnitControllerBase> controller) {
    co_await NextTurn();
    if (!controller->cancelTokenSource) co_await controller->PrepareInternal("initialPlacement", false);
}

template <class T>
void AdUnitControllerBase<T>::Deinitialize() {
    prepareOnFinished = false;
    auto ending = std::exchange(providers, {});
    for (auto& provider : ending)
        RunLogged([&] { provider->Deinitialize(); }, "Error in the end of a provider: ");
    if (!cancelTokenSource) cancelTokenSource.emplace();
    cancelTokenSource->Cancel();
    if (!prepareResultCallbacks.empty()) SendPrepareCallback(false);
}

template <class T>
void AdUnitControllerBase<T>::SetCurrentProvider(Provider provider) {
    if (provider != currentProvider &&
        Configuration::AdvertisementsConfigNode::Current()->debugProviderStateChanges) {
        Log::Info("[" + ClassName() + "] Changing current provider to " +
                  (provider ? ClassNameOf(*provider) : "null"));
    }
    currentProvider = std::move(provider);
}

template <class T>
Task<> AdUnitControllerBase<T>::PrepareInternal(std::string placement, bool immediate) {
    auto self = this->shared_from_this();
    auto log = [name = ClassName()](std::string_view text) {
        Log::InfoFormat("[{0}:{1}:{2}] {3}", "Advertisements", name, "PrepareInternal", text);
    };
    Unfollow();
    if (providers.empty()) {
        log("No providers were found.");
        StateChangedHandler(AdState::PrepareFailed);
        co_return;
    }
    currentPlacement = placement;
    CancellationSource source;
    auto token = source.Token();
    if (auto before = std::exchange(cancelTokenSource, source)) before->Cancel();
    auto state = State();
    if (state == AdState::PreInitialization || state == AdState::Finished || state == AdState::Default)
        StateChangedHandler(AdState::Preparing);

    Provider provider;
    std::string error;
    try {
        if (currentSelector)
            provider = co_await currentSelector->SelectProvider(providers, placement, immediate, token);
    } catch (const TaskCancelled&) {
        log("Prepare was cancelled, aborting");
        co_return;
    } catch (const std::exception& thrown) {
        error = thrown.what();
    }
    if (token.IsCancelled()) co_return;
    if (!error.empty()) {
        Log::ErrorFormat("[{0}:{1}:{2}] Selector {3} threw an exception {4}.", "Advertisements", ClassName(),
                         "PrepareInternal", SelectorName(), error);
        StateChangedHandler(AdState::PrepareFailed);
        co_return;
    }
    SetCurrentProvider(provider);
    if (!provider) {
        log(Format("Selector {0} returned null.", SelectorName()));
        StateChangedHandler(AdState::PrepareFailed);
        co_return;
    }
    log(Format("Selector {0} returned {1}, it's state is {2}.", SelectorName(), ClassNameOf(*provider),
               NameOf(provider->State())));
    Follow(*provider);
    if (!provider->IsReady()) {
        log("Provider was not ready, trying to prepare async.");
        co_await AdvertisementsExtensions::PrepareAsync(provider, placement, token);
        // Stop if another preparation has replaced this one, or if the advertisement was already shown.
        if (token.IsCancelled() || provider != currentProvider) co_return;
        log(Format("Finished awaiting prepare, state is {0}, isReady={1}", NameOf(provider->State()),
                   provider->IsReady()));
    }
    if (!provider->IsReady()) {
        Log::InfoFormat("[{0}:{1}:{2} Provider failed to get ready.", "Advertisements", ClassName(),
                        "PrepareInternal");
        // Check `lastReport`, not State(), which may still be PrepareFailed from an earlier preparation.
        if (lastReport != AdState::PrepareFailed) StateChangedHandler(AdState::PrepareFailed);
    } else if (!immediate) {
        StateChangedHandler(AdState::Ready);
    }
}

template <class T>
void AdUnitControllerBase<T>::SendPrepareCallback(bool isReady) {
    for (auto& callback : std::exchange(prepareResultCallbacks, {}))
        RunLogged([&] { callback(isReady); }, "Error after a preparation: ");
    this->AvailabilityChanged.RaiseLogged("Error after a preparation: ", isReady);
}

template <class T>
typename AdUnitControllerBase<T>::Result AdUnitControllerBase<T>::GetFailedResult(const std::string& reason) {
    auto result = GetDefaultResult();
    result->WasSuccess = false;
    result->ErrorDescription = reason;
    return result;
}

}  // namespace Veltrane::Advertisements
