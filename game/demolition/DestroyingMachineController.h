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

/// The shredder, with a zone: it eats whatever trucks bring there, and counts the rubble.
class DestroyingMachineController : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<DestroyingMachineController>& type);

    static inline Static<WeakRef<DestroyingMachineController>> Ins;

    AuthoredCalls OnVehicleUnloadedEvent;  ///< again and again while an empty truck stays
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
