#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "platform/scene/Component.h"

namespace Game {

/// Moves its object to the layer `layerName` when it starts.
class SetLayer : public Component {
public:
    static void Describe(TypeBuilder<SetLayer>& type);

    std::string layerName = "Default";

    void OnStart() override;
};

}  // namespace Game
