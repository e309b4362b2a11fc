#pragma once

#include "platform/scene/Component.h"

namespace platform {

/// Adapts the height of the TextBox on the same object to its text, at its current width. Stack and the lists
/// that show texts call Grow().
class GrowWithText : public Component {
public:
    void Grow();
};

}  // namespace platform
