#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class DestroyAfter : public Component {
public:
    static void Describe(TypeBuilder<DestroyAfter>& type);

    float time = 1;  ///< seconds from its start

    void OnStart() override;
};

}  // namespace Game
