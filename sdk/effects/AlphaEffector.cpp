/*
 * Fades an object by interpolating its alpha between the two values in the effector's data.
 */
#include "sdk/effects/AlphaEffector.h"

#include <algorithm>

namespace Veltrane::Effects {

Internal::RenderInfo* RendererEffector::Renderer() {
    if (!renderer) renderer = Internal::RenderInfo::Of(Owner());
    return renderer.get();
}

void AlphaEffector::ProcessPlayForward(float t, bool) {
    auto start = Data().StartAlpha(), end = Data().EndAlpha();
    // The clamp stops a curve that overshoots: from 0.2 to 0.8, t = 1.5 gives 0.8, not 1.1.
    if (auto info = Renderer()) info->SetAlpha(start + std::clamp(t, 0.0f, 1.0f) * (end - start));
}

void RegisterAlphaEffector(TypeRegistry& types) {
    AddComponent<AlphaEffector, Effector>(types, "Veltrane.Effects.AlphaEffector");
}

}  // namespace Veltrane::Effects
