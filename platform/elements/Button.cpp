#include "platform/elements/Button.h"

#include "platform/canvas/Button.h"
#include "platform/elements/Bodies.h"

namespace platform::Elements {

void Button::SetText(std::string value) {
    if (text == value) return;
    text = std::move(value);
    Changed();
}

void Button::SetFontSize(int value) {
    fontSize = value;
    Changed();
}

void Button::Click() {
    auto kept = shared_from_this();  // it may take itself away
    if (IsEnabled()) Clicked.Raise();
}

void Button::Dismantle() {
    Element::Dismantle();
    Clicked.Clear();
}

void Button::Connect(SceneObject& body) {
    if (auto key = KeyOf(body, "")) connections.push_back(key->Clicked.Add([this] { Click(); }));
}

void Button::Renew(SceneObject& body) {
    Element::Renew(body);
    ShowText(body, "Words", text, fontSize);
}

}  // namespace platform::Elements
