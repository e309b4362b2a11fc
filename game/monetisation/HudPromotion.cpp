#include "game/monetisation/HudPromotion.h"

#include "game/missions/MissionProgress.h"
#include "game/monetisation/CrosspromoController.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "sdk/crosspromo/icons/IconSlots.h"

namespace Game {

void HudPromotion::Describe(TypeBuilder<HudPromotion>& type) {
    type.Field<&HudPromotion::icon>().Field<&HudPromotion::picture>();
}

/// Adds the component that fills the icon. The template can't contain it, because its type is only registered
/// if the program has the vendors' libraries, see ConnectSdk().
void HudPromotion::OnStart() {
    if (!icon) return;
    auto slot = icon->Add<Veltrane::CrossPromo::InteractiveIconsUiSingleDisplay>();
    slot->image = picture;
    slot->canvasGroup = icon->Add<platform::ElementGroup>();
}

void HudPromotion::OnFrame() {
    if (!icon) return;
    auto isStrolling = !PlayerInteraction::PlayerInVehicle() && !MissionProgress::IsMissionInitialized;
    if (isStrolling == icon->IsActiveSelf()) return;
    if (!isStrolling || CrosspromoController::CanShowCrosspromo()) icon->SetActive(isStrolling);
}

void RegisterHudPromotion(TypeRegistry& types) { AddComponent<HudPromotion>(types, "Game.HudPromotion"); }

}  // namespace Game
