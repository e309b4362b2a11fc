#include "platform/render/Sky.h"

#include "platform/render/Scenery.h"

namespace platform {

void Sky::Describe(TypeBuilder<Sky>& type) {
    type.Field("top", &Sky::top).Field("horizon", &Sky::horizon).Field("fog", &Sky::fog);
}

void Sky::OnEnable() {
    scenery = &Scenery::Current();
    scenery->skies.push_back(this);
}

void Sky::OnDisable() { std::erase(scenery->skies, this); }

}  // namespace platform
