#pragma once

#include <initializer_list>
#include <string_view>

namespace platform {

class TypeRegistry;

/// Registers the types of one source. It stands at the end of that source, so that a type's name, parents and
/// fields are in one place:
///
///     void RegisterSound(TypeRegistry& types) {
///         types.Add<SoundConfig>("Veltrane.Audio.SoundConfig");
///         types.Add<AudioService, CoreService, IAudioService>("Veltrane.Audio.AudioService");
///     }
///
/// The module's RegisterTypes.cpp only lists these functions, interfaces before what implements them. So the
/// order is fixed, the linker drops nothing, and no file reads the headers of all types:
///
///     TypeSource RegisterSound, RegisterMusic;
///
///     void RegisterAudioTypes(TypeRegistry& types) {
///         AddTypes(types, "Core.Audio", {RegisterSound, RegisterMusic});
///     }
using TypeSource = void(TypeRegistry& types);

/// The assembly is the one that stored data names with the types.
void AddTypes(TypeRegistry& types, std::string_view assembly, std::initializer_list<TypeSource*> sources);

}  // namespace platform
