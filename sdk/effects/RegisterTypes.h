#pragma once

namespace platform {
class Resources;
class TypeRegistry;
class World;
}  // namespace platform

namespace Veltrane::Effects {

void RegisterEffectTypes(platform::TypeRegistry& types);

/// Lets scenes refer to EffectDataContainer files by path. Effects with the same path share the loaded data.
void ServeEffectData(platform::Resources& resources, platform::World& world);

}  // namespace Veltrane::Effects
