#pragma once

#include "sdk/effects/TransformEffector.h"

namespace Veltrane::Effects {

/// Moves its object between its normal position and another one, which may lie just outside the screen.
class SlideEffector : public EffectorWith<TransformEffector, Internal::SlideEffectorData> {
public:
    void ProcessPlayForward(float t, bool transition) override;
    void ProcessPlayReversed(float t, bool transition) override;
    void Reset() override;

private:
    void Recalculate();
    Vector3 OffScreenPosition() const;
    void MoveTo(float share);  ///< 0 moves to the normal position, 1 to originPosition

    Vector3 originPosition;  ///< relative to the normal position
    bool isCalculated = false;
};

}  // namespace Veltrane::Effects
