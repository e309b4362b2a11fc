#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/Component.h"

namespace Game {

/// Plays the effect beside it whenever an upgrade rises.
class UpgradeEffects : public Component {
public:
    static void Describe(TypeBuilder<UpgradeEffects>&) {}
    void OnCreate() override;
};

}  // namespace Game
