#include "sdk/ads/units/FullscreenControllers.h"

#include <algorithm>

#include "sdk/ads/AdEvents.h"
#include "sdk/ads/AdvertisementsService.h"
#include "sdk/ads/units/RegisterAdUnit.h"
#include "sdk/core/Core.h"

namespace Veltrane::Advertisements {
namespace {

/// Sends the event to the controllers of all ad units. Does nothing if the SDK has stopped.
template <class Event>
void Raise() {
    if (auto ads = Core::GetService<AdvertisementsService>()) ads->RaiseEvent<Event>();
}

/// Tells all controllers when an advertisement covers the screen and when it has closed. Connected in the
/// constructor, so that banners are hidden before any other listener is called.
template <class T>
void RelayEvents(IAdUnitController<T>& controller) {
    controller.WillShow.Add(&Raise<Events::FullscreenAdShownEvent>);
    controller.Finished.Add([](auto&) { Raise<Events::FullscreenAdHiddenEvent>(); });
}

}  // namespace

InterstitialController::InterstitialController() { RelayEvents(*this); }

namespace Rewarded {
RewardedController::RewardedController() {
    RelayEvents(*this);
    Finished.Add([this](auto& result) {
        Remember(result).isPaid = result->WasRewarded;
        PayLate();
    });
}

RewardedController::Seen& RewardedController::Remember(const Result& result) {
    constexpr size_t Most = 10;
    auto found = std::ranges::find(seen, result, &Seen::result);
    if (found != seen.end()) return *found;
    if (seen.size() == Most) seen.erase(seen.begin());
    return seen.emplace_back(result);
}

void RewardedController::OnStateReported(IAdUnitProvider<IRewardedAdResult>& provider, AdState state) {
    auto self = shared_from_this();
    auto isShown = state == AdState::Showing || state == AdState::Finished;
    if (auto result = isShown ? provider.CurrentResult() : nullptr) Remember(result);
    AdUnitController::OnStateReported(provider, state);
    PayLate();
}

/// Raises RewardedLate for all rewards that have not been reported yet. Skips the current show: its reward is
/// reported by Finished.
void RewardedController::PayLate() {
    auto provider = IsTaken() ? CurrentProvider() : nullptr;
    auto awaited = provider ? provider->CurrentResult() : nullptr;
    for (size_t i = 0; i < seen.size(); ++i) {
        auto result = seen[i].result;
        if (!result->WasRewarded || result == awaited || std::exchange(seen[i].isPaid, true)) continue;
        RewardedLate.RaiseLogged("Error after an advertisement: ", result);
    }
}
}  // namespace Rewarded

void RegisterFullscreenControllers(TypeRegistry& types) {
    RegisterAdUnit<IInterstitialAdResult>(types);
    RegisterAdUnit<IRewardedAdResult>(types);
    types.Add<InterstitialController, AdUnitController<IInterstitialAdResult>>(
        "Veltrane.Advertisements.InterstitialController");
    types.Add<Rewarded::RewardedController, AdUnitController<IRewardedAdResult>>(
        "Veltrane.Advertisements.Rewarded.RewardedController");
}

}  // namespace Veltrane::Advertisements
