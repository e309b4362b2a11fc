#pragma once

#include "platform/elements/Element.h"

namespace platform::Elements {

/// Its elements lie side by side, all equally broad.
class Row : public Element {
public:
    explicit Row(std::string look = "Row") : Element(std::move(look)) {}

protected:
    void Renew(SceneObject& body) override;
};

}  // namespace platform::Elements
