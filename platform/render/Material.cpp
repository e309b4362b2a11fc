#include "platform/render/Material.h"

#include "platform/core/TypeRegistry.h"

namespace platform {

void Material::Describe(TypeBuilder<Material>& type) {
    type.Field<&Material::name>()
        .Field<&Material::color>()
        .Field<&Material::gloss>()
        .Field<&Material::glow>()
        .Field<&Material::isSeeThrough>()
        .Field<&Material::ripples>()
        .Field<&Material::values>();
}

void RegisterMaterial(TypeRegistry& types) { types.Add<Material>("Platform.Material"); }

}  // namespace platform
