#pragma once

#include "sdk/effects/Effector.h"
#include "sdk/effects/RenderInfo.h"

namespace Veltrane::Effects {

/// Changes how its object is drawn.
class RendererEffector : public Effector {
protected:
    Internal::RenderInfo* Renderer();  ///< found on first use; none when nothing draws the object

private:
    std::unique_ptr<Internal::RenderInfo> renderer;
};

/// Fades its object.
class AlphaEffector : public EffectorWith<RendererEffector, Internal::AlphaEffectorData> {
public:
    void ProcessPlayForward(float t, bool transition) override;
    void ProcessPlayReversed(float t, bool transition) override { ProcessPlayForward(1 - t, transition); }
    void Reset() override { ProcessPlayForward(0, false); }
};

}  // namespace Veltrane::Effects
