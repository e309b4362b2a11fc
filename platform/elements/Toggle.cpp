/*
 * Switches a value at each click on the body and shows it with two objects, "Box/On" and
 * "Box/Off", of which one is active at a time.
 */
#include "platform/elements/Toggle.h"

#include "platform/canvas/Button.h"
#include "platform/elements/Bodies.h"
#include "platform/scene/SceneObject.h"

namespace platform::Elements {

void Toggle::SetValue(bool value) {
    if (isOn == value) return;
    isOn = value;
    Changed();
    // Keeps the toggle alive if a handler releases its last pointer. shared_from_this() throws if
    // no shared pointer owns the toggle.
    auto kept = shared_from_this();
    ValueChanged.Raise(value);
}

void Toggle::DisconnectAll() {
    Element::DisconnectAll();
    ValueChanged.Clear();
}

void Toggle::Connect(SceneObject& body) {
    if (auto key = ButtonAt(body, "")) connections.push_back(key->Clicked.Add([this] { SetValue(!isOn); }));
}

void Toggle::Renew(SceneObject& body) {
    TextElement::Renew(body);
    for (auto [path, isSeen] : {std::pair("Box/On", isOn), std::pair("Box/Off", !isOn)}) {
        if (auto light = body.FindChild(path)) light->SetActive(isSeen);
    }
}

}  // namespace platform::Elements
