#pragma once

#include <string>

#include "sdk/ui/CallArgs.h"
#include "sdk/ui/IUIElement.h"

namespace platform {
class Canvas;
}

namespace Veltrane::UI {

/// A screen, dialog or overlay. Its key identifies it.
class IWindow : public virtual IUIElement {
public:
    virtual const std::string& Key() const = 0;
    /// Name of the scene with which the window is unloaded. Empty if it doesn't belong to a scene.
    virtual const std::string& SourceScene() const = 0;
    virtual int RenderLayer() const = 0;   ///< windows in higher layers are drawn above those in lower ones
    virtual int RenderOffset() const = 0;  ///< sorts windows of the same layer: the highest is drawn on top
    virtual platform::Canvas* Canvas() const = 0;
    virtual const std::string& Group() const = 0;
    virtual Signal<const std::string&, const std::string&>& KeyChanged() = 0;  ///< old key, new key

    /// Hides the window without waiting in the queue, and removes it from the focus stack and the history.
    virtual void Drop() = 0;
};

/// A window that can have the focus. Only the top window of the FocusStack has it.
class IFocusable : public virtual IWindow {
public:
    virtual Signal<>& Focused() = 0;
    virtual Signal<>& Unfocused() = 0;
    virtual bool IsFocused() const = 0;
    virtual void Focus() = 0;    ///< only called by the FocusStack
    virtual void Unfocus() = 0;  ///< only called by the FocusStack
};

/// A window that can be in the BackHistory, the stack of windows through which the back key returns.
class IHistoryTrigger : public virtual IWindow {
public:
    /// Called when `newTopWindow` is put above this window in the history. This window has to hide and then
    /// call `continueTransition`, which shows the new window. If this window is shown again in the meantime,
    /// it has to call `failAction`, which cancels the show of the new window.
    virtual void ReactOnShowCall(IHistoryTrigger& newTopWindow, Callback continueTransition,
                                 Callback failAction) = 0;
    /// Called when the top window hides and this one becomes the top again.
    virtual void ReactOnHideCall(IHistoryTrigger& previousTopWindow) = 0;
    virtual bool SupportsSimultaneousTransition() const = 0;
    virtual bool HidesWhenNextWindowShows() const = 0;
};

}  // namespace Veltrane::UI
