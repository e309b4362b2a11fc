#pragma once

#include "sdk/effects/TransformEffector.h"

namespace Veltrane::Effects {

/// Moves its object between its place at rest and another one, which may lie just outside the screen.
class SlideEffector : public EffectorWith<TransformEffector, Internal::SlideEffectorData> {
public:
    void ProcessPlayForward(float t, bool transition) override;
    void ProcessPlayReversed(float t, bool transition) override;
    void Reset() override;

private:
    void Recalculate();
    Vector3 OffScreenPosition() const;
    void MoveTo(float share);  ///< of the way from the rest to the origin

    Vector3 originPosition;  ///< seen from the place at rest
    bool isCalculated = false;
};

}  // namespace Veltrane::Effects
