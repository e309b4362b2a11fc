#pragma once

#include <vector>

#include "sdk/effects/TransformEffector.h"

namespace Veltrane::Effects {

/// Rotates its object, also by more than 180 degrees.
class RotateEffector : public EffectorWith<TransformEffector, Internal::RotateEffectorData> {
public:
    bool AssignData(std::shared_ptr<Internal::EffectorData> newData) override;
    void ProcessPlayForward(float t, bool transition) override;
    void ProcessPlayReversed(float t, bool transition) override { ProcessPlayForward(1 - t, transition); }
    void Reset() override { BuildControlPoints(); }

private:
    void BuildControlPoints();
    /// Rotations on the way from start to target. They are less than 180 degrees apart, so that interpolating
    /// between two of them turns the right way.
    std::vector<Quaternion> controlPoints;
};

}  // namespace Veltrane::Effects
