/*
 * Defines how the "more games" unit gives way to other full-screen ads and registers its result
 * and controller types. The two event handlers work as a pair and share wasShown, which carries
 * the page's state from the shown event to the hidden event.
 */
#include "sdk/crosspromo/providers/MoreGamesUnit.h"

#include "sdk/ads/units/RegisterAdUnit.h"

namespace Veltrane::CrossPromo::AdvertisementsProvider {

void IMoreGamesAdResult::Describe(TypeBuilder<IMoreGamesAdResult>& type) {
    type.With(Advertisements::AdUnitNameAttribute{"CrossPromoMoreGames"});
}

void MoreGames::MoreGamesController::OnAdEvent(const Advertisements::Events::FullscreenAdShownEvent&) {
    // Stays false if the page isn't showing, so the hidden event won't open a page that nobody had
    // opened.
    wasShown = State() == Advertisements::AdState::Showing;
    auto hideable = std::dynamic_pointer_cast<Advertisements::IHideableAdProvider>(CurrentProvider());
    if (wasShown && hideable) hideable->Hide();
}

void MoreGames::MoreGamesController::OnAdEvent(const Advertisements::Events::FullscreenAdHiddenEvent&) {
    // The flag is cleared before Show(), so one interruption leads to one reopening, with the same
    // placement as before.
    if (std::exchange(wasShown, false)) Show(currentPlacement);
}

void RegisterMoreGamesUnit(TypeRegistry& types) {
    const std::string folder = "Veltrane.CrossPromo.AdvertisementsProvider.";
    types.AddInterface<IMoreGamesAdResult, Advertisements::IAdResult>(folder + "IMoreGamesAdResult");
    types.Add<MoreGamesResult, Advertisements::AdResultBase, IMoreGamesAdResult>(folder + "MoreGamesResult");
    Advertisements::RegisterAdUnit<IMoreGamesAdResult>(types);
    types.Add<MoreGames::MoreGamesController, Advertisements::AdUnitController<IMoreGamesAdResult>>(
        folder + "MoreGames.MoreGamesController");
}

}  // namespace Veltrane::CrossPromo::AdvertisementsProvider
