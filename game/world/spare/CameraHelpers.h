#pragma once

#include "game/base/Namespaces.h"
#include "platform/cameras/CameraRig.h"

// Small components that move or limit cameras.

namespace Game {

/// Limits the x component of the rotation of the CameraRig beside it. That is a component of a quaternion,
/// between -1 and 1, not an angle.
class LockCamera : public Component, public CameraStage {
public:
    static void Describe(TypeBuilder<LockCamera>& type);

    float m_MinXRotation = -70, m_MaxXRotation = 70;

    void Shape(CameraView& view, const CameraRig& rig, float seconds) override;
};

/// Lets the camera circle slowly around its target.
class CameraOrbital : public Component {
public:
    static void Describe(TypeBuilder<CameraOrbital>& type);

    Ref<CameraRig> vcam;

    void OnFrame() override;
};

/// Turns its object towards the active camera.
class LookAt : public Component {
public:
    static void Describe(TypeBuilder<LookAt>&) {}

    void OnFrame() override;
};

/// Gives its object the position and rotation of `target`.
class FollowTarget : public Component {
public:
    static void Describe(TypeBuilder<FollowTarget>& type);

    Ref<SceneObject> target;

    void OnFrame() override;
};

}  // namespace Game
