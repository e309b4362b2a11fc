/*
 * Shows a text and a lamp that is lit while the value is true; Renew copies both into the scene
 * body.
 */
#include "sdk/tester/BoolStatusDisplay.h"

#include "platform/elements/Bodies.h"
#include "platform/scene/SceneObject.h"
#include "sdk/tester/UIStyles.h"

namespace Veltrane::TesterGUI {

BoolStatusDisplay::BoolStatusDisplay(std::string text, bool value)
    : VisualElement(UIStyles::statusBox), text(std::move(text)), value(value) {}

void BoolStatusDisplay::SetValue(bool newValue) {
    value = newValue;
    Changed();
}

void BoolStatusDisplay::Renew(SceneObject& body) {
    VisualElement::Renew(body);
    platform::Elements::ShowText(body, "Words", text);
    // A body without this child shows only the text.
    if (auto light = body.FindChild("Lamp/On")) light->SetActive(value);
}

}  // namespace Veltrane::TesterGUI
