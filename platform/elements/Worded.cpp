/*
 * Keeps a text and its font size, calls Changed() when they are set, and hands both to ShowText()
 * in Renew().
 */
#include "platform/elements/Worded.h"

#include "platform/elements/Bodies.h"

namespace platform::Elements {

void Worded::SetText(std::string value) {
    if (text == value) return;
    text = std::move(value);
    Changed();
}

void Worded::SetFontSize(int value) {
    fontSize = value;
    Changed();
}

void Worded::Renew(SceneObject& body) {
    Element::Renew(body);
    ShowText(body, WordsPath(), text, fontSize);
}

}  // namespace platform::Elements
