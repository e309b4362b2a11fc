/*
 * Plays a sound once per run of the effect and keeps a shared handle to it, so that it can be
 * stopped.
 */
#pragma once

#include "sdk/effects/PlayOnceEffector.h"

namespace Veltrane::Audio {
class ICoreAudioSource;
}

namespace Veltrane::Effects {

class PlaySoundEffector : public EffectorWith<PlayOnceEffector, Internal::PlaySoundEffectorData> {
protected:
    bool Play() override;
    void Stop() override;

private:
    std::shared_ptr<Audio::ICoreAudioSource> sound;
};

}  // namespace Veltrane::Effects
