/*
 * Scales its object between two sizes. Reverse play is forward play with 1 - t, and a reset shows
 * the start scale.
 */
#pragma once

#include "sdk/effects/TransformEffector.h"

namespace Veltrane::Effects {

class ScaleEffector : public EffectorWith<TransformEffector, Internal::ScaleEffectorData> {
public:
    void ProcessPlayForward(float t, bool transition) override;
    void ProcessPlayReversed(float t, bool transition) override { ProcessPlayForward(1 - t, transition); }
    void Reset() override { ProcessPlayForward(0, false); }
};

}  // namespace Veltrane::Effects
