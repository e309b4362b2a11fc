#pragma once

#include "platform/elements/TextElement.h"

namespace platform::Elements {

/// A text. Its height adapts to the number of lines.
class Label : public TextElement {
public:
    explicit Label(std::string text = "", std::string templateName = "Label")
        : TextElement(std::move(templateName), std::move(text)) {}
};

}  // namespace platform::Elements
