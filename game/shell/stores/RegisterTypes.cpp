/*
 * Collects the registration functions of the store types, so that one call to
 * RegisterStoresTypes() passes them all to AddTypes().
 */
#include "game/shell/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

// Declares the functions through their common type, which saves including a header for each. A new
// one has to be added here and in the list below; if it is only declared, its type stays
// unregistered.
TypeSource RegisterCarStoreWindow, RegisterUIVehicleItem, RegisterGarageController, RegisterGunStoreWindow,
    RegisterUIWeaponItem, RegisterCharactersWindow, RegisterUIUpgradeButton,
    RegisterUIUpgradeButtonsController, RegisterUIVideoRewardButton, RegisterAdBrakeWindow,
    RegisterAchievementsWindow, RegisterNotificationsWindow, RegisterPriceSign, RegisterTicketInstead,
    RegisterResourcesHUD, RegisterStoreWindow;

void RegisterStoresTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterCarStoreWindow, RegisterUIVehicleItem, RegisterGarageController, RegisterGunStoreWindow,
              RegisterUIWeaponItem, RegisterCharactersWindow, RegisterUIUpgradeButton,
              RegisterUIUpgradeButtonsController, RegisterUIVideoRewardButton, RegisterAdBrakeWindow,
              RegisterAchievementsWindow, RegisterNotificationsWindow, RegisterPriceSign,
              RegisterTicketInstead, RegisterResourcesHUD, RegisterStoreWindow});
}

}  // namespace Game
