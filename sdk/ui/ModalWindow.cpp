#include "sdk/ui/ModalWindow.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/ui/Hierarchy.h"

namespace Veltrane::UI {

void ModalWindow::ExecuteShow(const ShowArgs& args) {
    if (GoesOn(args) && ParentHierarchy()) ParentHierarchy()->Lock(*this);
    FocusableWindow::ExecuteShow(args);
}

/// If several modal windows are open, only the focused one takes input.
bool ModalWindow::IsLocked() const {
    return ParentHierarchy() && ParentHierarchy()->FocusOrder().Current() != this;
}

void ModalWindow::Enable(const EnableArgs& args) {
    if (IsLocked()) {
        LogElementEvent("Modal enable terminated, because it's not a top window in the focus queue'");
        args->Terminate();
    }
    FocusableWindow::Enable(args);
}

void ModalWindow::HideSuccessful(const HideArgs& args) {
    // Keep the hierarchy: if this is a copy from a pool, the next call sets ParentHierarchy() to null.
    auto bound = ParentHierarchy();
    FocusableWindow::HideSuccessful(args);
    if (bound) bound->Unlock(*this);
}

void RegisterModalWindow(TypeRegistry& types) {
    AddComponent<ModalWindow, FocusableWindow>(types, "Veltrane.UI.ModalWindow");
}

}  // namespace Veltrane::UI
