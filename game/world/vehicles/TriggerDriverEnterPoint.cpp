#include "game/world/vehicles/TriggerDriverEnterPoint.h"

#include "game/base/LayerMasks.h"
#include "game/world/controls/ButtonVehicle.h"
#include "game/world/vehicles/PlayerInteraction.h"

namespace Game {

void TriggerDriverEnterPoint::Describe(TypeBuilder<TriggerDriverEnterPoint>& type) {
    type.Field<&TriggerDriverEnterPoint::driverLayerMask>().Field<&TriggerDriverEnterPoint::buttonVehicle>();
}

void TriggerDriverEnterPoint::OnInside(Collider& other) {
    if (!buttonVehicle || !IsOn(driverLayerMask, other.Owner())) return;
    auto driver = other.Owner().Find<PlayerInteraction>();
    if (driver && driver->IsPlayer() && !driver->inVehicle()) driver->Offer(*buttonVehicle);
}

void RegisterTriggerDriverEnterPoint(TypeRegistry& types) {
    AddComponent<TriggerDriverEnterPoint>(types, "Game.TriggerDriverEnterPoint");
}

}  // namespace Game
