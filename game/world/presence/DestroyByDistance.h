#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Destroys its object when the player is farther away than `distance`.
class DestroyByDistance : public Component {
public:
    static void Describe(TypeBuilder<DestroyByDistance>& type);

    float distance = 100;  ///< metres from the player
    float interval = 1;    ///< seconds left until the next check (despite its name); checks once a second

    void OnFrame() override;
};

}  // namespace Game
