#include "game/world/vehicles/TriggerDriverEnterPoint.h"

#include "game/LayerMasks.h"
#include "game/world/controls/ButtonVehicle.h"
#include "game/world/vehicles/PlayerInteraction.h"

namespace Game {

void TriggerDriverEnterPoint::Describe(TypeBuilder<TriggerDriverEnterPoint>& type) {
    type.Field<&TriggerDriverEnterPoint::driverLayerMask>().Field<&TriggerDriverEnterPoint::buttonVehicle>();
}

bool TriggerDriverEnterPoint::IsDriver(const Collider& other) const {
    if (!buttonVehicle || !IsOn(driverLayerMask, other.Owner())) return false;
    auto driver = other.Owner().Find<PlayerInteraction>();
    return driver && !driver->inVehicle;
}

void TriggerDriverEnterPoint::OnInside(Collider& other) {
    if (IsDriver(other)) buttonVehicle->ChangeState(ButtonVehicle::ButtonState::GetIn);
}
void TriggerDriverEnterPoint::OnLeave(Collider& other) {
    if (IsDriver(other)) buttonVehicle->ChangeState(ButtonVehicle::ButtonState::None);
}

void RegisterTriggerDriverEnterPoint(TypeRegistry& types) {
    AddComponent<TriggerDriverEnterPoint>(types, "Game.TriggerDriverEnterPoint");
}

}  // namespace Game
