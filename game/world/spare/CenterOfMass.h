#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Sets the center of mass of the Body on the same object.
class CenterOfMass : public Component {
public:
    static void Describe(TypeBuilder<CenterOfMass>& type);

    Vector3 center;
    Ref<SceneObject> centerOfMass;  ///< child at the center of mass; if it is set, `center` is ignored

    void OnCreate() override;
};

}  // namespace Game
