#pragma once

#include "sdk/ads/AdUnitControllerBase.h"
#include "sdk/core/BackKeyHold.h"

namespace Veltrane::Advertisements {

/// One ad unit as the game knows it.
///
///     Show() ─ preparation ─ WillShow ─ provider shows ─┬─ Showing ─ Clicked … ─┬─ Finished
///                                                       └─ ShowFailed ──────────┘
///
/// Each show ends with exactly one Finished: the game waits for it, with its time and sound stopped. It comes
/// also when the provider throws, stays silent for as long as a preparation may take, or forgets to tell that
/// its page is gone. As long as a page covers the game, nobody but the provider ends it. What a provider
/// shows when nobody waits for it (any more) is no answer to anybody.
template <class T>
class AdUnitController : public AdUnitControllerBase<T> {
public:
    using Base = AdUnitControllerBase<T>;
    using typename Base::Result;
    using PrepareCallback = typename IAdUnitController<T>::PrepareCallback;
    using ResultCallback = typename IAdUnitController<T>::ResultCallback;

    /// The unit enters a preparation while nothing is on screen.
    std::function<void()> Preparing;

    bool IsReady() const override;
    bool IsShowing() const override { return this->isCurrentlyShowing && !IsForgotten(); }

    void Prepare(const std::string& placement = DefaultPlacement) override;
    void Show(const std::string& placement = DefaultPlacement) override { ShowAsync(placement).Detach(); }
    void Prepare(PrepareCallback callback, const std::string& placement = DefaultPlacement) override;
    void Show(ResultCallback callback, const std::string& placement = DefaultPlacement) override;

protected:
    void Hear(IAdUnitProvider<T>& provider, AdState state) override;
    void StateChangedHandler(AdState newState) override;
    /// By what is on screen, or on its way there: a further request gets that one's result.
    virtual bool IsTaken() const { return isAwaited; }
    virtual bool CanEnd() const { return IsTaken(); }  ///< else it has ended meanwhile
    virtual void ShowInternal(const std::string& placement);
    virtual void HandleFinish(Result result);
    void HandleShowFailed(const std::string& reason);

    /// What both ways to finish do: the selector, everybody who listens and who asked are told.
    void TellFinished(const Result& result);
    void CompleteResult(Result& result);  ///< never none, with who showed it

private:
    /// A running operation, also while it has not got to its first wait.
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
    void BeginPatience();
    Task<> WatchOverEnd(uint32_t attempt);
    /// Its page is gone, and nobody has told of that.
    bool IsForgotten() const { return isAwaited && hasCovered && !UI::IsGameCovered(); }
    void EndForgotten() {
        if (IsForgotten()) GiveUp();
    }
    void GiveUp();
    Task<> RunDelayedExecutions();
    Task<> DelayedPrepareCall(std::string placement);
    void TellReady();

    static constexpr int32_t ShortestRetry = 500, LongestRetry = 240000;  ///< ms
    int32_t retryDelayInterval = ShortestRetry;
    Running preparation, show;
    bool owesReady = false;  ///< told when what is on screen has ended
    uint32_t attempts = 0;   ///< of the provider to show
    uint32_t ends = 0;       ///< told so far
    // Of the last attempt
    bool isAwaited = false;  ///< nobody has told of its end
    bool hasCovered = false;
    float patience = 0;             ///< seconds without a page until it ends by itself
    const void* owesEnd = nullptr;  ///< the provider who has forgotten to tell of one
    std::weak_ptr<T> lastResult;
};

template <class T>
bool AdUnitController<T>::IsReady() const {
    if (auto provider = this->CurrentProvider()) return provider->IsReady();
    LogInfo(
        "] isReady returning false, as there is no provider (Selector not called? Or Prepare() not called "
        "with "
        "auto prepare off, or no providers)");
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
    EndForgotten();  // which is no answer to this one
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
        throw;  // the program ends
    } catch (const std::exception& error) {
        Log::ErrorFormat("[{0}:{1}]: Exception while preparing:{2}", "Advertisements", this->ClassName(),
                         error.what());
    }
    end.Succeed();
}

template <class T>
Task<> AdUnitController<T>::ShowAsync(std::string placement) {
    auto self = Self();
    EndForgotten();
    this->currentPlacement = placement;
    if (!show.IsOver()) {  // how that ends is the answer to this request, too, unless it has been told
        auto before = ends;
        while (!show.IsOver()) co_await NextTurn();
        if (before != ends || this->isCurrentlyShowing) co_return;
    }
    if (IsTaken()) co_return;
    auto end = show.Begin();
    if (preparation.IsOver()) {
        co_await RunPreparation(placement, true);  // also of a ready one: the selector decides each time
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
        LogInfo(":ShowInternal] Current provider is null (returned from selector {0}), cannot show.",
                this->SelectorName());
        return HandleShowFailed("No provider available");
    }
    LogInfo(":ShowInternal] Calling Show() using provider '{0}'.", ClassNameOf(*provider));
    isAwaited = true;
    auto attempt = ++attempts;
    BeginPatience();
    this->WillShow.RaiseLogged("Error before an advertisement: ");
    this->Follow(*provider);  // a preparation that came to nothing has let go of it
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
void AdUnitController<T>::BeginPatience() {
    auto limit = Configuration::AdvertisementsConfigNode::Current()->timeoutPrepareAfterMs;
    patience = static_cast<float>(limit) / 1000;
}

/// As long as a page covers the game, its provider has all the time there is.
template <class T>
Task<> AdUnitController<T>::WatchOverEnd(uint32_t attempt) {
    constexpr float SecondsBetweenLooks = 0.5f, SecondsToTellOfEnd = 2;
    auto self = Self();
    while (attempt == attempts && isAwaited) {
        if (UI::IsGameCovered()) {
            hasCovered = true;
            patience = SecondsToTellOfEnd;
        } else if (patience <= 0) {
            co_return GiveUp();
        }
        co_await Delay(SecondsBetweenLooks);
        patience -= SecondsBetweenLooks;
    }
}

template <class T>
void AdUnitController<T>::GiveUp() {
    if (this->isCurrentlyShowing) owesEnd = this->CurrentProvider().get();
    HandleShowFailed("The provider did not answer. ");
}

/// The end of what was forgotten may come when the next one is on its way, or on screen.
template <class T>
bool AdUnitController<T>::IsAnswer(const IAdUnitProvider<T>& provider, AdState state) {
    auto isAsked = isAwaited && &provider == this->CurrentProvider().get();
    if (state != AdState::Finished) return isAsked;
    auto mayHaveEnded = this->isCurrentlyShowing && !UI::IsGameCovered();
    if (isAsked && (mayHaveEnded || owesEnd != &provider)) return true;
    owesEnd = nullptr;
    return false;
}

template <class T>
void AdUnitController<T>::Hear(IAdUnitProvider<T>& provider, AdState state) {
    auto isAboutShow = state == AdState::Showing || state == AdState::Clicked ||
                       state == AdState::ShowFailed || state == AdState::Finished;
    if (!isAboutShow || IsAnswer(provider, state)) Base::Hear(provider, state);
}

template <class T>
void AdUnitController<T>::StateChangedHandler(AdState newState) {
    auto self = Self();  // handlers may end the SDK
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
                owesReady = true;
            } else {
                TellReady();
            }
            break;
        case AdState::Showing:
            BeginPatience();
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
void AdUnitController<T>::TellReady() {
    this->SendPrepareCallback(true);
    this->Ready.RaiseLogged("Error after a preparation: ");
}

template <class T>
void AdUnitController<T>::HandleShowFailed(const std::string& reason) {
    this->isCurrentlyShowing = false;
    this->ShowFailed.RaiseLogged("Error after an advertisement failed: ");
    auto provider = this->CurrentProvider();
    auto result = provider ? provider->CurrentResult() : nullptr;
    if (!result ||
        result == lastResult.lock()) {  // what an earlier show has earned is no business of this one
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
void AdUnitController<T>::TellFinished(const Result& result) {
    // Whoever asks for another one meanwhile is told of the end of that.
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
    TellFinished(result);
    RunDelayedExecutions().Detach();
}

template <class T>
Task<> AdUnitController<T>::RunDelayedExecutions() {
    auto self = Self();
    co_await NextTurn();
    if (std::exchange(owesReady, false)) TellReady();
    co_await NextTurn();
    if (this->prepareOnFinished && !this->IsDeinitialized())
        DelayedPrepareCall(this->currentPlacement).Detach();
}

/// Waits twice as long each time, until something gets ready.
template <class T>
Task<> AdUnitController<T>::DelayedPrepareCall(std::string placement) {
    auto self = Self();
    auto waited = retryDelayInterval;
    co_await Delay(static_cast<float>(waited) / 1000);
    if (this->IsDeinitialized()) co_return;
    if (retryDelayInterval * 2 > LongestRetry) {
        LogInfo("] Retrying prepare after {0} ms.", waited);
    } else {
        retryDelayInterval *= 2;  // not what was waited: something may have got ready since
        LogInfo("] Retrying prepare after {0} ms, increasing time to {1}", waited, retryDelayInterval);
    }
    Prepare(placement);
}

}  // namespace Veltrane::Advertisements
