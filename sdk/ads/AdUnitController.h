#pragma once

#include <algorithm>

#include "sdk/ads/AdUnitControllerBase.h"

namespace Veltrane::Advertisements {

/// One ad unit as the game knows it.
///
///     Show() ─ preparation ─ WillShow ─ provider shows ─┬─ Showing ─ Clicked … ─┬─ Finished ─ next
///     preparation
///                                                       └─ ShowFailed ──────────┘
///
/// Each show ends with exactly one Finished, also when the provider throws, or stays silent for as long as a
/// preparation may take: the game waits for it, with its time and sound stopped.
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
    bool IsShowing() const override { return this->isCurrentlyShowing; }

    void Prepare(const std::string& placement = DefaultPlacement) override;
    void Show(const std::string& placement = DefaultPlacement) override { ShowAsync(placement).Detach(); }
    void Prepare(PrepareCallback callback, const std::string& placement = DefaultPlacement) override;
    void Show(ResultCallback callback, const std::string& placement = DefaultPlacement) override;

protected:
    void StateChangedHandler(AdState newState) override;
    /// By what is on screen, or on its way there: a further request gets that one's result.
    virtual bool IsTaken() const { return this->isCurrentlyShowing || !isAnswered; }
    virtual bool CanEnd() const { return IsTaken(); }  ///< else a provider ends what nobody has asked for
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
    Task<> EndSilentShow(uint32_t attempt);
    Task<> RunDelayedExecutions();
    Task<> DelayedPrepareCall(std::string placement);
    void TellReady();

    static constexpr int32_t ShortestRetry = 500, LongestRetry = 240000;  ///< ms
    int32_t retryDelayInterval = ShortestRetry;
    Running preparation, show;
    bool owesReady = false;  ///< told when what is on screen has ended
    uint32_t attempts = 0;   ///< of the provider to show
    uint32_t ends = 0;       ///< told so far
    bool isAnswered = true;  ///< the provider has said what became of the last one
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
    isAnswered = false;
    auto attempt = ++attempts;
    this->WillShow.RaiseLogged("Error before an advertisement: ");
    this->Follow(*provider);  // a preparation that came to nothing has let go of it
    try {
        provider->Show(placement);
    } catch (const std::exception& error) {
        Log::ErrorFormat("[{0}:{1}:{2}] Exception while showing {3}.", "Advertisements", this->ClassName(),
                         "ShowInternal", error.what());
        if (attempt == attempts && !isAnswered) return HandleShowFailed(error.what());
    }
    if (!isAnswered) EndSilentShow(attempt).Detach();
}

template <class T>
Task<> AdUnitController<T>::EndSilentShow(uint32_t attempt) {
    auto self = Self();
    auto limit = Configuration::AdvertisementsConfigNode::Current()->timeoutPrepareAfterMs;
    co_await Delay(static_cast<float>(limit) / 1000);
    if (attempt == attempts && !isAnswered) HandleShowFailed("The provider did not answer. ");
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
            isAnswered = true;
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
    isAnswered = true;
    this->isCurrentlyShowing = false;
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
