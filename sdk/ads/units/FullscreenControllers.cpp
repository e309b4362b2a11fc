#include "sdk/ads/units/FullscreenControllers.h"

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
RewardedController::RewardedController() { TellAll(*this); }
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
