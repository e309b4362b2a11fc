#pragma once

#include "sdk/effects/Effector.h"

namespace Veltrane::Effects {

/// Base of effectors that start something, for example a sound. They start it once when the effect's progress
/// rises above 0, and again only after the progress was back at 0. In effects with the mode TransitionShow or
/// TransitionHide they start it once at the beginning of that transition.
class PlayOnceEffector : public Effector {
public:
    void ProcessPlayForward(float t, bool transition) override;
    void ProcessPlayReversed(float t, bool transition) override { ProcessPlayForward(t, transition); }
    void BeginTransition(bool takesPart) override;
    void Reset() override;

protected:
    virtual bool Play() = 0;  ///< returns false on failure; it is then called again in the next frame
    virtual void Stop() = 0;

private:
    bool hasPlayed = false;
    bool followsTransitions = false;  ///< set by BeginTransition(); the effect's progress is then ignored
};

}  // namespace Veltrane::Effects
