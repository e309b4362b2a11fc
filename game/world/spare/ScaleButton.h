#pragma once

#include "game/base/Namespaces.h"
#include "platform/animation/Curve.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Scales its object along a curve, in a loop.
class ScaleButton : public Component {
public:
    static void Describe(TypeBuilder<ScaleButton>& type);

    Curve animCurve;  ///< factor for the original scale, by the time in seconds
    float curveDuration = 1.5f;
    float deltaStartTime = 0;
    Vector3 defScale{1, 1, 1};
    bool useIndependentTime = false;  ///< continue while the game time stands still
    float startTime = 0, timeScaleFactor = 1;
    bool awaked = false, playOnce = false;
    double playOnceStartTime = 0;

    void Enable() { Begin(true); }
    void Disable() { Begin(false); }
    void Reset();  ///< stops and restores the original scale
    void PlayOnce();

    void OnCreate() override { Awake(); }
    void OnFrame() override;

private:
    void Awake();
    void Begin(bool isEnabled);
};

}  // namespace Game
