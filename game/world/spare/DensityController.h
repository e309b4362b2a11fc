#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class TextBox;
}

namespace Veltrane::UI {
class Slider;
}

namespace Game {

/// A panel that shows the number of cars in the traffic and lets the player change it.
class DensityController : public Component {
public:
    static void Describe(TypeBuilder<DensityController>& type);

    Ref<TextBox> poolSizeText, densityText, activeText;
    Ref<Veltrane::UI::Slider> densitySlider;

    void SetDensity();

    void OnEnable() override;
    void OnStart() override;

private:
    static Routine UpdateText(DensityController& self);
};

}  // namespace Game
