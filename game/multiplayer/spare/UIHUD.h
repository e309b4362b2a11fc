#pragma once

#include "game/base/Namespaces.h"
#include "platform/canvas/TextBox.h"
#include "sdk/controls/Slider.h"

namespace Game {

// Parts of the HUD. These components only refer to the objects that other code fills.

class UIInteraction : public Component {
public:
    static void Describe(TypeBuilder<UIInteraction>& type);
    Ref<SceneObject> _content;
    Ref<TextBox> _interactionText;
};

class UIHUD : public Component {
public:
    static void Describe(TypeBuilder<UIHUD>& type);
    Ref<Veltrane::UI::Slider> _nutritionSlider, _healthSlider;
    Ref<TextBox> _nutritionText, _healthText;
};

class UIInGame : public Component {
public:
    static void Describe(TypeBuilder<UIInGame>& type);
    Ref<SceneObject> _content;
};

}  // namespace Game
