#pragma once

#include "game/base/Namespaces.h"
#include "platform/animation/Curve.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Lets its object grow and shrink along a curve, again and again.
class ScaleButton : public Component {
public:
    static void Describe(TypeBuilder<ScaleButton>& type);

    Curve animCurve;  ///< how large it is, by seconds
    float curveDuration = 1.5f;
    float deltaStartTime = 0;
    Vector3 defScale{1, 1, 1};
    bool useIndependentTime = false;  ///< goes on while the game stands still
    float startTime = 0, timeScaleFactor = 1;
    bool awaked = false, playOnce = false;
    double playOnceStartTime = 0;

    void Enable() { Begin(true); }
    void Disable() { Begin(false); }
    void Reset();  ///< stops, as large as at first
    void PlayOnce();

    void OnCreate() override { Awake(); }
    void OnFrame() override;

private:
    void Awake();
    void Begin(bool isEnabled);
};

}  // namespace Game
