#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Ends its object when the player has left it behind. It looks once a second.
class DestroyByDistance : public Component {
public:
    static void Describe(TypeBuilder<DestroyByDistance>& type);

    float distance = 100;  ///< metres
    float interval = 1;    ///< seconds to the next look

    void OnFrame() override;
};

}  // namespace Game
