#pragma once

#include <string>

#include "sdk/events/EventParameterComponent.h"

namespace Veltrane::Audio {

/// Holds the key of the sound that AudioCommands::Play() plays.
class SoundParameter : public Events::EventParameterComponent {
public:
    static void Describe(TypeBuilder<SoundParameter>& type);
    std::string soundKey;
};

/// Methods that events in a scene can call, for example the click of a button. They do nothing if there is no
/// audio service.
class AudioCommands {
public:
    static void Describe(TypeBuilder<AudioCommands>& type);
    static void Play(Ref<SoundParameter> soundParameter);
    static void PlayPredefinedButtonSound();
};

}  // namespace Veltrane::Audio
