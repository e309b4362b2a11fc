#include "platform/render/Light.h"

#include "platform/render/Scenery.h"

namespace platform {

void Light::Describe(TypeBuilder<Light>& type) {
    type.Field("color", &Light::color)
        .Field("strength", &Light::strength)
        .Field("above", &Light::above)
        .Field("below", &Light::below);
}

void Light::OnEnable() {
    scenery = &Scenery::Current();
    scenery->lights.push_back(this);
}

void Light::OnDisable() { std::erase(scenery->lights, this); }

}  // namespace platform
