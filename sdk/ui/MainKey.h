#pragma once

#include "platform/scene/SceneObject.h"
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

}  // namespace Veltrane::UI
