#include "platform/elements/Button.h"

#include "platform/canvas/Button.h"
#include "platform/elements/Bodies.h"

namespace platform::Elements {

void Button::Click() {
    auto kept = shared_from_this();  // a handler may remove this button
    if (IsEnabled()) Clicked.Raise();
}

void Button::DisconnectAll() {
    Element::DisconnectAll();
    Clicked.Clear();
}

void Button::Connect(SceneObject& body) {
    if (auto key = ButtonAt(body, "")) connections.push_back(key->Clicked.Add([this] { Click(); }));
}

}  // namespace platform::Elements
