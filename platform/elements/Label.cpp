/*
 * Keeps a label's text and font size. The setters store a value and call Changed; Renew writes
 * both to "Words".
 */
#include "platform/elements/Label.h"

#include "platform/elements/Bodies.h"

namespace platform::Elements {

void Label::SetText(std::string value) {
    if (text == value) return;
    text = std::move(value);
    Changed();
}

void Label::SetFontSize(int value) {
    fontSize = value;
    Changed();
}

void Label::Renew(SceneObject& body) {
    Element::Renew(body);
    ShowText(body, "Words", text, fontSize);
}

}  // namespace platform::Elements
