#pragma once

#include <functional>

#include "platform/core/Signal.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::UI {

/// Something on the screen that can be shown and hidden. See UIElement for the states.
class IUIElement {
public:
    using Callback = std::function<void()>;

    virtual ~IUIElement() = default;

    virtual Signal<>& Initialized() = 0;
    virtual Signal<>& Deinitialized() = 0;
    virtual Signal<>& Shown() = 0;
    virtual Signal<>& Hidden() = 0;
    virtual Signal<>& Enabled() = 0;
    virtual Signal<>& Disabled() = 0;
    virtual Signal<>& WillShow() = 0;
    virtual Signal<>& WillHide() = 0;

    virtual bool IsEnabled() const = 0;  ///< false until fully visible, although it takes input before
    virtual bool IsShowing() const = 0;
    virtual bool IsHiding() const = 0;
    virtual bool IsVisible() const = 0;
    virtual bool IsHidden() const = 0;
    virtual bool IsRegisteredInShowQueue() const = 0;
    virtual bool IsRegisteredInHideQueue() const = 0;
    bool IsDisabled() const { return !IsEnabled(); }
    bool IsInTransition() const { return IsShowing() || IsHiding(); }

    /// A window can't take the focus, or the top of the history, from a window with a higher value.
    virtual int HierarchyPower() const = 0;

    /// `success` or `fail` is called when the request ends. Neither is called if the queue drops the request
    /// because a later one undoes it, see UITask.
    virtual void Show(Callback success = {}, Callback fail = {}) = 0;
    virtual void ShowWithoutTransition(Callback success = {}, Callback fail = {}) = 0;
    virtual void Hide(Callback success = {}, Callback fail = {}) = 0;
    virtual void HideWithoutTransition(Callback success = {}, Callback fail = {}) = 0;
    virtual void Enable() = 0;
    virtual void Disable() = 0;
};

}  // namespace Veltrane::UI
