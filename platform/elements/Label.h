#pragma once

#include "platform/elements/Worded.h"

namespace platform::Elements {

/// A text. Its height adapts to the number of lines.
class Label : public Worded {
public:
    explicit Label(std::string text = "", std::string look = "Label")
        : Worded(std::move(look), std::move(text)) {}
};

}  // namespace platform::Elements
