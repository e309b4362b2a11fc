/*
 * Starts and stops the particle system on the object that the effector's data names, and logs an
 * error if there is none.
 */
#include "sdk/effects/PlayParticleEffector.h"

#include "platform/scene/SceneObject.h"

namespace Veltrane::Effects {

bool PlayParticleEffector::Play() {
    auto object = dynamic_cast<SceneObject*>(Data().ParticleSystemObject());
    if (!object) {
        Log::Error("Particle system object is null");
        return false;
    }
    auto found = object->Find<Particles>();
    if (!found) {
        Log::Error("Particle system not found in object");
        return false;
    }
    // Stop() uses this reference, so it needs no new search and reaches the system that was
    // started.
    particles = found;
    particles->Play();
    return true;
}

void PlayParticleEffector::Stop() {
    if (particles) particles->Stop(true);
}

void RegisterPlayParticleEffector(TypeRegistry& types) {
    AddComponent<PlayParticleEffector, Effector>(types, "Veltrane.Effects.PlayParticleEffector");
}

}  // namespace Veltrane::Effects
