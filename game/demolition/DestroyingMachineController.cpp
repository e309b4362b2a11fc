#include "game/demolition/DestroyingMachineController.h"

#include "game/base/Pick.h"
#include "game/base/PlaceCopy.h"
#include "game/base/PlaySound.h"
#include "game/base/RandomPose.h"
#include "game/demolition/DemolitionBuilding.h"
#include "game/demolition/TransportingVehicleController.h"
#include "game/world/controls/CameraFollow.h"
#include "platform/core/TypeSource.h"
#include "platform/render/Particles.h"
#include "platform/scene/World.h"

namespace Game {

void DestroyingMachineController::Describe(TypeBuilder<DestroyingMachineController>& type) {
    using T = DestroyingMachineController;
    type.Field<&T::OnVehicleUnloadedEvent>()
        .Field<&T::debrisTemplates>()
        .Field<&T::dumpPoints>()
        .Field<&T::shredderParticles>()
        .Field<&T::triggerLayerMask>()
        .Method("EnableParticle", &T::EnableParticle)
        .Method("DisableParticles", &T::DisableParticles);
}

void DestroyingMachineController::OnInside(Collider& other) {
    constexpr double Pause = 0.1;
    constexpr float Standing = 2;  // km/h; up to this speed, a truck counts as standing
    auto truck = TransportingVehicleController::Of(other, triggerLayerMask);
    auto now = World().Time().RealTime();
    if (!truck) return;
    if (truck->IsEmpty()) {
        if (telling.IsDue(now, Pause)) OnVehicleUnloadedEvent.Run();
        return;
    }
    auto isRubble = truck->IsAnyCargo(CargoType::Rubble);  // read before unloading, which clears the type
    // Building materials are only shredded if the truck stops: it may just drive past with them
    if (!isRubble && truck->VehicleSpeed() > Standing) return;
    if (!unloadInterval.IsDue(now, Pause)) return;
    auto removed = truck->UnloadCargo(truck->Portion());
    if (isRubble && truck->rubbleSource) truck->rubbleSource->DestroyingRubble(removed);
    Shred();
}

void DestroyingMachineController::Shred() {
    constexpr double SoundLength = 4;
    constexpr float CameraHeight = 20, Runs = 5;
    if (lastAudioTime.IsDue(World().Time().RealTime(), SoundLength)) PlaySound("shredder", &Owner());
    CameraFollow::ForceMinHeight(2, CameraHeight);
    for (int i = 0; i < 3; ++i) ThrowDebris();
    EnableParticle();
    CancelCalls("DisableParticles");
    CallLater("DisableParticles", Runs);
}

void DestroyingMachineController::ThrowDebris() {
    if (debrisTemplates.empty() || dumpPoints.empty()) return;
    auto& piece = Pick(debrisTemplates);
    auto& point = Pick(dumpPoints);
    if (piece && point) PlaceCopy(piece.Get(), point->Position() + RandomPoint(), RandomRotation());
}

void DestroyingMachineController::EnableParticle() {
    for (auto& particles : shredderParticles) {
        if (particles && !particles->IsPlaying()) particles->Play();
    }
}

void DestroyingMachineController::DisableParticles() {
    for (auto& particles : shredderParticles) {
        if (particles) particles->Stop();
    }
}

void RegisterDestroyingMachineController(TypeRegistry& types) {
    AddComponent<DestroyingMachineController>(types, "Game.DestroyingMachineController");
}

}  // namespace Game
