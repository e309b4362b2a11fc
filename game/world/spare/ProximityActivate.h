#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class ElementGroup;
}

namespace Game {

/// Fades a sign in for whoever comes near and looks at it. The space key opens what else there is to read.
class ProximityActivate : public Component {
public:
    static void Describe(TypeBuilder<ProximityActivate>& type);

    Ref<SceneObject> distanceActivator;  ///< that one has to come near
    Ref<SceneObject> lookAtActivator;    ///< and to look at; the target when it is not set
    float distance = 0;                  ///< metres
    Ref<SceneObject> activator;          ///< who; the camera when it is not set
    bool activeState = false;
    Ref<ElementGroup> target;
    bool lookAtCamera = false, enableInfoPanel = false;
    Ref<SceneObject> infoIcon;
    Ref<ElementGroup> infoPanel;

    float alpha = -1;  ///< which way it fades
    Quaternion originRotation, targetRotation;

    void OnStart() override;
    void OnFrame() override;

private:
    bool IsTargetNear() const;
    void FadePanel(float seconds);
};

}  // namespace Game
