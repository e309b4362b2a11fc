#pragma once

#include "platform/canvas/PointerEvent.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::UI {

/// Marks the main button of a window: Enter and Space press it as soon as the window is open, see KeyChoice.
class MainKey : public Component {};

/// Marks a button that no key may press by accident, for example one that pays. Implement it in a component
/// on the button or below it. The button is marked while that component is active. See KeyChoice.
class INeedsIntent {
public:
    virtual ~INeedsIntent() = default;
};

/// Interface of controls that use arrow keys themselves, for example a slider. See KeyChoice.
class ITakesArrows {
public:
    virtual ~ITakesArrows() = default;
    /// Called on the marked control when an arrow key is struck. Returns false if the control has no use for
    /// this direction: then the key moves the mark.
    virtual bool TakeArrow(platform::MoveDirection direction) = 0;
};

}  // namespace Veltrane::UI
