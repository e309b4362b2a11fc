/*
 * Sends a show or hide request to a window, and returns the condition that a routine waits for.
 */
#include "sdk/ui/WaitForWindow.h"

#include "sdk/core/Core.h"
#include "sdk/ui/IUIService.h"

namespace Veltrane::UI {
namespace {

IWindow* Find(const std::string& windowKey) { return Core::UI ? Core::UI->GetWindow(windowKey) : nullptr; }

}  // namespace

Until WaitForWindowShow(IWindow* window) {
    if (window) window->Show();
    return Until([window = Ref<IWindow>(window)] {
        // The last term ends the wait after a failed or dropped request. Otherwise a window that
        // is neither visible, showing nor queued would hold up the routine.
        return !window || window->IsVisible() || !(window->IsShowing() || window->IsRegisteredInShowQueue());
    });
}

Until WaitForWindowHide(IWindow* window) {
    if (window) window->Hide();
    return Until([window = Ref<IWindow>(window)] {
        return !window || window->IsHidden() || !(window->IsHiding() || window->IsRegisteredInHideQueue());
    });
}

Until WaitForWindowShow(const std::string& windowKey) { return WaitForWindowShow(Find(windowKey)); }
Until WaitForWindowHide(const std::string& windowKey) { return WaitForWindowHide(Find(windowKey)); }

}  // namespace Veltrane::UI
