#pragma once

#include "sdk/effects/TransformEffector.h"

namespace Veltrane::Effects {

/// Shakes its object by chance, less and less. Each octave leads to a new place near that at rest.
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
