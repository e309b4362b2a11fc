#include "platform/render/Light.h"

namespace platform {

void Light::Describe(TypeBuilder<Light>& type) {
    type.Field("color", &Light::color)
        .Field("strength", &Light::strength)
        .Field("above", &Light::above)
        .Field("below", &Light::below);
}

}  // namespace platform
