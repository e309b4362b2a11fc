#include "platform/render/Material.h"

#include "platform/core/TypeRegistry.h"

namespace platform {

void Material::Describe(TypeBuilder<Material>& type) {
    type.Field<&Material::name>()
        .Field<&Material::color>()
        .Field<&Material::gloss>()
        .Field<&Material::glow>()
        .Field<&Material::isSeeThrough>()
        .Field<&Material::finish>()
        .Field<&Material::ripples>()
        .Field<&Material::values>();
}

void DescribeType(TypeBuilder<Material::Finish>& type) {
    using Finish = Material::Finish;
    type.Row("Plain", Finish::Plain).Row("Window", Finish::Window).Row("Ground", Finish::Ground);
}

void RegisterMaterial(TypeRegistry& types) {
    types.Add<Material::Finish>("Platform.Finish");
    types.Add<Material>("Platform.Material");
}

}  // namespace platform
