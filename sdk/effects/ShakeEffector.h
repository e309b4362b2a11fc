#pragma once

#include "sdk/effects/TransformEffector.h"

namespace Veltrane::Effects {

/// Shakes its object randomly around its normal pose, with decreasing strength. The effect's time is divided
/// into octaves; in each, the object moves to a new random pose.
class ShakeEffector : public EffectorWith<TransformEffector, Internal::ShakeEffectorData> {
public:
    void ProcessPlayForward(float t, bool transition) override;
    void ProcessPlayReversed(float t, bool transition) override;
    void Reset() override;

private:
    void UpdateShake(float progress, bool reverse);
    void RecalculateShake(float progress);
    void ComeToRest();

    int currentOctave = 0;
    Vector3 lastPositionOnSphere, lastRotationSigns;
    Vector3 positionOriginPoint, positionTargetPoint;
    Quaternion rotationOrigin, rotationTarget;
};

}  // namespace Veltrane::Effects
