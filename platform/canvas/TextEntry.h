#pragma once

#include <string>

#include "platform/core/Signal.h"

namespace platform {

/// Implemented by components that a player writes in, for those who don't know more of them.
class TextEntry {
public:
    virtual ~TextEntry() = default;
    virtual std::string EnteredText() const = 0;
    virtual void Enter(const std::string& text) = 0;  ///< in place of what is there
    Signal<const std::string&> Typed;                 ///< at each change
};

}  // namespace platform
