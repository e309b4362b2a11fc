#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Animator;
class TextBox;
}  // namespace platform

namespace Game {

/// Shows a vehicle's name for a moment.
class CarNameInfo : public Component {
public:
    static void Describe(TypeBuilder<CarNameInfo>& type);

    Ref<TextBox> carNameText;
    Ref<Animator> animator;

    void SetUpCarNameText(std::string carName);
};

}  // namespace Game
