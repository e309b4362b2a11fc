#pragma once

#include <memory>

#include "sdk/ads/AdControllers.h"
#include "sdk/ads/AdImpressionInfo.h"
#include "sdk/core/CoreService.h"

namespace Veltrane::Advertisements {

/// The service that shows advertisements. It owns a controller for each ad unit.
///
///     auto ads = Core::GetService<IAdvertisementsService>();
///     if (auto rewarded = AdvertisementsServiceExtensions::GetRewardedController(ads))
///         rewarded->Show("shop");
class IAdvertisementsService : public virtual ICoreService {
public:
    static void Describe(TypeBuilder<IAdvertisementsService>& type);

    /// The controller of the ad unit with the result interface T, or null. It stops working when the SDK
    /// stops, even if the caller still holds the pointer.
    template <class T>
    std::shared_ptr<IAdUnitController<T>> GetAdUnitController() {
        return std::dynamic_pointer_cast<IAdUnitController<T>>(FindController(TypeOf<T>()));
    }
    template <class T>
    std::shared_ptr<IAdUnitController<T>> GetController() {
        return GetAdUnitController<T>();
    }

    /// Raised for each advertisement that was shown and paid for. It may be raised on any thread.
    Signal<const std::shared_ptr<const IAdImpressionInfo>&> AdImpression;
    /// Raised with true when an advertisement is about to cover the screen, and with false when it has closed
    /// or could not be shown.
    Signal<bool> FullscreenAdShown;

protected:
    virtual std::shared_ptr<IAdUnitControllerBase> FindController(const Type& resultType) = 0;
};

/// Shortcuts to the common controllers. They return null if the service is null.
struct AdvertisementsServiceExtensions {
    static std::shared_ptr<IInterstitialController> GetInterstitialController(
        IAdvertisementsService* service) {
        return Find<IInterstitialController, IInterstitialAdResult>(service);
    }
    static std::shared_ptr<IRewardedController> GetRewardedController(IAdvertisementsService* service) {
        return Find<IRewardedController, IRewardedAdResult>(service);
    }
    static std::shared_ptr<IBannerController> GetBannerController(IAdvertisementsService* service) {
        return Find<IBannerController, IBannerAdResult>(service);
    }

private:
    template <class Controller, class T>
    static std::shared_ptr<Controller> Find(IAdvertisementsService* service) {
        return service ? std::dynamic_pointer_cast<Controller>(service->GetAdUnitController<T>()) : nullptr;
    }
};

}  // namespace Veltrane::Advertisements
