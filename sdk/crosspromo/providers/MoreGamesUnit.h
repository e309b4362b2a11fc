#pragma once

#include "sdk/ads/AdEvents.h"
#include "sdk/ads/AdUnitController.h"
#include "sdk/ads/IAdvertisementsService.h"

// Makes the "more games" page, which shows all our games, an ad unit of the advertisements service:
//
//     auto ads = Core::GetService<IAdvertisementsService>();
//     if (auto moreGames = ads ? ads->GetAdUnitController<IMoreGamesAdResult>() : nullptr) moreGames->Show();

namespace Veltrane::CrossPromo::AdvertisementsProvider {

class IMoreGamesAdResult : public virtual Advertisements::IAdResult {
public:
    static void Describe(TypeBuilder<IMoreGamesAdResult>& type);
};

class MoreGamesResult : public Advertisements::AdResultBase, public IMoreGamesAdResult {
public:
    using AdResultBase::AdResultBase;
};

class ICrossPromoMoreGamesController : public virtual Advertisements::IAdUnitController<IMoreGamesAdResult> {
};

namespace MoreGames {

/// Controller of the "more games" unit. If another advertisement covers the screen, hides the page, if the
/// provider can do that, and shows it again afterwards.
class MoreGamesController
    : public Advertisements::AdUnitController<IMoreGamesAdResult>,
      public ICrossPromoMoreGamesController,
      public Advertisements::IAdEventHandler<Advertisements::Events::FullscreenAdShownEvent>,
      public Advertisements::IAdEventHandler<Advertisements::Events::FullscreenAdHiddenEvent> {
public:
    void OnAdEvent(const Advertisements::Events::FullscreenAdShownEvent&) override;
    void OnAdEvent(const Advertisements::Events::FullscreenAdHiddenEvent&) override;

protected:
    Result GetDefaultResult() override { return std::make_shared<MoreGamesResult>(currentPlacement); }

private:
    bool wasShown = false;
};

}  // namespace MoreGames

struct MoreGamesAdvertisementServiceExtensions {
    static std::shared_ptr<ICrossPromoMoreGamesController> GetCrossPromoMoreGamesController(
        Advertisements::IAdvertisementsService* service) {
        return service ? std::dynamic_pointer_cast<ICrossPromoMoreGamesController>(
                             service->GetAdUnitController<IMoreGamesAdResult>())
                       : nullptr;
    }
};

}  // namespace Veltrane::CrossPromo::AdvertisementsProvider

namespace Veltrane::Advertisements::CrossPromoProvider {
using CrossPromo::AdvertisementsProvider::IMoreGamesAdResult;
using CrossPromo::AdvertisementsProvider::MoreGamesResult;
}  // namespace Veltrane::Advertisements::CrossPromoProvider
