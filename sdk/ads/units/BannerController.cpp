/*
 * Shows banners in a loop that runs until it is cancelled. ShowInternal() starts SwapTimer(), and
 * each round of it lets ShowBannerAsync() choose, prepare and show a provider, reports Finished
 * and then waits for the refresh time. The member cts belongs to the running loop. A new request,
 * Hide(), Destroy() and Deinitialize() all end that loop through StopLoop(). Events of full-screen
 * advertisements hide the banner and later start a new loop if the banner is still wanted.
 */
#include "sdk/ads/units/BannerController.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/ads/units/RegisterAdUnit.h"
#include "sdk/host/BehaviourHost.h"

namespace Veltrane::Advertisements::Banners {
namespace {

constexpr const char* LogPreamble = "[Advertisements:BannerController]";

// Calls `call` for the providers that also implement Capability and skips the others. An exception
// is logged for each provider separately, so one that fails doesn't keep the rest from being
// hidden or destroyed.
template <class Capability, class Call>
void CallEach(const AdUnitProviders<IBannerAdResult>& providers, std::string_view deed, Call call) {
    for (auto& provider : providers) {
        auto able = dynamic_cast<Capability*>(provider.get());
        if (!able) continue;
        try {
            call(*able);
        } catch (const std::exception& error) {
            Log::InfoFormat("[{0}] Exception while {1} {2}: {3}", LogPreamble, deed, ClassNameOf(*provider),
                            error.what());
        }
    }
}

}  // namespace

void BannerController::Initialize() {
    AdUnitController::Initialize();
    if (Configuration::AdvertisementsConfigNode::Current()->destroyBannersOnFocusLost && Core::BehaviourHost)
        focus = Core::BehaviourHost->ApplicationFocus().Add(this, &BannerController::OnApplicationFocus);
}

void BannerController::Deinitialize() {
    focus.Disconnect();
    StopLoop();
    AdUnitController::Deinitialize();
}

void BannerController::StopLoop() {
    // Empties cts before cancelling. If cancelling leads back into this function, it finds nothing
    // left to stop.
    auto running = std::exchange(cts, std::nullopt);
    if (!running) return;
    running->Cancel();
    Log::InfoFormat("{0} {1} Swap timer cancelled", LogPreamble, "SwapTimer");
}

void BannerController::Show(const std::string& placement) {
    // Must come before the base class's Show(), because ShowInternal() answers with a "Hidden"
    // failure while this flag is set.
    isHidden = false;
    AdUnitController::Show(placement);
}

void BannerController::ShowInternal(const std::string& placement) {
    if (isHidden || IsDeinitialized()) return HandleFinish(GetFailedResult("Hidden"));
    // Set before the check below, so that a request made during a full-screen advertisement is
    // remembered. FullscreenAdHiddenEvent then finds wasBannerShown true and calls ShowInternal()
    // again.
    wasBannerShown = isCurrentlyShowing = true;
    if (isFullscreenAdShown) {
        return Log::Info(
            "[Advertisements:BannerController:ShowInternal] Not showing banner because isFullscreenAdShown "
            "is "
            "true");
    }
    // End the previous loop first, or two loops would swap banners side by side. The new source
    // gives the new loop a token that has not been cancelled.
    StopLoop();
    cts.emplace();
    SwapTimer(placement, cts->Token()).Detach();
}

Task<> BannerController::SwapTimer(std::string placement, CancellationToken token) {
    // Nobody awaits this detached task, so it holds its own reference to keep the controller alive
    // during the waits.
    auto self = shared_from_this();
    while (true) {
        try {
            Log::InfoFormat("{0} {1} Calling {2}", LogPreamble, "SwapTimer", "ShowBannerAsync");
            co_await ShowBannerAsync(placement, token);
            StateChangedHandler(AdState::Finished);
        } catch (const TaskCancelled&) {
            // If StopLoop() didn't cancel the wait, the program is ending: leave the loop.
            if (!token.IsCancelled()) throw;
        } catch (const std::exception& error) {
            Log::ErrorFormat("{0} Exception while performing {1} in {2}: {3}", LogPreamble, "ShowInternal",
                             "SwapTimer", error.what());
        }
        if (token.IsCancelled()) co_return;
        // Read again in each round, so a changed refresh time applies from the next wait. A failed
        // round waits just as long before the next attempt.
        auto refreshTime = Configuration::AdvertisementsConfigNode::Current()->bannerRefreshTimeMs;
        Log::InfoFormat("{0} {1} Starting delay of {2} ms", LogPreamble, "SwapTimer", refreshTime);
        // Delay() takes seconds. The cast keeps the fraction: 1500 ms gives 1.5, while an integer
        // division would give 1. The wait is outside the try block, so an exception from it ends
        // the loop.
        co_await Delay(static_cast<float>(refreshTime) / 1000, token);
    }
}

/// Chooses a provider and shows its banner. Checks the token after each wait, because the banner may have
/// been hidden during the wait.
Task<> BannerController::ShowBannerAsync(std::string placement, CancellationToken token) {
    if (!currentSelector) {
        Log::InfoFormat("[{0}:{1}] Current selector is nul ", "Advertisements", "ShowBannerAsync");
        co_return;
    }
    auto provider = co_await currentSelector->SelectProvider(Providers(), placement, false, token);
    if (token.IsCancelled()) co_return;
    if (!provider) {
        Log::InfoFormat("[{0}:{1}] Current provider is null (returned from selector {2}), cannot show.",
                        "Advertisements", "ShowBannerAsync", SelectorName());
        co_return;
    }
    if (!provider->IsReady()) co_await AdvertisementsExtensions::PrepareAsync(provider, placement, token);
    if (token.IsCancelled()) co_return;
    Log::InfoFormat("[{0}:{1}] Selector {2} returned {3}, isReady = {4}", "Advertisements", "ShowBannerAsync",
                    SelectorName(), ClassNameOf(*provider), provider->IsReady());
    SetCurrentProvider(provider);
    Unfollow();  // the connection below handles the provider's states instead
    // Passes on only the states listed here. Finished is not among them, because SwapTimer()
    // reports it itself in its rounds.
    shown = provider->StateChanged.Add([this](AdState state) {
        if (state == AdState::WillShow || state == AdState::Showing || state == AdState::ShowFailed ||
            state == AdState::Clicked) {
            StateChangedHandler(state);
        }
    });
    Log::InfoFormat("[{0}:{1}] Calling Show() using provider '{2}'.", "Advertisements", "ShowBannerAsync",
                    ClassNameOf(*provider));
    try {
        // Show the new banner before hiding the others. If Show() throws, HideAllBut() is skipped
        // and the previous banner is left as it was.
        provider->Show(placement);
        HideAllBut(provider.get());
    } catch (const std::exception& error) {
        Log::ErrorFormat("[{0}:{1}:{2}] Exception while showing {3}.", "Advertisements", ClassName(),
                         "ShowInternal", error.what());
    }
}

/// Reports the result of each banner that SwapTimer() has shown, or the failure of a request. Unlike other
/// advertisements, a banner stays on screen afterwards.
void BannerController::HandleFinish(Result result) {
    CompleteResult(result);
    Unfollow();
    RaiseFinished(result);
}

void BannerController::Hide() {
    // OnAdEvent() also hides the banner through this function. The flags must then keep their
    // values, or the banner would not return.
    if (!isFullscreenAdShown) {
        wasBannerShown = false;
        isHidden = true;
    }
    isCurrentlyShowing = false;
    StopLoop();
    // Null matches no provider, so all that can be hidden are hidden.
    HideAllBut(nullptr);
}

void BannerController::HideAllBut(const IAdProvider* shownOne) {
    CallEach<IHideableAdProvider>(Providers(), "hiding", [&](IHideableAdProvider& provider) {
        // The two interfaces are separate bases of a provider, so their addresses can differ. The
        // cast gives the IAdProvider address, which can be compared with shownOne.
        if (dynamic_cast<IAdProvider*>(&provider) != shownOne) provider.Hide();
    });
}

void BannerController::Destroy() {
    CallEach<IDestroyableAdProvider>(Providers(), "destroying",
                                     [](IDestroyableAdProvider& provider) { provider.Destroy(); });
    isCurrentlyShowing = false;
    StopLoop();
}

void BannerController::OnAdEvent(const Events::FullscreenAdShownEvent&) {
    // Set the flag before calling Hide(), which would otherwise clear wasBannerShown and so forget
    // the request.
    isFullscreenAdShown = true;
    Hide();
}

void BannerController::OnAdEvent(const Events::FullscreenAdHiddenEvent&) {
    // Clear the flag first, because ShowInternal() only logs and returns while it is set.
    isFullscreenAdShown = false;
    if (wasBannerShown) ShowInternal(currentPlacement);
}

// Connected only if destroyBannersOnFocusLost is set. When the focus returns, the current provider
// is shown again only if its state is Showing or Hidden, so one whose banner failed is left alone.
void BannerController::OnApplicationFocus(bool isFocused) {
    if (!isFocused) return Hide();
    if (isFullscreenAdShown) return;  // the banner returns when that advertisement closes
    auto provider = CurrentProvider();
    if (!provider || (provider->State() != AdState::Showing && provider->State() != AdState::Hidden)) return;
    Log::Info("[Advertisements:BannerController] Showing banner again");
    provider->Show(currentPlacement);
}

void RegisterBannerController(TypeRegistry& types) {
    // Comes first because it registers AdUnitController<IBannerAdResult>, the base named in the
    // next registration.
    RegisterAdUnit<IBannerAdResult>(types);
    types.Add<BannerController, AdUnitController<IBannerAdResult>>(
        "Veltrane.Advertisements.Banners.BannerController");
}

}  // namespace Veltrane::Advertisements::Banners
