#pragma once

namespace platform {
class TypeRegistry;
}

namespace Veltrane::Audio {

/// Call it after the types of the core, the events and the save data are registered.
void RegisterAudioTypes(platform::TypeRegistry& types);

}  // namespace Veltrane::Audio
