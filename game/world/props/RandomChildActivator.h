#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/Component.h"

namespace Game {

/// Shows one of its object's children, chosen at random each time the object is activated.
class RandomChildActivator : public Component {
public:
    static void Describe(TypeBuilder<RandomChildActivator>&) {}
    void OnEnable() override;
};

}  // namespace Game
