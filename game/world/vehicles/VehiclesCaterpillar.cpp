#include "game/world/vehicles/VehiclesCaterpillar.h"

#include "game/world/vehicles/VehicleDriver.h"
#include "platform/animation/Animator.h"

namespace Game {

void VehiclesCaterpillar::Describe(TypeBuilder<VehiclesCaterpillar>& type) {
    type.Field<&VehiclesCaterpillar::caterpillar1Animation>()
        .Field<&VehiclesCaterpillar::caterpillar2Animation>();
}

void VehiclesCaterpillar::OnCreate() { vehicleDriver = Find<VehicleDriver>(); }

void VehiclesCaterpillar::OnFrame() {
    auto isDriven = vehicleDriver && vehicleDriver->isDriverInside();
    for (auto track : {caterpillar1Animation.Get(), caterpillar2Animation.Get()}) {
        if (!track) continue;
        track->SetEnabled(isDriven);
        if (!isDriven) continue;
        track->speed = vehicleDriver->CurrentSpeed() / 5;
        track->Play("Take 001");
    }
}

void RegisterVehiclesCaterpillar(TypeRegistry& types) {
    AddComponent<VehiclesCaterpillar>(types, "Game.VehiclesCaterpillar");
}

}  // namespace Game
