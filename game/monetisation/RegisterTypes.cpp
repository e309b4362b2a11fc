/*
 * Gathers the registration functions of the monetisation components, so that the program can
 * register them with one call. The functions are defined beside their components, for example at
 * the end of GadsmeSceneObject.cpp, and are declared here instead of in the components' headers.
 */
#include "game/monetisation/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

// TypeSource is a function type, so these are declarations of functions, not variables. They must
// stand in the namespace of the definitions, or the linker won't find them.
TypeSource RegisterZQPluginsBinding, RegisterGameplayInterstitials, RegisterBannerController,
    RegisterApplicationPauseHelper, RegisterEventSystemController, RegisterInReviewObjectActivator,
    RegisterLocalNotificationBinding, RegisterDisplayAppCrossPromoConfig, RegisterDisplayAppController,
    RegisterDisplayAppPanel, RegisterDisplayAppButtonUI, RegisterGadsmeBinding,
    RegisterGadsmePointerBlockHelper, RegisterGadsmeSceneObject, RegisterGadsmeCrossPromoObject,
    RegisterMissionsAds, RegisterCrosspromoController, RegisterHudPromotion, RegisterUsercentricsButton,
    RegisterAboveBanner;

void RegisterMonetisationTypes(TypeRegistry& types) {
    // A new component needs an entry here as well as a declaration above. With the declaration
    // alone the program still builds, but this call doesn't register the type.
    AddTypes(types, "Game", {RegisterZQPluginsBinding,         RegisterGameplayInterstitials,
                             RegisterBannerController,         RegisterApplicationPauseHelper,
                             RegisterEventSystemController,    RegisterInReviewObjectActivator,
                             RegisterLocalNotificationBinding, RegisterDisplayAppCrossPromoConfig,
                             RegisterDisplayAppController,     RegisterDisplayAppPanel,
                             RegisterDisplayAppButtonUI,       RegisterGadsmeBinding,
                             RegisterGadsmePointerBlockHelper, RegisterGadsmeSceneObject,
                             RegisterGadsmeCrossPromoObject,   RegisterMissionsAds,
                             RegisterCrosspromoController,     RegisterHudPromotion,
                             RegisterUsercentricsButton,       RegisterAboveBanner});
}

}  // namespace Game
