#pragma once

#include "sdk/effects/Effector.h"

namespace Veltrane::Effects {

/// Starts something as soon as the effect leaves its beginning, and once more after it was back there. In an
/// effect for shows or for hides alone, once at the start of each.
class PlayOnceEffector : public Effector {
public:
    void ProcessPlayForward(float t, bool transition) override;
    void ProcessPlayReversed(float t, bool transition) override { ProcessPlayForward(t, transition); }
    void BeginTransition(bool takesPart) override;
    void Reset() override;

protected:
    virtual bool Play() = 0;  ///< false when it could not: the next call tries again
    virtual void Stop() = 0;

private:
    bool hasPlayed = false;
    bool followsTransitions = false;
};

}  // namespace Veltrane::Effects
