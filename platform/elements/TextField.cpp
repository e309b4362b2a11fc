/*
 * Keeps the field's text and the body's TextEntry equal in both directions: typing calls SetText,
 * and Renew enters a text that was set by code.
 */
#include "platform/elements/TextField.h"

#include "platform/canvas/TextEntry.h"
#include "platform/elements/Bodies.h"
#include "platform/scene/SceneObject.h"

namespace platform::Elements {

void TextField::SetText(std::string value) {
    // Also ends the circle if a handler sets the same text again.
    if (text == value) return;
    text = std::move(value);
    Changed();
    auto kept = shared_from_this();
    auto told = text;  // a copy, because handlers may change `text`
    TextChanged.Raise(told);
}

void TextField::DisconnectAll() {
    Element::DisconnectAll();
    TextChanged.Clear();
}

void TextField::Connect(SceneObject& body) {
    auto entry = PartOf(body, "Field").Find<TextEntry>();
    if (entry) connections.push_back(entry->Typed.Add([this](const std::string& typed) { SetText(typed); }));
}

void TextField::Renew(SceneObject& body) {
    Element::Renew(body);
    ShowText(body, "Words", label);
    auto entry = PartOf(body, "Field").Find<TextEntry>();
    // Text that the player has just typed is already in the entry, so it isn't entered again.
    if (entry && entry->EnteredText() != text) entry->Enter(text);
}

}  // namespace platform::Elements
