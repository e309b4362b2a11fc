#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Animator;
}

namespace Game {

/// Shows a vehicle's name for some seconds, then destroys its object.
class CarNameInfo : public Component {
public:
    static void Describe(TypeBuilder<CarNameInfo>& type);

    Ref<SceneObject> carNameText;  ///< object with a text of any kind, see ShowTextOn()
    Ref<Animator> animator;

    void SetUpCarNameText(const std::string& carName);
};

}  // namespace Game
