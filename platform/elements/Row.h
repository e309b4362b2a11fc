#pragma once

#include "platform/elements/Element.h"

namespace platform::Elements {

/// Arranges its children side by side, all with the same width.
class Row : public Element {
public:
    explicit Row(std::string templateName = "Row") : Element(std::move(templateName)) {}

protected:
    void Renew(SceneObject& body) override;
};

}  // namespace platform::Elements
