#pragma once

#include "game/base/Namespaces.h"
#include "platform/cameras/CameraRig.h"

// Small components that move or limit cameras.

namespace Game {

/// Stands beside a rig and keeps the last look within limits: of the x component of its quaternion.
class LockCamera : public Component, public CameraStage {
public:
    static void Describe(TypeBuilder<LockCamera>& type);

    float m_MinXRotation = -70, m_MaxXRotation = 70;

    void Shape(CameraView& view, const CameraRig& rig, float seconds) override;
};

/// Circles slowly.
class CameraOrbital : public Component {
public:
    static void Describe(TypeBuilder<CameraOrbital>& type);

    Ref<CameraRig> vcam;

    void OnFrame() override;
};

/// Faces the active camera.
class LookAt : public Component {
public:
    static void Describe(TypeBuilder<LookAt>&) {}

    void OnFrame() override;
};

/// Is where another object is.
class FollowTarget : public Component {
public:
    static void Describe(TypeBuilder<FollowTarget>& type);

    Ref<SceneObject> target;

    void OnFrame() override;
};

}  // namespace Game
