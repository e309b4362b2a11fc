/*
 * Ties the focus to showing, hiding and clicking. These requests go to the hierarchy's focus
 * stack, which calls back Focus() and Unfocus() to change the flag and raise the signals. Without
 * a parent hierarchy, the window still shows and hides, but the stack isn't told.
 */
#include "sdk/ui/FocusableWindow.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/ui/Hierarchy.h"

namespace Veltrane::UI {

void FocusableWindow::ExecuteShow(const ShowArgs& args) {
    if (GoesOn(args) && !isFocused && ParentHierarchy()) ParentHierarchy()->FocusOrder().Focus(*this);
    Window::ExecuteShow(args);
}

void FocusableWindow::ExecuteHide(const HideArgs& args) {
    if (args->UnfocusAtStart && ParentHierarchy()) ParentHierarchy()->FocusOrder().Unfocus(*this);
    Window::ExecuteHide(args);
}

void FocusableWindow::HideSuccessful(const HideArgs& args) {
    // The counterpart of the check in ExecuteHide(): the flag selects one of the two places, as a
    // second Unfocus() on the stack would log a warning.
    if (!args->UnfocusAtStart && ParentHierarchy()) ParentHierarchy()->FocusOrder().Unfocus(*this);
    Window::HideSuccessful(args);
}

void FocusableWindow::Focus() {
    LogElementEvent("Focus requested");
    if (isFocused) return;
    // Set before the signal, so that a handler that calls Focus() again returns early instead of
    // raising it twice.
    isFocused = true;
    focused.RaiseLogged(ListenerError);
    LogElementEvent("Focused");
}

void FocusableWindow::Unfocus() {
    LogElementEvent("Un-focus requested");
    if (!isFocused) return;
    isFocused = false;
    unfocused.RaiseLogged(ListenerError);
    LogElementEvent("Unfocused");
}

void FocusableWindow::OnPointerClick(platform::PointerEvent&) {
    if (isFocused || HasRequestInFlight() || IsDisabled() || !ParentHierarchy()) return;
    ParentHierarchy()->FocusOrder().Focus(*this);
    // A focused window is drawn above the others of its layer. ParentHierarchy() is checked again, because a
    // handler of the focus event may have unregistered the window.
    if (ParentHierarchy()) ParentHierarchy()->UpdateRenderQueue(*this);
}

void RegisterFocusableWindow(TypeRegistry& types) {
    AddComponent<FocusableWindow, Window, IFocusable>(types, "Veltrane.UI.FocusableWindow");
}

}  // namespace Veltrane::UI
