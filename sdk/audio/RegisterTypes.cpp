/*
 * Gathers the registration functions of the audio module and hands them to AddTypes() as one list
 * named "Core.Audio".
 */
#include "sdk/audio/RegisterTypes.h"

#include "platform/core/TypeSource.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Audio::Configuration {
TypeSource RegisterAudioConfigNode;
}

namespace Veltrane::Audio {

// TypeSource is a function type, so these are declarations of functions defined elsewhere, not
// variables.
TypeSource RegisterPredefinedSounds, RegisterAudioService, RegisterAudioCommands, RegisterSupervisor;

void RegisterAudioTypes(TypeRegistry& types) {
    AddTypes(types, "Core.Audio",
             {RegisterPredefinedSounds, Configuration::RegisterAudioConfigNode, RegisterAudioService,
              RegisterAudioCommands, RegisterSupervisor});
}

}  // namespace Veltrane::Audio
