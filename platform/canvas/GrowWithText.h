#pragma once

#include "platform/scene/Component.h"

namespace platform {

/// Beside a text box in a stack: makes it as high as its lines in its present width.
class GrowWithText : public Component {
public:
    void Grow();
};

}  // namespace platform
