#pragma once

namespace platform {
class TypeRegistry;
}

namespace Veltrane::Audio {

/// After the core's types, those of configured events and those of the save data.
void RegisterAudioTypes(platform::TypeRegistry& types);

}  // namespace Veltrane::Audio
