#pragma once

#include <string>

#include "sdk/ui/CallArgs.h"
#include "sdk/ui/IUIElement.h"

namespace platform {
class Canvas;
}

namespace Veltrane::UI {

/// A screen, dialog or overlay, known by its key.
class IWindow : public virtual IUIElement {
public:
    virtual const std::string& Key() const = 0;
    virtual const std::string& SourceScene() const = 0;  ///< empty for windows that outlive scenes
    virtual int RenderLayer() const = 0;
    virtual int RenderOffset() const = 0;  ///< orders windows of one layer
    virtual platform::Canvas* Canvas() const = 0;
    virtual const std::string& Group() const = 0;
    virtual Signal<const std::string&, const std::string&>& KeyChanged() = 0;  ///< old key, new key

    /// Takes it out of focus and history, whatever it is doing.
    virtual void Drop() = 0;
};

/// Takes part in the focus stack.
class IFocusable : public virtual IWindow {
public:
    virtual Signal<>& Focused() = 0;
    virtual Signal<>& Unfocused() = 0;
    virtual bool IsFocused() const = 0;
    virtual void Focus() = 0;    ///< for the hierarchy
    virtual void Unfocus() = 0;  ///< for the hierarchy
};

/// Takes part in the back history.
class IHistoryTrigger : public virtual IWindow {
public:
    /// It is the top no more: it makes room, then lets the new top go on.
    virtual void ReactOnShowCall(IHistoryTrigger& newTopWindow, Callback continueTransition,
                                 Callback failAction) = 0;
    /// It is the top again.
    virtual void ReactOnHideCall(IHistoryTrigger& previousTopWindow) = 0;
    virtual bool SupportsSimultaneousTransition() const = 0;
    virtual bool HidesWhenNextWindowShows() const = 0;
};

}  // namespace Veltrane::UI
