#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Destroys its object some time after it starts.
class DestroyAfter : public Component {
public:
    static void Describe(TypeBuilder<DestroyAfter>& type);

    float time = 1;  ///< seconds until the object is destroyed

    void OnStart() override;
};

}  // namespace Game
