#include "platform/render/Light.h"

#include "platform/render/Stage.h"

namespace platform {

void Light::Describe(TypeBuilder<Light>& type) {
    type.Field("color", &Light::color).Field("ambient", &Light::ambient);
}

void Light::OnEnable() {
    Stage::Current().lights.push_back(this);
}

void Light::OnDisable() {
    std::erase(Stage::Current().lights, this);
}

}  // namespace platform
