/*
 * Registers the effect types as one group and gives a world a cached reader for effect data files.
 */
#include "sdk/effects/RegisterTypes.h"

#include <unordered_map>

#include "platform/core/TypeSource.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"
#include "sdk/effects/EffectData.h"

namespace Veltrane::Effects {

namespace Internal {
TypeSource RegisterEffectorData, RegisterTransformationsController;
}
// TypeSource is a function type, so these are declarations of functions, not variables. A new
// effector needs its function both here and in the list below.
TypeSource RegisterEffectData, RegisterEffector, RegisterAlphaEffector, RegisterPlayParticleEffector,
    RegisterPlaySoundEffector, RegisterRotateEffector, RegisterScaleEffector, RegisterShakeEffector,
    RegisterSlideEffector, RegisterEffect;

void RegisterEffectTypes(TypeRegistry& types) {
    AddTypes(types, "Core.Effects",
             {Internal::RegisterEffectorData, Internal::RegisterTransformationsController, RegisterEffectData,
              RegisterEffector, RegisterAlphaEffector, RegisterPlayParticleEffector,
              RegisterPlaySoundEffector, RegisterRotateEffector, RegisterScaleEffector, RegisterShakeEffector,
              RegisterSlideEffector, RegisterEffect});
}

void ServeEffectData(Resources& resources, World& world) {
    using Internal::EffectDataContainer;
    using Known = std::unordered_map<std::string, std::weak_ptr<EffectDataContainer>>;
    // The cache lives inside the callback and holds only weak pointers. The data is therefore
    // freed with its last user, and the next request for that path loads the file again.
    world.ReadAssetsWith<EffectDataContainer>([&resources, known = Known()](const std::string& path) mutable {
        auto& shared = known[path];
        auto data = shared.lock();
        if (!data) shared = data = resources.LoadSettings<EffectDataContainer>(path);
        return data;
    });
}

}  // namespace Veltrane::Effects
