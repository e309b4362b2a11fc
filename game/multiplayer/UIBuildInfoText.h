#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/Component.h"

namespace Game {

/// Shows the game's version in the TextBox on the same object.
class UIBuildInfoText : public Component {
public:
    static void Describe(TypeBuilder<UIBuildInfoText>&) {}
    void OnCreate() override;
};

}  // namespace Game
