#pragma once

#include "sdk/ads/AdUnitControllerBase.h"
#include "sdk/core/BackKeyHold.h"

namespace Veltrane::Advertisements {

/// Base of the controllers: prepares and shows the advertisements of one ad unit.
///
///     Show() ─ preparation ─ WillShow ─ provider shows ─┬─ Showing ─ Clicked … ─┬─ Finished
///                                                       └─ ShowFailed ──────────┘
///
/// Each show ends with exactly one Finished, because the game stays paused and silent until then. The
/// controller itself ends the show, as failed, if the provider
///
///   - throws an exception,
///   - doesn't cover the game with an advertisement within timeoutPrepareAfterMs, or
///   - doesn't report the end although the advertisement no longer covers the game.
///
/// While an advertisement covers the game, only the provider can end the show. The controller ignores a
/// provider's reports about advertisements that nobody requested, or whose show has already ended.
template <class T>
class AdUnitController : public AdUnitControllerBase<T> {
public:
    using Base = AdUnitControllerBase<T>;
    using typename Base::Result;
    using PrepareCallback = typename IAdUnitController<T>::PrepareCallback;
    using ResultCallback = typename IAdUnitController<T>::ResultCallback;

    /// Called when a preparation begins while no advertisement is on screen.
    std::function<void()> Preparing;

    bool IsReady() const override;
    bool IsShowing() const override { return this->isCurrentlyShowing && !IsForgotten(); }

    void Prepare(const std::string& placement = DefaultPlacement) override;
    void Show(const std::string& placement = DefaultPlacement) override { ShowAsync(placement).Detach(); }
    void Prepare(PrepareCallback callback, const std::string& placement = DefaultPlacement) override;
    void Show(ResultCallback callback, const std::string& placement = DefaultPlacement) override;

protected:
    void OnStateReported(IAdUnitProvider<T>& provider, AdState state) override;
    void StateChangedHandler(AdState newState) override;
    /// Whether an advertisement is on screen or about to appear. Show() then doesn't begin another show: its
    /// callback gets the result of the current one.
    virtual bool IsTaken() const { return isAwaited; }
    /// Whether to handle a provider's report that the show has ended or failed. False if the show has already
    /// ended, so that its end isn't reported twice.
    virtual bool CanEnd() const { return IsTaken(); }
    virtual void ShowInternal(const std::string& placement);
    virtual void HandleFinish(Result result);
    void HandleShowFailed(const std::string& reason);

    /// Reports the result to the selector, the listeners and the waiting callbacks.
    void RaiseFinished(const Result& result);
    void CompleteResult(Result& result);  ///< replaces null by a default result, sets ProviderType

private:
    /// Tells whether a coroutine is still running. The coroutine calls Begin() and keeps the returned
    /// TaskSource in a local variable. IsOver() is true when the coroutine has called Succeed() on it, or has
    /// ended and so destroyed it. The coroutine's own Task can't be used for this, because the caller gets it
    /// only at the first co_await that has to wait.
    struct Running {
        std::optional<Task<>> end;
        bool IsOver() const { return !end || end->IsDone(); }
        TaskSource<> Begin() {
            TaskSource<> source;
            end = source.Task();
            return source;
        }
    };

    std::shared_ptr<AdUnitController> Self() {
        return std::static_pointer_cast<AdUnitController>(this->shared_from_this());
    }
    template <class... Args>
    void LogInfo(std::string_view text, const Args&... args) const {
        if (!Log::CanDisplayLog(Severity::Info)) return;
        Log::Info("[Advertisements:" + this->ClassName() + Format(text, args...));
    }

    Task<> RunPreparation(std::string placement, bool immediate);
    Task<> ShowAsync(std::string placement);
    bool IsAnswer(const IAdUnitProvider<T>& provider, AdState state);
    void StartTimeout();
    Task<> WatchOverEnd(uint32_t attempt);
    /// Whether the advertisement's page has closed and the provider hasn't reported the end.
    bool IsForgotten() const { return isAwaited && hasCovered && !UI::IsPageOpen(); }
    void EndForgotten() {
        if (IsForgotten()) GiveUp();
    }
    void GiveUp();
    Task<> RunDelayedExecutions();
    Task<> DelayedPrepareCall(std::string placement);
    void RaiseReady(std::string_view errorText = "Error after a preparation: ");

    static constexpr int32_t ShortestRetry = 500, LongestRetry = 240000;  ///< milliseconds
    int32_t retryDelayInterval = ShortestRetry;
    Running preparation, show;
    bool isReadyPostponed = false;  ///< `Ready` must be raised after the current show
    uint32_t attempts = 0;          ///< number of shows begun so far
    uint32_t ends = 0;              ///< number of shows ended so far
    // State of the current show, or of the last one if none is running
    bool isAwaited = false;      ///< the show's end has not been reported yet
    bool hasCovered = false;     ///< the advertisement's page has covered the game
    float secondsToTimeout = 0;  ///< seconds until the show fails, unless a page covers the game
    /// The provider that hasn't reported the end of an earlier show yet. The report may still come during the
    /// next show.
    const void* unfinishedProvider = nullptr;
    std::weak_ptr<T> lastResult;
};

template <class T>
bool AdUnitController<T>::IsReady() const {
    if (auto provider = this->CurrentProvider()) return provider->IsReady();
    Log::Info([&] {
        return "[" + this->ClassName() +
               "] isReady returning false, as there is no provider (Selector not called? Or Prepare() not "
               "called with auto prepare off, or no providers)";
    });
    return false;
}

template <class T>
void AdUnitController<T>::Prepare(const std::string& placement) {
    EndForgotten();
    if (IsTaken()) return LogInfo(":Prepare] Prepare was called while showing, is not allowed");
    this->currentPlacement = placement;
    if (!preparation.IsOver()) return LogInfo(":Prepare] Prepare() was already running, doing nothing");
    RunPreparation(placement, false).Detach();
}

template <class T>
void AdUnitController<T>::Prepare(PrepareCallback callback, const std::string& placement) {
    if (callback) this->prepareResultCallbacks.push_back(std::move(callback));
    auto provider = this->CurrentProvider();
    if (provider && provider->IsReady()) {
        this->SendPrepareCallback(true);
    } else {
        Prepare(placement);
    }
}

template <class T>
void AdUnitController<T>::Show(ResultCallback callback, const std::string& placement) {
    LogInfo("] Received Show with callback");
    // End the old show before the new callback is added: the callback must not get the old result.
    EndForgotten();
    if (callback) this->finishedCallbacks.push_back(std::move(callback));
    Show(placement);
}

template <class T>
Task<> AdUnitController<T>::RunPreparation(std::string placement, bool immediate) {
    auto self = Self();
    auto end = preparation.Begin();
    try {
        co_await this->PrepareInternal(placement, immediate);
    } catch (const TaskCancelled&) {
        throw;  // cancelled because the program ends
    } catch (const std::exception& error) {
        if (immediate) {
            Log::ErrorFormat("[{0}:{1}:{2}]: Exception while preparing {3}.", "Advertisements",
                             this->ClassName(), "Show", error.what());
        } else {
            Log::ErrorFormat("[{0}:{1}]: Exception while preparing:{2}", "Advertisements", this->ClassName(),
                             error.what());
        }
    }
    end.Succeed();
}

template <class T>
Task<> AdUnitController<T>::ShowAsync(std::string placement) {
    auto self = Self();
    EndForgotten();
    this->currentPlacement = placement;
    // Wait while an earlier call of Show() is still preparing its advertisement. If that call's show has
    // begun or ended by then, don't begin another one: the callbacks of both calls get the same result.
    if (!show.IsOver()) {
        auto before = ends;
        while (!show.IsOver()) co_await NextTurn();
        if (before != ends || this->isCurrentlyShowing) co_return;
    }
    if (IsTaken()) co_return;
    auto end = show.Begin();
    if (preparation.IsOver()) {
        // Prepare even if an advertisement is ready, because the selector chooses a provider anew for each
        // show.
        co_await RunPreparation(placement, true);
    } else {
        auto running = *preparation.end;
        co_await running;
    }
    ShowInternal(placement);
    end.Succeed();
}

template <class T>
void AdUnitController<T>::ShowInternal(const std::string& placement) {
    auto provider = this->IsDeinitialized() ? nullptr : this->CurrentProvider();
    if (!provider) {
        Log::InfoFormat("[{0}:{1}:{2}] Current provider is null (returned from selector {3}), cannot show.",
                        "Advertisements", "ShowInternal", this->ClassName(), this->SelectorName());
        return HandleShowFailed("No provider available");
    }
    LogInfo(":ShowInternal] Calling Show() using provider '{0}'.", ClassNameOf(*provider));
    isAwaited = true;
    auto attempt = ++attempts;
    StartTimeout();
    this->WillShow.RaiseLogged("Error before an advertisement: ");
    this->Follow(*provider);  // a failed preparation may have called Unfollow()
    try {
        provider->Show(placement);
    } catch (const std::exception& error) {
        Log::ErrorFormat("[{0}:{1}:{2}] Exception while showing {3}.", "Advertisements", this->ClassName(),
                         "ShowInternal", error.what());
        if (attempt == attempts && isAwaited) return HandleShowFailed(error.what());
    }
    WatchOverEnd(attempt).Detach();
}

template <class T>
void AdUnitController<T>::StartTimeout() {
    auto limit = Configuration::AdvertisementsConfigNode::Current()->timeoutPrepareAfterMs;
    secondsToTimeout = static_cast<float>(limit) / 1000;
}

/// Ends the show as failed if no advertisement covers the game within the time limit, or if the provider
/// doesn't report the end within 2 seconds after the advertisement has closed.
template <class T>
Task<> AdUnitController<T>::WatchOverEnd(uint32_t attempt) {
    constexpr float SecondsBetweenLooks = 0.5f, SecondsToReportEnd = 2;
    auto self = Self();
    while (attempt == attempts && isAwaited) {
        if (UI::IsPageOpen()) {
            hasCovered = true;
            secondsToTimeout = SecondsToReportEnd;
        } else if (secondsToTimeout <= 0) {
            co_return GiveUp();
        }
        co_await Delay(SecondsBetweenLooks);
        secondsToTimeout -= SecondsBetweenLooks;
    }
}

template <class T>
void AdUnitController<T>::GiveUp() {
    if (this->isCurrentlyShowing) unfinishedProvider = this->CurrentProvider().get();
    HandleShowFailed("The provider did not answer. ");
}

/// Whether a provider's report belongs to the current show. A late Finished of an earlier show, which the
/// controller has already ended, can arrive while the next one is being prepared or is on screen.
template <class T>
bool AdUnitController<T>::IsAnswer(const IAdUnitProvider<T>& provider, AdState state) {
    auto isAsked = isAwaited && &provider == this->CurrentProvider().get();
    if (state != AdState::Finished) return isAsked;
    auto mayHaveEnded = this->isCurrentlyShowing && !UI::IsPageOpen();
    if (isAsked && (mayHaveEnded || unfinishedProvider != &provider)) return true;
    unfinishedProvider = nullptr;
    return false;
}

template <class T>
void AdUnitController<T>::OnStateReported(IAdUnitProvider<T>& provider, AdState state) {
    auto isAboutShow = state == AdState::Showing || state == AdState::Clicked ||
                       state == AdState::ShowFailed || state == AdState::Finished;
    if (!isAboutShow || IsAnswer(provider, state)) Base::OnStateReported(provider, state);
}

template <class T>
void AdUnitController<T>::StateChangedHandler(AdState newState) {
    auto self = Self();  // keeps this object alive if a handler stops the SDK
    this->StateChanged.RaiseLogged("Error in a state of an advertisement: ", newState);
    switch (newState) {
        case AdState::Preparing:
            if (!this->isCurrentlyShowing && Preparing) Preparing();
            break;
        case AdState::PrepareFailed:
            this->PrepareFailed.RaiseLogged("Error after a preparation: ");
            this->SendPrepareCallback(false);
            if (this->retryPrepareOnFailed && !this->IsDeinitialized() && !this->Providers().empty())
                DelayedPrepareCall(this->currentPlacement).Detach();
            break;
        case AdState::Ready:
            retryDelayInterval = ShortestRetry;
            if (this->isCurrentlyShowing) {
                isReadyPostponed = true;
            } else {
                RaiseReady();
            }
            break;
        case AdState::Showing:
            StartTimeout();
            this->isCurrentlyShowing = true;
            this->Showing.RaiseLogged("Error while an advertisement shows: ");
            break;
        case AdState::ShowFailed:
            if (CanEnd()) HandleShowFailed("Show Failed");
            break;
        case AdState::Clicked:
            this->Clicked.RaiseLogged("Error in a click on an advertisement: ");
            break;
        case AdState::Finished: {
            if (!CanEnd()) break;
            auto provider = this->CurrentProvider();
            HandleFinish(provider ? provider->CurrentResult() : nullptr);
            break;
        }
        case AdState::PreInitialization:
        case AdState::WillShow:
        case AdState::Hidden:
        case AdState::Default:
            break;
    }
}

template <class T>
void AdUnitController<T>::RaiseReady(std::string_view errorText) {
    this->SendPrepareCallback(true);
    this->Ready.RaiseLogged(errorText);
}

template <class T>
void AdUnitController<T>::HandleShowFailed(const std::string& reason) {
    this->isCurrentlyShowing = false;
    this->ShowFailed.RaiseLogged("Error after an advertisement failed: ");
    auto provider = this->CurrentProvider();
    auto result = provider ? provider->CurrentResult() : nullptr;
    if (!result || result == lastResult.lock()) {  // the provider has no new result for this show
        LogInfo("] Show failed with reason: {0}", reason);
        return HandleFinish(this->GetFailedResult(reason));
    }
    result->WasSuccess = false;
    result->ErrorDescription += reason + " Provider was: " + ClassNameOf(*provider);
    HandleFinish(result);
}

template <class T>
void AdUnitController<T>::CompleteResult(Result& result) {
    if (!result) result = this->GetDefaultResult();
    if (auto provider = this->CurrentProvider()) result->ProviderType = &RuntimeTypeOf(*provider);
    lastResult = result;
}

template <class T>
void AdUnitController<T>::RaiseFinished(const Result& result) {
    // Callbacks that are added from now on belong to the next show.
    ++ends;
    auto callbacks = std::exchange(this->finishedCallbacks, {});
    if (this->currentSelector) this->currentSelector->OnFinished(result);
    this->Finished.RaiseLogged("Error after an advertisement: ", result);
    for (auto& callback : callbacks) RunLogged([&] { callback(result); }, "Error after an advertisement: ");
    this->StateChanged.RaiseLogged("Error in a state of an advertisement: ", AdState::Finished);
}

template <class T>
void AdUnitController<T>::HandleFinish(Result result) {
    isAwaited = hasCovered = this->isCurrentlyShowing = false;
    CompleteResult(result);
    LogInfo("] Finished state reached with result :{0}", result->ToString());
    this->Unfollow();
    this->SetCurrentProvider(nullptr);
    RaiseFinished(result);
    RunDelayedExecutions().Detach();
}

template <class T>
Task<> AdUnitController<T>::RunDelayedExecutions() {
    auto self = Self();
    co_await NextTurn();
    if (std::exchange(isReadyPostponed, false)) {
        RaiseReady("[Advertisements:" + this->ClassName() +
                   ":RunDelayedExecutions] Exception while executing delayed events ");
    }
    co_await NextTurn();
    if (this->prepareOnFinished && !this->IsDeinitialized())
        DelayedPrepareCall(this->currentPlacement).Detach();
}

/// Prepares the next advertisement after a delay. The delay doubles each time, up to LongestRetry, until an
/// advertisement is ready.
template <class T>
Task<> AdUnitController<T>::DelayedPrepareCall(std::string placement) {
    auto self = Self();
    auto waited = retryDelayInterval;
    co_await Delay(static_cast<float>(waited) / 1000);
    if (this->IsDeinitialized()) co_return;
    if (retryDelayInterval * 2 > LongestRetry) {
        LogInfo("] Retrying prepare after {0} ms.", waited);
    } else {
        // Doubles the current delay, not `waited`: while this function waited, the state Ready may have reset
        // it.
        retryDelayInterval *= 2;
        LogInfo("] Retrying prepare after {0} ms, increasing time to {1}", waited, retryDelayInterval);
    }
    Prepare(placement);
}

}  // namespace Veltrane::Advertisements
