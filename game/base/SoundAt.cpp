/*
 * Builds a one-shot sound from a new object in the current world, which a timer as long as the
 * clip removes again.
 */
#include "game/base/SoundAt.h"

#include "platform/scene/World.h"
#include "platform/sounds/SoundSource.h"

namespace Game {

SceneObject* MakeSoundAt(const std::string& name, const std::shared_ptr<Clip>& clip, const Vector3& position,
                         float volume, float nearDistance, float farDistance) {
    if (!clip) return nullptr;
    auto object = World::Current().Create(name);
    object->SetPosition(position);
    auto source = object->Add<SoundSource>();
    source->clip = clip;
    source->volume = volume;
    source->spatial = 1;
    source->nearDistance = nearDistance;
    source->farDistance = farDistance;
    source->Play();
    // Callers must not use the returned pointer after this time.
    object->DestroyAfter(clip->Length());
    return object;
}

}  // namespace Game
