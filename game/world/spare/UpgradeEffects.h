#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/Component.h"

namespace Game {

/// Plays the Effect on the same object when an upgrade reaches a new level.
class UpgradeEffects : public Component {
public:
    static void Describe(TypeBuilder<UpgradeEffects>&) {}
    void OnCreate() override;
};

}  // namespace Game
