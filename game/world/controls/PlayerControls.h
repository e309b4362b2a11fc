#pragma once

#include "game/Namespaces.h"
#include "platform/core/Signal.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Shows the controls that fit: for walking or for driving.
class PlayerControls : public Component {
public:
    static void Describe(TypeBuilder<PlayerControls>& type);

    Ref<SceneObject> onFoot, atTheWheel;

    void OnStart() override;

private:
    void Show(bool isInVehicle);

    ScopedConnection gettingInOrOut;
};

}  // namespace Game
