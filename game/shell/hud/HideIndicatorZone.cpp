#include "game/shell/hud/HideIndicatorZone.h"

#include "game/base/LayerMasks.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/VehicleDriver.h"

namespace Game {

void HideIndicatorZone::Describe(TypeBuilder<HideIndicatorZone>& type) {
    type.Field<&HideIndicatorZone::triggerLayer>();
}

void HideIndicatorZone::OnStart() { vehicleDriver = Owner().FindUpward<VehicleDriver>(); }

void HideIndicatorZone::OnEnter(Collider& other) {
    if (!IsPlayer(other)) return;
    visitor = &other;
    isVisited = true;
    IsInHideZone = true;
}
void HideIndicatorZone::OnLeave(Collider& other) {
    if (!IsPlayer(other)) return;
    isVisited = false;
    IsInHideZone = false;
}

/// Ends the visit when the player gets into or out of a car inside the zone. OnLeave() doesn't notice either:
/// the collider of a player who gets in is switched off, and IsPlayer() is false for a car that he has left.
void HideIndicatorZone::OnFrame() {
    if (!isVisited || (visitor && visitor->IsActive() && IsPlayer(*visitor))) return;
    isVisited = false;
    IsInHideZone = false;
}

/// True for the player on foot and for the vehicle that he drives, unless the zone is part of that vehicle.
bool HideIndicatorZone::IsPlayer(const Collider& other) const {
    auto& object = other.Owner();
    if (!IsOn(triggerLayer, object)) return false;
    auto driver = object.FindUpward<VehicleDriver>();
    if (driver && driver->isDriverInside()) return driver != vehicleDriver.Get();
    return Player::IsPlayer(object);
}

void RegisterHideIndicatorZone(TypeRegistry& types) {
    AddComponent<HideIndicatorZone>(types, "Game.HideIndicatorZone");
}

}  // namespace Game
