#pragma once

#include "platform/elements/Element.h"

namespace platform::Elements {

/// Base class of elements with a text. The text is shown by the object at WordsPath() in the template.
class Worded : public Element {
public:
    const std::string& Text() const { return text; }
    void SetText(std::string value);
    void SetFontSize(int value);  ///< replaces the template's size

protected:
    Worded(std::string look, std::string text) : Element(std::move(look)), text(std::move(text)) {}
    void Renew(SceneObject& body) override;
    virtual std::string_view WordsPath() const { return "Words"; }

private:
    std::string text;
    int fontSize = 0;
};

}  // namespace platform::Elements
