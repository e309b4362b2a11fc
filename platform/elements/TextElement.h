#pragma once

#include "platform/elements/Element.h"

namespace platform::Elements {

/// Base class of elements with a text. The text is shown by the object at TextPath() in the template.
class TextElement : public Element {
public:
    const std::string& Text() const { return text; }
    void SetText(std::string value);
    void SetFontSize(int value);  ///< replaces the template's size

protected:
    TextElement(std::string templateName, std::string text)
        : Element(std::move(templateName)), text(std::move(text)) {}
    void Renew(SceneObject& body) override;
    virtual std::string_view TextPath() const { return "Words"; }

private:
    std::string text;
    int fontSize = 0;
};

}  // namespace platform::Elements
