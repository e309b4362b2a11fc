#pragma once

#include <string>

#include "sdk/events/EventParameterComponent.h"

namespace Veltrane::Audio {

/// Names the sound for AudioCommands.
class SoundParameter : public Events::EventParameterComponent {
public:
    static void Describe(TypeBuilder<SoundParameter>& type);
    std::string soundKey;
};

/// What scene-authored calls can do with sounds. Without sounds they do nothing.
class AudioCommands {
public:
    static void Describe(TypeBuilder<AudioCommands>& type);
    static void Play(Ref<SoundParameter> soundParameter);
    static void PlayPredefinedButtonSound();
};

}  // namespace Veltrane::Audio
