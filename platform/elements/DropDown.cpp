#include "platform/elements/DropDown.h"

#include "platform/canvas/Button.h"
#include "platform/canvas/Rectangle.h"
#include "platform/elements/Bodies.h"
#include "platform/elements/Panel.h"

namespace platform::Elements {

void DropDown::Choose(size_t newIndex) {
    if (newIndex >= choices.size() || index == newIndex) return;
    index = newIndex;
    Changed();
    auto kept = shared_from_this();
    auto chosen = Value();
    ValueChanged.Raise(chosen);
}

void DropDown::DisconnectAll() {
    Element::DisconnectAll();
    ValueChanged.Clear();
}

void DropDown::Connect(SceneObject& body) {
    auto key = ButtonAt(body, "Field");
    if (key) connections.push_back(key->Clicked.Add([this] { OwnPanel()->ShowChoices(*this); }));
}

void DropDown::Renew(SceneObject& body) {
    Element::Renew(body);
    ShowText(body, "Words", text);
    ShowText(body, "Field/Text", Value());
    auto field = text.empty() ? body.FindChild("Field") : nullptr;
    if (field) Rectangle::Of(*field).SetAnchors({0, 0}, {1, 1});
}

}  // namespace platform::Elements
