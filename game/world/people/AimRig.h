#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Bends a person's upper body up and down, so that the weapon in his hand points where he aims.
class AimRig : public Component {
public:
    static void Describe(TypeBuilder<AimRig>& type);

    float weight = 0;  ///< share of `pitch` by which the body bends, 0 to 1
    float pitch = 0;   ///< degrees, positive downwards
    std::string bone = "spine";

    void OnLateFrame() override;

private:
    WeakRef<SceneObject> bent;
    float shown = 0;
};

}  // namespace Game
