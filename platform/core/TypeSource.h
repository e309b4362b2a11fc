#pragma once

#include <initializer_list>
#include <string_view>

namespace platform {

class TypeRegistry;

/// A function that registers the types of one source file. It stands at the end of that file, so that a
/// type's name, parents and fields are in one place:
///
///     void RegisterSound(TypeRegistry& types) {
///         types.Add<SoundConfig>("Veltrane.Audio.SoundConfig");
///         types.Add<AudioService, CoreService, IAudioService>("Veltrane.Audio.AudioService");
///     }
///
/// The module's RegisterTypes.cpp only lists these functions, interfaces before the classes that implement
/// them. This makes the order certain and keeps the linker from leaving source files out, and no file has to
/// include the headers of all types:
///
///     TypeSource RegisterSound, RegisterMusic;
///
///     void RegisterAudioTypes(TypeRegistry& types) {
///         AddTypes(types, "Core.Audio", {RegisterSound, RegisterMusic});
///     }
using TypeSource = void(TypeRegistry& types);

/// Calls all `sources`. Their types belong to the given assembly, see Type::AssemblyName().
void AddTypes(TypeRegistry& types, std::string_view assembly, std::initializer_list<TypeSource*> sources);

}  // namespace platform
