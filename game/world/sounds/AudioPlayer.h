#pragma once

#include <memory>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Clip;
class SoundSource;
}  // namespace platform

namespace Game {

/// A sound with its settings, played by an object.
struct AudioEntity {
    static void Describe(TypeBuilder<AudioEntity>& type);

    std::shared_ptr<Clip> clip;
    WeakRef<SoundSource> audioSource;  ///< created when the sound first plays
    float delay = 0;                   ///< seconds until the sound starts
    bool loop = false;
    bool audio3D = false;  ///< comes from the object's place and is heard only near it
    float volume = 1;      ///< negative: keeps the volume of the audioSource

    void Play(SceneObject& parent);
    void Stop() const;
};

/// Plays a sound from its object.
class AudioPlayer : public Component {
public:
    static void Describe(TypeBuilder<AudioPlayer>& type);

    AudioEntity audioEntity;
    bool playAutomatically = false;  ///< plays whenever the component is enabled

    void PlayAudio() { audioEntity.Play(Owner()); }

    void OnEnable() override;
};

}  // namespace Game
