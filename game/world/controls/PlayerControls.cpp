#include "game/world/controls/PlayerControls.h"

#include "game/world/vehicles/PlayerInteraction.h"
#include "platform/core/TypeSource.h"

namespace Game {

void PlayerControls::Describe(TypeBuilder<PlayerControls>& type) {
    type.Field<&PlayerControls::onFoot>().Field<&PlayerControls::atTheWheel>();
}

void PlayerControls::OnStart() {
    gettingInOrOut = PlayerInteraction::PlayerInOutVehicleEvent.Add(this, &PlayerControls::Show);
    Show(PlayerInteraction::PlayerInVehicle());
}

void PlayerControls::Show(bool isInVehicle) {
    if (onFoot) onFoot->SetActive(!isInVehicle);
    if (atTheWheel) atTheWheel->SetActive(isInVehicle);
}

void RegisterPlayerControls(TypeRegistry& types) {
    AddComponent<PlayerControls>(types, "Game.PlayerControls");
}

}  // namespace Game
