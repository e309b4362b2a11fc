/*
 * Keeps a text and its font size. The setters store a value and call Changed; Renew writes both to
 * the object at TextPath().
 */
#include "platform/elements/TextElement.h"

#include "platform/elements/Bodies.h"

namespace platform::Elements {

void TextElement::SetText(std::string value) {
    if (text == value) return;
    text = std::move(value);
    Changed();
}

void TextElement::SetFontSize(int value) {
    fontSize = value;
    Changed();
}

void TextElement::Renew(SceneObject& body) {
    Element::Renew(body);
    ShowText(body, TextPath(), text, fontSize);
}

}  // namespace platform::Elements
