#include "sdk/ads/units/FullscreenControllers.h"

#include <algorithm>

#include "sdk/ads/AdEvents.h"
#include "sdk/ads/AdvertisementsService.h"
#include "sdk/ads/units/RegisterAdUnit.h"
#include "sdk/core/Core.h"

namespace Veltrane::Advertisements {
namespace {

/// The SDK may have ended before the advertisement.
template <class Event>
void Raise() {
    if (auto ads = Core::GetService<AdvertisementsService>()) ads->RaiseEvent<Event>();
}

/// Before anybody else can listen: all others hear of it with the banners gone.
template <class T>
void TellAll(IAdUnitController<T>& controller) {
    controller.WillShow.Add(&Raise<Events::FullscreenAdShownEvent>);
    controller.Finished.Add([](auto&) { Raise<Events::FullscreenAdHiddenEvent>(); });
}

}  // namespace

InterstitialController::InterstitialController() { TellAll(*this); }

namespace Rewarded {
RewardedController::RewardedController() {
    TellAll(*this);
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

void RewardedController::Hear(IAdUnitProvider<IRewardedAdResult>& provider, AdState state) {
    auto self = shared_from_this();
    auto isShown = state == AdState::Showing || state == AdState::Finished;
    if (auto result = isShown ? provider.CurrentResult() : nullptr) Remember(result);
    AdUnitController::Hear(provider, state);
    PayLate();
}

/// But for what is still to be the answer to a request.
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
