#pragma once

#include <memory>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Clip;
class SoundSource;
}  // namespace platform

namespace Game {

/// A sound that an object makes.
struct AudioEntity {
    static void Describe(TypeBuilder<AudioEntity>& type);

    std::shared_ptr<Clip> clip;
    WeakRef<SoundSource> audioSource;  ///< made when it first plays
    float delay = 0;                   ///< seconds
    bool loop = false;
    bool audio3D = false;  ///< comes from the object and is heard around it only
    float volume = 1;      ///< below 0: as it was

    void Play(SceneObject& parent);
    void Stop() const;
};

class AudioPlayer : public Component {
public:
    static void Describe(TypeBuilder<AudioPlayer>& type);

    AudioEntity audioEntity;
    bool playAutomatically = false;  ///< whenever it is switched on

    void PlayAudio() { audioEntity.Play(Owner()); }

    void OnEnable() override;
};

}  // namespace Game
