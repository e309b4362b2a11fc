#pragma once

#include <vector>

#include "game/base/Static.h"
#include "game/demolition/Pace.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/AuthoredCalls.h"
#include "platform/scene/Layers.h"

namespace platform {
class Particles;
}

namespace Game {

/// The shredder. It unloads trucks in its zone, whatever they carry, and reports shredded rubble to the house
/// it came from.
class DestroyingMachineController : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<DestroyingMachineController>& type);

    static inline Static<WeakRef<DestroyingMachineController>> Ins;

    AuthoredCalls OnVehicleUnloadedEvent;  ///< runs every 0.1 s while an empty truck is in the zone
    std::vector<Ref<SceneObject>> debrisTemplates, dumpPoints;
    std::vector<Ref<Particles>> shredderParticles;
    LayerMask triggerLayerMask = Layers::All;

    Vector3 TargetPosition() const { return Owner().Position(); }
    void EnableParticle();
    void DisableParticles();

    void OnCreate() override { Ins = this; }
    void OnInside(Collider& other) override;

private:
    void Shred();
    void ThrowDebris();

    Pace unloadInterval, telling, lastAudioTime;
};

}  // namespace Game
