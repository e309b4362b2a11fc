#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class ElementGroup;
}

namespace Game {

/// Fades in a sign when the camera is near and looks at it. The space key opens a panel with more
/// information.
class ProximityActivate : public Component {
public:
    static void Describe(TypeBuilder<ProximityActivate>& type);

    Ref<SceneObject> distanceActivator;  ///< the sign shows when `activator` is near this object
    /// Object that the activator has to look at; if null, `target` is used.
    Ref<SceneObject> lookAtActivator;
    float distance = 0;          ///< metres; `activator` must be closer than this to distanceActivator
    Ref<SceneObject> activator;  ///< object that comes near and looks; if null, the current camera is used
    bool activeState = false;
    Ref<ElementGroup> target;
    bool lookAtCamera = false, enableInfoPanel = false;
    Ref<SceneObject> infoIcon;
    Ref<ElementGroup> infoPanel;

    float alpha = -1;  ///< 1: fades in, -1: fades out
    Quaternion originRotation, targetRotation;

    void OnStart() override;
    void OnFrame() override;

private:
    bool IsTargetNear() const;
    void FadePanel(float seconds);
};

}  // namespace Game
