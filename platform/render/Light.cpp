#include "platform/render/Light.h"

#include "platform/core/TypeRegistry.h"

namespace platform {

void Light::Describe(TypeBuilder<Light>& type) {
    type.Field<&Light::color>().Field<&Light::strength>().Field<&Light::above>().Field<&Light::below>();
}

void RegisterLight(TypeRegistry& types) { AddComponent<Light>(types, "Platform.Light"); }

}  // namespace platform
