#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Says where the weight of the body beside it is.
class CenterOfMass : public Component {
public:
    static void Describe(TypeBuilder<CenterOfMass>& type);

    Vector3 center;
    Ref<SceneObject> centerOfMass;  ///< a child that marks the place, in place of that

    void OnCreate() override;
};

}  // namespace Game
