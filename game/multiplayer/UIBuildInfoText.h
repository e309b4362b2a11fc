#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/Component.h"

namespace Game {

/// Has the label beside it tell which version this is.
class UIBuildInfoText : public Component {
public:
    static void Describe(TypeBuilder<UIBuildInfoText>&) {}
    void OnCreate() override;
};

}  // namespace Game
