#pragma once

#include "sdk/effects/Effector.h"
#include "sdk/effects/RenderInfo.h"

namespace Veltrane::Effects {

/// Base of effectors that change the look of their object, for example its colour.
class RendererEffector : public Effector {
protected:
    Internal::RenderInfo* Renderer();  ///< null when the object has nothing that draws it

private:
    std::unique_ptr<Internal::RenderInfo> renderer;
};

/// Fades its object in or out.
class AlphaEffector : public EffectorWith<RendererEffector, Internal::AlphaEffectorData> {
public:
    void ProcessPlayForward(float t, bool transition) override;
    void ProcessPlayReversed(float t, bool transition) override { ProcessPlayForward(1 - t, transition); }
    void Reset() override { ProcessPlayForward(0, false); }
};

}  // namespace Veltrane::Effects
