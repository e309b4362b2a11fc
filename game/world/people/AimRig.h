#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Bends the upper body so that the weapon in hand points where one aims, up and down.
class AimRig : public Component {
public:
    static void Describe(TypeBuilder<AimRig>& type);

    float weight = 0;  ///< 0 to 1
    float pitch = 0;   ///< degrees; looking down counts up
    std::string bone = "spine";

    void OnLateFrame() override;

private:
    WeakRef<SceneObject> bent;
    float shown = 0;
};

}  // namespace Game
