#pragma once

namespace platform {
class Resources;
class TypeRegistry;
class World;
}  // namespace platform

namespace Veltrane::Effects {

void RegisterEffectTypes(platform::TypeRegistry& types);

/// Lets scenes name the files of shared effects by their paths.
void ServeEffectData(platform::Resources& resources, platform::World& world);

}  // namespace Veltrane::Effects
