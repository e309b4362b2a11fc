#pragma once

#include "sdk/effects/Effector.h"
#include "sdk/effects/RenderInfo.h"

namespace Veltrane::Effects {

/// Base class of effectors that change how their object is drawn, for example its colour.
class RendererEffector : public Effector {
protected:
    Internal::RenderInfo* Renderer();  ///< null if no component draws the object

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
