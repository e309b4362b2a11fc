#pragma once

#include <vector>

#include "sdk/effects/TransformEffector.h"

namespace Veltrane::Effects {

/// Turns its object, by any number of degrees.
class RotateEffector : public EffectorWith<TransformEffector, Internal::RotateEffectorData> {
public:
    bool AssignData(std::shared_ptr<Internal::EffectorData> newData) override;
    void ProcessPlayForward(float t, bool transition) override;
    void ProcessPlayReversed(float t, bool transition) override { ProcessPlayForward(1 - t, transition); }
    void Reset() override { BuildControlPoints(); }

private:
    void BuildControlPoints();
    std::vector<Quaternion>
        controlPoints;  ///< near enough to each other for the short way to be the right one
};

}  // namespace Veltrane::Effects
