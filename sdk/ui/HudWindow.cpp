#include "sdk/ui/HudWindow.h"

#include "platform/core/TypeRegistry.h"

namespace Veltrane::UI {

void DescribeType(TypeBuilder<HudWindow::HudLayer>& type) {
    type.Row("Default", HudWindow::HudLayer::Default)
        .Row("OverStandard", HudWindow::HudLayer::OverStandard)
        .Row("OverModal", HudWindow::HudLayer::OverModal);
}

void HudWindow::Describe(TypeBuilder<HudWindow>& type) {
    type.Field<&HudWindow::hudLayer>().Field<&HudWindow::renderOffset>().Field<&HudWindow::useQueue>();
}

void HudWindow::Show(const ShowArgs& args) {
    args->SkipQueue = !useQueue;
    Window::Show(args);
}

void HudWindow::Hide(const HideArgs& args) {
    // While a window is dropped, the queue is halted until the window is hidden. If this hide waited in the
    // queue, it would never start.
    auto isDropped = !args->TriggerHierarchyEvents;
    args->SkipQueue = !useQueue || isDropped;
    Window::Hide(args);
}

void HudWindow::Disable(const DisableArgs& args) {
    if (args->CallType == EnableCallType::UiLock && hudLayer == HudLayer::OverModal) args->Terminate();
    Window::Disable(args);
}

void RegisterHudWindow(TypeRegistry& types) {
    AddComponent<HudWindow, Window>(types, "Veltrane.UI.HudWindow");
}

}  // namespace Veltrane::UI
