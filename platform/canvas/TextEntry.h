#pragma once

#include <string>

#include "platform/core/Signal.h"

namespace platform {

/// Interface of text fields. It lets code use a text field that a higher module implements.
class TextEntry {
public:
    virtual ~TextEntry() = default;
    virtual std::string EnteredText() const = 0;
    virtual void Enter(const std::string& text) = 0;  ///< replaces the text
    Signal<const std::string&> Typed;                 ///< raised at each change, with the new text
};

}  // namespace platform
