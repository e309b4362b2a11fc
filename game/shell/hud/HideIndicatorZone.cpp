#include "game/shell/hud/HideIndicatorZone.h"

#include "game/LayerMasks.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleDriver.h"
#include "platform/physics/Body.h"

namespace Game {

void HideIndicatorZone::Describe(TypeBuilder<HideIndicatorZone>& type) {
    type.Field<&HideIndicatorZone::triggerLayer>();
}

void HideIndicatorZone::OnStart() { vehicleDriver = Owner().FindUpward<VehicleDriver>(); }

void HideIndicatorZone::OnEnter(Collider& other) {
    if (IsPlayer(other)) IsInHideZone = true;
}
void HideIndicatorZone::OnLeave(Collider& other) {
    if (IsPlayer(other)) IsInHideZone = false;
}

/// On foot, or in another vehicle than the zone's own.
bool HideIndicatorZone::IsPlayer(const Collider& other) const {
    auto body = other.AttachedTo();
    if (!body || !IsOn(triggerLayer, other.Owner())) return false;
    if (body->Find<PlayerInteraction>()) return true;
    auto driver = body->Find<VehicleDriver>();
    return driver && driver->isDriverInside && driver != vehicleDriver.Get();
}

void RegisterHideIndicatorZone(TypeRegistry& types) {
    AddComponent<HideIndicatorZone>(types, "Game.HideIndicatorZone");
}

}  // namespace Game
