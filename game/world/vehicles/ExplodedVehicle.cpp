#include "game/world/vehicles/ExplodedVehicle.h"

#include "platform/core/Clock.h"
#include "platform/core/Random.h"
#include "platform/physics/Body.h"

namespace Game {

void ExplodedVehicle::Describe(TypeBuilder<ExplodedVehicle>& type) {
    type.Field<&ExplodedVehicle::explosionRadius>()
        .Field<&ExplodedVehicle::minPower>()
        .Field<&ExplodedVehicle::maxPower>()
        .Field<&ExplodedVehicle::destroyAfter>();
}

void ExplodedVehicle::OnStart() {
    constexpr float Lift = 3;
    for (auto part : Owner().FindAllBelow<Body>(true)) {
        vehicleParts.emplace_back(part);
        part->PushAway(Owner().Position(), explosionRadius, Random::Current().Range(minPower, maxPower),
                       Lift);
    }
}

void ExplodedVehicle::OnFrame() {
    destroyAfter -= Clock::Current().Delta();
    if (destroyAfter < 0) Owner().Destroy();
}

void RegisterExplodedVehicle(TypeRegistry& types) {
    AddComponent<ExplodedVehicle>(types, "Game.ExplodedVehicle");
}

}  // namespace Game
