#pragma once

#include "platform/cameras/CameraStage.h"
#include "platform/scene/Layers.h"

namespace platform {

/// Stays at an offset from the target.
class FollowStage : public CameraStage {
public:
    static void Describe(TypeBuilder<FollowStage>& type);

    Vector3 offset{0, 3, -6};
    bool turnsAlong = true;  ///< the offset turns with the target about the vertical axis
    float delay = 0.2f;      ///< seconds

    void Shape(CameraView& view, const CameraRig& rig, float seconds) override;
    void Cut() override { place.Forget(); }

private:
    DelayedPlace place;
};

/// Circles around the target; whoever turns the angle moves it.
class OrbitStage : public CameraStage {
public:
    static void Describe(TypeBuilder<OrbitStage>& type);

    float angle = 0;  ///< degrees clockwise; 0 is behind the target, which looks along z
    float distance = 6, height = 2;

    void Shape(CameraView& view, const CameraRig& rig, float seconds) override;
};

/// Looks over the shoulder of the target, along its forward axis.
class ThirdPersonStage : public CameraStage {
public:
    static void Describe(TypeBuilder<ThirdPersonStage>& type);

    Vector3 shoulder;    ///< in the target's space
    float distance = 4;  ///< behind that
    float tilt = 0;      ///< degrees that it looks further up than the target
    float delay = 0;     ///< seconds

    void Shape(CameraView& view, const CameraRig& rig, float seconds) override;
    void Cut() override { place.Forget(); }

private:
    DelayedPlace place;
};

/// Faces what the rig looks at.
class LookAtStage : public CameraStage {
public:
    static void Describe(TypeBuilder<LookAtStage>& type);

    Vector3 offset;
    float delay = 0;  ///< seconds

    void Shape(CameraView& view, const CameraRig& rig, float seconds) override;
    void Cut() override { place.Forget(); }

private:
    DelayedPlace place;
};

/// Keeps what stands still from hiding the target: comes closer at once, and goes back slowly. Trunks and
/// lamps are mostly gone too soon to jump for: only for one that stays it comes closer, gently.
/// With enough room to look for, it first turns up and aside around the target, away from both.
class KeepClearStage : public CameraStage {
public:
    static void Describe(TypeBuilder<KeepClearStage>& type);

    LayerMask layers = Layers::All;
    float height = 1.5f;  ///< of the point above the target that stays in sight
    float radius = 0.25f;
    float delay = 0.5f;  ///< seconds, on the way back
    float enough = 0;    ///< metres that it turns for; with 0 it only comes closer

    void Shape(CameraView& view, const CameraRig& rig, float seconds) override;
    void Cut() override {
        missing = hidden = 0;
        isTurned = false;
    }

private:
    struct Turn {
        float up = 0, aside = 0;  ///< degrees
        bool hasRoom = false;     ///< enough, once it has turned so far
    };
    Turn FindRoom(const Vector3& from, const Vector3& way) const;
    void TurnAway(CameraView& view, const Vector3& from, float seconds);

    Turn turn;
    bool isTurned = false;  ///< as far as it wants: not after a cut
    float missing = 0;      ///< metres that it is too close
    float hidden = 0;       ///< seconds for which something slim has been behind the target
};

/// Looks neither too steeply up nor down.
class PitchLockStage : public CameraStage {
public:
    static void Describe(TypeBuilder<PitchLockStage>& type);

    float lowest = -70, highest = 70;  ///< degrees; looking down counts up

    void Shape(CameraView& view, const CameraRig& rig, float seconds) override;
};

}  // namespace platform
