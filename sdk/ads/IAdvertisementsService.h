#pragma once

#include <memory>

#include "sdk/ads/AdControllers.h"
#include "sdk/ads/AdImpressionInfo.h"
#include "sdk/core/CoreService.h"

namespace Veltrane::Advertisements {

/// Owns a controller for each ad unit.
///
///     auto ads = Core::GetService<IAdvertisementsService>();
///     if (auto rewarded = AdvertisementsServiceExtensions::GetRewardedController(ads))
///     rewarded->Show("shop");
class IAdvertisementsService : public virtual ICoreService {
public:
    static void Describe(TypeBuilder<IAdvertisementsService>& type);

    /// Of the unit whose result interface is T, or none. Whoever keeps it keeps it alive, but it ends its
    /// work with the SDK.
    template <class T>
    std::shared_ptr<IAdUnitController<T>> GetAdUnitController() {
        return std::dynamic_pointer_cast<IAdUnitController<T>>(FindController(TypeOf<T>()));
    }
    template <class T>
    std::shared_ptr<IAdUnitController<T>> GetController() {
        return GetAdUnitController<T>();
    }

    /// Raised by whoever reports a paid impression, on any thread.
    Signal<const std::shared_ptr<const IAdImpressionInfo>&> AdImpression;
    Signal<bool> FullscreenAdShown;  ///< true: one is about to cover the screen; false: it is gone

protected:
    virtual std::shared_ptr<IAdUnitControllerBase> FindController(const Type& resultType) = 0;
};

/// The service may be none; so is the controller then.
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
